/*
 * Combines the picture, which `loadSelfHead` sets, with a `HeadFrameComp` around it. The picture
 * follows the player's data by itself, while the frame changes only through `wear`.
 */
import { EVT } from '../../../framework/core/evt'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiLoader } from '../../../platform/ui/loader'
import { loadSelfHead } from '../../common/head-url'
import { HeadFrameComp } from './head-frame-comp'

/** The player's own picture, kept up to date, in a head frame that `wear` sets. */
export class SelfHeadComp extends FuiComp {
  static get COMP_LINKS() {
    return { 'ui://common/SelfHeadComp': SelfHeadComp, 'ui://common/HeadFrameComp': HeadFrameComp }
  }

  private readonly ui = this.parts({ face: UiLoader, frame: HeadFrameComp })

  protected override registEvents(): void {
    this.listen(EVT.SetPlayerAvatar, this.onUiLoad)
    this.listen(EVT.UpdatePlazaUser, this.onUiLoad)
  }

  /**
   * Also the handler of both events above, so the picture is set again whenever one of them
   * arrives.
   */
  protected override onUiLoad(): void {
    loadSelfHead(this.ui.face)
  }

  wear(itemId: number | null): void {
    this.ui.frame.showHeadFrame(itemId ?? 0, 1.05)
  }
}
