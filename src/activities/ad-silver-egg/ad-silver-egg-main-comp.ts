/*
 * Shows the coins that one video gives and lets the player claim them. `fill` draws the card from
 * the current mall data, and `claim` waits for the video and the purchase, draws the card again
 * and closes the window.
 */
import { formatMoney } from '../../framework/core/texts'
import { claimByVideo } from '../../hall/common/rewarded-video'
import { UiButton } from '../../platform/ui/button'
import { AppEvent } from '../../shell/common/app-event'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { packOf } from '../shared/packs'
import { ADSilverEggModule } from './ad-silver-egg-module'

const SCENE = '看视频领银蛋'

export class ADSilverEggMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actADSilverEgg')
  static readonly MAIN_PACK = 'actADSilverEgg'
  static override readonly MAIN_NAME = 'ADSilverEggComp'

  private readonly ui = this.parts({ btn_receive: UiButton })

  protected override onUiLoad(): void {
    this.ui.btn_receive.onClick(this.claim, this)
    // The pack is read anew in each `fill`, so the card follows when mall data arrives or a new
    // day begins while the window is open.
    for (const news of [AppEvent.MallDynDataReady, NEW_DAY] as const) this.listen(news, this.fill)
    this.fill()
  }

  protected override onUiAttached(): void {
    Trace.logPopupWatchAdsReceiveHbDialog(this.fromScene)
  }

  private fill(): void {
    const pack = packOf(ADSilverEggModule.getADSilverEgg())
    // The page is 1 for a pack that is sold out, 0 for one that can be claimed and 'none' if there
    // is no pack.
    this.setPage('buyState', pack ? Number(pack.isSoldOut) : 'none')
    if (pack) this.setText('card.price', formatMoney(pack.coins))
  }

  private async claim(): Promise<void> {
    const bought = await claimByVideo({
      adScene: SCENE,
      mallId: ADSilverEggModule.getADSilverEgg(),
      scenes: { openScenes: this.fromScene, buyScenes: '看广告补充银蛋' },
      showRewards: { isAds: true, fromScene: SCENE },
    })
    // The player may have closed the window during the video, and then there is nothing left to
    // draw or close.
    if (!bought || !this.isAlive) return
    this.rewarded = true
    this.fill()
    this.closeWin()
  }
}
