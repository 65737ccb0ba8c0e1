import type { ComponentDef } from '../../src/platform/ui/package'
import { currencies } from './art'
import { amount, type ComponentOptions, component, loader, text } from './build'
import { button } from './buttons'
import { cardFace, type Face, facePages, onPages } from './faces'
import { ribbon } from './labels'
import { doneMark } from './marks'
import { color, radius, type } from './tokens'

/** Options of the cards for things that are sold, won or given. `names` holds other names for the card's children. */
interface Goods<Name extends string> extends ComponentOptions {
  names?: Partial<Record<Name, string>>
  /** What the children show until code changes it. */
  shows?: Partial<Record<Name, string>>
}

/**
 * A card of the shop, 252 × 270 pixels. If `shows` has no words for the ribbon, the ribbon is hidden at first. The page
 * "none" of the controller "c_note" hides the note.
 */
export function goodsCard({
  names: own,
  shows = {},
  face = 'felt',
  controllers,
  children,
  ...rest
}: Goods<'icon' | 'title' | 'note' | 'buy' | 'ribbon'> & { face?: Face } = {}): ComponentDef {
  const names = { icon: 'icon', title: 'title', note: 'note', buy: 'btn_buy', ribbon: 'ribbon', ...own }
  const card = cardFace(face)
  const line = { x: 12, w: 228, align: 'center' } as const
  return component(252, 270, {
    opaque: true,
    controllers: { c_note: ['shown', 'none'], ...controllers },
    ...rest,
    children: [
      card.ground({ w: 252, h: 270, corner: 20 }),
      loader(names.icon, { url: shows.icon ?? '', x: 32, y: 16, w: 188, h: 110 }),
      text(names.title, {
        text: shows.title,
        ...line,
        ...card.title,
        y: 131,
        h: 36,
        size: 26,
        bold: true,
        on: { ...card.title.on, c_note: { none: { y: 141 } } },
      }),
      text(names.note, {
        text: shows.note,
        ...line,
        ...card.note,
        y: 165,
        h: 26,
        pages: { c_note: ['shown'] },
      }),
      button(names.buy, shows.buy ?? '', {
        kind: 'price',
        icon: currencies.z,
        x: 16,
        y: 198,
        w: 220,
        h: 56,
        ...card.turned,
      }),
      ribbon(names.ribbon, shows.ribbon ?? '', { x: -6, y: -8, visible: !!shows.ribbon }),
      children,
    ],
  })
}

type Prize = Goods<'icon' | 'count' | 'title'>

/** An ivory card with a picture, an amount and a name, each in its given place. */
function prize(
  w: number,
  h: number,
  places: { icon: Rect; count: Rect & { high: number }; title: Rect & { size: number } },
  { names: own, shows = {}, children, ...rest }: Prize,
): ComponentDef {
  const names = { icon: 'icon', count: 'count', title: 'title', ...own }
  const card = cardFace('ivory')
  return component(w, h, {
    pivot: [0.5, 0.5],
    ...rest,
    children: [
      card.ground({ w, h, corner: h > 200 ? 20 : radius.button }),
      loader(names.icon, { url: shows.icon ?? '', ...places.icon }),
      amount(names.count, { text: shows.count, ...card.won, ...places.count }),
      text(names.title, { text: shows.title, ...card.title, bold: true, align: 'center', ...places.title }),
      children,
    ],
  })
}

type Rect = Record<'x' | 'y' | 'w' | 'h', number>

/** A card for a reward, 190 × 236 pixels, or 152 × 166 if it is `small`, for rewards in two rows. */
export const rewardCard = ({ small = false, ...options }: Prize & { small?: boolean } = {}): ComponentDef =>
  small
    ? prize(
        152,
        166,
        {
          icon: { x: 24, y: 10, w: 104, h: 72 },
          count: { x: 10, y: 86, w: 132, h: 40, high: 27 },
          title: { x: 10, y: 127, w: 132, h: 30, size: type.body },
        },
        options,
      )
    : prize(
        190,
        236,
        {
          icon: { x: 20, y: 24, w: 150, h: 106 },
          count: { x: 12, y: 135, w: 166, h: 50, high: 33 },
          title: { x: 12, y: 185, w: 166, h: 32, size: 22 },
        },
        options,
      )

/**
 * A card for the only content of a `slimOffer` or a `moonrise`, with the picture at the left and the amount beside it.
 */
export function prizeCard({ w = 340, h = 124, ...options }: Prize & { w?: number; h?: number } = {}): ComponentDef {
  const [middle, top] = [w / 2, (h - 124) / 2]
  const words = { x: middle, w: Math.min(middle - 12, 190) - (w > 300 ? 28 : 0) }
  return prize(
    w,
    h,
    {
      icon: { x: Math.max(10, middle - 140), y: top + 12, w: 128, h: 96 },
      count: { ...words, y: top + 15, h: 62, high: 42 },
      title: { ...words, y: top + 76, h: 30, size: type.body },
    },
    options,
  )
}

/**
 * A sunken field on a card, with a picture and a count: side by side if the field is low, otherwise below each other.
 * `received` are the controller pages on which it has a tick. If they are left out, this is the page "1" of its own
 * controller "c_received".
 */
export function cell(
  w: number,
  h: number,
  {
    names: own,
    shows = {},
    received,
    controllers,
    children,
    ...rest
  }: Goods<'icon' | 'title'> & { received?: Record<string, string[]> } = {},
): ComponentDef {
  const names = { icon: 'icon', title: 'title', ...own }
  const card = cardFace({ face: ['ivory'] })
  const low = h < 80
  const size = low ? Math.min(52, h - 10) : Math.min(w - 24, Math.round(h * 0.56))
  const at = low ? { x: 10, y: (h - size) / 2 } : { x: (w - size) / 2, y: (h - 26 - size) / 2 }
  const words = low ? { x: size + 12, w: w - size - 18, h } : { x: 4, y: h - 35, w: w - 8, h: 30 }
  const done = received ?? { c_received: ['1'] }
  return component(w, h, {
    controllers: { face: facePages, ...(!received && { c_received: ['0', '1'] }), ...controllers },
    ...rest,
    children: [
      card.hollow({ w, h }),
      loader(names.icon, { url: shows.icon ?? '', ...at, w: size, h: size, on: onPages(done, { alpha: 0.45 }) }),
      text(names.title, {
        text: shows.title,
        ...words,
        bold: true,
        align: 'center',
        on: { ...onPages(done, { color: color.off }), ...card.title.on },
        color: card.title.color,
      }),
      doneMark('done', { x: at.x + size / 2 - 16, y: at.y + size / 2 - 16, pages: done }),
      children,
    ],
  })
}
