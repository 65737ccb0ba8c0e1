/*
 * Draws one card for noon and one for night and claims their rewards, free or for a video. Both
 * cards are redrawn from the module once a second and after each claim. A click asks the module
 * again too, so it is judged by the time of the click and not by what the card last showed.
 */
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { buyMallItem, CLAIM_TEXTS } from '../../hall/common/purchase'
import { claimByVideo } from '../../hall/common/rewarded-video'
import { UiComponent } from '../../platform/ui/component'
import { isCoins } from '../../shell/common/rewards'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { packOf } from '../shared/packs'
import { HourlyBenefitsModule, TIMES, type Time } from './hourly-benefits-module'
import { TimeState } from './hours'

const LABEL = '整点福利'

/**
 * The keys are the values of `Time`. With the prefix `compt_` they also name the two cards in the
 * window.
 */
const WORDS = {
  noon: { name: '午间福利', scene: '整点福利-午间登录' },
  night: { name: '晚间福利', scene: '整点福利-夜间登录' },
}

/**
 * Coins are shown in units of 10000 with at most one decimal, and `Number` drops a trailing zero:
 * 15000 becomes 1.5万 and 20000 becomes 2万.
 */
const amountOf = (reward: RewardRecord): string =>
  isCoins(reward) ? `${Number((reward.itemNum / 10000).toFixed(1))}万` : String(reward.itemNum)

export class HourlyBenefitsMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actHourlyBenefits')
  static readonly MAIN_PACK = 'actHourlyBenefits'

  private readonly ui = this.parts({ compt_noon: UiComponent, compt_night: UiComponent })

  protected override registEvents(): void {
    // All three buttons lead to the same method, which decides by the module's state what a click
    // does. A button that a card lacks is skipped.
    for (const time of TIMES)
      for (const name of ['btn_wait', 'btn_reward', 'btn_video'])
        this.ui[`compt_${time}`].getChild(name)?.onClick(() => this.claim(time))
    // The time for a reward may begin or end while the window is open.
    this.schedule(1000, this.fill)
  }

  protected override onUiLoad(): void {
    this.fill()
    Trace.logPopupHourRewardsDialog(this.fromScene)
  }

  private fill(): void {
    for (const time of TIMES) {
      const card = this.ui[`compt_${time}`]
      const { claim, hoursToGo, freeMallId, adMallId } = HourlyBenefitsModule.benefitOf(time)
      // The video's reward is shown only while it is on offer; in the other states the card shows
      // the free one. Only the first reward of a pack counts, and without a pack the card shows
      // just the name.
      const reward = packOf(claim === 'receiveAd' ? adMallId : freeMallId)?.rewards[0]
      const { name } = WORDS[time]
      // The value of `claim` is itself the page name, so the strings of `Claim` must match the
      // pages of the card.
      card.setPage('state', claim)
      // A difference of whole hours: at 14 o'clock a reward that starts at 19 shows 5. It is above
      // 0 only before the start.
      card.setText('btn_wait', `${hoursToGo}小时后领取`)
      card.setText('txt_icon_name', reward ? `${reward.itemName || name}x${amountOf(reward)}` : name)
    }
  }

  private async claim(time: Time): Promise<void> {
    const { state, claim, freeMallId, adMallId } = HourlyBenefitsModule.benefitOf(time)
    const { name, scene } = WORDS[time]
    // Both ways of claiming share this order. An id of 0 means that there is no item, and only
    // then does the order bring its own `missing` text.
    const order = (mallId: number, isAds: boolean) => ({
      mallId,
      syncPkgFlag: true,
      scenes: { openScenes: this.fromScene, buyScenes: LABEL },
      showRewards: { isAds, isFreeRewards: !isAds, fromScene: scene },
      texts: { ...CLAIM_TEXTS, soldOut: '已达领取上限', ...(!mallId && { missing: '购买信息获取失败' }) },
    })
    Trace.logClickHourRewardsButton(this.fromScene, LABEL, `${name}领取`)
    // Tests the state first, so a click before or after the hours gets this message. Within the
    // hours, a card with nothing left to claim matches no branch and is merely redrawn.
    if (state !== TimeState.REWARD_TIME_OK) toast('还未到领取时间')
    else if (claim === 'receive') await buyMallItem(order(freeMallId, false))
    else if (claim === 'receiveAd') await claimByVideo({ adScene: scene, ...order(adMallId, true) })
    // The window may have closed during the purchase or the video.
    if (this.isAlive) this.fill()
  }
}
