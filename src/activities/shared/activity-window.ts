import { getService } from '../../framework/core/service-center'
import type { ActivityShowData } from '../../framework/services/activity-service'
import type { PackSpec } from '../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { type Bought, buyMallItem, type Order } from '../../hall/common/purchase'
import { REWARD_PACKS } from '../../hall/common/reward-packs'
import { roomMgr } from '../../hall/rooms/room-mgr'
import { Trace } from '../../shell/report/trace'

export interface WindowData extends ActivityShowData {
  /** Under this name its closing is told to the chain of popups; without one nobody is told. */
  popupKey?: string
  /** It stands inside the activity centre, which has the close button and the frame. */
  isPage?: boolean
}

export interface PackOrder extends Omit<Order, 'onSent'> {
  /** What the analytics call the offer. */
  label: string
  /** What they call the window of its rewards. Without it the caller shows them. */
  rewardScene?: string
  /** The room and the item that they name, where those aren't the window's room and the mall's name. */
  roomId?: number
  itemName?: string
}

/** An activity's own package, and those of the hall that hold the pictures of rewards. */
export const activityPacks = (name: string): PackSpec[] => [
  { bundle: 'activities', path: `${name}/${name}` },
  ...REWARD_PACKS,
]

/** The chain goes on to its next popup, if it is waiting for this one. */
export function reportClose(popupKey: string | undefined, rewarded = false): void {
  if (popupKey) getService('PopupService')?.onPopupClose(popupKey, rewarded)
}

/** The window of an activity. Its "btn_close" and a tap beside it close it, and the chain of popups hears of that once. */
export class ActivityWindow<Data = unknown> extends FuiWinComp<WindowData & Data> {
  static readonly MAIN_NAME: string = 'Main'

  /** The player has received something in it; some chains end then. */
  protected rewarded = false
  private isBuying = false

  protected get fromScene(): string {
    return this.createData.fromScene ?? ''
  }
  protected get roomId(): number {
    return this.createData.roomId ?? 0
  }
  protected get roomName(): string {
    return roomMgr.getRoomNameById(this.roomId)
  }

  override constructed(): void {
    const close = this.getChild('btn_close')
    close?.onClick(() => this.closeWin())
    if (this.createData.isPage) for (const part of [close, this.getChild('plate')]) if (part) part.visible = false
    super.constructed()
  }

  /** A page stays: it goes with the activity centre. */
  override closeWin(): void {
    if (this.isDisposed || this.createData.isPage) return
    this.dispose()
    reportClose(this.createData.popupKey, this.rewarded)
  }

  /** On the way into a game: no further popup is to follow the player there. */
  closeSilently(): void {
    this.dispose()
    const { popupKey } = this.createData
    if (popupKey) getService('PopupService')?.breakOff(popupKey)
  }

  /** Sells a pack, one at a time, and turns its rewards face up. The window may be gone when the answer comes. */
  protected async buyPack({
    label,
    rewardScene,
    roomId = this.roomId,
    itemName,
    ...order
  }: PackOrder): Promise<Bought | null> {
    if (this.isBuying) return null
    const { fromScene } = this
    const roomName = roomMgr.getRoomNameById(roomId)
    this.isBuying = true
    const bought = await buyMallItem({
      showRewards: rewardScene ? { fromScene: rewardScene } : undefined,
      ...order,
      scenes: { openScenes: fromScene, buyScenes: label, ...order.scenes },
      onLate: () => {
        this.rewarded = true
        order.onLate?.()
      },
      onSent: (item, price) =>
        Trace.logClickMallItem(label, item.itemId, fromScene, roomId, roomName, itemName ?? item.displayName, price),
    })
    this.isBuying = false
    if (bought) this.rewarded = true
    return bought
  }
}
