import type { TextStyle } from '../../src/platform/engine/visual'
import type { ListDef, PartDef } from '../../src/platform/ui/package'
import { icon } from './art'
import {
  around,
  box,
  type Children,
  component,
  list,
  type PartOptions,
  part,
  placed,
  type Spot,
  stretched,
  text,
  widthOf,
} from './build'
import { chosenFace, knob, look } from './looks'
import { dot } from './marks'
import { color, motion, radius, type } from './tokens'

interface TabLook {
  w: number
  h?: number
  size?: number
  /** Where the title may begin, if there is a picture before it. */
  left?: number
  /** The name of a red dot in the tab's corner. The dot is hidden at first. */
  dot?: string
  children?: Children
}

/** If a tab is narrower than this, its dot stands on the corner, because inside the tab it would touch the title. */
const NARROW = 120

/** One tab, which is ivory when it is chosen. For lists, and for `tabs`. */
export function tabFace(title: string, { w, h = 52, size = type.value, left = 8, dot: dotName, children }: TabLook) {
  const style = (chosen: boolean): TextStyle => ({
    size,
    align: 'center',
    valign: 'middle',
    fit: 'shrink',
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
        x: left,
        w: w - left - 8,
        h,
        ...style(false),
        on: { button: { selected: { style: style(true) } } },
        relations: stretched,
      }),
      dotName &&
        dot(dotName, {
          ...(w < NARROW ? { x: w - 14, y: 0 } : { x: w - 23, y: 9 }),
          visible: false,
          relations: [{ sides: ['right-right'] }],
        }),
      children,
    ],
  })
}

/** One entry of a long menu at the dark side of a window. It is lit when it is chosen. */
export const menuFace = (title: string, { w, h = 64, size = 22, dot: dotName, children }: TabLook) =>
  component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'selected'] },
    button: { mode: 'radio' },
    children: [
      box({ ...look.rowLit, radius: radius.tab, w, h, pages: { button: ['selected'] } }),
      text('title', {
        text: title,
        x: 20,
        w: w - 54,
        h,
        size,
        color: color.unchosen,
        on: { button: { selected: { style: { size, bold: true, valign: 'middle', fit: 'shrink' } } } },
      }),
      dotName && dot(dotName, { x: w - 30, y: h / 2 - 8, visible: false }),
      children,
    ],
  })

interface TabsOptions extends Omit<Spot, 'pages'>, Pick<TabLook, 'dot'> {
  x: number
  y: number
  w: number
  h?: number
  size?: number
  /** Whether the tabs stand below each other. */
  upright?: boolean
  /** The parent's controller, whose pages the tabs choose. */
  controller: string
  /** The controller's pages in the order of the tabs. Without names they are "0", "1" and so on. */
  pages?: string[]
  /** The pages of other controllers on which the tabs show. */
  shown?: Spot['pages']
}

/** Tabs on a dark background, as buttons of the given names: `tabs({ btn_bean: '金币', btn_z: 'Z币' }, { ... })`. */
export function tabs(titles: Record<string, string>, options: TabsOptions): Children {
  const { x, y, w, upright = false, size = upright ? 26 : type.value, controller, pages } = options
  const names = Object.keys(titles)
  const [padding, gap] = [5, 4]
  const { h = upright ? 72 * names.length - gap + 2 * padding : 62 } = options
  const share = (room: number) => (room - 2 * padding - gap * (names.length - 1)) / names.length
  const one = upright ? { w: w - 2 * padding, h: share(h) } : { w: share(w), h: h - 2 * padding }
  return placed({ pages: options.shown, group: options.group, relations: options.relations }, [
    box({ ...look.trough, x, y, w, h }),
    names.map((name, i) =>
      part(name, tabFace(titles[name]!, { ...one, size, dot: options.dot }), {
        x: x + padding + (upright ? 0 : i * (one.w + gap)),
        y: y + padding + (upright ? i * (one.h + gap) : 0),
        turns: { controller, page: pages?.[i] ?? String(i) },
      }),
    ),
  ])
}

/**
 * Upright tabs that code fills in: a list with room for `rows` tabs. The background behind them is as high as the list.
 */
export function tabList(
  name: string,
  {
    x,
    y,
    w,
    rows,
    dot,
    ...more
  }: Omit<ListDef, 'kind' | 'name' | 'h'> & { x: number; y: number; w: number; rows: number; dot?: string },
): Children {
  const h = 72 * rows - 4
  const item = tabFace('', { w: w - 10, h: 68, size: 26, dot })
  return [
    box({ ...look.trough, x, y, w, h: h + 10, ...around(name) }),
    list(name, { x: x + 5, y: y + 5, w: w - 10, h, gap: 4, item, choice: true, scroll: 'vertical', ...more }),
  ]
}

/** A switch, 92 × 48 pixels. Its knob, a moon, glides to the right when it is switched on. */
export const toggle = (name: string, { label, ...place }: PartOptions & { label: string }): PartDef => {
  const on = { fill: 'linear-gradient(180deg,#2F8A7E,#1F6A60)', radius: radius.pill, shadow: look.groove.shadow }
  return part(
    name,
    component(92, 48, {
      as: 'button',
      controllers: { button: ['up', 'selected'] },
      button: { mode: 'check', label },
      children: [
        box({ ...look.groove, y: 4, w: 92, h: 40, on: { button: { selected: { style: on } } } }),
        box({
          ...knob,
          fill: 'linear-gradient(180deg,#8FA39C,#5F7772)',
          x: 2,
          y: 4,
          w: 40,
          h: 40,
          on: { button: { selected: { x: 50, style: knob } } },
          glide: motion.select,
        }),
      ],
    }),
    place,
  )
}

/**
 * A box to tick. A tap on its words ticks it, too. `w` makes room for words that code sets. Without words it needs a
 * `label` for assistive tools.
 */
export function tick(
  name: string,
  title = '',
  {
    size = type.body,
    mode = 'check',
    label,
    color: ink,
    ...place
  }: PartOptions & { size?: number; mode?: 'check' | 'radio'; label?: string; color?: string } = {},
): PartDef {
  const side = 34
  const { w = title ? side + 12 + widthOf(title, size) : side } = place
  return part(
    name,
    component(w, side, {
      as: 'button',
      controllers: { button: ['up', 'selected'] },
      button: { mode, ...(label && { label }) },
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
        text('title', { text: title, x: side + 12, w: Math.max(0, w - side - 12), h: side, size, color: ink }),
      ],
    }),
    place,
  )
}
