import { clock } from '../../platform/base/clock'

/**
 * The functions that `CardsModel` needs from the rest of the app. The app sets them in `modelPorts`. The robots of the
 * back end play with the same model, but keep the default functions.
 */
export interface ModelPorts {
  /** The limits for wild cards (`WildBudgets`) from the configuration, not checked yet. */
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
