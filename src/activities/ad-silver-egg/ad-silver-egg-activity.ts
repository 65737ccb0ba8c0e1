/*
 * Offers a mall item for watching a video, as a window activity with an entry. Support for ads
 * decides whether the activity is active at all, and the module decides whether the window may
 * also pop up.
 */
import { logger } from '../../framework/core/logger'
import { AppAds } from '../../shell/common/app-ads'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { ADSilverEggMainComp } from './ad-silver-egg-main-comp'
import { ADSilverEggModule } from './ad-silver-egg-module'

export const ADSilverEggEntry = entryOf('AdSilverEgg', '看广告补充银蛋', 'ui://activities/superSaverHpBean_btn')

/** Gives the player a large number of coins for one video. */
export class ADSilverEggActivity extends WindowActivity {
  protected readonly Window = ADSilverEggMainComp
  protected override readonly Entry = ADSilverEggEntry
  protected override readonly hasPage = true

  override preload(): void {
    logger.info('[App-ADSilverEgg] 预加载')
  }

  override isActive(): boolean {
    return AppAds.isSupportAd()
  }

  /**
   * The activity stays active when the item is used up; only the popup also needs a claim that is
   * left.
   */
  override checkPopUp(): boolean {
    return this.isActive() && ADSilverEggModule.isPopupActive()
  }
}
