import { amount, color, drawing, heroUrl, label, part, uiPackage, wide, wideOffer } from '../../kit'
import { heaps, packCard } from '../packs'

const { x, w } = wide.content
const STEP = 269
const foot = { ...wide.foot, align: 'center' } as const

/**
 * For each of the three cards the pages of "itemCount" on which it is shown. On "2" these are the second and the third
 * card, on "1" only the second.
 */
const shownWith = [['3'], ['1', '2', '3'], ['2', '3']]

export default uiPackage('actAdmissionGiftWin', {
  btn_entry: drawing(heroUrl('room-entry'), 64, 64),
  Main: wideOffer({
    title: '入场礼包',
    hero: 'room-entry',
    cards: ['item_1', 'item_2', 'item_3'],
    controllers: { itemCount: ['3', '2', '1'] },
    children: [
      label('入场需要金币', { ...foot, y: 450, h: 30, color: color.second }),
      amount('txt_num', { ...foot, y: 484, high: 38, color: color.won }),
      heaps.map((heap, i) =>
        part(`item_${i + 1}`, packCard(heap), {
          x: x + i * STEP,
          y: 132,
          pages: { itemCount: shownWith[i]! },
          on: { itemCount: { 2: { x: x + Math.round((i - 0.5) * STEP) } } },
        }),
      ),
      label('金币立即到账，马上入场', { x, y: 500, w, h: 36, size: 22, align: 'center', color: color.second }),
    ],
  }),
})
