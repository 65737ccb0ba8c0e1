import type { ComponentDef } from '../../src/platform/ui/package'
import { icon } from './art'
import {
  box,
  type Children,
  type ComponentOptions,
  component,
  type Place,
  part,
  picture,
  placed,
  type Spot,
  stretched,
  text,
} from './build'
import { look } from './looks'
import { color, motion, radius, screen, type } from './tokens'

/**
 * The background of a window: dark brown, with a line along its edge. A tap on it doesn't reach the mask behind the
 * window.
 */
export const plate = (place: { name?: string; x?: number; y?: number; w: number; h: number }): Children => [
  box({ ...look.window, touchable: true, ...place }),
  box({
    ...look.notched,
    x: (place.x ?? 0) + 9,
    y: (place.y ?? 0) + 9,
    w: place.w - 18,
    h: place.h - 18,
    group: place.name,
  }),
]

/** The title of a window, with a line of mountains under it. `ink` makes both dark, for paper. */
export const heading = (
  words: string,
  { x = 0, y = 0, w, name = 'title', ink = false }: { x?: number; y?: number; w: number; name?: string; ink?: boolean },
): Children => [
  text(name, {
    text: words,
    x: x + 61.5,
    y: y + 15,
    w: w - 120,
    h: 52,
    size: type.window,
    bold: true,
    align: 'center',
    letterSpacing: 3,
    color: ink ? color.ink : undefined,
  }),
  picture('kit/art/ridge-line.svg', {
    x: x + 60,
    y: y + 62,
    w: w - 120,
    h: 18,
    fit: 'none',
    color: ink ? 'rgba(160,126,66,.55)' : 'rgba(243,221,176,.5)',
  }),
]

/** A sheet for letters and notices, with pale hills at its foot. */
export function paper({ w, h, ...spot }: Spot & { w: number; h: number }): Children {
  const hills = Math.round(Math.min(h / 2, (w * 190) / 960))
  const foot = `0 0 ${radius.tab}px ${radius.tab}px`
  return placed(spot, [
    box({ ...look.paper, w, h }),
    picture('kit/art/scene/paper-hills.svg', { y: h - hills, w, h: hills, fit: 'cover', radius: foot }),
  ])
}

/** Places in a `dialog(tabbed.w, tabbed.h)` with upright tabs. */
export const tabbed = {
  w: 1136,
  h: 600,
  tabs: { x: 36, y: 104, w: 172, upright: true },
  page: { x: 232, y: 104, w: 868, h: 456 },
} as const

export function closeButton(name: string, place: { x: number; y: number }) {
  const face = { fill: 'linear-gradient(180deg,#49332A,#2A1B16)', radius: 26 }
  const shadow = 'inset 0 1px rgba(255,232,196,.47),0 0 0 3px #0C0807'
  return part(
    name,
    component(52, 52, {
      as: 'button',
      button: { label: '关闭' },
      controllers: { button: ['up', 'down'] },
      children: [
        box({ w: 52, h: 52, ...face, shadow, on: { button: { down: { scale: 0.94 } } }, pivot: [0.5, 0.5] }),
        icon('close-bold', { x: 13, y: 13, size: 26 }),
      ],
    }),
    place,
  )
}

export interface DialogOptions extends ComponentOptions {
  title?: string
  /** The name of the round button over the corner; false for a window without one. */
  close?: string | false
}

/** A window: `dialog(620, 380, { title: '提示', children: [...] })`. Texts begin at y 96, 40 from the sides. */
export const dialog = (
  w: number,
  h: number,
  { title = '', close = 'btn_close', children, ...rest }: DialogOptions = {},
): ComponentDef =>
  component(w, h, {
    opaque: true,
    ...rest,
    children: [
      plate({ name: 'plate', w, h }),
      title && heading(title, { w }),
      children,
      close && closeButton(close, { x: w - 38, y: -14 }),
    ],
  })

/** Darkens and covers everything behind it. The name is for code that listens to taps on it. */
export const veil = (name = 'veil') => box({ ...look.veil, name, w: screen.w, h: screen.h, relations: stretched })

/** A row of a list. A hairline divides it from the next one. */
export const row = (w: number, { h = 72, children, ...rest }: ComponentOptions & { h?: number } = {}): ComponentDef =>
  component(w, h, {
    opaque: true,
    ...rest,
    children: [children, box({ ...look.row, y: h - 1, w, h: 1 })],
  })

/** A short message in an ivory pill, which takes the width of its text: the child "title". */
export const toast = (): ComponentDef =>
  component(800, 60, {
    children: [
      box({
        ...look.notice,
        radius: 30,
        x: 400,
        y: 30,
        w: 60,
        h: 60,
        pivot: [0.5, 0.5, true],
        relations: [{ to: 'title', sides: ['width', 'height', 'center-center', 'middle-middle'] }],
      }),
      text('title', {
        x: 400,
        y: 30,
        pivot: [0.5, 0.5, true],
        size: type.value,
        bold: true,
        align: 'center',
        color: color.ink,
      }),
    ],
    transitions: {
      show: {
        steps: [{ from: { alpha: 0, scale: 0.92 }, to: { alpha: 1, scale: 1 }, for: motion.windowIn, ease: 'backOut' }],
      },
    },
  })

/** The rabbit on the moon with a turning ring, 160 wide and high. */
export const spinner: ComponentDef = component(160, 160, {
  children: [
    box({ w: 160, h: 160, radius: 80, line: '5px solid rgba(248,238,214,.2)' }),
    picture('kit/art/ring.svg', { name: 'ring', w: 160, h: 160, pivot: [0.5, 0.5] }),
    box({ x: 18, y: 18, w: 124, h: 124, radius: 62, fill: '#F4E4BD' }),
    picture('kit/art/rabbit-cut.svg', { x: 36, y: 29, w: 90, h: 90, color: '#1D4347' }),
  ],
  transitions: {
    turn: {
      auto: true,
      steps: [
        { target: 'ring', from: { rotation: 0 }, to: { rotation: 360 }, for: motion.ring, ease: 'linear', repeat: -1 },
      ],
    },
  },
})

/** A window that says that something is on its way. If `more` is a button, it belongs at y 281. */
export function waiting(words: string, more: Children = null): ComponentDef {
  const h = more ? 372 : 290
  return component(330, h, {
    opaque: true,
    children: [
      box({ ...look.window, w: 330, h }),
      part('spinner', spinner, { x: 85, y: 35 }),
      text('title', { text: words, x: 16, y: 216, w: 298, h: 46, size: 26, bold: true, align: 'center' }),
      more,
    ],
  })
}

/**
 * A picture and words for an empty list, 192 pixels high, in the middle of the height `h`. `name` is the name of the
 * text; the picture moves and hides with it.
 */
export function empty(
  words: string,
  {
    name = 'empty',
    of = 'records',
    x,
    y,
    w,
    h = 192,
    ...more
  }: Place & { x: number; y: number; w: number; of?: 'items' | 'mail' | 'records' },
): Children {
  const top = y + (h - 192) / 2
  return [
    picture(`kit/art/empty/${of}.svg`, { x: x + w / 2 - 140, y: top, w: 280, h: 150, group: name }),
    text(name, {
      text: words,
      x,
      y: top + 158,
      w,
      h: 34,
      size: type.value,
      align: 'center',
      color: color.second,
      ...more,
    }),
  ]
}

/** The width of the panel beside the moon, on the screens for login and account. */
export const panelWidth = 502
/** Pixels between the panel's sides and its fields and buttons. */
export const margin = 44
/** The width of the panel's fields and buttons. */
export const inner = panelWidth - 2 * margin
