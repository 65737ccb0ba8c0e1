/*
 * Offers a single pack next to a small card that shows how much was lost in one round. The small
 * card ends at 40 + 142 = 182, 16 pixels before the pack at 198. Both edges must be changed
 * together.
 */
import { cardFace, label, placed, radius, slim, text, uiPackage } from '../../kit'
import { singlePackOffer, withPack } from '../packs'

const felt = cardFace('felt')
const line = { x: 8, w: 126, align: 'center' } as const

export default uiPackage('actGreatRebate', {
  Main: singlePackOffer({
    title: '超值返利',
    hero: 'great-rebate',
    heap: 'coins-3',
    rate: 'text_multiple',
    card: { x: 198, w: 282 },
    children: placed({ x: 40, y: slim.card.y, pages: withPack }, [
      felt.ground({ w: 142, h: 124, corner: radius.button }),
      label('单局输掉', { ...felt.second, ...line, y: 22, h: 30 }),
      text('text_losingnum', { ...felt.title, ...line, y: 55, h: 40, size: 28, bold: true }),
    ]),
  }),
})
