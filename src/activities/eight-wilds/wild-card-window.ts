import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import type { Bought } from '../../hall/common/purchase'
import { mvc } from '../../net/core/mvc'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { rewardsClosed } from '../shared/rewards-closed'
import { EightWildsModule, EVT_BUY_SUCCESS, EVT_UPDATE } from './eight-wilds-module'

/** Base of the windows in which the player gets wild card items. */
export class WildCardWindow extends ActivityWindow {
  static readonly PACKS = activityPacks('actEightWilds')
  static readonly MAIN_PACK = 'actEightWilds'

  /** Shows the new wild card items and takes the player to a table, unless he has closed the window meanwhile. */
  protected async playWith({ rewards }: Bought, isAds = false): Promise<void> {
    EightWildsModule.setPendingConsume()
    mvc.send(EVT_UPDATE)
    if (rewards.length > 0) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '红桃福卡', isAds })
    if (!this.isAlive) return
    if (rewards.length > 0) await rewardsClosed(this)
    EightWildsModule.jumpToBahongtaoRoom()
    mvc.send(EVT_BUY_SUCCESS)
  }

  protected override registEvents(): void {
    this.listen(EVT_BUY_SUCCESS, this.closeSilently)
  }
}
