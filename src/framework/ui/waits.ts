import { WAITING_SOURCE } from '../core/enums'
import { AppEmbedModule } from './app-embed-module'
import { untilScreenChange } from './screen-change'

/** How the overlay that covers the screen during a wait looks and behaves. Times are in milliseconds. */
export interface WaitOptions {
  /** How long the overlay blocks touches before it becomes visible. */
  delay?: number
  text?: string
  /** Whether the number in `text` counts up, once a second. */
  counts?: boolean
  /** Milliseconds until the player can cancel the wait. 0 means 20 seconds. */
  patience?: number
  onGivenUp?: (() => void) | null
}

let waits = 0

/**
 * Covers the screen with a waiting overlay, and returns the function that ends the wait. An ordinary wait also ends
 * when the player goes to another screen, but an urgent wait goes on. An urgent wait replaces an earlier wait of the
 * same source. If several waits run at once, the overlay shows the latest urgent wait or, without one, the latest wait.
 */
export function beginWait(options: WaitOptions = {}, urgent?: WAITING_SOURCE): () => void {
  const { delay = 0, text = '', counts = false, patience = 0, onGivenUp = null } = options
  const source = urgent ?? `wait-${++waits}`
  AppEmbedModule.instance.showWaiting(delay, text, patience, onGivenUp, counts, counts ? 1000 : 0, source)
  const end = () => AppEmbedModule.instance.hideWaiting(source)
  return urgent ? end : untilScreenChange(end)
}

/** The wait while the player is on his way to another screen. There is only one such wait, so any code can end it. */
export const wayWait = {
  begin: (options?: WaitOptions): unknown => beginWait(options, WAITING_SOURCE.LOADING),
  end: (): void => AppEmbedModule.instance.hideWaiting(WAITING_SOURCE.LOADING),
}
