/*
 * Offers three packs, each with two extra rewards, and one button that buys them all. While no
 * pack is on offer, `noPack` takes their place. Names carry the pack's number, counted from 1.
 */
import { button, cell, part, rulesButton, uiPackage, wide, wideOffer } from '../../kit'
import { buyState, heaps, noPack, packCard, withPack } from '../packs'

const { x, y, w } = wide.content
/**
 * The cells lie at x 16 and 132. For pack 2 they are named `reward_item_2_1` and
 * `reward_item_2_2`.
 */
const extras = (slot: number) =>
  [1, 2].map((n) => part(`reward_item_${slot}_${n}`, cell(106, 56), { x: 116 * n - 100, y: 204 }))

export default uiPackage('actDailySurprise', {
  Main: wideOffer({
    title: '每日惊喜',
    hero: 'daily-surprise',
    cards: ['item_1', 'item_2', 'item_3'],
    controllers: buyState,
    children: [
      rulesButton('btn_rule', wide.rules),
      heaps.map((heap, i) =>
        part(`item_${i + 1}`, packCard(heap, extras(i + 1), `_${i + 1}`), { x: x + i * 269, y, pages: withPack }),
      ),
      button('btn_total_buy', '', { x: 546, y: 474, w: 400, h: 72, pages: withPack }),
      noPack({ x, y: 200, w }),
    ],
  }),
})
