import type { TextStyle } from '../../src/platform/engine/visual'
import type { PartDef } from '../../src/platform/ui/package'
import { icon } from './art'
import { box, type Children, component, type PartOptions, part, stretched, text, widthOf } from './build'
import { chosenFace, look } from './looks'
import { color, radius, type } from './tokens'

/** One of several: ivory when it is chosen. For lists, and for `tabs`. */
export function tabFace(title: string, { w, h = 52, size = type.value }: { w: number; h?: number; size?: number }) {
  const style = (chosen: boolean): TextStyle => ({
    size,
    align: 'center',
    valign: 'middle',
    bold: chosen,
    color: chosen ? color.ink : color.unchosen,
  })
  return component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'selected'] },
    button: { mode: 'radio' },
    children: [
      box({ w, h, ...chosenFace, radius: radius.tab, pages: { button: ['selected'] }, relations: stretched }),
      text('title', {
        text: title,
        w,
        h,
        ...style(false),
        on: { button: { selected: { style: style(true) } } },
        relations: stretched,
      }),
    ],
  })
}

interface TabsOptions {
  x: number
  y: number
  w: number
  h?: number
  size?: number
  /** Below each other. */
  upright?: boolean
  /** The controller of the parent that the tabs turn. */
  controller: string
  /** Its pages in the order of the tabs; "0", "1" and so on when they are not named. */
  pages?: string[]
}

/** Tabs in a dark trough, as buttons of the given names: `tabs({ btn_bean: '金币', btn_z: 'Z币' }, { ... })`. */
export function tabs(titles: Record<string, string>, options: TabsOptions): Children {
  const { x, y, w, upright = false, size = upright ? 26 : type.value, controller, pages } = options
  const names = Object.keys(titles)
  const [padding, gap] = [5, 4]
  const { h = upright ? 72 * names.length - gap + 2 * padding : 62 } = options
  const share = (room: number) => (room - 2 * padding - gap * (names.length - 1)) / names.length
  const one = upright ? { w: w - 2 * padding, h: share(h) } : { w: share(w), h: h - 2 * padding }
  return [
    box({ ...look.trough, x, y, w, h }),
    names.map((name, i) =>
      part(name, tabFace(titles[name]!, { ...one, size }), {
        x: x + padding + (upright ? 0 : i * (one.w + gap)),
        y: y + padding + (upright ? i * (one.h + gap) : 0),
        turns: { controller, page: pages?.[i] ?? String(i) },
      }),
    ),
  ]
}

/** A box to tick with a word beside it. */
export function tick(
  name: string,
  title = '',
  { size = type.body, selected, ...place }: PartOptions & { size?: number } = {},
): PartDef {
  const side = 34
  const w = title ? side + 12 + widthOf(title, size) : side
  return part(
    name,
    component(w, side, {
      as: 'button',
      controllers: { button: ['up', 'selected'] },
      button: { mode: 'check' },
      children: [
        box({
          w: side,
          h: side,
          fill: 'rgba(5,10,11,.6)',
          radius: radius.tick,
          line: '2px solid rgba(248,238,214,.42)',
          pages: { button: ['up'] },
        }),
        box({ w: side, h: side, ...chosenFace, radius: radius.tick, pages: { button: ['selected'] } }),
        icon('check-bold', { x: 5, y: 5, size: 24, color: color.ink, pages: { button: ['selected'] } }),
        text('title', { text: title, x: side + 12, w: w - side, h: side, size }),
      ],
    }),
    { ...place, selected },
  )
}
