/*
 * Fetches the player's week card when the activity is preloaded and later uses the stored answer
 * to decide whether the window pops up. The popup check is synchronous and starts no request, so
 * it can say yes only after a query has been answered.
 */
import { logger } from '../../framework/core/logger'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { firstRechargeSettings } from './settings'
import { NewFirstRechargeWeekCardMainComp } from './week-card-main-comp'
import { NewFirstRechargeWeekCardModule as weekCard } from './week-card-module'

export const NewFirstRechargeWeekCardEntry = entryOf(
  'NewFirstRechargeWeekCard',
  '首充周卡',
  'ui://activities/newfirstrechargeweekcard_btn',
)

export class NewFirstRechargeWeekCardActivity extends WindowActivity {
  protected readonly Window = NewFirstRechargeWeekCardMainComp
  protected override readonly Entry = NewFirstRechargeWeekCardEntry

  override preload(uid: number): void {
    super.preload(uid)
    if (firstRechargeSettings().isMissing) logger.warn('[NewFirstRechargeWeekCard] 配置 newFirstRecharge 未加载')
    // Forced, because an answer already kept for this player would otherwise be enough, and its
    // claimed flag may date from an earlier day. Nothing waits for the result here; a failed query
    // resolves to false.
    weekCard.requestMonthCardList(true)
  }

  override checkPopUp(): boolean {
    return weekCard.card?.isDue ?? false
  }
}
