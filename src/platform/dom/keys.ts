import { STAGE_EVENT, stage } from '../engine/stage'
import { bringIntoSight, isInReach } from '../ui/reach'
import { nodeOf } from './owners'

/** Matches all elements that can be pressed. */
export const PRESSED = '[role]'
export const FIELDS = 'input, textarea'

/**
 * Whether a key belongs to the player's input method, which puts a word together. In Safari the key that ends the word
 * is recognised only by its code, 229.
 */
export const isOfInputMethod = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229

export function canBeUsed(element: Element): boolean {
  const node = nodeOf(element)
  return !!node && isInReach(node)
}

/**
 * Gives the focus to the next element that a touch could reach, so that Tab stays inside the topmost modal window.
 * False if there is no such element.
 */
function moveFocus(page: HTMLElement, isBack: boolean): boolean {
  const all = [...page.querySelectorAll<HTMLElement>(`${PRESSED}, ${FIELDS}, iframe`)]
  if (isBack) all.reverse()
  const after = all.findIndex((each) => each.matches(':focus')) + 1
  const next = [...all.slice(after), ...all.slice(0, after)].find(canBeUsed)
  const node = next && nodeOf(next)
  if (!node) return false
  bringIntoSight(node)
  next.focus({ preventScroll: true })
  return true
}

/**
 * Handles the keys. Tab moves the focus, and Enter and Space press the focused element. All other keys that are pressed
 * outside text fields go to the app.
 */
export function runKeys(page: HTMLElement, signal: AbortSignal): void {
  const onKey = (event: KeyboardEvent) => {
    if (isOfInputMethod(event)) return
    const { key, target, repeat } = event
    const focused = target instanceof HTMLElement && page.contains(target) ? target : null
    if (key === 'Tab') {
      if (moveFocus(page, event.shiftKey)) event.preventDefault()
    } else if ((key === 'Enter' || key === ' ') && focused?.matches(PRESSED)) {
      event.preventDefault()
      if (!repeat) focused.click()
    } else if (!repeat && !focused?.matches(FIELDS)) stage.emit(STAGE_EVENT.key, key)
  }
  window.addEventListener('keydown', onKey, { signal })
}
