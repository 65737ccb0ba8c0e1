import { getService } from '../../framework/core/service-center'
import type { ActivityShowData } from '../../framework/services/activity-service'
import type { PackSpec } from '../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { type Bought, buyMallItem, type Order } from '../../hall/common/purchase'
import { REWARD_PACKS } from '../../hall/common/reward-packs'
import { roomMgr } from '../../hall/rooms/room-mgr'
import { Trace } from '../../shell/report/trace'

export interface WindowData extends ActivityShowData {
  /**
   * The name under which the window is reported to `PopupService` when it closes, so that the next popup can open. A
   * window without a name isn't reported.
   */
  popupKey?: string
  /** The window is shown as a page of the activity centre, which has a frame and a close button of its own. */
  isPage?: boolean
}

export interface PackOrder extends Omit<Order, 'onChecksPassed'> {
  /** The offer's name in the analytics. */
  label: string
  /**
   * The name in the analytics for the window that shows the pack's rewards. Without this name, the caller shows the
   * rewards.
   */
  rewardScene?: string
  /** The room's id for the analytics, if it isn't the window's room. */
  roomId?: number
  /** The item's name for the analytics, if it isn't the name in the mall. */
  itemName?: string
}

/** The packages that an activity's window needs: its own, and those of the hall with the pictures of rewards. */
export const activityPacks = (name: string): PackSpec[] => [
  { bundle: 'activities', path: `${name}/${name}` },
  ...REWARD_PACKS,
]

/** Tells `PopupService` that a popup has closed, so that the next one can open. */
export function reportClose(popupKey: string | undefined, rewarded = false): void {
  if (popupKey) getService('PopupService')?.onPopupClose(popupKey, rewarded)
}

/**
 * Base of the activities' windows. The player closes a window by its "btn_close" or by a tap beside the window. If the
 * window was a popup, the next popup can then open.
 */
export class ActivityWindow<Data = unknown> extends FuiWinComp<WindowData & Data> {
  static readonly MAIN_NAME: string = 'Main'

  /**
   * Whether the player has received something in this window. If so, and if the window was a popup with the operator's
   * setting `isRewardsBreak`, no further popup opens.
   */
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

  /**
   * Does nothing if the window is shown as a page of the activity centre. Such a page closes together with the centre.
   */
  override closeWin(): void {
    if (this.isDisposed || this.createData.isPage) return
    this.dispose()
    reportClose(this.createData.popupKey, this.rewarded)
  }

  /** Closes the window and lets no further popup open, because the player is on his way into a game. */
  closeSilently(): void {
    this.dispose()
    const { popupKey } = this.createData
    if (popupKey) getService('PopupService')?.breakOff(popupKey)
  }

  /**
   * Sells a pack and shows its rewards. Null if the purchase fails, or if another purchase in this window is under way.
   * The window may have closed when the result comes.
   */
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
      onChecksPassed: (item, price) =>
        Trace.logClickMallItem(label, item.itemId, fromScene, roomId, roomName, itemName ?? item.displayName, price),
    })
    this.isBuying = false
    if (bought) this.rewarded = true
    return bought
  }
}
