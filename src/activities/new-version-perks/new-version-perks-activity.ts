/*
 * Decides when the update perks appear in the hall and pop up, with all state coming from
 * NewVersionPerksModule. Preloading starts the module and tries to get the item; later events make
 * the hall ask again whether the button belongs there. The popup needs an active state and a
 * reward still open today.
 */
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import type { BaseActivityData } from '../../framework/services/activity-service'
import { mvc } from '../../net/core/mvc'
import { AppEvent } from '../../shell/common/app-event'
import { UIEvents } from '../../shell/common/ui-events'
import { NEW_DAY } from '../shared/days'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { NewVersionPerksMainComp } from './new-version-perks-main-comp'
import { NewVersionPerksModule, PerksState } from './new-version-perks-module'

export const NewVersionPerksEntry = entryOf('NewVersionPerks', '更新福利', 'ui://activities/newversionperks_btn')

export class NewVersionPerksActivity extends WindowActivity {
  protected readonly Window = NewVersionPerksMainComp
  protected override readonly Entry = NewVersionPerksEntry

  override preload(): void {
    logger.info('[App-NewVersionPerksActivity] 预加载')
    NewVersionPerksModule.init()
    // Gets the player his item. The hall doesn't do so as long as another activity's button is in this one's place.
    const getItem = () => NewVersionPerksModule.checkNewVersionPerks()
    mvc.on(AppEvent.MallDynDataReady, getItem, this)
    // Also tried at once, in case the mall data arrived before this listener existed.
    getItem()
    if (!NewVersionPerksModule.signin) return
    const refreshEntry = () => mvc.send(UIEvents.ACTIVITY_ENTRY_REFRESH, this.name)
    for (const news of [AppEvent.MallDynDataReady, NEW_DAY] as const) mvc.on(news, refreshEntry, this)
    // Changes to other items are ignored, as they don't affect this button.
    mvc.on(EVT.UpdateUserItem, (itemId) => itemId === NewVersionPerksModule.itemId && refreshEntry(), this)
  }

  override isActive(): boolean {
    // The check also tries to get the item, so asking for the state can do more than read it.
    return [PerksState.HAS_REWARD, PerksState.EFFECTED].includes(NewVersionPerksModule.checkNewVersionPerks())
  }

  override checkPopUp(): boolean {
    return this.isActive() && NewVersionPerksModule.hasUnReceiveRewardsToday()
  }

  override getBaseActivityData(): BaseActivityData {
    // The number is 1 or 0, a flag for today rather than a count of rewards.
    return { rewardsTime: Number(NewVersionPerksModule.hasUnReceiveRewardsToday()), customData: {} }
  }
}
