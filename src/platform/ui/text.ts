import type { TextRun, TextStyle } from '../engine/visual'
import { escapeMarkup, readMarkup } from './markup'
import { measureText, TEXT_SIZE, textSize } from './measure'
import { UiObject } from './object'
import { findItem } from './packages'

export type AutoSize = 'none' | 'height' | 'both'

const VARIABLE = /\{([^{}=]+)(?:=([^{}]*))?\}/g

const LINE_BREAK = /\s*[\r\n]+\s*/g

const UNITS = /([\u2e80-\uffff]+)/

export class UiText extends UiObject {
  /** The type size of Chinese characters beside a number. A new value takes effect when the text is next drawn. */
  unitSize: number | undefined
  /** Replaces all colours in the text's markup. A new value takes effect when the text is next drawn. */
  highlight: string | undefined
  private source = ''
  private looks: TextStyle = { size: TEXT_SIZE }
  private marked = false
  private variables: Record<string, string> | null = null
  private auto: AutoSize = 'both'
  private runs: TextRun[] = []
  private hugging: { least: number; most: number; width: number } | null = null

  /** The text as it was set, with its markup and with placeholders for its variables. */
  override get text(): string {
    return this.source
  }
  override set text(value: string) {
    const text = String(value ?? '')
    if (text === this.source) return
    this.source = text
    this.draw()
  }

  /** The text as the player sees it, without markup and with the values of its variables. */
  get shownText(): string {
    return this.runs.map((run) => run.text).join('')
  }

  /** Sets all that a package says about the text, and draws it only once. */
  setUp(text: string, style: TextStyle | undefined, auto: AutoSize, markup = false, template = false): void {
    this.source = text
    if (style) this.looks = style.size === undefined ? { ...style, size: TEXT_SIZE } : style
    this.auto = auto
    this.marked = markup
    if (template) this.variables ??= {}
    this.draw()
  }

  /** Makes the object as wide as its words from now on, but at least `least` pixels and at most its present width. */
  hug(least: number): void {
    this.hugging = { least, most: this.width, width: this.width }
    this.fitSize()
  }

  /** Puts a value in place of {name} or {name=first value}. */
  setVar(name: string, value: string | number): this {
    return this.setVars({ [name]: value })
  }
  setVars(values: Record<string, string | number>): this {
    this.variables ??= {}
    for (const name in values) this.variables[name] = String(values[name])
    this.draw()
    return this
  }
  get isTemplate(): boolean {
    return this.variables !== null
  }

  /** Whether markup such as [color=#rrggbb] is read. Must be off for texts that players can write. */
  get markup(): boolean {
    return this.marked
  }
  set markup(value: boolean) {
    this.marked = value
    this.draw()
  }

  get style(): TextStyle {
    return this.looks
  }
  set style(style: TextStyle) {
    this.looks = style
    this.draw()
  }
  override get color(): string {
    return this.looks.color ?? ''
  }
  override set color(color: string) {
    this.style = { ...this.looks, color }
  }
  get fontSize(): number {
    return this.looks.size ?? TEXT_SIZE
  }
  set fontSize(size: number) {
    this.style = { ...this.looks, size }
  }
  /** A font family, or the address of a font in a package. */
  get font(): string {
    return this.looks.font ?? ''
  }
  set font(font: string) {
    this.style = { ...this.looks, font }
  }
  get letterSpacing(): number {
    return this.looks.letterSpacing ?? 0
  }
  get leading(): number {
    return this.looks.leading ?? 0
  }
  get singleLine(): boolean {
    return this.looks.fit !== 'wrap'
  }
  get autoSize(): AutoSize {
    return this.auto
  }
  set autoSize(value: AutoSize) {
    this.auto = value
    this.draw()
  }

  /** Width of a string in this text's own style. */
  measure(text: string): number {
    return measureText(text, this.written)
  }
  /** The height of the shown text, whatever the object's own height. */
  get textHeight(): number {
    return this.size().height
  }

  /**
   * The style in which the text is drawn. If `font` is the address of a package's font, that font's style replaces the
   * same values in `looks`.
   */
  private get written(): TextStyle {
    const { font, ...own } = this.looks
    if (!font?.startsWith('ui://')) return this.looks
    const item = findItem(font)?.item
    return item?.type === 'font' ? { ...own, ...item.style } : own
  }

  private size() {
    const wraps = this.looks.fit === 'wrap' && this.auto !== 'both'
    return textSize(this.runs, this.written, wraps ? this.width : undefined)
  }

  private draw(): void {
    const { variables, marked, highlight } = this
    const { fit } = this.looks
    const written = variables
      ? this.source.replace(VARIABLE, (_, name: string, first = '') => {
          const value = variables[name]
          return value === undefined ? first : marked ? escapeMarkup(value) : value
        })
      : this.source
    // Text that is cut or shrunk to fit one line must have no line breaks, even if a player's name contains some.
    const text = fit === 'ellipsis' || fit === 'shrink' ? written.replace(LINE_BREAK, ' ') : written
    this.runs = marked ? readMarkup(text) : text ? [{ text }] : []
    if (highlight) this.runs = this.runs.map((run) => (run.color ? { ...run, color: highlight } : run))
    if (this.unitSize) this.runs = withUnits(this.runs, this.unitSize)
    this.visual = { kind: 'text', runs: this.runs, style: this.written }
    this.fitSize()
  }

  private fitSize(): void {
    const { hugging } = this
    if (hugging) {
      hugging.width = Math.min(hugging.most, Math.max(hugging.least, this.size().width))
      this.width = hugging.width
    }
    if (this.auto === 'none') return
    const { width, height } = this.size()
    this.setSize(this.auto === 'both' ? width : this.width, height)
  }

  protected override onResized(oldWidth: number, oldHeight: number): void {
    super.onResized(oldWidth, oldHeight)
    const { hugging } = this
    // If something else, such as a relation, has stretched this text, the limit for its width grows by as much.
    const stretched = hugging ? this.width - hugging.width : 0
    if (hugging) hugging.most += stretched
    if (stretched || (this.auto === 'height' && this.width !== oldWidth)) this.fitSize()
  }
}

const withUnits = (runs: TextRun[], size: number): TextRun[] =>
  runs.flatMap((run) =>
    run.text.split(UNITS).flatMap((text, i) => (text ? { ...run, text, ...(i % 2 ? { size, bold: true } : {}) } : [])),
  )
