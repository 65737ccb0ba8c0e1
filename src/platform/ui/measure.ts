import type { Size } from '../base/geometry'
import type { TextRun, TextStyle } from '../engine/visual'

/** The type size of texts whose style sets no size. */
export const TEXT_SIZE = 20

/** Natural height of a line, as a share of the type size. */
const LINE = 1.35

export type Measurer = (text: string, style: TextStyle) => number

/**
 * Estimates the width of a text if the app runs without a page, as in tests. A Chinese character counts as wide as the
 * type size, any other character as half as wide.
 */
const fixedWidth: Measurer = (text, style) => {
  let units = 0
  for (const char of text) units += char.codePointAt(0)! > 0x2e7f ? 1 : 0.5
  return units * (style.size ?? TEXT_SIZE) + text.length * (style.letterSpacing ?? 0)
}

let measurer = fixedWidth

/** Sets the function that measures texts. The page sets one that uses its own fonts. Null brings back `fixedWidth`. */
export function useMeasurer(next: Measurer | null): void {
  measurer = next ?? fixedWidth
}

/** Width of a text in one line. */
export const measureText = (text: string, style: TextStyle): number => (text ? measurer(text, style) : 0)

/** The distance from one line to the next. */
export const lineHeight = (style: TextStyle): number => (style.size ?? TEXT_SIZE) * LINE + (style.leading ?? 0)

/** The room that a text takes when lines break at the given width. */
export function textSize(runs: readonly TextRun[], style: TextStyle, room = Number.POSITIVE_INFINITY): Size {
  const plain = lineHeight(style)
  // A clause may consist of several runs. So the runs are joined.
  const texts = style.byClause ? [{ text: runs.map(({ text }) => text).join('') }] : runs
  let width = 0
  let height = 0
  let line = 0
  let high = plain
  const feed = () => {
    width = Math.max(width, line)
    height += high
    line = 0
    high = plain
  }
  for (const run of texts) {
    const own = run.size || run.bold ? { ...style, size: run.size ?? style.size, bold: run.bold ?? style.bold } : style
    run.text.split('\n').forEach((part, index) => {
      if (index > 0) feed()
      high = Math.max(high, lineHeight(own))
      const whole = measureText(part, own)
      if (line + whole <= room) {
        line += whole
        return
      }
      const next = () => {
        feed()
        high = Math.max(high, lineHeight(own))
      }
      const add = (piece: string) => {
        if (line > 0 && line + measureText(piece.trimEnd(), own) > room) next()
        line += measureText(piece, own)
      }
      const words = style.byClause ? markClauses(part).split(GAP) : part.match(BREAKS)
      for (const word of words ?? []) {
        if (measureText(word.trimEnd(), own) <= room) add(word)
        else {
          // A word that is too long for any line begins a new one and is broken between any two characters.
          if (line > 0) next()
          for (const char of word) add(char)
        }
      }
    })
  }
  feed()
  return { width: Math.ceil(Math.min(width, room)), height: Math.ceil(height - (style.leading ?? 0)) }
}

/**
 * The pieces of a text between which lines may break: words, and single Chinese characters with the
 * punctuation that can't begin or end a line.
 */
const BREAKS =
  /[（《「『【“‘]*(?:[\u2e80-\uffff]|[^\s\u2e80-\uffff（《「『【“‘]+)[，。、；：！？…）》」』】”’%]*\s*|\s+|[（《「『【“‘]+/g

/** The end of a clause, with its punctuation. */
const CLAUSE_END = /[，。、；：！？…）》」』】”’\s]+|(?=[（《「『【“‘])/g

/** A space without width. */
const GAP = '\u200b'

/** Puts a `GAP` behind each clause of a text with `byClause`. Some browsers break the lines of such texts only there. */
export const markClauses = (text: string): string => text.replace(CLAUSE_END, `$&${GAP}`)
