import { formatMoney } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { toast, withWaiting } from '../../framework/ui/tell'
import { priceText } from '../../hall/common/price-text'
import type { UiComponent } from '../../platform/ui/component'
import type { UiText } from '../../platform/ui/text'
import { activityPacks } from '../shared/activity-window'
import { dailyRewardsOf } from '../shared/daily-rewards'
import { fillRewardCell } from '../shared/reward-cell'
import { type NewCard, newCards, oldCards } from './cards'
import { BUY_SCENE, CardsWindow } from './cards-window'
import { daysLeft, isHeld, MonthCardModule, OLD_CARDS, recordOf, stateOf } from './month-card-module'

const REFRESH_AFTER_PURCHASE_MS = 1000

export class NewMonthCardMainComp extends CardsWindow<NewCard> {
  static readonly PACKS = activityPacks('actNewMonthCard')
  static readonly MAIN_PACK = 'actNewMonthCard'

  protected readonly cards = newCards()
  protected readonly scenes = { page: '新月卡', rewards: '月卡' }
  protected readonly other = OLD_CARDS
  /** Whether the card that was just bought has shown up. */
  private arrival: Promise<boolean> | null = null

  protected override fill(): void {
    super.fill()
    this.ui.btn_new_card.visible = oldCards().some(isHeld)
  }

  protected fillCard(slot: UiComponent, card: NewCard): void {
    const days = daysLeft(card)
    slot.setText('txt_count', `${formatMoney(card.atOnce.itemNum)}金币`)
    slot.setText('btn_buy', priceText(card.price) + (isHeld(card) ? '续费' : '购买'))
    slot.getChild<UiText>('txt_left_time')!.setVar('times', `${days}天`).visible = days > 0
    const daily = card.daily.length > 0 ? card.daily : dailyRewardsOf(recordOf(card))
    for (const index of [0, 1]) {
      const cell = slot.getChild<UiComponent>(`reward_${index + 1}`)!
      fillRewardCell(cell, daily[index])
      cell.setPage('recive_reward', stateOf(card) === 'claimed' ? '已领取' : '未领取')
    }
  }

  protected async press(card: NewCard): Promise<void> {
    const scenes = { rechargeJumpReason: '主动发起' }
    const texts = { failed: '购买出错' }
    if (!(await this.buyPack({ mallId: card.mallId, label: BUY_SCENE, scenes, texts, syncPkgFlag: true }))) return
    // The hall's badge learns of the card, whatever becomes of this window.
    this.arrival = MonthCardModule.waitCardReady(card)
    AppEmbedModule.instance.showReciveRewardsComp([card.atOnce], { fromScene: this.scenes.rewards })
    this.scheduleOnce(REFRESH_AFTER_PURCHASE_MS, this.showList)
  }

  protected override afterClaim(): void {
    this.showList()
  }

  protected override async afterRewards(): Promise<void> {
    const { arrival } = this
    this.arrival = null
    if (!arrival || (await withWaiting(arrival))) this.claimNext()
    else if (this.isAlive) toast('月卡到账中，请稍后领取')
  }

  protected failureText(reason: unknown): string {
    return (typeof reason === 'string' && reason) || '领取失败，请稍后重试'
  }
}
