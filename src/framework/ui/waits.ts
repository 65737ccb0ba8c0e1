import { WAITING_SOURCE } from '../core/enums'
import { AppEmbedModule } from './app-embed-module'
import { untilScreenChange } from './screen-change'

/** What covers the screen for who waits. Times are milliseconds. */
export interface Sign {
  /** So long it covers the screen without being seen. */
  delay?: number
  text?: string
  /** The number in the text counts up, once a second. */
  counts?: boolean
  /** Until the player is offered to give the wait up. */
  patience?: number
  onGivenUp?: (() => void) | null
}

let waits = 0

/**
 * Gives what takes this sign away, and nobody else's. It goes with its screen at the latest. An urgent one comes before
 * all others, outlasts the screen, and takes the place of the last one of its kind.
 */
export function beginWait(sign: Sign = {}, urgent?: WAITING_SOURCE): () => void {
  const { delay = 0, text = '', counts = false, patience = 0, onGivenUp = null } = sign
  const source = urgent ?? `wait-${++waits}`
  AppEmbedModule.instance.showWaiting(delay, text, patience, onGivenUp, counts, counts ? 1000 : 0, source)
  const end = () => AppEmbedModule.instance.hideWaiting(source)
  return urgent ? end : untilScreenChange(end)
}

/** The player is on his way to another screen. There is one sign for it, whoever leads him, until that screen stands. */
export const wayWait = {
  begin: (sign?: Sign): unknown => beginWait(sign, WAITING_SOURCE.LOADING),
  end: (): void => AppEmbedModule.instance.hideWaiting(WAITING_SOURCE.LOADING),
}
