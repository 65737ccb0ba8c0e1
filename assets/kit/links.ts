import type { ComponentDef, PartDef } from '../../src/platform/ui/package'
import { box, type Children, component, type PartOptions, part, text, widthOf } from './build'
import { color, motion, type } from './tokens'

/** Makes a small button easier to press: it also reacts to touches up to `by` pixels beside it. */
export function roomy(button: PartDef, by = 40): PartDef {
  const src = button.src as ComponentDef
  const area = box({ name: 'area', x: -by, y: -by, w: src.w + 2 * by, h: src.h + 2 * by })
  return { ...button, src: { ...src, children: [area, ...src.children] } }
}

/** How words and line icons show that they are pressed. */
export const pressed = { on: { button: { down: { alpha: 0.55 } } }, glide: motion.press }

/** Words that can be pressed. The button is as wide as its words. */
export const link = (
  name: string,
  words: string,
  { bold = false, size = type.body, by = 8, ...place }: PartOptions & { bold?: boolean; size?: number; by?: number },
): PartDef => {
  const w = widthOf(words, size)
  return roomy(
    part(
      name,
      component(w, 30, {
        as: 'button',
        controllers: { button: ['up', 'down'] },
        children: [text('title', { text: words, w, h: 30, size, bold, align: 'center', ...pressed })],
      }),
      place,
    ),
    by,
  )
}

/** Running text with links in it. A link is a pair of its name and its words. */
export function linkedText(lines: (string | [name: string, words: string])[][], more: PartOptions = {}): Children {
  return lines.map((line, row) => {
    let x = more.x ?? 0
    const y = (more.y ?? 0) + row * 30
    return line.map((piece) => {
      const at = { ...more, x, y }
      const words = typeof piece === 'string' ? piece : piece[1]
      x += widthOf(words, type.body)
      return typeof piece === 'string'
        ? text('', { text: words, h: 30, size: type.body, color: color.second, ...at, touchable: false })
        : link(piece[0], words, { bold: true, by: 4, ...at })
    })
  })
}
