import type { LoaderDef, PartDef } from '../../src/platform/ui/package'
import { currencies, icon } from './art'
import {
  around,
  box,
  type Children,
  component,
  loader,
  number,
  type PartOptions,
  type Place,
  part,
  picture,
  type Spot,
  text,
  widthOf,
} from './build'
import { faces, look } from './looks'
import { color, radius, type } from './tokens'

/** A red dot where something waits for the player. */
export const dot = (name: string, place: Place) => box({ ...look.dot, name, touchable: false, w: 16, h: 16, ...place })

/** A red badge with the number of things that wait. Code sets the number, and the badge grows with it. */
export const badge = (name: string, count: string, place: PartOptions): PartDef =>
  part(
    name,
    component(26, 26, {
      children: [
        box({ ...look.dot, x: -18, w: 62, h: 26, ...around('title') }),
        text('title', {
          text: count,
          x: -11,
          w: 48,
          hug: 12,
          h: 26,
          size: type.label,
          bold: true,
          align: 'center',
          color: '#FFFFFF',
        }),
      ],
    }),
    { touchable: false, ...place },
  )

/** A player's VIP mark. It grows to the right with its words. */
export const vipMark = (name: string, words: string, place: PartOptions): PartDef =>
  part(
    name,
    component(widthOf(words, type.label) + 14, 26, {
      children: [
        box({ ...look.vip, w: 134, h: 26, ...around('title') }),
        text('title', { text: words, x: 7, w: 120, hug: 12, h: 26, size: type.label, bold: true, color: '#FFE2A0' }),
      ],
    }),
    { touchable: false, ...place },
  )

/**
 * A player's picture in an ivory frame. `name` is the name of the picture's loader; the frame moves and hides with it.
 */
export const avatar = (
  name: string,
  { x = 0, y = 0, size = 70, ...more }: Omit<LoaderDef, 'kind' | 'name' | 'w' | 'h'> & { size?: number },
): Children => {
  const corner = Math.min(radius.button, Math.round(size * 0.3))
  const shadow = '0 0 0 2px #1A110F,0 3px 8px rgba(0,0,0,.4)'
  return [
    box({ x, y, w: size, h: size, radius: corner, fill: '#EFE0BC', shadow, ...around(name) }),
    loader(name, { x: x + 3, y: y + 3, w: size - 6, h: size - 6, radius: corner - 3, fit: 'cover', ...more }),
  ]
}

/**
 * A balance with its currency's picture, and with a gold plus if the player can buy more. `value` is the name of the
 * text; everything else moves and hides with it.
 */
export function currencyPill(
  currency: keyof typeof currencies | { icon: string },
  {
    x,
    y,
    w = 196,
    value,
    text: words = '',
    plus,
    ...spot
  }: Spot & { x: number; y: number; w?: number; value: string; text?: string; plus?: string },
): Children {
  const src = typeof currency === 'string' ? currencies[currency] : currency.icon
  return [
    box({ ...look.pill, x, y, w, h: 44, group: value }),
    picture(src, { x: x - 3, y: y - 3, w: 50, h: 50, group: value }),
    text(value, {
      text: words,
      x: x + 56,
      y,
      w: w - 56 - (plus ? 46 : 16),
      h: 44,
      size: type.value,
      bold: true,
      ...spot,
    }),
    plus && plusButton(plus, { x: x + w - 39, y: y + 4, group: value }),
  ]
}

export const plusButton = (name: string, place: PartOptions): PartDef =>
  part(
    name,
    component(36, 36, {
      as: 'button',
      button: { label: '充值' },
      controllers: { button: ['up', 'down'] },
      children: [
        box({
          w: 36,
          h: 36,
          radius: radius.pill,
          fill: `linear-gradient(180deg,${color.lightGold},${color.gold} 52%,${color.darkGold})`,
          shadow: `inset 0 1px rgba(255,255,255,.5),0 2px ${color.goldLip}`,
          on: { button: { down: { y: 1 } } },
        }),
        icon('plus-bold', { x: 7, y: 7, size: 22, color: color.goldInk, on: { button: { down: { y: 8 } } } }),
      ],
    }),
    place,
  )

/** The phases of the moon: 0 is the new moon, 1 the crescent, 4 the full moon. */
export const moonPhase = (phase: 0 | 1 | 2 | 3 | 4, options: Omit<LoaderDef, 'kind' | 'url' | 'h'> & { w: number }) =>
  picture(`kit/art/moon/phase-${phase}.svg`, { ...options, h: options.w })

/** A moon with the seconds that are left on it. Code sets the number. */
export const moonClock = (name: string, { size = 60, ...place }: PartOptions & { size?: number } = {}): PartDef =>
  part(
    name,
    component(size, size, {
      children: [
        box({ ...look.moon, w: size, h: size }),
        number('title', {
          x: size * 0.13,
          w: size * 0.74,
          h: size,
          high: size * 0.47,
          align: 'center',
          color: color.ink,
        }),
      ],
    }),
    { touchable: false, ...place },
  )

/** A phase of the moon on a dark disc, so that it stands out on ivory. */
export const moonDisc = (phase: 0 | 1 | 2 | 3 | 4, { x = 0, y = 0, w, ...spot }: Spot & { w: number }): Children => [
  box({ fill: '#12383B', radius: radius.pill, x, y, w, h: w, ...spot }),
  moonPhase(phase, { x, y, w, ...spot }),
]

/** A teal tick, for things that have been received or chosen. */
export const doneMark = (name: string, { size = 32, ...place }: PartOptions & { size?: number }): PartDef =>
  part(
    name,
    component(size, size, {
      children: [
        box({ w: size, h: size, radius: radius.pill, fill: faces.second.up.fill, shadow: `0 0 0 2px ${color.ivory}` }),
        icon('check-bold', { x: size * 0.18, y: size * 0.18, size: size * 0.64 }),
      ],
    }),
    { touchable: false, ...place },
  )
