/*
 * Builds the window that offers free coins beside a pack for sale. Both offers are the same kind
 * of gold card with another face, heap and button. When there is no pack to offer, its card
 * disappears and the free one moves to x 485, halfway between the two places at 350 and 620. The
 * claim button is a parameter, so a package can supply its own as long as it fits the place in
 * reliefButton.
 */
import type { ComponentDef, PartDef } from '../../src/platform/ui/package'
import {
  amount,
  button,
  type Children,
  cardFace,
  component,
  label,
  type OfferName,
  offerUrl,
  part,
  picture,
  ribbon,
  text,
  wideOffer,
} from '../kit'

/** Where the button of a card lies. */
export const reliefButton = { x: 16, y: 302, w: 222, h: 64 } as const

/**
 * Centres a text on the card: 12 + 230 + 12 = 254, the card's width.
 */
const line = { x: 12, w: 230, align: 'center' } as const

/**
 * `name` is the name of the text with the amount, not its words. `children` are painted last and
 * have the space below y 250 to themselves.
 */
function goldCard(face: 'ivory' | 'felt', heap: OfferName, name: string, children: Children): ComponentDef {
  const card = cardFace(face)
  return component(254, 386, {
    children: [
      card.ground({ w: 254, h: 386 }),
      picture(offerUrl(heap), { x: 27, y: 4, w: 200, h: 140 }),
      amount(name, { ...card.won, ...line, y: 154, high: 44 }),
      label('金币', { ...card.title, ...line, y: 218, h: 32, size: 22, bold: true }),
      children,
    ],
  })
}

/**
 * The relief window, which gives free coins to a player who has hardly any. `claim` is the button for them, which is
 * another one in the mini-game.
 */
export const reliefWindow = (claim: PartDef = button('relife_buy', '免费领取', reliefButton)): ComponentDef =>
  wideOffer({
    title: '救济金',
    hero: 'relief-rain',
    w: 912,
    h: 528,
    hills: 216,
    cards: ['FreeComp', 'RechargeComp'],
    controllers: { c_pack: ['offered', 'none'] },
    children: [
      part(
        'FreeComp',
        goldCard('ivory', 'coins-1', 'relife_reward_name', [
          text('tip', { ...cardFace('ivory').second, ...line, y: 257, h: 30 }),
          claim,
        ]),
        { x: 350, y: 104, on: { c_pack: { none: { x: 485 } } } },
      ),
      part(
        'RechargeComp',
        goldCard('felt', 'coins-3', 'mall_reward_name', [
          button('mall_buy', '', { kind: 'price', ...reliefButton, names: { title: 'price' } }),
          ribbon('lable_left', '首充双倍', { x: -8, y: 16, visible: false }),
        ]),
        { x: 620, y: 104, pages: { c_pack: ['offered'] } },
      ),
    ],
  })
