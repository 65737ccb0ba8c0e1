/*
 * Builds two cards for rewards at noon and at night. Each has its own controller `state` with five
 * pages, and on each page exactly one of five buttons shows in the shared place.
 */
import { button, type HeroName, heroUrl, uiPackage } from '../../kit'
import { claimButton, claimCard, twoCards } from '../two-cards'

/**
 * Ties a button to one page of `state`. Spread it first, so that later options such as `kind` can
 * override those of `claimButton`.
 */
const on = (page: string) => ({ ...claimButton, pages: { state: [page] } })
const off = { grayed: true, touchable: false }

const card = (hero: HeroName) =>
  claimCard({
    controllers: { state: ['timeToReceive', 'receive', 'receiveAd', 'received', 'expired'] },
    ready: { state: ['receive', 'receiveAd'] },
    names: ['loader_icon', 'txt_icon_name'],
    icon: heroUrl(hero),
    children: [
      button('btn_wait', '', { ...on('timeToReceive'), kind: 'quiet', size: 24 }),
      button('btn_reward', '领取', on('receive')),
      button('btn_video', '看视频', { ...on('receiveAd'), icon: 'play' }),
      button('btn_received', '已领取', { ...on('received'), ...off }),
      button('btn_expired', '已过期', { ...on('expired'), ...off }),
    ],
  })

export default uiPackage('actHourlyBenefits', {
  Main: twoCards('整点福利', { compt_noon: card('hour-noon'), compt_night: card('hour-night') }),
})
