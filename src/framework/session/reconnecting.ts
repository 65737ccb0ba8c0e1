import { failedInARow, restartFailureCount } from '../../net/core/failed-lines'
import { clock } from '../../platform/base/clock'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { MAX_RECONNECT_NUM, RECONNECT_ALERT_MSG, type ReconnectSource } from '../core/define'
import { laterSingletons } from '../core/later-singletons'
import { type AlertOptions, AppEmbedModule } from '../ui/app-embed-module'
import type { Lifetime } from './lifetime'
import type { Line } from './line'
import { lookForServers } from './moved-servers'
import { reconnectWaiting } from './reconnect-waiting'

/**
 * If the app is in the background, the first attempt to reconnect waits until the player opens the app again, but at
 * most this many milliseconds. A phone may give an app in the background no network.
 */
const BACKGROUND_WAIT = 3000
/** Milliseconds between two checks whether the alert about the lost connection is still open. */
const ALERT_CHECK = 1000
/** Milliseconds between two attempts to reconnect while the alert about the lost connection is open. */
const PROBE_EVERY = 3000
/**
 * Milliseconds between two searches for moved servers while the alert about the lost connection is open. The operator
 * may write the new addresses into his settings long after the old servers have stopped.
 */
const SEARCH_EVERY = 15000
/**
 * After `failures` failed connections in a row, the app waits for `every` milliseconds between two attempts. `ONLINE`
 * applies while the device has a network, `OFFLINE` while the device has none.
 */
const ONLINE = { failures: 10, every: 6000 }
const OFFLINE = { failures: 5, every: 15000 }
/** Milliseconds between two checks whether a postponed attempt may begin. */
const CHECK_EVERY = 500

const isInNet = () => TOVI.Service.instance().inNet()

/** What `Reconnecting` must know about the connection that it restores. */
interface Reconnection {
  source: ReconnectSource
  line: Line
  /**
   * How many milliseconds to wait before the next attempt. `attempts`: how many attempts have been made in a row so
   * far.
   */
  delay(attempts: number): number
  /**
   * If the alert about the lost connection can't open, for example because another alert is open, the attempts begin
   * anew after this many milliseconds. `times`: how often that has happened before.
   */
  postponement(times: number): number
  /**
   * Whether the player seems to have left the device. In the hall, the next attempt then waits until he touches the
   * screen.
   */
  isPlayerAway?(): boolean
  /**
   * Whether an attempt can't succeed now, for example without a network. The alert "network unstable" then opens before
   * the first attempt.
   */
  isHopeless?(): boolean
  /** Whether the alert mustn't be shown now, because the player is in a game. The attempts to reconnect go on. */
  isAlertUnwelcome?(): boolean
  attempt(): void
}

/**
 * Restores a lost connection. After `MAX_RECONNECT_NUM` failed attempts in a row, an alert tells the player. The
 * attempts go on while the alert is open. When the connection is restored, the caller must end `life`, which closes the
 * alert.
 */
export class Reconnecting {
  /** Cancels the planned attempt; null if none is planned. */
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
    const { line, source, delay, isPlayerAway } = this.way
    if (isPlayerAway?.() && !laterSingletons.logic.isBeforeLogin && !laterSingletons.logic.holdsRoom) {
      reconnectWaiting.finish(source)
      this.wait(CHECK_EVERY, () => this.afresh())
      return
    }
    reconnectWaiting.show(source)
    const before = line.numReconnect++
    // The first attempt is never postponed by `whenDue`, because the player may have asked for it.
    if (before === 0) this.wait(delay(before), () => this.way.attempt())
    else if (before < MAX_RECONNECT_NUM) this.whenDue(delay(before), () => this.way.attempt())
    else {
      line.numReconnect = 0
      this.offerAlert()
    }
  }

  /**
   * Called when the connection is reported as lost while this object is already restoring it. Begins the attempts anew,
   * unless an attempt is planned or the alert is open.
   */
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
   * Calls `then` after `ms` milliseconds. After many failed connections in a row, the wait is longer (`ONLINE` and
   * `OFFLINE`), because a browser then delays the connections of a web page. The longer wait ends as soon as any
   * connection opens or the device finds a network. If the player can be told of the lost connection for the first
   * time, the alert opens in place of the longer wait, and `then` isn't called.
   */
  private whenDue(ms: number, then: () => void, since = clock.now()): void {
    const wasInNet = isInNet()
    this.wait(ms, () => {
      if (!wasInNet && isInNet()) restartFailureCount()
      const { failures, every } = isInNet() ? ONLINE : OFFLINE
      if (failedInARow() < failures || clock.now() - since >= every) then()
      else if (this.canTellLoss) this.offerAlert()
      else this.whenDue(CHECK_EVERY, then, since)
    })
  }

  /** Whether the player hasn't been told yet that the connection is lost, and can be told now. */
  private get canTellLoss(): boolean {
    const { line, isAlertUnwelcome } = this.way
    return !line.hasToldLoss && !isAlertUnwelcome?.() && reconnectWaiting.isSlotFree
  }

  private afresh(): void {
    this.way.line.numReconnect = 0
    this.retry()
  }

  private offerAlert(): void {
    if (this.way.isAlertUnwelcome?.()) this.postpone()
    else if (!reconnectWaiting.tryAcquireAlert(this)) this.retry()
    else if (reconnectWaiting.isSlotOccupiedByOthers()) {
      reconnectWaiting.releaseAlert(this)
      this.postpone()
    } else this.showAlert()
  }

  private postpone(): void {
    this.wait(this.way.postponement(this.postponed++), () => this.afresh())
  }

  /** Tries to connect, and looks for moved servers, while the alert about the lost connection is open. */
  private probe(searchedAt = clock.now()): void {
    const { line, isPlayerAway } = this.way
    this.whenDue(PROBE_EVERY, () => {
      if (!isPlayerAway?.()) line.session.connect(line.session.getLastOkIndex())
      const isDue = clock.now() - searchedAt >= SEARCH_EVERY
      if (isDue) void lookForServers()
      this.probe(isDue ? clock.now() : searchedAt)
    })
  }

  private showAlert(): void {
    reconnectWaiting.withdraw()
    const goOn = () => {
      cancel()
      void lookForServers()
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
    // Another alert may replace the reconnect alert, or the reconnect alert may fail to open. In both cases the player
    // can't answer, so go on without an answer.
    const watch = () => {
      cancel = this.life.after(ALERT_CHECK, () => {
        if (this.way.isAlertUnwelcome?.()) reconnectWaiting.recycleAlert(this)
        if (this.isAsking) watch()
        else goOn()
      })
    }
    watch()
    this.probe()
    void lookForServers()
    // From the second alert on, the player can give up by a button of the alert. In the hall this button is missing,
    // because there is no other screen to return to.
    const canLeave =
      this.way.line.hasToldLoss && (laterSingletons.logic.holdsRoom || laterSingletons.logic.isBeforeLogin)
    this.way.line.hasToldLoss = true
    const buttons: AlertOptions = canLeave
      ? { buttonMod: 2, refuseButtonText: '返回', confirmButtonText: '重试' }
      : { buttonMod: 1 }
    const options = { ...buttons, showCloseBtn: false, autoClose: true }
    const answer = (_alert: unknown, agreed: boolean) => (agreed || !canLeave ? goOn() : giveUp())
    AppEmbedModule.instance.showAlert(RECONNECT_ALERT_MSG, options, this.life.guard(answer))
  }
}
