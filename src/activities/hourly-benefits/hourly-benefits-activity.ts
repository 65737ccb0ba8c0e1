/*
 * Connects the noon and night rewards to the activity system. Nothing is stored here: the module
 * works out the popup check and the activity data from the server time and the packs' remaining
 * counts at each call.
 */
import { logger } from '../../framework/core/logger'
import type { BaseActivityData } from '../../framework/services/activity-service'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { HourlyBenefitsMainComp } from './hourly-benefits-main-comp'
import { HourlyBenefitsModule } from './hourly-benefits-module'

export const HourlyBenefitsEntry = entryOf('HourlyBenefits', '整点福利', 'ui://activities/hourlyBenefits_btn')

/** Gives a reward at noon and one at night. After each, the player can get another one for a video. */
export class HourlyBenefitsActivity extends WindowActivity {
  protected readonly Window = HourlyBenefitsMainComp
  protected override readonly Entry = HourlyBenefitsEntry

  override preload(): void {
    logger.info('[App-HourlyBenefits] 预加载')
    // A missing configuration stops nothing, because the module fills in its defaults for each
    // setting that is left out.
    if (!HourlyBenefitsModule.isConfigured()) logger.warn('[App-HourlyBenefits] 未找到配置，使用默认配置')
  }

  override checkPopUp(): boolean {
    // Looks at free rewards within their hours only, so a reward that is left for a video doesn't
    // open the window.
    return HourlyBenefitsModule.canGetReward()
  }

  override getBaseActivityData(): BaseActivityData {
    // The two values answer different questions. `rewardsTime` also counts video rewards and those
    // whose hours are still to come, so at 9 o'clock, by the default hours, it can be above 0
    // while `canGetReward` is false.
    return {
      rewardsTime: HourlyBenefitsModule.getHourlyBenefitsTimes(),
      customData: { canGetReward: HourlyBenefitsModule.canGetReward() },
    }
  }
}
