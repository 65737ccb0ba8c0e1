/*
 * Lets the player choose between watching a video, buying and simply joining. Held items, videos
 * left and the pointing finger are computed in `refresh`, which runs on opening, after
 * `EVT_UPDATE` and when the number of wild card items changes. A successful video leads through
 * `playWith` to a table, while buying is left to a second window, `BuyWildsComp`.
 */
import { EVT } from '../../framework/core/evt'
import { toast } from '../../framework/ui/tell'
import { labelValue, MAX_PAY_LABEL } from '../../hall/common/label-condition'
import { mallItem, mallService } from '../../hall/common/purchase'
import { claimByVideo } from '../../hall/common/rewarded-video'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { AppAds } from '../../shell/common/app-ads'
import { openWindow } from '../shared/window-activity'
import { BuyWildsComp } from './buy-wilds-comp'
import { EightWildsModule, EVT_UPDATE, getCfg, WILDS_SCENE, wildsScenes } from './eight-wilds-module'
import { fingerFor } from './offer'
import { WildCardWindow } from './wild-card-window'

const MISCONFIGURED = '配置异常'

/**
 * Offers three ways to a table of the game's variant "eight hearts": with a wild card item for a video, with a wild
 * card item that the player buys, or without such an item.
 */
export class EightWildsMainComp extends WildCardWindow {
  private readonly ui = this.parts({
    'comp_item_0.btn_todo': UiButton,
    'comp_item_0.txt_videoNum': UiText,
    'comp_item_1.btn_todo': UiButton,
    'comp_item_1.txt_itemiNum': UiText,
    'comp_item_2.btn_todo': UiButton,
  })
  private isProcessing = false

  protected override registEvents(): void {
    // The base class listens for `EVT_BUY_SUCCESS` here. Without this call the window would stay
    // open after a purchase in `BuyWildsComp`.
    super.registEvents()
    this.ui['comp_item_0.btn_todo'].onClick(this.watch, this)
    this.ui['comp_item_1.btn_todo'].onClick(this.buy, this)
    this.ui['comp_item_2.btn_todo'].onClick(this.join, this)
    this.listen(EVT_UPDATE, this.refresh)
    this.listen(EVT.UpdateUserItem, (itemId) => itemId === getCfg('wildCardItemId') && this.refresh())
  }

  protected override onUiLoad(): void {
    this.refresh()
  }

  private refresh(): void {
    const cards = EightWildsModule.heldCards()
    const hasAds = AppAds.isSupportAd()
    // While there is no mall service, the empty array leaves `canWatch` undefined and both numbers
    // 0, so the video button is disabled.
    const [canWatch, videosLeft = 0, limit = 0] = mallService()?.getPurchasableTimes(getCfg('videoGetMallId')) ?? []
    const maxPay = labelValue(MAX_PAY_LABEL) ?? 0
    this.ui['comp_item_0.txt_videoNum'].setVar('num', videosLeft)
    this.ui['comp_item_0.btn_todo'].enabled = !!canWatch
    this.ui['comp_item_1.txt_itemiNum'].setVar('num', cards)
    this.setPage('type', hasAds ? 0 : 1)
    // With a limit of 5 and 2 videos left, 3 have been watched. That is just enough for the finger
    // to point at the video, if the player holds no item, ads are supported and his largest
    // payment is at most 1.
    this.setPage('cFinger', fingerFor({ cards, hasAds, videosLeft, videosWatched: limit - videosLeft, maxPay }))
  }

  private async watch(): Promise<void> {
    // A second tap while the video or its claim is still running is ignored, so one video can't
    // start two claims.
    if (this.isProcessing) return
    this.isProcessing = true
    const bought = await claimByVideo({
      mallId: getCfg('videoGetMallId'),
      adScene: WILDS_SCENE,
      scenes: wildsScenes('看广告领红桃福卡'),
      closedText: '广告未完成，未获得奖励',
      errorText: '广告播放出错',
      texts: { missing: MISCONFIGURED, refused: '领取失败，请重试' },
    })
    this.isProcessing = false
    if (bought) await this.playWith(bought, true)
  }

  private buy(): void {
    // `BuyWildsComp` sells both the single item and the pack, so it opens only if the mall has
    // both.
    const isSold = mallItem(getCfg('voItemMallId')) && mallItem(getCfg('pkgBuyMallId'))
    if (isSold) openWindow(BuyWildsComp, { fromScene: WILDS_SCENE })
    else toast(MISCONFIGURED)
  }

  private join(): void {
    EightWildsModule.jumpToBahongtaoRoom()
    this.closeSilently()
  }
}
