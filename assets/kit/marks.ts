import type { LoaderDef, PartDef } from '../../src/platform/ui/package'
import { currencies, icon } from './art'
import {
  box,
  type Children,
  component,
  loader,
  number,
  type PartOptions,
  type Place,
  part,
  picture,
  text,
  widthOf,
} from './build'
import { look } from './looks'
import { color, radius, type } from './tokens'

/** Something waits here. */
export const dot = (name: string, place: Place) => box({ ...look.dot, name, touchable: false, w: 16, h: 16, ...place })

/** How much waits: code sets its text. */
export const badge = (name: string, count: string, place: PartOptions): PartDef =>
  part(
    name,
    component(26, 26, {
      children: [
        box({ ...look.dot, w: 26, h: 26 }),
        text('title', { text: count, w: 26, h: 26, size: type.label, bold: true, align: 'center', color: '#FFFFFF' }),
      ],
    }),
    { touchable: false, ...place },
  )

export function vipMark(name: string, words: string, place: PartOptions): PartDef {
  const w = widthOf(words, type.label) + 14
  return part(
    name,
    component(w, 26, {
      children: [
        box({ ...look.vip, w, h: 26 }),
        text('title', { text: words, w, h: 26, size: type.label, bold: true, align: 'center', color: '#FFE2A0' }),
      ],
    }),
    { touchable: false, ...place },
  )
}

/** A player's picture in its ivory frame. The name is that of the loader. */
export const avatar = (
  name: string,
  { x = 0, y = 0, size = 70, url, ...more }: Omit<LoaderDef, 'kind' | 'name' | 'w' | 'h'> & { size?: number },
): Children => {
  const corner = Math.min(radius.button, Math.round(size * 0.3))
  return [
    box({
      x,
      y,
      w: size,
      h: size,
      radius: corner,
      fill: '#EFE0BC',
      shadow: '0 0 0 2px #1A110F,0 3px 8px rgba(0,0,0,.4)',
      pages: more.pages,
      group: more.group,
    }),
    loader(name, { x: x + 3, y: y + 3, w: size - 6, h: size - 6, radius: corner - 3, fit: 'cover', url, ...more }),
  ]
}

/** A value in its pill: the text, and the gold plus when it can be bought, go by the names given. */
export function currencyPill(
  currency: keyof typeof currencies | { icon: string },
  {
    x,
    y,
    w = 196,
    value,
    text: words = '',
    plus,
  }: { x: number; y: number; w?: number; value: string; text?: string; plus?: string },
): Children {
  const src = typeof currency === 'string' ? currencies[currency] : currency.icon
  return [
    box({ ...look.pill, x, y, w, h: 44 }),
    picture(src, { x: x - 3, y: y - 3, w: 50, h: 50 }),
    text(value, {
      text: words,
      x: x + 56,
      y,
      w: w - 56 - (plus ? 46 : 16),
      h: 44,
      size: type.value,
      bold: true,
      fit: 'shrink',
    }),
    plus && plusButton(plus, { x: x + w - 39, y: y + 4 }),
  ]
}

export const plusButton = (name: string, place: PartOptions): PartDef =>
  part(
    name,
    component(36, 36, {
      as: 'button',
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

/** 0 is the new moon, 1 the crescent, 4 the full moon. */
export const moonPhase = (phase: 0 | 1 | 2 | 3 | 4, options: Omit<LoaderDef, 'kind' | 'url' | 'h'> & { w: number }) =>
  picture(`kit/art/moon/phase-${phase}.svg`, { ...options, h: options.w })

/** Counts seconds on the moon. */
export const moonClock = (name: string, { size = 60, ...place }: PartOptions & { size?: number } = {}): PartDef =>
  part(
    name,
    component(size, size, {
      children: [
        box({ ...look.moon, w: size, h: size }),
        number('title', { w: size, h: size, high: size * 0.47, align: 'center', color: color.ink }),
      ],
    }),
    { touchable: false, ...place },
  )
