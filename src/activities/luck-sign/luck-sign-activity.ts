/*
 * Ties the check-in window to its entry and keeps the lots behind it up to date. `preload` sets up
 * the lots and asks for their state again at each NEW_DAY, while the popup check and the activity
 * data are worked out from those same lots whenever they are asked for.
 */
import { logger } from '../../framework/core/logger'
import type { ActivityShowData, BaseActivityData } from '../../framework/services/activity-service'
import { mvc } from '../../net/core/mvc'
import { Trace } from '../../shell/report/trace'
import { NEW_DAY } from '../shared/days'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { LuckSignMainComp } from './luck-sign-main-comp'
import { LuckSignModule } from './luck-sign-module'

export const LuckSignEntry = entryOf('LuckSign', '幸运签到', 'ui://activities/lucksign_btn')

export class LuckSignActivity extends WindowActivity {
  protected readonly Window = LuckSignMainComp
  protected override readonly Entry = LuckSignEntry

  override preload(): void {
    logger.info('[App-LuckSignActivity] 预加载')
    LuckSignModule.init()
    mvc.on(NEW_DAY, () => LuckSignModule.requestSignInInfo(), this)
  }

  override show(data: ActivityShowData = {}): void {
    Trace.logPopupDailySigninDialog(data.fromScene ?? '')
    super.show(data)
  }

  /**
   * One signed lot is enough to stop the popup. With 1 of 3 lots signed, `rewardsTime` below is 2
   * but `canGetReward` is false.
   */
  override checkPopUp(): boolean {
    return LuckSignModule.lots.length > 0 && !LuckSignModule.isTodaySignined()
  }

  override getBaseActivityData(): BaseActivityData {
    return { rewardsTime: LuckSignModule.openLots.length, customData: { canGetReward: this.checkPopUp() } }
  }
}
