/*
 * Shows a card for each day of the daily check-in and lets the player claim the rewards that are
 * due. The cards are drawn on load, possibly before the check-in's data has arrived, and again on
 * each `GetReward`. The window sends this event after reporting the visit, and `claim` sends it
 * after the server's answer, so the cards catch up with both.
 */
import type { SigninReward } from '../../framework/services/signin-model'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { tellFailure, withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import type { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { Trace } from '../../shell/report/trace'
import { SignRewardState } from '../shared/cumulative-signin'
import { claimState } from '../shared/quests'
import { fillReward } from '../shared/reward-cell'
import { ComerWelfareEvent } from './comer-welfare-event'
import { ComerWelfareModule, DAYS } from './comer-welfare-module'

export class ComerWelfareSignInComp extends FuiComp {
  /**
   * One flag serves all the cards, so a second claim can't start while any other is waiting for
   * its answer.
   */
  private isClaiming = false

  protected override onUiLoad(): void {
    this.listen(ComerWelfareEvent.GetReward, this.initUI)
    this.initUI()
  }

  private initUI(): void {
    for (let day = 1; day <= DAYS; day++) {
      const card = this.getChild<UiComponent>(`signin_item_${day}`)!
      const button = card.getChild<UiButton>('btn_recive')!
      // Without a reward, the day counts as neither due nor claimed, its icon is emptied and its
      // button is disabled.
      const reward = ComerWelfareModule.signin?.rewardOf(day)
      const isDue = reward?.cumulativeRewarded === SignRewardState.claimable
      const isClaimed = reward?.cumulativeRewarded === SignRewardState.claimed
      const [first, second] = reward?.rewards ?? []
      const extra = card.getChild<UiComponent>('extra')
      card.setPage('c_state', claimState(isDue, isClaimed))
      // Cards with an `extra` part show two rewards and use other names for the children of the
      // first one. The other cards show only the first reward.
      const [icon, count] = extra ? ['reward_icon_1', 'txt_count_1'] : ['loader_reward_icon', 'txt_count']
      fillReward(card, icon, count, first)
      // Replaces the simple icon that `fillReward` has set for small cells. This card is large enough for the usual
      // icon.
      card.getChild(icon)!.icon = first?.icon ?? ''
      if (extra) {
        extra.visible = !!second
        extra.setPage('c_received', Number(isClaimed))
        fillReward(extra, 'reward_icon_2', 'txt_count_2', second)
      }
      button.enabled = isDue
      button.setClick(() => reward && this.claim(reward))
    }
  }

  private async claim(reward: SigninReward): Promise<void> {
    // These values are read before the wait, so the reports below still fit the claimed reward if
    // the player's type changes meanwhile.
    const { signin, name, fromScene } = ComerWelfareModule
    if (!signin || this.isClaiming) return
    this.isClaiming = true
    const ending = await withWaiting(signin.claim(reward))
    this.isClaiming = false
    // The check-in may have become outdated during the wait. The answer then no longer concerns
    // the cards on show, so it is dropped.
    if (!signin.isCurrent) return
    // Sent before the result is examined, so that the cards are redrawn after a failed claim as
    // well.
    mvc.send(ComerWelfareEvent.GetReward)
    if (ending.end !== 'granted') return tellFailure(ending, '领取失败')
    AppEmbedModule.instance.showReciveRewardsComp(reward.rewards, { isFreeRewards: true, fromScene: `${name}签到奖励` })
    Trace.logReceiveSigninReward(fromScene, '普通签到', reward.triggerParam1, String(signin.classId))
  }
}
