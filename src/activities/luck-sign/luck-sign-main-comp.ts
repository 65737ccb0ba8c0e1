import { EVT } from '../../framework/core/evt'
import { pause } from '../../framework/core/in-time'
import { formatMoney } from '../../framework/core/texts'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { tellFailure, toast, withWaiting } from '../../framework/ui/tell'
import { buyMallItem } from '../../hall/common/purchase'
import { watchVideo } from '../../hall/common/rewarded-video'
import { randomInt } from '../../platform/base/random'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { chain } from '../../platform/ui/tween'
import { AppAds } from '../../shell/common/app-ads'
import { Trace } from '../../shell/report/trace'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { signStateOf } from './luck'
import { type Lot, LuckSignModule } from './luck-sign-module'

type Way = '普通签到' | '道具签到' | '广告签到'

const SCENE = '幸运签到'

/** Milliseconds from the moment when one card begins to turn over until the next card does. */
const STEP = 300
/** Milliseconds that a card takes to turn over. */
const TURN = 500
/** Milliseconds from the moment when the last card begins to turn over until the rewards are shown. */
const REST = 700

export class LuckSignMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actLuckSign')
  static readonly MAIN_PACK = 'actLuckSign'

  private readonly ui = this.parts({
    btn_help: UiButton,
    btn_go: UiButton,
    btn_retry: UiButton,
    btn_sign: UiButton,
    btn_all_tools: UiButton,
    btn_all_video: UiButton,
  })
  private isLoaded = false
  /** True from the press of a button until the rewards are shown. */
  private isBusy = false
  private isTurning = false

  protected override onUiLoad(): void {
    const { ui } = this
    ui.btn_help.onClick(() => AppEmbedModule.instance.showRules(LuckSignModule.getRuleContent()))
    ui.btn_retry.onClick(() => this.load())
    ui.btn_sign.onClick(() => this.press('普通签到'))
    ui.btn_all_tools.onClick(() => this.press('道具签到'))
    ui.btn_all_video.onClick(() => this.press('广告签到'))
    ui.btn_go.onClick(() => {
      this.logClick('直接进游戏')
      this.closeSilently()
      UrlJumper.jump(`qzgame://goto_game?gameid=main&fromScene=${SCENE}`)
    })
    this.listen(NEW_DAY, this.load)
    this.listen(EVT.UpdateUserItem, this.fill)
    this.fillLots()
    this.load()
    Trace.logPopupDailySigninDialog(this.fromScene)
  }

  override closeWin(): void {
    if (this.isTurning || this.isDisposed) return
    this.logClick('关闭')
    super.closeWin()
  }

  private logClick(button: string): void {
    Trace.logClickDailySigninButton(this.fromScene, SCENE, button)
  }

  private async load(): Promise<void> {
    this.isLoaded = await withWaiting(LuckSignModule.requestSignInInfo())
    if (!this.isAlive) return
    if (!this.isLoaded) {
      toast('获取签到信息失败')
      this.setPage('signState', 'failed')
    }
    this.fill()
  }

  private fill(): void {
    if (!this.isAlive || !this.isLoaded || this.isBusy) return
    const { lots, openLots } = LuckSignModule
    const byVideo = AppAds.isSupportAd() && !LuckSignModule.hasAllSignCard()
    this.setPage('signState', String(signStateOf(openLots.length, lots.length, byVideo)))
    this.fillLots()
  }

  private fillLots(): void {
    LuckSignModule.recordLuck()
    for (const lot of LuckSignModule.lots) {
      const card = this.cardOf(lot)
      const [reward] = LuckSignModule.getRewardsExtra(lot, LuckSignModule.getWeekDayNo())
      if (!card || !reward) continue
      card.icon = reward.icon
      card.title = reward.itemName
      card.setText('count', `x${formatMoney(reward.itemNum)}`)
      card.setPage('ctrlSign', Number(lot.isSignedToday))
      card.setPage('subscript', LuckSignModule.luckOf(lot))
    }
  }

  private cardOf(lot: Lot): UiComponent | null {
    return this.getChild<UiComponent>(`compItem${LuckSignModule.lots.indexOf(lot) + 1}`)
  }

  private async press(way: Way): Promise<void> {
    if (this.isBusy) {
      if (way === '广告签到' && !AppAds.isPlaying) toast('签到处理中，请稍候')
    } else if (LuckSignModule.openLots.length === 0) toast('今日所有签到项已完成')
    else if (way === '道具签到' && !LuckSignModule.hasAllSignCard()) toast('完成每日任务可获得全签卡~')
    else {
      this.logClick(way)
      this.isBusy = true
      const { lots } = LuckSignModule
      if (way !== '广告签到' || (await watchVideo({ adScene: SCENE }))) await this.sign(way, lots)
      this.isBusy = false
    }
    this.fill()
  }

  /**
   * Checks the player in for one of the day's lucky cards (`lots`), or for all cards that are left. The rewards of the
   * successful check-ins are shown, even if others have failed or the window has closed.
   */
  private async sign(way: Way, lots: readonly Lot[]): Promise<void> {
    const open = lots.filter((lot) => !lot.isSignedToday)
    // Prefers a card whose last check-in got no answer. If there is no such card, chooses one at random.
    const next = open.find((lot) => lot.isAnswerLost) ?? open[randomInt(open.length)]!
    const wanted = way === '普通签到' ? [next] : open
    const askedOn = LuckSignModule.getWeekDayNo()
    const endings = await withWaiting(LuckSignModule.requestDoSignin(wanted))
    const signed = wanted.filter((_, index) => endings[index]!.end === 'granted')
    const failure = endings.find(({ end }) => end === 'refused') ?? endings.find(({ end }) => end === 'unknown')
    if (!lots.every((lot) => lot.isCurrent)) return
    if (failure) tellFailure(failure, '签到失败')
    else if (way === '道具签到') this.useCard()
    if (signed.length === 0) return

    // The weekday for which the server has counted the check-in. If midnight came during the request, this may be the
    // day before.
    const weekday = signed.some((lot) => lot.isSignedToday) ? LuckSignModule.getWeekDayNo() : askedOn
    Trace.logReceiveDailySigninReward(this.fromScene, way, weekday, signed.map((lot) => lot.classId).join(','))
    LuckSignModule.recordLuck()
    if (this.isAlive) await this.turnUp(signed)
    const rewards = signed.flatMap((lot) => LuckSignModule.rewardsOf(lot, weekday))
    const mark = way === '广告签到' ? { isAds: true } : { isFreeRewards: true }
    if (rewards.length > 0) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: SCENE, ...mark })
  }

  private useCard(): void {
    toast('全签卡道具使用成功!')
    buyMallItem({
      mallId: LuckSignModule.getAllSignMallId(),
      unlisted: { name: '全签卡', price: 1 },
      priceType: MallPriceType.Item,
      scenes: { openScenes: this.fromScene, buyScenes: SCENE },
      // `sign` already shows the rewards that the player gets for this item.
      silent: true,
    })
  }

  private async turnUp(lots: readonly Lot[]): Promise<void> {
    this.isTurning = true
    for (const [index, lot] of lots.entries()) {
      const card = this.cardOf(lot)
      if (!card) continue
      chain(card)
        .wait(((index + 1) * STEP) / 1000)
        .to(TURN / 2000, { scaleX: 0 }, { ease: 'sineIn' })
        .call(() => {
          card.setPage('ctrlSign', 1)
          card.setPage('subscript', LuckSignModule.luckOf(lot))
        })
        .to(TURN / 2000, { scaleX: 1 }, { ease: 'sineOut' })
    }
    await pause(REST + STEP * lots.length)
    this.isTurning = false
  }
}
