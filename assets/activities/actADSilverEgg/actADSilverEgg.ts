/*
 * Lays out a slim offer of free coins for watching a video. The controller `buyState` swaps two
 * buttons built from the same base: page 0 shows the one that can be tapped, page 1 a grey one
 * that takes no touch.
 */
import { button, offerUrl, part, prizeCard, slim, slimOffer, uiPackage } from '../../kit'
import { buyState, noPack, withPack } from '../packs'

const card = prizeCard({ names: { count: 'price' }, shows: { icon: offerUrl('coins-2'), title: '金币' } })

export default uiPackage('actADSilverEgg', {
  ADSilverEggComp: slimOffer({
    title: '免费金币',
    hero: 'video-coins',
    cards: ['card'],
    controllers: buyState,
    children: [
      part('card', card, { ...slim.card, pages: withPack }),
      button('btn_receive', '看视频领取', { ...slim.button, icon: 'play', pages: { buyState: ['0'] } }),
      button('btn_received', '已领取', { ...slim.button, grayed: true, touchable: false, pages: { buyState: ['1'] } }),
      noPack({ x: 40, y: slim.card.y, w: 440 }),
    ],
  }),
})
