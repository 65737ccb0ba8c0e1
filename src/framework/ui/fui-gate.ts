import { clock, type TimerId } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { UiBox } from '../../platform/ui/box'
import { ensureUiRoot } from '../../platform/ui/root'
import { logger } from '../core/logger'

export interface GateState {
  /** Whether touches are blocked now. */
  active: boolean
  /** When touches pass again: for how many milliseconds they were blocked. 0 while touches are blocked. */
  heldMs: number
}

/** The sheet that blocks touches lies above all screens, but below the waiting overlay, alerts and toasts. */
const SORTING_ORDER = 9000
const WATCHDOG_MS = 10000

/**
 * Blocks touches on the whole screen from `acquire` to `release`, so that a second tap doesn't open a screen twice.
 * After `WATCHDOG_MS` milliseconds touches pass even without a `release`, so that a fault can't lock the app.
 */
export class FuiGate {
  private static enabled = false
  private static holders = 0
  private static since = 0
  private static watchdog: TimerId = 0
  private static sheet: UiBox | null = null
  private static onChange: (state: GateState) => void = () => {}

  /**
   * Switches the blocking of touches on or off. When the app starts, the blocking is off, and `acquire` does nothing.
   */
  static setEnabled(enabled: boolean): void {
    FuiGate.enabled = enabled
  }

  /** Sets the listener. There is only one listener, so a new one replaces the old one. */
  static onGateStateChange(listener: (state: GateState) => void): void {
    FuiGate.onChange = listener
  }

  /**
   * Blocks touches, and returns true. The caller must then call `release`. While the gate is disabled, does nothing and
   * returns false.
   */
  static acquire(): boolean {
    if (!FuiGate.enabled) return false
    if (++FuiGate.holders === 1) {
      FuiGate.since = clock.now()
      FuiGate.watchdog = clock.setTimeout(FuiGate.force, WATCHDOG_MS)
      FuiGate.report(true, 0)
    }
    guarded('input gate', FuiGate.showSheet)
    return true
  }

  static release(): void {
    if (FuiGate.holders > 0 && --FuiGate.holders === 0) FuiGate.open()
  }

  private static force(): void {
    logger.error('[App-FuiGate] 看门狗超时，强制放行（fail-open）', `heldMs=${clock.now() - FuiGate.since}`)
    FuiGate.holders = 0
    FuiGate.open()
  }

  private static open(): void {
    clock.clearTimeout(FuiGate.watchdog)
    FuiGate.sheet?.removeFromParent()
    FuiGate.report(false, clock.now() - FuiGate.since)
  }

  private static report(active: boolean, heldMs: number): void {
    guarded('input gate', () => FuiGate.onChange({ active, heldMs }))
  }

  /**
   * Covers the screen with an invisible sheet that takes all touches. If a change of the screen has disposed the sheet,
   * makes a new one.
   */
  private static showSheet(): void {
    const root = ensureUiRoot()
    if (!FuiGate.sheet || FuiGate.sheet.isDisposed) {
      FuiGate.sheet = new UiBox()
      FuiGate.sheet.name = 'input_gate'
      FuiGate.sheet.sortingOrder = SORTING_ORDER
      FuiGate.sheet.setSize(root.width, root.height)
      FuiGate.sheet.addRelation(root, 'width', 'height')
    }
    if (!FuiGate.sheet.parent) root.addChild(FuiGate.sheet)
  }
}
