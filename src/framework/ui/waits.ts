import { WAITING_SOURCE } from '../core/enums'
import { AppEmbedModule } from './app-embed-module'
import { untilScreenChange } from './screen-change'

/** What a wait looks like. Times are in milliseconds. */
export interface WaitOptions {
  /** For how long the wait covers the screen without being visible. */
  delay?: number
  text?: string
  /** Whether the number in `text` counts up, once a second. */
  counts?: boolean
  /** When the player is offered to give the wait up. With 0, that comes after 20 seconds. */
  patience?: number
  onGivenUp?: (() => void) | null
}

let waits = 0

/**
 * Covers the screen, and returns the function that uncovers it. Without `urgent`, the wait ends with the screen at the
 * latest. An urgent wait is shown before all others, outlasts a change of the screen, and replaces the last wait of the
 * same source.
 */
export function beginWait(options: WaitOptions = {}, urgent?: WAITING_SOURCE): () => void {
  const { delay = 0, text = '', counts = false, patience = 0, onGivenUp = null } = options
  const source = urgent ?? `wait-${++waits}`
  AppEmbedModule.instance.showWaiting(delay, text, patience, onGivenUp, counts, counts ? 1000 : 0, source)
  const end = () => AppEmbedModule.instance.hideWaiting(source)
  return urgent ? end : untilScreenChange(end)
}

/**
 * The wait while the player is on his way to another screen. There is only one, so whoever completes the way can end
 * it.
 */
export const wayWait = {
  begin: (options?: WaitOptions): unknown => beginWait(options, WAITING_SOURCE.LOADING),
  end: (): void => AppEmbedModule.instance.hideWaiting(WAITING_SOURCE.LOADING),
}
