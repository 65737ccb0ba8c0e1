import type { TextRun } from '../engine/visual'

const MARK = /\\\[|\[(\/?)(color|size|url|b|i|u)(?:=([^\]]*))?\]/g

type Style = Omit<TextRun, 'text'>

const STYLES: Record<string, (value: string) => Style> = {
  color: (color) => ({ color }),
  size: (size) => (Number(size) > 0 ? { size: Number(size) } : {}),
  url: (link) => ({ link }),
  b: () => ({ bold: true }),
  i: () => ({ italic: true }),
  u: () => ({ underline: true }),
}

/** Reads [color=#rrggbb], [size=n], [url=x], [b], [i] and [u]; every other bracket is text. */
export function readMarkup(text: string): TextRun[] {
  const runs: TextRun[] = []
  const open: { tag: string; style: Style }[] = []
  let at = 0
  let plain = ''
  const flush = () => {
    if (plain) runs.push(Object.assign({ text: plain }, ...open.map((each) => each.style)))
    plain = ''
  }
  for (const match of text.matchAll(MARK)) {
    const [whole, slash, tag, value = ''] = match
    plain += text.slice(at, match.index)
    at = match.index + whole.length
    if (!tag) {
      plain += '['
      continue
    }
    flush()
    const last = open.findLastIndex((each) => each.tag === tag)
    if (!slash) open.push({ tag, style: STYLES[tag]!(value) })
    else if (last >= 0) open.splice(last, 1)
  }
  plain += text.slice(at)
  flush()
  return runs
}

/** Escapes the brackets of a text, such as a player's name, so that they aren't read as markup. */
export const escapeMarkup = (text: string): string => text.replaceAll('[', '\\[')
