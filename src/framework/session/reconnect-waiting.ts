import { mvc } from '../../net/core/mvc'
import { RECONNECT_ALERT_MSG, ReconnectSource, WAITING_SOURCE } from '../core/define'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { AppEmbedModule } from '../ui/app-embed-module'
import { beginWait, wayWait } from '../ui/waits'

/** How many milliseconds the reconnecting may take before the waiting overlay becomes visible. */
const DELAY = 1000
/** Milliseconds until the player can cancel the reconnecting by a button of the waiting overlay. */
const CANCEL_AFTER = 10000

/**
 * Shows the player that a lost connection is being restored, by a waiting overlay or an alert. The connections to the
 * lobby and to a room share the overlay and the alert. During a game, a lost connection to the lobby isn't shown.
 */
class ReconnectWaiting {
  /** The connections that are being restored. */
  private readonly active = new Set<ReconnectSource>()
  private alertOwner: object | null = null
  /** Whether the overlay must be shown when the alert has closed. */
  private heldBack = false
  private bound = false
  private isInGame = false
  private endSign = () => {}

  show(source: ReconnectSource): void {
    this.begin(source, DELAY)
  }

  showImmediate(source: ReconnectSource): void {
    this.begin(source, 0)
  }

  finish(source: ReconnectSource): void {
    this.active.delete(source)
    if (!this.isDue) this.endSign()
  }

  /**
   * Called with every tick. If the connection to the lobby is lost, hides the overlay when a game begins, and shows it
   * again after the game.
   */
  update(): void {
    const wasDue = this.isDue
    this.isInGame = laterSingletons.roomCtrl.isInGame
    if (this.isDue === wasDue) return
    if (wasDue) this.endSign()
    else this.display(DELAY)
  }

  /** Ends the waiting overlay. Called when the alert is shown in place of the overlay. */
  withdraw(): void {
    this.active.clear()
    this.heldBack = false
    this.endSign()
  }

  /** Ends the waiting overlay, also when the overlay is shown because the player is on his way to another screen. */
  forceHide(): void {
    this.withdraw()
    wayWait.end()
  }

  onUserCancel(): void {
    this.forceHide()
    laterSingletons.roomCtrl.exit()
  }

  tryAcquireAlert(owner: object): boolean {
    this.selfCheckAlert(owner)
    this.alertOwner ??= owner
    return this.alertOwner === owner
  }

  /**
   * If another alert has replaced the reconnect alert of `owner`, forgets the owner. Any `Reconnecting` can then open
   * the reconnect alert again.
   */
  selfCheckAlert(owner: object): void {
    if (this.alertOwner === owner && !this.ownsAlert(owner)) this.alertOwner = null
  }

  releaseAlert(owner: object): void {
    if (this.alertOwner !== owner) return
    this.alertOwner = null
    if (this.heldBack && this.isDue) this.display(0)
  }

  ownsAlert(owner: object): boolean {
    const host = AppEmbedModule.instance
    return this.alertOwner === owner && (!host.hasAlertMsgChannel || host.getAlertMsg() === RECONNECT_ALERT_MSG)
  }

  get isSlotFree(): boolean {
    return this.alertOwner === null && !this.isSlotOccupiedByOthers()
  }

  isSlotOccupiedByOthers(): boolean {
    const message = AppEmbedModule.instance.getAlertMsg()
    return message !== null && message !== RECONNECT_ALERT_MSG
  }

  recycleAlert(owner: object): void {
    if (this.alertOwner === owner) this.reclaimAlert()
  }

  /** Closes the reconnect alert. Call this before you show another alert. */
  reclaimAlert(): void {
    this.alertOwner = null
    AppEmbedModule.instance.hideAlertByTxt(RECONNECT_ALERT_MSG)
  }

  private get isDue(): boolean {
    return this.active.has(ReconnectSource.Room) || (this.active.has(ReconnectSource.Plaza) && !this.isInGame)
  }

  private begin(source: ReconnectSource, delay: number): void {
    this.bind()
    if (this.active.has(source)) return
    this.active.add(source)
    if (source === ReconnectSource.Room || !this.isInGame) this.display(delay)
  }

  private display(delay: number): void {
    this.heldBack = this.alertOwner !== null
    if (this.heldBack) return
    const onGivenUp = () => this.onUserCancel()
    const sign = { delay, text: '重新连接中...', patience: CANCEL_AFTER, onGivenUp }
    this.endSign = beginWait(sign, WAITING_SOURCE.RECONNECT)
  }

  private bind(): void {
    if (this.bound) return
    this.bound = true
    mvc.on(EVT.RoomInited, () => this.finish(ReconnectSource.Room), this)
    mvc.on(EVT.PlazaInited, () => this.finish(ReconnectSource.Plaza), this)
  }
}

export const reconnectWaiting = new ReconnectWaiting()
