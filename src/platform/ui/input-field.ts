import type { TextStyle, Visual } from '../engine/visual'
import { focusedNode, setFocus } from './focus'
import { TEXT_SIZE } from './measure'
import { UiObject } from './object'
import type { InputDef } from './package'

type InputVisual = Extract<Visual, { kind: 'input' }>

/** A text field. Sends 'changed' when the player changes the text, and 'submit' when he presses the enter key. */
export class UiInput extends UiObject {
  /** Characters that may be typed, as a character class: "0-9". */
  restrict = ''

  constructor() {
    super()
    this.opaque = true
    this.visual = {
      kind: 'input',
      text: '',
      prompt: '',
      style: { size: TEXT_SIZE },
      password: false,
      multiline: false,
      maxLength: 0,
      keyboard: 'text',
    }
  }

  private get field(): InputVisual {
    return this.visual as InputVisual
  }
  private set(values: Partial<InputVisual>): void {
    this.visual = { ...this.field, ...values }
  }

  setUp(def: InputDef): void {
    const { text = '', prompt = '', password = false, multiline = false, maxLength = 0, keyboard = 'text' } = def
    this.restrict = def.restrict ?? ''
    this.set({ text, prompt, password, multiline, maxLength, keyboard, style: { size: TEXT_SIZE, ...def.style } })
    if (def.focus) {
      const show = (visible: boolean) => () => {
        const sibling = this.parent?.getChild(def.focus!)
        if (sibling) sibling.visible = visible
      }
      this.on('focusIn', show(true))
      this.on('focusOut', show(false))
    }
    this.access = { role: 'textbox', name: prompt || def.name || '' }
  }

  override get text(): string {
    return this.field.text
  }
  override set text(text: string) {
    if (text !== this.field.text) this.set({ text })
  }
  get prompt(): string {
    return this.field.prompt
  }
  set prompt(prompt: string) {
    this.set({ prompt })
  }
  get password(): boolean {
    return this.field.password
  }
  set password(password: boolean) {
    this.set({ password })
  }
  /** The largest number of characters; 0 for no limit. */
  get maxLength(): number {
    return this.field.maxLength
  }
  set maxLength(maxLength: number) {
    this.set({ maxLength })
  }
  get style(): TextStyle {
    return this.field.style
  }
  set style(style: TextStyle) {
    this.set({ style })
  }
  override get color(): string {
    return this.field.style.color ?? ''
  }
  override set color(color: string) {
    this.set({ style: { ...this.field.style, color } })
  }

  /**
   * Called with the field's text after the player has changed it. Removes the characters that the field doesn't allow.
   * Full-width characters, which Chinese input methods can write, count as ordinary ones.
   */
  typed(raw: string): void {
    const { maxLength, text: before } = this.field
    let text = this.restrict ? raw.normalize('NFKC').replace(new RegExp(`[^${this.restrict}]`, 'gu'), '') : raw
    if (maxLength > 0) text = shortened(text, maxLength, before)
    if (text !== before || text !== raw) this.set({ text })
    if (text !== before) this.emit('changed', this)
  }

  get focused(): boolean {
    return focusedNode() === this
  }
  focus(): void {
    setFocus(this)
  }
  blur(): void {
    if (this.focused) setFocus(null)
  }

  protected override onDisposed(): void {
    this.blur()
    super.onDisposed()
  }
}

/**
 * Shortens a text to `maxLength` as browsers do. Drops the last of the newly typed characters, and keeps the text
 * behind them.
 */
function shortened(text: string, maxLength: number, before: string): string {
  const [now, old] = [[...text], [...before]]
  const excess = now.length - maxLength
  if (excess <= 0) return text
  let behind = 0
  while (behind < Math.min(old.length, maxLength) && old.at(-1 - behind) === now.at(-1 - behind)) behind++
  now.splice(maxLength - behind, excess)
  return now.join('')
}
