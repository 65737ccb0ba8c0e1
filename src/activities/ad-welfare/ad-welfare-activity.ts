import { logger } from '../../framework/core/logger'
import type { BaseActivityData } from '../../framework/services/activity-service'
import { mvc } from '../../net/core/mvc'
import { AppAds } from '../../shell/common/app-ads'
import { AppEvent } from '../../shell/common/app-event'
import { NEW_DAY } from '../shared/days'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { ADWelfareMainComp } from './ad-welfare-main-comp'
import { ADWelfareModule } from './ad-welfare-module'

export const ADWelfareEntry = entryOf('AdWelfare', '广告福利', 'ui://activities/welfare_btn')

/**
 * Gives a random number of coins for each of the day's videos. When the player has watched enough videos, he also gets
 * an extra reward, up to two a day.
 */
export class ADWelfareActivity extends WindowActivity {
  protected readonly Window = ADWelfareMainComp
  protected override readonly Entry = ADWelfareEntry
  protected override readonly hasPage = true
  protected override readonly redTip = ADWelfareModule.redTip

  override preload(): void {
    logger.info('[App-ADWelfare] 预加载')
    for (const news of [AppEvent.MallDynDataReady, NEW_DAY] as const) mvc.on(news, this.refreshRedTip, this)
  }

  protected override refreshRedTip(): void {
    ADWelfareModule.refreshRedTip()
  }

  override isActive(): boolean {
    return AppAds.isSupportAd()
  }

  override checkPopUp(): boolean {
    return this.isActive()
  }

  override getBaseActivityData(): BaseActivityData {
    const rewardsTime = ADWelfareModule.getClaimsLeft()
    return { rewardsTime, customData: { canGetReward: rewardsTime > 0 } }
  }
}
