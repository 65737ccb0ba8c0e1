import { WAITING_SOURCE } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { FuiComp } from '../../framework/ui/fui-comp'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { AppConstants } from '../common/app-constants'

/** Somebody who waits. Times are milliseconds. */
interface Wait {
  since: number
  /** Covers the screen at once, but shows nothing yet: a short wait doesn't flash. */
  delay?: number
  title?: string
  /** When the player is offered to cancel. */
  timeout?: number
  cancleCall?: (() => void) | null
  /** With an interval: counts the number in the title up. */
  increase?: boolean
  textChangeInterval?: number
  source?: string
}

/** Whoever forgets to hide the overlay can't lock the player in: after this long it can be cancelled anyway. */
const PATIENCE = 20000

const urgent = new Set<string | undefined>(Object.values(WAITING_SOURCE))

/**
 * The texts of a title that counts, by step: "{3}" is the number alone, and in "1s" or "5秒" it keeps its unit. Null
 * for a title without a number.
 */
export function countingTitle(title: string): ((step: number) => string) | null {
  const [whole, start, unit = ''] = /\{(\d+)\}/.exec(title) ?? /(\d+)([a-z\u4e00-\u9fa5]+)/i.exec(title) ?? []
  return whole === undefined ? null : (step) => title.replace(whole, () => `${Number(start) + step}${unit}`)
}

/**
 * Covers the screen while anybody waits. There is only one: the latest among the most urgent waits has it, and when that
 * ends, the next one shows again.
 */
export class WaitingComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'WaitingComp'

  /** One for each source, the latest last. */
  private static waits: Wait[] = []
  private static shown: WaitingComp | null = null
  /** One that loads while nobody waits any more is dropped when it arrives. */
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

  /** With a source, only what was asked for by it. */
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
    // Without one, nobody can be shown to wait.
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

  /** With the screen that it lay on. */
  protected override onDispose(): void {
    if (WaitingComp.shown !== this) return
    WaitingComp.shown = null
    WaitingComp.waits = []
  }

  /** The time under another one counts. */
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

  /** Gone first, so that the caller can go on to wait for something else. */
  private cancel(): void {
    const { wait } = this
    WaitingComp.keep(WaitingComp.waits.filter((each) => each !== wait))
    wait?.cancleCall?.()
  }
}
