import { mvc } from '../../net/core/mvc'
import { RECONNECT_ALERT_MSG, ReconnectSource, WAITING_SOURCE } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { AppEmbedModule } from '../ui/app-embed-module'
import { beginWait, wayWait } from '../ui/waits'

const DELAY = 1000
const CANCEL_AFTER = 10000

/**
 * What the player sees while the lobby or the room reconnects: one waiting overlay for both, and one alert, which
 * belongs to the connection that asked first. During a game he sees nothing of the lobby's attempts.
 */
class ReconnectWaiting {
  private readonly active = new Set<ReconnectSource>()
  private alertOwner: object | null = null
  /** The overlay was due while the alert stood. */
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

  /** With every tick: the lobby's overlay goes when a hand begins, and comes back when it is over. */
  update(): void {
    const wasDue = this.isDue
    this.isInGame = late.roomCtrl.isInGame
    if (this.isDue === wasDue) return
    if (wasDue) this.endSign()
    else this.display(DELAY)
  }

  /** Makes way for the alert. */
  withdraw(): void {
    this.active.clear()
    this.heldBack = false
    this.endSign()
  }

  /** The player gives up where he was going, too. */
  forceHide(): void {
    this.withdraw()
    wayWait.end()
  }

  onUserCancel(): void {
    this.forceHide()
    late.roomCtrl.exit()
  }

  // The alert

  tryAcquireAlert(owner: object): boolean {
    this.selfCheckAlert(owner)
    this.alertOwner ??= owner
    return this.alertOwner === owner
  }

  /** Another alert may have taken the place of the owner's. */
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

  /** For who is about to show an alert of his own. */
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
