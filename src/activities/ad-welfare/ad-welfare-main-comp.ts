/*
 * Shows two cards: one gives coins for each video, the other an extra reward for having watched
 * enough of them. `fill` draws both from the module, when the window loads and again when mall
 * data arrives or a new day begins. `watch` and `claimExtra` each wait for their claim and then
 * meet in `claimed`, which updates the red tip and the cards.
 */
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { claimAdItem, grantedByVideo } from '../../hall/common/rewarded-video'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { AppEvent } from '../../shell/common/app-event'
import { coinsReward } from '../../shell/common/rewards'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { packOf } from '../shared/packs'
import { ADWelfareModule } from './ad-welfare-module'

const SCENE = '看广告领福利'

export class ADWelfareMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actADWelfare')
  static readonly MAIN_PACK = 'actADWelfare'
  static override readonly MAIN_NAME = 'ADWelfareComp'

  private readonly ui = this.parts({
    btn_rule: UiButton,
    itemCompt1: UiComponent,
    itemCompt2: UiComponent,
    'itemCompt1.btn_video': UiButton,
    'itemCompt2.btn_reward': UiButton,
  })

  private get scenes() {
    return { openScenes: this.fromScene, buyScenes: '广告福利' }
  }

  protected override registEvents(): void {
    const { ui } = this
    ui.btn_rule.onClick(() => AppEmbedModule.instance.showAlert(ADWelfareModule.getADWelfare().ruleContent ?? ''))
    ui['itemCompt1.btn_video'].onClick(this.watch, this)
    for (const news of [AppEvent.MallDynDataReady, NEW_DAY] as const) this.listen(news, this.fill)
  }

  protected override onUiLoad(): void {
    this.fill()
    // With `isPage` set, both events are logged, otherwise only the second.
    if (this.createData.isPage) Trace.logPopupWatchAdsReceiveHbDialog(this.fromScene)
    Trace.logPopupNewWatchAdsReceiveHbDialog(this.fromScene)
  }

  /**
   * Both cards are drawn together, because the number of videos left also decides how far away the
   * extra reward is.
   */
  private fill(): void {
    this.fillVideo()
    this.fillExtra()
  }

  private fillVideo(): void {
    const { itemCompt1: card, 'itemCompt1.btn_video': button } = this.ui
    const left = ADWelfareModule.getAdWelfareCount()
    card.title = ADWelfareModule.getADWelfare().randomMallId?.desc ?? ''
    card.setText('txt_count', `剩余${left}次`)
    // On both cards page 1 of `grayCtrl` goes with a button that can be pressed, and page 0 with
    // one that can't.
    card.setPage('grayCtrl', Number(left > 0))
    button.enabled = left > 0
  }

  private fillExtra(): void {
    const { itemCompt2: card, 'itemCompt2.btn_reward': button } = this.ui
    const extra = ADWelfareModule.getNextExtra()
    // There is no reward if no extra item is configured, if its pack isn't found or if the pack is
    // empty. The card is hidden then.
    const reward = extra && packOf(extra.mallId)?.rewards[0]
    card.visible = !!reward
    if (!reward) return
    const { mallId, isTaken, missing } = extra
    // A reward is in one of three states. With 5 videos left and the first reward not taken,
    // `missing` is 5 - 3 = 2, so the tip shows and the button is off. With 3 left it is 0 and the
    // button is on. Once the reward is taken, the button is off and there is no tip.
    const isReady = !isTaken && missing === 0
    card.title = `${reward.itemName}x${reward.itemNum}`
    card.icon = reward.icon
    card.setText('tipCount', `${missing}次后领取`)
    card.setPage('c_tip', Number(!isTaken && !isReady))
    card.setPage('grayCtrl', Number(isReady))
    button.title = isTaken ? '已领取' : '领取'
    button.enabled = isReady
    // The next reward can differ from one `fill` to the next, so the handler is set here with the
    // id of the reward that the card shows.
    button.setClick(() => this.claimExtra(mallId))
  }

  private async watch(): Promise<void> {
    const granted = await grantedByVideo({
      adScene: SCENE,
      mallId: ADWelfareModule.getRandomMallId(),
      scenes: this.scenes,
    })
    if (!granted) return
    // The mall item only says how many coins are possible. How many the player got is in the answer.
    const coins = coinsReward(granted[0]?.give_item_param4 ?? 0)
    // The coins are shown even if the window has been closed during the video, because the player
    // has them already.
    AppEmbedModule.instance.showReciveRewardsComp([coins], { isAds: true, fromScene: SCENE })
    this.claimed()
  }

  private async claimExtra(mallId: number): Promise<void> {
    const showRewards = { isFreeRewards: true, fromScene: SCENE }
    if (await claimAdItem({ mallId, scenes: this.scenes, showRewards })) this.claimed()
  }

  /**
   * The red tip outlives the window, so it is refreshed in any case, and the cards only while the
   * window is there.
   */
  private claimed(): void {
    ADWelfareModule.refreshRedTip()
    if (this.isAlive) this.fill()
  }
}
