import { clock } from '../../platform/base/clock'

/** What `CardsModel` needs from the app, which fills `modelPorts`. The back end's robots use the defaults below. */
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
