import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import type { UiObject } from '../../../platform/ui/object'

const SCALE = 1.05

/** Shows the frame that a player has chosen for his picture. If he has chosen none, the seat shows its plain frame. */
export class HeadFrame {
  private itemId = 0

  constructor(
    private readonly holder: UiObject,
    private readonly showWorn: (isWorn: boolean) => void,
  ) {}

  async wear(itemId: number): Promise<void> {
    if (itemId === this.itemId) return
    this.itemId = itemId
    this.holder.removeChildren(true)
    this.showWorn(false)
    if (!itemId) return
    const frame = await AppEmbedModule.instance.getHeadFrameComp(itemId, SCALE).catch(() => null)
    if (!frame) return
    if (this.holder.isDisposed || itemId !== this.itemId || this.holder.numChildren > 0) return frame.dispose()
    this.holder.addChild(frame).center()
    this.showWorn(true)
  }
}
