import type { ComponentDef } from '../../src/platform/ui/package'
import {
  button,
  type Children,
  cardFace,
  component,
  empty,
  type HeroName,
  type OfferName,
  offerUrl,
  type Place,
  part,
  picture,
  prizeCard,
  ribbon,
  slim,
  slimOffer,
  text,
} from '../kit'

// Parts for the windows that offer packs of coins.

/** "0": the pack is for sale. "1": the player has bought it as often as he may. "none": there is no pack to offer. */
export const buyState = { buyState: ['0', '1', 'none'] }
const forSale = { buyState: ['0'] }
export const withPack = { buyState: ['0', '1'] }

export const noPack = (place: Place & { x: number; y: number; w: number }): Children =>
  empty('暂无可购买的礼包', { of: 'items', pages: { buyState: ['none'] }, ...place })

/** The pictures for three packs side by side: heaps of coins, from small to large. */
export const heaps = ['coins-2', 'coins-3', 'coins-4'] as const

/**
 * The card of one of several packs, 254 × 342 pixels. `extras` are more children, which belong between y 204 and the
 * button. Without them the picture of the coins is larger.
 */
export function packCard(heap: OfferName, extras?: Children, suffix = ''): ComponentDef {
  const [h, top] = [342, extras ? 0 : 60]
  const card = cardFace('felt')
  const line = { x: 12, w: 230, align: 'center' } as const
  return component(254, h, {
    controllers: buyState,
    children: [
      card.ground({ w: 254, h }),
      picture(offerUrl(heap), { x: 45 - top / 4, y: 16 + top / 3, w: 164 + top / 2, h: 116 + top / 2 }),
      text(`txt_count${suffix}`, { ...card.title, ...line, y: 133 + top, h: 36, size: 26, bold: true }),
      text(`txt_price${suffix}`, { ...card.note, ...line, y: 167 + top, h: 28 }),
      extras,
      button(`btn_buy${suffix}`, '', { kind: 'price', x: 16, y: h - 68, w: 222, h: 54, size: 26 }),
      ribbon(`txt_rate${suffix}`, '', { x: -8, y: -12, pages: forSale }),
    ],
  })
}

interface SinglePack {
  title: string
  hero: HeroName
  heap: OfferName
  /** The name of the text on the card's ribbon. */
  rate: string
  /** The card's place, if something else stands beside it. */
  card?: { x: number; w: number }
  children?: Children
}

/** A slim window with one heap of coins to buy. */
export function singlePackOffer({ heap, rate, card = { x: slim.card.x, w: 340 }, children, ...window }: SinglePack) {
  const { y } = slim.card
  const face = prizeCard({ w: card.w, names: { count: 'text_getnum' }, shows: { icon: offerUrl(heap), title: '金币' } })
  return slimOffer({
    ...window,
    cards: ['card'],
    controllers: buyState,
    children: [
      children,
      part('card', face, { x: card.x, y, pages: withPack }),
      ribbon(rate, '', { x: card.x - 8, y: y - 10, pages: forSale }),
      button('btn_buy', '', { ...slim.button, pages: withPack }),
      noPack({ x: 40, y, w: 440 }),
    ],
  })
}
