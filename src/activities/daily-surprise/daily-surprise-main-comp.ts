/*
 * Shows three daily packs and an offer that contains all three, and sells them. The window reads
 * the packs anew from `DailySurpriseModule` each time it is filled: on opening, on a new day, when
 * the mall's counters arrive and after a purchase. No copy of the packs is kept in a field, so
 * each click handler works with the packs of the fill that set it.
 */
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { priceText, worthText } from '../../hall/common/price-text'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { AppEvent } from '../../shell/common/app-event'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import { fillPackCard } from '../shared/pack-card'
import { type Pack, valueRate } from '../shared/packs'
import { fillRewardCell } from '../shared/reward-cell'
import { DailySurpriseModule, type PackSet } from './daily-surprise-module'

export class DailySurpriseMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actDailySurprise')
  static readonly MAIN_PACK = 'actDailySurprise'

  private readonly ui = this.parts({
    btn_rule: UiButton,
    btn_total_buy: UiButton,
    item_1: UiComponent,
    item_2: UiComponent,
    item_3: UiComponent,
  })

  protected override onUiLoad(): void {
    this.ui.btn_rule.onClick(() => AppEmbedModule.instance.showRules(DailySurpriseModule.getRuleContent()))
    this.listen(NEW_DAY, this.fill)
    this.listen(AppEvent.MallDynDataReady, this.fill)
    this.show()
  }

  /**
   * Runs on opening and again after each successful purchase, so the popup is reported each time.
   * Packs at 6, 12, 18 and 30 are reported as "6+12+18+30". Without packs nothing is reported.
   */
  private show(): void {
    const set = this.fill()
    const prices = set && [...set.singles, set.all].map(({ price }) => price).join('+')
    if (prices) Trace.logPopupDailySurpriseDialog(prices, this.fromScene)
  }

  private fill(): PackSet | null {
    const set = DailySurpriseModule.getUserMallsInfo()
    this.setPage('buyState', set ? '0' : 'none')
    if (!set) return null
    const { singles, all } = set
    const { item_1, item_2, item_3 } = this.ui
    for (const [i, card] of [item_1, item_2, item_3].entries()) this.fillSingle(card, `_${i + 1}`, singles[i]!, all)
    this.fillAll(set)
    return set
  }

  private fillSingle(card: UiComponent, slot: string, pack: Pack, all: Pack): void {
    // Whoever has bought the offer of all packs already has this one, so its card counts as sold
    // out too. The computed value has to follow `...pack` below, or the pack's own flag would
    // replace it.
    const isSoldOut = pack.isSoldOut || all.isSoldOut
    fillPackCard(card, { ...pack, isSoldOut, rate: Math.floor(valueRate(pack)), worth: worthText(pack.coins) }, slot)
    // The first reward is the coins, which `fillPackCard` has already shown.
    for (const n of [1, 2]) fillRewardCell(card.getChild(`reward_item${slot}_${n}`)!, pack.rewards[n])
    card.getChild(`btn_buy${slot}`)!.setClick(() => this.buy(pack, [all]))
  }

  private fillAll({ singles, all }: PackSet): void {
    const { btn_total_buy: button } = this.ui
    button.title = all.isSoldOut ? '已打包购买所有礼包' : `${priceText(all.price)}购买所有礼包`
    // One sold single is enough to lock this button, because the offer would sell that pack a
    // second time. The title changes only when the offer itself is sold out.
    button.enabled = ![...singles, all].some(({ isSoldOut }) => isSoldOut)
    button.setClick(() => this.buy(all, singles))
  }

  private async buy({ id }: Pack, others: Pack[]): Promise<void> {
    const order = { mallId: id, syncPkgFlag: true, label: '每日惊喜', roomId: 0, rewardScene: '每日惊喜购买奖励' }
    // The window may have been closed while the purchase was running, so it is filled again only
    // if it is still alive.
    if ((await this.buyPack({ ...order, rivals: others.map((pack) => pack.id) })) && this.isAlive) this.show()
  }
}
