/*
 * Ties the first-recharge offer to the hall, which asks here whether to show the button and open
 * the window. The answers come from the shared `offer`, so hall and window work from one state.
 */
import { EVT } from '../../framework/core/evt'
import { mvc } from '../../net/core/mvc'
import { AppEvent } from '../../shell/common/app-event'
import { NEW_DAY } from '../shared/days'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { NewFirstRechargeMainComp } from './new-first-recharge-main-comp'
import { FIRST_RECHARGE, NewFirstRechargeModule as offer } from './new-first-recharge-module'

export const NewFirstRechargeEntry = entryOf(FIRST_RECHARGE, '首充', 'ui://activities/newfirstrecharge_btn')

export class NewFirstRecharge extends WindowActivity {
  protected readonly Window = NewFirstRechargeMainComp
  protected override readonly Entry = NewFirstRechargeEntry
  protected override readonly redTip = offer.redTip

  override preload(uid: number): void {
    super.preload(uid)
    offer.preload()
    // The first `refresh` after `preload` notifies the hall in any case, because `offer.preload`
    // sets `hadEntry` to null.
    for (const news of [AppEvent.MallDynDataReady, EVT.UpdateUserItem, NEW_DAY] as const)
      mvc.on(news, () => offer.refresh(), this)
  }

  override isActive(): boolean {
    return offer.hasEntry
  }

  /**
   * Worked out afresh at each call, whereas `hasEntry` keeps the result of the last `refresh`.
   */
  override checkPopUp(): boolean {
    return offer.standing.popsUp
  }

  protected override refreshRedTip(): void {
    offer.refreshRedTip()
  }
}
