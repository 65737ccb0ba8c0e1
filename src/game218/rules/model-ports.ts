import { clock } from '../../platform/base/clock'

/**
 * The functions that `CardsModel` needs from outside. The app sets its own in `modelPorts`. The robots of the back end,
 * which play with the same model, keep the defaults.
 */
export interface ModelPorts {
  /** The configured `WildBudgets`, unchecked. */
  wildBudgets(): unknown
  reportCrash(code: 'Game218RemoveCardsNoData' | 'Game218RemoveCardsMatchFail'): void
  /** Calls `run` once, after the next update of the frame. */
  afterUpdate(run: () => void): void
  log(text: string): void
}

export const modelPorts: ModelPorts = {
  wildBudgets: () => undefined,
  reportCrash: () => {},
  afterUpdate: (run) => clock.requestFrame(run),
  log: () => {},
}
