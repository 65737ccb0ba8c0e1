import { WAITING_SOURCE } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { FuiComp } from '../../framework/ui/fui-comp'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { AppConstants } from '../common/app-constants'

/** A request to cover the screen while something takes time. Times are in milliseconds. */
interface Wait {
  since: number
  /**
   * Touches are blocked at once, but the overlay becomes visible only after this time, so that a short wait doesn't
   * flash.
   */
  delay?: number
  title?: string
  /** After this time the player can cancel. */
  timeout?: number
  cancleCall?: (() => void) | null
  /** Counts up the number in the title, by 1 in each `textChangeInterval`. */
  increase?: boolean
  textChangeInterval?: number
  source?: string
}

/**
 * Milliseconds until the player can cancel a wait that has no `timeout`. Without this limit, a missing call of `hide`
 * would block the app for ever.
 */
const PATIENCE = 20000

const urgent = new Set<string | undefined>(Object.values(WAITING_SOURCE))

/**
 * For a title whose number counts up, gives the function that writes the title after a number of steps. "{3}" in the
 * title is shown as 3, 4 and so on, "5秒" as 5秒, 6秒. Null for a title without such a number.
 */
export function countingTitle(title: string): ((step: number) => string) | null {
  const [whole, start, unit = ''] = /\{(\d+)\}/.exec(title) ?? /(\d+)([a-z\u4e00-\u9fa5]+)/i.exec(title) ?? []
  return whole === undefined ? null : (step) => title.replace(whole, () => `${Number(start) + step}${unit}`)
}

/**
 * Covers the screen while the app waits for something. If there are several waits, the overlay shows the latest urgent
 * wait. If none is urgent, the overlay shows the latest wait.
 */
export class WaitingComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'WaitingComp'

  /** At most one wait for each source, the latest at the end. */
  private static waits: Wait[] = []
  private static shown: WaitingComp | null = null
  /**
   * Not null while the overlay is being opened. If all waits end during the opening, this field becomes null, and
   * `open` disposes the overlay.
   */
  private static coming: object | null = null

  static show(
    delay?: number,
    title?: string,
    timeout?: number,
    cancleCall?: (() => void) | null,
    increase?: boolean,
    textChangeInterval?: number,
    source?: string,
  ): void {
    const wait = { since: clock.now(), delay, title, timeout, cancleCall, increase, textChangeInterval, source }
    WaitingComp.keep([...WaitingComp.waits.filter((each) => each.source !== source), wait])
  }

  /** Ends the waits of `source`. Without `source`, ends all waits. */
  static hide(source?: string): void {
    WaitingComp.keep(source ? WaitingComp.waits.filter((each) => each.source !== source) : [])
  }

  static isBusy(): boolean {
    return WaitingComp.waits.length > 0
  }

  private static keep(waits: Wait[]): void {
    WaitingComp.waits = waits
    const { shown } = WaitingComp
    const first = waits.findLast(({ source }) => urgent.has(source)) ?? waits.at(-1)
    if (!first) {
      WaitingComp.coming = null
      shown?.dispose()
    } else if (!shown) WaitingComp.open()
    else if (shown.wait !== first) shown.display(first)
  }

  private static async open(): Promise<void> {
    if (WaitingComp.coming) return
    const own = {}
    WaitingComp.coming = own
    const view = await WaitingComp.mountToRoot(true).catch((error) => {
      logger.error('WaitingComp: 挂载 WaitingComp 失败', error)
      return null
    })
    if (WaitingComp.coming !== own) return view?.dispose()
    WaitingComp.coming = null
    if (view?.isAlive) WaitingComp.shown = view
    // All waits end if the overlay couldn't be opened.
    WaitingComp.keep(view?.isAlive ? WaitingComp.waits : [])
  }

  private readonly ui = this.parts({ txt_tip: UiText, btn_cancle: UiButton })
  private wait: Wait | null = null

  protected override registEvents(): void {
    this.ui.btn_cancle.onClick(this.cancel, this)
  }

  protected override onUiLoad(): void {
    this.sortingOrder = AppConstants.WAITING_SORTING_ORDER
    this.alpha = 0
  }

  /** When the overlay is disposed, all waits end. */
  protected override onDispose(): void {
    if (WaitingComp.shown !== this) return
    WaitingComp.shown = null
    WaitingComp.waits = []
  }

  /**
   * Shows a wait. Its delay and its time-out count from the beginning of the wait, even if another wait was shown
   * meanwhile.
   */
  private display(wait: Wait): void {
    const { since, delay = 0, title = '', timeout, increase, textChangeInterval } = wait
    const elapsed = clock.now() - since
    const at = (time: number, run: () => void) =>
      time > elapsed ? this.scheduleOnce(time - elapsed, run) : run.call(this)
    this.cancelAllSchedules()
    this.wait = wait
    this.setPage('c_cancel', title ? 0 : 'wordless')
    at(delay, this.reveal)
    at(timeout || PATIENCE, this.offerCancel)

    const count = increase && textChangeInterval ? countingTitle(title) : null
    let step = textChangeInterval ? Math.floor(elapsed / textChangeInterval) : 0
    this.ui.txt_tip.text = count?.(step) ?? title
    if (count && textChangeInterval)
      this.schedule(textChangeInterval, () => {
        this.ui.txt_tip.text = count(++step)
      })
  }

  private reveal(): void {
    this.alpha = 1
  }

  private offerCancel(): void {
    this.reveal()
    this.setPage('c_cancel', 1)
  }

  /** Ends the wait before the callback runs, so that the callback can begin another one. */
  private cancel(): void {
    const { wait } = this
    WaitingComp.keep(WaitingComp.waits.filter((each) => each !== wait))
    wait?.cancleCall?.()
  }
}
