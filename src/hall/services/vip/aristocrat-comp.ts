/*
 * Shows one VIP level at a time, with its privileges, its free pack and its paid pack, next to the
 * player's own progress. `selected` is the level on show, which can differ from the level the
 * player holds. `showLevel` sets it and redraws everything that depends on it, while
 * `showProgress` depends only on the player's standing. `take` serves both packs and always acts
 * on `selected`. The VIP data comes from `AristocratModule`, and events from it or from the mall
 * redraw the page.
 */
import { EVT } from '../../../framework/core/evt'
import { configMgr } from '../../../framework/managers/config-mgr'
import { MallPriceType } from '../../../framework/services/mall-prototype'
import { AppEmbedModule, type RewardRecord } from '../../../framework/ui/app-embed-module'
import { packsOf } from '../../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { UiList } from '../../../platform/ui/list'
import { UiObject } from '../../../platform/ui/object'
import { UiProgress } from '../../../platform/ui/progress'
import { AppEvent } from '../../../shell/common/app-event'
import { coinsIn } from '../../../shell/common/rewards'
import { UIEvents } from '../../../shell/common/ui-events'
import { Trace } from '../../../shell/report/trace'
import { buyMallItem } from '../../common/purchase'
import { HeadFramePreviewComp } from '../dress-up/head-frame-preview-comp'
import { ScenePreviewComp } from '../dress-up/vip-scene-preview-comp'
import { AristocratModule, MAX_LEVEL } from './aristocrat-module'
import { badgeUrl, POINTS_A_YUAN, type PrivilegeLine, privilegesOf, shortNumber, valuePercent } from './vip-rules'

const BUY_SCENE = '贵族特权'

const vip = AristocratModule.instance
/**
 * A player without VIP data counts as level 0 with no points, so the callers need no null check.
 */
const standing = () => vip.getMyAristocratInfo() ?? { level: 0, point: 0, isFrozen: false }
/**
 * The free pack can still be claimed while purchases of it are left. A level without a free pack
 * counts as having none left.
 */
const hasFreeGift = (level: number) => (vip.getGiftInfoByLevel(level, true)?.purchaseTotalLimitTimes ?? 0) > 0

/** The VIP page: the levels, what each of them gives, and how much the player has to pay to reach the next one. */
export class AristocratComp extends FuiWinComp {
  static readonly PACKS = packsOf('hall', 'aristocrat', 'common', 'items')
  static readonly MAIN_PACK = 'aristocrat'
  static readonly MAIN_NAME = 'AristocratComp'

  private readonly ui = this.parts({
    btn_close: UiButton,
    btn_rule: UiButton,
    btn_goto_recharge: UiButton,
    loader_vip_icon: UiObject,
    vip_progress: UiProgress,
    list_switch: UiList,
    list_vip_desc: UiList,
    list_free: UiList,
    btn_reward: UiButton,
    btn_reward_ahead: UiButton,
    list_discount: UiList,
    btn_buy: UiButton,
    txt_percent: UiObject,
  })
  private selected = 1
  private fromScene = ''
  private isBuying = false

  protected override registEvents(): void {
    const { ui } = this
    ui.btn_close.onClick(this.closeWin, this)
    ui.btn_rule.onClick(showRules)
    ui.btn_goto_recharge.onClick(this.recharge, this)
    // Both buttons claim the free pack. `take` itself turns away a player whose level is too low.
    for (const button of [ui.btn_reward, ui.btn_reward_ahead]) button.onClick(() => this.take(true))
    ui.btn_buy.onClick(() => this.take(false))
    ui.list_switch.itemRenderer = (index, tab) => fillTab(tab, index + 1)
    // List indexes start at 0 and levels at 1, hence the `+ 1` here and the `- 1` in `showLevel`.
    ui.list_switch.on('itemClick', () => this.showLevel(ui.list_switch.selectedIndex + 1))
    // News about another scheme is ignored. Otherwise the whole page is loaded again, which also
    // returns from the selected level to the player's own.
    this.listen(EVT.UpdateAristocratInfo, ({ schemeId }) => schemeId === vip.schemeId && this.onUiLoad())
    // Unlike the event above, this one keeps the selected level, because only the packs may have
    // changed.
    this.listen(AppEvent.MallDynDataReady, () => this.showLevel(this.selected))
  }

