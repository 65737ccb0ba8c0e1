import { WAITING_SOURCE } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { AppConstants } from '../common/app-constants'

/** Times are milliseconds. */
interface WaitingData {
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
const priority = (source?: string) => (urgent.has(source) ? 1 : 0)

/**
 * The texts of a title that counts, by step: "{3}" is the number alone, and in "1s" or "5秒" it keeps its unit. Null
 * for a title without a number.
 */
export function countingTitle(title: string): ((step: number) => string) | null {
  const [whole, start, unit = ''] = /\{(\d+)\}/.exec(title) ?? /(\d+)([a-z\u4e00-\u9fa5]+)/i.exec(title) ?? []
  return whole === undefined ? null : (step) => title.replace(whole, () => `${Number(start) + step}${unit}`)
}

/** Covers the screen while the app waits. There is only one; the latest request among the most urgent ones has it. */
export class WaitingComp extends FuiComp<WaitingData> {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'WaitingComp'

  private static shown: WaitingComp | null = null
  /** One that loads while another takes its place is dropped when it arrives. */
  private static coming: { source?: string } | null = null

  static show(
    delay?: number,
    title?: string,
    timeout?: number,
    cancleCall?: (() => void) | null,
    increase?: boolean,
    textChangeInterval?: number,
    source?: string,
  ): void {
    const current = WaitingComp.shown ?? WaitingComp.coming
    if (current && priority(source) < priority(current.source)) return
    const data = { delay, title, timeout, cancleCall, increase, textChangeInterval, source }
    if (WaitingComp.shown) WaitingComp.shown.apply(data)
    else WaitingComp.open(data)
  }

  /** With a source, only an overlay that was asked for by it. */
  static hide(source?: string): void {
    const { shown, coming } = WaitingComp
    if (source && source !== (shown ?? coming)?.source) return
    WaitingComp.coming = null
    shown?.dispose()
  }

  static isBusy(): boolean {
    return (WaitingComp.shown ?? WaitingComp.coming) !== null
  }

  private static async open(data: WaitingData): Promise<void> {
    const own = { source: data.source }
    WaitingComp.coming = own
    try {
      const view = await WaitingComp.mountToRoot(true, data)
      if (WaitingComp.coming !== own) view.dispose()
      else if (view.isAlive) WaitingComp.shown = view
    } catch (error) {
      logger.error('WaitingComp: 挂载 WaitingComp 失败', error)
    }
    if (WaitingComp.coming === own) WaitingComp.coming = null
  }

  source: string | undefined
  private readonly ui = this.parts({ txt_tip: UiText, btn_cancle: UiButton })
  private cancleCall: WaitingData['cancleCall']

  protected override registEvents(): void {
    this.ui.btn_cancle.onClick(this.cancel, this)
  }

  protected override onUiLoad(data: WaitingData): void {
    this.sortingOrder = AppConstants.WAITING_SORTING_ORDER
    if (data.delay) this.alpha = 0
    this.apply(data)
  }

  protected override onDispose(): void {
    if (WaitingComp.shown === this) WaitingComp.shown = null
  }

  private apply({ delay, title = '', timeout, cancleCall, increase, textChangeInterval, source }: WaitingData): void {
    this.cancelAllSchedules()
    this.source = source
    this.cancleCall = cancleCall
    this.setPage('c_cancel', title ? 0 : 'wordless')
    if (delay) this.scheduleOnce(delay, this.reveal)
    else this.reveal()
    this.scheduleOnce(timeout || PATIENCE, this.offerCancel)

    const count = increase && textChangeInterval ? countingTitle(title) : null
    this.ui.txt_tip.text = count?.(0) ?? title
    let step = 0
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
    this.dispose()
    this.cancleCall?.()
  }
}
