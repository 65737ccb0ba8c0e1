import type { Node } from '../engine/node'
import type { Visual } from '../engine/visual'
import { focusedNode, hitTest, setFocus, submitted, touchedAt, typed, watchFocus } from '../ui/input'
import { isOfInputMethod } from './keys'
import { owners } from './owners'
import { momentOf, type PagePlace, placesOn } from './place'

type InputVisual = Extract<Visual, { kind: 'input' }>
type Field = HTMLInputElement | HTMLTextAreaElement

const fields = new WeakMap<Node, Field>()
/** The field in which the player's input method is still putting a word together. */
let composing: Field | null = null

const isField = (target: unknown): target is Field =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

export function createField(node: Node, visual: InputVisual): Field {
  const field = document.createElement(visual.multiline ? 'textarea' : 'input')
  owners.set(field, node)
  fields.set(node, field)
  return field
}

/** The kind of saved text that the browser may fill in, judged by the field's prompt. */
function filledWith({ password, prompt, keyboard }: InputVisual): AutoFill {
  // A password that not everybody has is that of a gift card. Browsers mustn't take it for the player's own, and they
  // ignore "off" on such a field.
  if (password && /可不填/.test(prompt)) return 'one-time-code'
  if (password) return /新|设置|再次|确认/.test(prompt) ? 'new-password' : 'current-password'
  if (/验证码/.test(prompt)) return 'one-time-code'
  if (keyboard === 'tel' || /手机|[账帐]号/.test(prompt)) return 'username'
  return 'off'
}

export function updateField(field: Field, visual: InputVisual): void {
  if (field instanceof HTMLInputElement) field.type = visual.password ? 'password' : 'text'
  field.inputMode = visual.keyboard === 'number' ? 'numeric' : visual.keyboard
  field.placeholder = visual.prompt
  field.autocomplete = filledWith(visual)
  showText(field, visual.text)
}

/**
 * Shows a text in the field. The caret keeps its distance from the text's end, so that it doesn't move when the app
 * refuses a character that the player has typed.
 */
function showText(field: Field, text: string): void {
  if (field === composing || field.value === text) return
  const fromEnd = field.value.length - (field.selectionEnd ?? 0)
  field.value = text
  if (field === document.activeElement) {
    const caret = Math.max(0, text.length - fromEnd)
    field.setSelectionRange(caret, caret)
  }
}

/**
 * Passes typed text to the UI runtime, and keeps the browser's focus and the UI runtime's focus on the same field. Ends
 * when `signal` aborts.
 */
export function runFields(stage: HTMLElement, signal: AbortSignal): void {
  /** The field that the last touch has hit; null if another node covers the field at that place. */
  let reached: Node | null = null

  const ownerOf = (event: Event) => (isField(event.target) ? owners.get(event.target) : undefined)

  const report = (event: Event) => {
    const node = ownerOf(event)
    if (!node || composing) return
    const field = event.target as Field
    typed(node, field.value)
    if (node.visual?.kind === 'input') showText(field, node.visual.text)
  }

  // Browsers report a touch on a field even where another node covers the field. So `touchedAt` decides which node was
  // touched.
  const press = (event: Event, place: PagePlace | undefined) => {
    const node = ownerOf(event)
    reached = null
    if (!node || !place) return
    const { x, y } = placesOn(stage)(place)
    if (touchedAt(x, y, momentOf(event)) === node) reached = node
    else event.preventDefault()
  }

  const isOpen = (node: Node) => {
    const { x, y } = node.localToGlobal(node.width / 2, node.height / 2)
    return node === reached || node === focusedNode() || hitTest(x, y) === node
  }

  const listen = <K extends keyof HTMLElementEventMap>(name: K, run: (event: HTMLElementEventMap[K]) => void) =>
    stage.addEventListener(name, run, { signal, passive: false })

  listen('mousedown', (event) => press(event, event))
  listen('touchstart', (event) => press(event, event.changedTouches[0]))
  listen('input', report)
  listen('change', report)
  listen('compositionstart', (event) => {
    composing = event.target as Field
  })
  listen('compositionend', (event) => {
    composing = null
    report(event)
  })
  listen('keydown', (event) => {
    const node = ownerOf(event)
    const isEnter = event.key === 'Enter' && !isOfInputMethod(event)
    if (node && isEnter && event.target instanceof HTMLInputElement) submitted(node)
  })
  listen('focusin', (event) => {
    const node = ownerOf(event)
    if (!node) return
    if (isOpen(node)) setFocus(node)
    else (event.target as Field).blur()
  })
  listen('focusout', (event) => {
    if (composing === event.target) composing = null
    if (ownerOf(event) === focusedNode()) setFocus(null)
    // Removes the caret. Otherwise the browser would search for the caret of a removed field in every frame in which
    // something moves, which takes time.
    if (!event.relatedTarget && event.target !== document.activeElement) getSelection()?.removeAllRanges()
    // Moves the page back, because phones push it up to make room for the keyboard.
    window.scrollTo(0, 0)
  })

  watchFocus((node) => {
    const field = node && fields.get(node)
    if (field?.isConnected) field.focus({ preventScroll: true })
    else if (isField(document.activeElement) && stage.contains(document.activeElement)) document.activeElement.blur()
  })
  signal.addEventListener('abort', () => watchFocus(null))
}

/**
 * Gives the browser's focus to the field that has the app's focus. This is needed if the field had no element on the
 * page yet when code gave it the focus.
 */
export function bringFocus(): void {
  const node = focusedNode()
  const field = node && fields.get(node)
  if (field && field !== document.activeElement && document.hasFocus()) field.focus({ preventScroll: true })
}
