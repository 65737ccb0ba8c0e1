import { clock } from '../../platform/base/clock'

/** What the hand model takes from outside. The app fills `modelPorts`; a robot plays with these quiet defaults. */
export interface ModelPorts {
  /** The configured limits of the wild cards that an arrangement may spend on each family. */
  wildBudgets(): unknown
  reportCrash(code: 'Game218RemoveCardsNoData' | 'Game218RemoveCardsMatchFail'): void
  /** Runs once after the next update of the frame. */
  afterUpdate(run: () => void): void
  log(text: string): void
}

export const modelPorts: ModelPorts = {
  wildBudgets: () => undefined,
  reportCrash: () => {},
  afterUpdate: (run) => clock.requestFrame(run),
  log: () => {},
}
