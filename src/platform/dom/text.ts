import type { TextRun, TextStyle, Visual } from '../engine/visual'
import { lineHeight, type Measurer, markClauses, TEXT_SIZE, textSize } from '../ui/measure'
import { FONT, letterStyles, restyle } from './styles'

type TextVisual = Extract<Visual, { kind: 'text' }>

/** Text is never shrunk below this share of its size, because smaller text couldn't be read. */
const SMALLEST = 0.55

/** Whether a text that is too wide for its node is shrunk or cut. */
export const mustFit = ({ fit }: TextStyle): boolean => fit === 'shrink' || fit === 'ellipsis'

/**
 * Makes a text with `fit: 'shrink'` small enough for `width`. If the text is too wide even at the share `SMALLEST` of
 * its size, its end is cut off. A text that has room is never cut, although some browsers draw it slightly wider than it
 * was measured.
 */
export function fitted({ runs, style }: TextVisual, width: number): TextVisual {
  const wide = mustFit(style) ? textSize(runs, style).width : 0
  if (wide <= width) return { kind: 'text', runs, style: mustFit(style) ? { ...style, fit: 'run' } : style }
  if (style.fit !== 'shrink' || width <= 0) return { kind: 'text', runs, style }
  const share = Math.max(SMALLEST, width / wide)
  const fit = width / wide < SMALLEST ? 'ellipsis' : style.fit
  const smaller = <T extends { size?: number; letterSpacing?: number }>(it: T): T => ({
    ...it,
    size: it.size && it.size * share,
    letterSpacing: it.letterSpacing && it.letterSpacing * share,
  })
  return { kind: 'text', runs: runs.map(smaller), style: smaller({ size: TEXT_SIZE, ...style, fit }) }
}

const isPlain = (run: TextRun) =>
  !run.color && !run.size && !run.bold && !run.italic && !run.underline && run.link === undefined

/** Writes the runs into an element that already has the styles for `style`. */
export function writeText(element: HTMLElement, runs: readonly TextRun[], style: TextStyle): void {
  if (style.byClause) runs = runs.map((run) => ({ ...run, text: markClauses(run.text) }))
  const whole = runs.length === 1 && isPlain(runs[0]!) && !style.leading && style.fit !== 'ellipsis'
  if (whole || runs.length === 0) {
    const text = runs[0]?.text ?? ''
    const only = element.firstChild
    if (only instanceof Text && !only.nextSibling) only.data = text
    else element.textContent = text
    return
  }
  const lines = document.createElement('p')
  // `leading` belongs only between lines. CSS adds half of it above the first line and below the last one too, and this
  // margin takes both halves away.
  if (style.leading) lines.style.margin = `${-style.leading / 2}px 0`
  for (const run of runs) lines.append(isPlain(run) ? run.text : runElement(run, style))
  element.replaceChildren(lines)
}

function runElement(run: TextRun, style: TextStyle): HTMLElement {
  const element = document.createElement('span')
  const styles = letterStyles(run)
  if (run.size) styles.lineHeight = `${lineHeight({ size: run.size, leading: style.leading })}px`
  else delete styles.fontSize
  restyle(element, {}, styles)
  if (run.link !== undefined) {
    element.dataset.link = run.link
    element.setAttribute('role', 'link')
    element.tabIndex = -1
  }
  element.textContent = run.text
  return element
}

/** Letters are measured only at this type size. Their widths at other sizes are computed from the result. */
const PROBE = 100
/** The most text widths that are kept for each font. Above this number all of them are forgotten, to save memory. */
const REMEMBERED = 5000
/**
 * Chinese punctuation marks. A text is split behind them and the pieces are measured one by one, because a canvas
 * narrows two marks in a row and the page doesn't.
 */
const MARKS = /[‘-”\u3000-\u301f\uff01-\uff60]/g

/** Measures texts in the page's own fonts. */
export function pageMeasurer(): Measurer {
  const context = document.createElement('canvas').getContext('2d')!
  const fonts = new Map<string, Map<string, number>>()
  let current = ''
  return (text, style) => {
    const font = `${style.italic ? 'italic ' : ''}${style.bold ? 700 : 400} ${PROBE}px ${style.font ? `${style.font}, ` : ''}${FONT}`
    let widths = fonts.get(font)
    if (!widths || widths.size > REMEMBERED) {
      widths = new Map()
      fonts.set(font, widths)
    }
    // Measures each digit as "0", because all digits have the same width in the page's fonts. So a number that keeps
    // changing is measured only once.
    const shape = style.font ? text : text.replace(/\d/g, '0')
    let width = widths.get(shape)
    if (width === undefined) {
      if (font !== current) {
        context.font = current = font
        context.textRendering = 'geometricPrecision'
      }
      const pieces = shape.replace(MARKS, '$&\n').split('\n')
      width = pieces.reduce((sum, piece) => sum + context.measureText(piece).width / PROBE, 0)
      widths.set(shape, width)
    }
    return width * (style.size ?? TEXT_SIZE) + (style.letterSpacing ? [...text].length * style.letterSpacing : 0)
  }
}