  protected override onUiLoad(): void {
    this.showProgress()
    // A player at level 0 sees level 1, and one above `MAX_LEVEL` sees `MAX_LEVEL`.
    this.showLevel(Math.min(standing().level || 1, MAX_LEVEL))
    this.scheduleOnce(0, () => vip.autoRetroactivePurchase())
  }

  /**
   * The purchase and the click reports use this scene name, so it has to be set before the player
   * taps anything.
   */
  showWithTaceData({ fromScene = '' }: { fromScene?: string }): void {
    this.fromScene = fromScene
    Trace.logShowVipPage(fromScene, this.pageName)
  }

  private get pageName(): string {
    return `贵族${this.selected}`
  }

  private showProgress(): void {
    const { loader_vip_icon, vip_progress } = this.ui
    const { level, point, isFrozen } = standing()
    const isLent = vip.isLent({ level, point })
    // 0 means that there is no next level to reach. The text then gives the total paid so far.
    const need = level < MAX_LEVEL ? vip.getLevelNeedPoint(level + 1) : 0
    const words = need
      ? `再充值${Math.ceil((need - point) / POINTS_A_YUAN)}元即可升级到贵族${level + 1}`
      : `您已累计充值${point / POINTS_A_YUAN}元`
    // A frozen or lent level takes precedence over both texts, because any payment restores it.
    this.setText('txt_vip_desc', isFrozen || isLent ? '任意充值一笔，即可解冻' : words)
    this.setPage('frozen', isFrozen ? 'yes' : 'no')
    loader_vip_icon.icon = badgeUrl(Math.min(level, MAX_LEVEL))
    // Without a next level, maximum and value are both `point`, so the bar is full.
    vip_progress.max = need || point
    vip_progress.value = point
    vip_progress.getChild('title')!.visible = need > 0 && !isLent
  }

  private showLevel(level: number): void {
    const { list_switch, list_vip_desc } = this.ui
    this.selected = level
    list_switch.numItems = MAX_LEVEL
    list_switch.selectedIndex = level - 1
    for (const [i, words] of ['特权', '免费礼包', '特权礼包'].entries())
      this.setText(`txt_title_${i + 1}`, `贵族${level}${words}`)

    const lines = privilegesOf(level, (each) => vip.getAristocratCfgByLevel(each))
    list_vip_desc.fill(lines, fillPrivilege)
    this.showPacks(level)
  }

  private showPacks(level: number): void {
    const { list_free, btn_reward, list_discount, btn_buy, txt_percent } = this.ui
    const isAhead = standing().level < level
    const free = vip.getGiftInfoByLevel(level, true)
    fillRewards(list_free, free?.rewards)
    this.setPage('reach', isAhead ? 'ahead' : 'held')
    btn_reward.enabled = hasFreeGift(level)
    // "已领取" appears only if the pack exists and no claim is left. A level without a free pack
    // shows a disabled "领取".
    btn_reward.title = !free || btn_reward.enabled ? '领取' : '已领取'

    const paid = vip.getGiftInfoByLevel(level, false)
    const coins = coinsIn(paid?.rewards ?? [])
    fillRewards(list_discount, paid?.rewards)
    btn_buy.visible = !!paid
    txt_percent.visible = coins > 0
    // Without a paid pack, the button and the percentage are already hidden, and there is no price
    // to read below.
    if (!paid) return
    // For a level not yet reached, the button stays on even without purchases left, so that a tap
    // gets the hint from `take` about the level needed.
    btn_buy.enabled = isAhead || paid.purchaseTotalLimitTimes > 0
    btn_buy.title = btn_buy.enabled ? `${paid.zbPrice}Z币` : '已购买'
    txt_percent.text = `${valuePercent(coins, paid.zbPrice)}%`
  }

