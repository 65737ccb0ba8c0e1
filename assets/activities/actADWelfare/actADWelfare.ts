/*
 * Builds a window of two claim cards side by side, one claimed by watching a video and the other
 * directly. Each card has its own `grayCtrl`, so one can become ready without the other.
 */
import { button, cardFace, heroUrl, iconButton, ribbon, text, uiPackage } from '../../kit'
import { claimButton, claimCard, twoCards } from '../two-cards'

const grayCtrl = ['0', '1']
/**
 * Page 1 is the ready one. `video` gives this object to `cardFace` too, so its count changes
 * colours together with the card.
 */
const ready = { grayCtrl: ['1'] }

const video = claimCard({
  controllers: { grayCtrl },
  ready,
  icon: heroUrl('ad-welfare'),
  children: [
    text('txt_count', { ...cardFace(ready).second, x: 12, y: 250, w: 230, h: 28, align: 'center' }),
    button('btn_video', '看视频', { ...claimButton, icon: 'play' }),
  ],
})

const extra = claimCard({
  controllers: { grayCtrl, c_tip: ['0', '1'] },
  ready,
  iconSize: 120,
  children: [
    button('btn_reward', '领取', claimButton),
    ribbon('tipCount', '', { x: -8, y: 16, pages: { c_tip: ['1'] } }),
  ],
})

export default uiPackage('actADWelfare', {
  ADWelfareComp: twoCards(
    '广告福利',
    { itemCompt1: video, itemCompt2: extra },
    iconButton('btn_rule', 'rule', { kind: 'bare', x: 28, y: 20 }),
  ),
})
