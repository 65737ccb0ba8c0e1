import { endSilence, failedInARow } from '../../net/core/failed-lines'
import { clock } from '../../platform/base/clock'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { MAX_RECONNECT_NUM, RECONNECT_ALERT_MSG, type ReconnectSource } from '../core/define'
import { late } from '../core/late'
import { type AlertOptions, AppEmbedModule } from '../ui/app-embed-module'
import type { Lifetime } from './lifetime'
import type { Line } from './line'
import { lookForServers } from './moved-servers'
import { reconnectWaiting } from './reconnect-waiting'

/** A phone may have no line in the background: so long the first attempt waits for the app to come back. */
const BACKGROUND_WAIT = 3000
const ALERT_CHECK = 1000
/** Milliseconds between two attempts behind the alert. */
const PROBE_EVERY = 3000
/** After so many failures of all lines an attempt comes only every so many milliseconds. */
const SILENCE = { failures: 10, every: 6000 }
const OFFLINE = { failures: 5, every: 15000 }
const LOOK_EVERY = 500

const isInNet = () => TOVI.Service.instance().inNet()

interface Reconnection {
  source: ReconnectSource
  line: Line
  /** Milliseconds before an attempt, by the number of those before it. */
  delay(attempts: number): number
  /** Milliseconds that it waits for another alert to go, by how often it has waited. */
  patience(times: number): number
  /** Whether an attempt must wait for the player's touch. At the login and on his way into a room he waits for it. */
  isLeftAlone?(): boolean
  /** Whether an attempt makes no sense before the player has done something. */
  isHopeless?(): boolean
  /** Whether the player must not be asked now. The attempts go on. */
  isUnwelcome?(): boolean
  attempt(): void
}

/**
 * A few attempts in a row, then the player is asked, and so on until one succeeds. Behind the alert the line is tried
 * now and then: the state that owns this hears when it opens, and ends, which takes the alert away.
 */
export class Reconnecting {
  private pending: (() => void) | null = null
  private postponed = 0

  constructor(
    private readonly way: Reconnection,
    private readonly life: Lifetime,
  ) {
    life.add(() => reconnectWaiting.recycleAlert(this))
  }

  start(): void {
    const begin = () => (this.way.isHopeless?.() ? this.offerAlert() : this.retry())
    if (TOVI.Service.instance().inShow()) {
      begin()
      return
    }
    const deafen = this.life.first({
      [BRIDGE_EVENT_PLATFORM_ON_SHOW]: () => {
        cancel()
        begin()
      },
    })
    const cancel = this.life.after(BACKGROUND_WAIT, () => {
      deafen()
      begin()
    })
  }

  retry(): void {
    const { line, source, delay, isLeftAlone } = this.way
    if (isLeftAlone?.() && !late.logic.isBeforeLogin && !late.logic.holdsRoom) {
      reconnectWaiting.finish(source)
      this.wait(LOOK_EVERY, () => this.afresh())
      return
    }
    reconnectWaiting.show(source)
    const before = line.numReconnect++
    // The player may have asked for the first one.
    if (before === 0) this.wait(delay(before), () => this.way.attempt())
    else if (before < MAX_RECONNECT_NUM) this.whenDue(delay(before), () => this.way.attempt())
    else {
      line.numReconnect = 0
      this.offerAlert()
    }
  }

  /** Someone else found the connection lost. */
  again(): void {
    if (!this.pending && !reconnectWaiting.ownsAlert(this)) this.afresh()
  }

  wait(ms: number, then: () => void): void {
    this.pending?.()
    this.pending = this.life.after(ms, () => {
      this.pending = null
      then()
    })
  }

  get isAsking(): boolean {
    return reconnectWaiting.ownsAlert(this)
  }

  /**
   * While nobody answers there are few attempts, since a browser holds back who fails often. The next one comes as soon
   * as another line opens or the device finds a network.
   */
  private whenDue(ms: number, then: () => void, since = clock.now()): void {
    const wasInNet = isInNet()
    this.wait(ms, () => {
      if (!wasInNet && isInNet()) endSilence()
      const { failures, every } = isInNet() ? SILENCE : OFFLINE
      if (failedInARow() < failures || clock.now() - since >= every) then()
      else if (this.isNews) this.offerAlert()
      else this.whenDue(LOOK_EVERY, then, since)
    })
  }

  /** The player doesn't know yet, and nothing keeps him from hearing it now. */
  private get isNews(): boolean {
    const { line, isUnwelcome } = this.way
    return !line.hasToldLoss && !isUnwelcome?.() && reconnectWaiting.isSlotFree
  }

  private afresh(): void {
    this.way.line.numReconnect = 0
    this.retry()
  }

  private offerAlert(): void {
    if (this.way.isUnwelcome?.()) this.postpone()
    else if (!reconnectWaiting.tryAcquireAlert(this)) this.retry()
    else if (reconnectWaiting.isSlotOccupiedByOthers()) {
      reconnectWaiting.releaseAlert(this)
      this.postpone()
    } else this.showAlert()
  }

  private postpone(): void {
    this.wait(this.way.patience(this.postponed++), () => this.afresh())
  }

  private probe(): void {
    const { line, isLeftAlone } = this.way
    this.whenDue(PROBE_EVERY, () => {
      if (!isLeftAlone?.()) line.session.connect(line.session.getLastOkIndex())
      this.probe()
    })
  }

  private showAlert(): void {
    reconnectWaiting.withdraw()
    const goOn = () => {
      cancel()
      reconnectWaiting.releaseAlert(this)
      reconnectWaiting.showImmediate(this.way.source)
      this.afresh()
    }
    const giveUp = () => {
      cancel()
      reconnectWaiting.releaseAlert(this)
      reconnectWaiting.onUserCancel()
    }
    let cancel = () => {}
    // Another alert may take its place, or it may fail to open: then there is no answer to wait for.
    const watch = () => {
      cancel = this.life.after(ALERT_CHECK, () => {
        if (this.way.isUnwelcome?.()) reconnectWaiting.recycleAlert(this)
        if (this.isAsking) watch()
        else goOn()
      })
    }
    watch()
    this.probe()
    void lookForServers()
    // From the hall there is no way back.
    const canLeave = this.way.line.hasToldLoss && (late.logic.holdsRoom || late.logic.isBeforeLogin)
    this.way.line.hasToldLoss = true
    const buttons: AlertOptions = canLeave
      ? { buttonMod: 2, refuseButtonText: '返回', confirmButtonText: '重试' }
      : { buttonMod: 1 }
    const options = { ...buttons, showCloseBtn: false, autoClose: true }
    const answer = (_alert: unknown, agreed: boolean) => (agreed || !canLeave ? goOn() : giveUp())
    AppEmbedModule.instance.showAlert(RECONNECT_ALERT_MSG, options, this.life.guard(answer))
  }
}