  /** Claims the free pack of the selected level, or buys the paid one. */
  private async take(isFree: boolean): Promise<void> {
    const verb = isFree ? '领取' : '购买'
    const { level, isFrozen } = standing()
    // The level is checked before the freeze, so a player who is too low is told to rise even if
    // he is frozen as well.
    if (level < this.selected) return toast(`升级到对应等级贵族即可${verb}`)
    if (isFrozen) return toast(`当前贵族已被冻结，无法${verb}`)
    const gift = vip.getGiftInfoByLevel(this.selected, isFree)
    // One flag covers both packs, so the paid pack can't be bought while a claim of the free one
    // is still running.
    if (!gift || this.isBuying) return

    this.isBuying = true
    const bought = await buyMallItem({
      mallId: gift.id,
      priceType: isFree ? MallPriceType.Free : MallPriceType.ZB,
      aristocrat_scheme_id: vip.schemeId,
      scenes: { openScenes: this.fromScene, rechargeJumpReason: '主动发起', buyScenes: BUY_SCENE },
      showRewards: { fromScene: '贵族特权礼包' },
      texts: { refused: `${verb}失败` },
      // The click is reported from this callback and not at the start of `take`, so taps turned
      // away above leave no report.
      onChecksPassed: (item, price) => {
        Trace.logClickVipPageButton(isFree ? '升级领取' : `${price}z币`, this.fromScene, this.pageName)
        Trace.logClickMallItem(BUY_SCENE, gift.id, this.fromScene, 0, '', item.displayName, price)
      },
    })
    this.isBuying = false
    // Only a free pack puts a red dot on a tab, so buying a paid one needs no update.
    if (bought && isFree) mvc.send(UIEvents.REDTIP_STATUS_UPDATE, ['Aristocrat'])
    // The player may have closed the page during the purchase. Otherwise `showLevel` redraws the
    // buttons and red dots with the purchases now left.
    if (this.isAlive) this.showLevel(this.selected)
  }

  private recharge(): void {
    Trace.logClickVipPageButton('去充值', this.fromScene, this.pageName)
    this.closeWin()
    AppEmbedModule.instance.openShop('zb')
  }
}

function fillTab(tab: UiComponent, level: number): void {
  const { level: held, isFrozen } = standing()
  tab.title = `贵族${level}`
  tab.icon = badgeUrl(level)
  // The dot marks a free pack that `take` would let the player claim now: his level is reached,
  // isn't frozen, and a claim is left.
  tab.getChild('img_redTips')!.visible = !isFrozen && level <= held && hasFreeGift(level)
}

function fillPrivilege(row: UiComponent, { key, des = '', isRaised, preview, itemId }: PrivilegeLine): void {
  const button = row.getChild('btn_icon')!
  row.setPage('kind', isRaised ? 'raised' : 'new')
  row.setText('txt_desc', des)
  // The preview button needs both a preview and an item id, because the windows opened below are
  // filled by that id.
  button.visible = !!preview && !!itemId
  button.setClick(async () => {
    if (!itemId) return
    // Only the `table` privilege opens the scene preview. Other privileges with a preview open the
    // head frame window, which also gets the description.
    if (key === 'table') (await ScenePreviewComp.mountOrTell(true, { onlyOne: true }))?.showWithData(itemId)
    else (await HeadFramePreviewComp.mountOrTell(false, { onlyOne: true, isModal: true }))?.showWithData(itemId, des)
  })
}

/**
 * A missing pack counts as an empty list, which removes the rewards of the level shown before.
 */
function fillRewards(list: UiList, rewards: RewardRecord[] = []): void {
  list.fill(rewards, (cell, { icon, itemNum }) => {
    cell.getChild('loader_icon')!.icon = icon
    cell.setText('txt_count', `x${shortNumber(itemNum)}`)
  })
}

function showRules(): void {
  // Without a config or an entry for the rules, a tap on the button does nothing.
  const texts = configMgr.getConfig<{ languageKey: string; content: string }[]>('language')
  const rules = texts?.find(({ languageKey }) => languageKey === 'aristocrat_rule')
  if (rules) AppEmbedModule.instance.showRules(rules.content)
}
