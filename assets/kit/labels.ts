import type { PartDef } from '../../src/platform/ui/package'
import { type AnyIcon, anyIcon, offer } from './art'
import {
  around,
  beside,
  box,
  type Children,
  component,
  type PartOptions,
  part,
  picture,
  type TextOptions,
  text,
} from './build'
import { look } from './looks'
import { color, radius, type } from './tokens'

/**
 * Options of the labels below. The `name` of a label is that of its text, and the background around the text moves and
 * hides with the text.
 */
type LabelOptions = TextOptions & { x: number; y: number }

/**
 * A red ribbon with a rate, a discount or the days left, 34 pixels high. It belongs 8 pixels beyond a card's left edge
 * and 12 above its top. `w` is its greatest width.
 */
export function ribbon(
  name: string,
  words: string,
  { x, y, w = 220, icon, ...more }: LabelOptions & { icon?: { name: string; url: AnyIcon } },
): Children {
  const left = icon ? 38 : 13
  return [
    box({ ...look.ribbon, x, y, w, h: 34, ...around(name) }),
    icon && anyIcon(icon.url, { name: icon.name, x: x + 9, y: y + 5, size: 24, ...beside(name) }),
    text(name, {
      text: words,
      x: x + left,
      y,
      w: w - left - 13,
      hug: 20,
      h: 34,
      bold: true,
      touchable: false,
      ...more,
    }),
  ]
}

/** A red strip with a text at the foot of an item's cell, 28 pixels high. It marks the item that the player wears. */
export const redFoot = (name: string, words: string, { x, y, w, ...more }: LabelOptions & { w: number }): Children => [
  box({ fill: look.ribbon.fill, radius: `0 0 ${radius.button}px ${radius.button}px`, x, y, w, h: 28, group: name }),
  text(name, { text: words, x, y, w, h: 28, size: type.tag, bold: true, align: 'center', ...more }),
]

/** A clock and the time left, in a pill 50 pixels high. The pill stands in the middle of the width `w`. */
export const countdown = (name: string, { x, y, w, ...more }: LabelOptions & { w: number }): Children => [
  box({ ...look.pill, x, y, w, h: 50, ...around(name) }),
  offer('clock', { x: x + 6, y: y + 3, size: 44, ...beside(name) }),
  text(name, { x: x + 54, y, w: w - 80, hug: 100, h: 50, size: type.value, bold: true, align: 'center', ...more }),
]

/** A text with an icon before it, such as a price. `align` places the two together within the width `w`. */
export function iconText(
  name: string,
  {
    icon,
    iconName,
    x,
    y,
    w,
    size = type.value,
    ...more
  }: LabelOptions & { w: number; icon: AnyIcon; iconName?: string },
): Children {
  const h = Math.round(size * 1.25)
  return [
    anyIcon(icon, { ...(iconName && { name: iconName }), x, y, size: h, ...beside(name) }),
    text(name, { x: x + h + 8, y, w: w - h - 8, hug: 0, h, size, bold: true, align: 'center', ...more }),
  ]
}

/** A speech bubble: an ivory pill 56 pixels high in the middle of the width `w`, with a tail below. */
export const bubble = (name: string, words: string, { x, y, w, ...more }: LabelOptions & { w: number }): Children => [
  box({
    fill: look.toast.fill,
    x: x + w / 2 - 10,
    y: y + 45,
    w: 20,
    h: 20,
    radius: 3,
    rotation: 45,
    pivot: [0.5, 0.5],
    group: name,
  }),
  box({ ...look.toast, x, y, w, h: 56, ...around(name) }),
  text(name, {
    text: words,
    x: x + 30,
    y,
    w: w - 60,
    hug: 20,
    h: 56,
    bold: true,
    align: 'center',
    color: color.ink,
    ...more,
  }),
]

/**
 * A pointing hand that moves to and fro. It points to the right and is 84 pixels wide, or with `up` it points up, is 96
 * wide and has its fingertip at x 26, y 1.
 */
export function pointer(name: string, { up = false, ...place }: PartOptions & { up?: boolean }): PartDef {
  const size = up ? 96 : 84
  const [from, to] = up ? [{ y: 8 }, { y: 0 }] : [{ x: -8 }, { x: 0 }]
  return part(
    name,
    component(size, size, {
      children: picture(`kit/art/finger${up ? '-up' : ''}.svg`, { name: 'hand', w: size, h: size }),
      transitions: {
        point: {
          auto: true,
          steps: [{ target: 'hand', from, to, for: 0.5, ease: 'sineInOut', repeat: -1, yoyo: true }],
        },
      },
    }),
    { touchable: false, ...place },
  )
}
