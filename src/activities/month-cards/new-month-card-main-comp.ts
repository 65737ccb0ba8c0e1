/*
 * Shows the new month cards and sells them. A purchase runs from press to expect, which remembers
 * the card and refreshes the list, and ends in afterRewards, which the base class calls once the
 * player has closed the rewards. That step claims the first daily reward, so two reward windows
 * never compete.
 */
import { pause } from '../../framework/core/in-time'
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
  /**
   * The card that the player has just bought. When he has closed its rewards, the window waits until the server lists
   * the card, and claims the reward of its first day.
   */
  private justBought: NewCard | null = null

  protected override fill(): void {
    super.fill()
    // Worked out on each fill, so the way to the old cards disappears once the player holds none.
    this.ui.btn_new_card.visible = oldCards().some(isHeld)
  }

  protected fillCard(slot: UiComponent, card: NewCard): void {
    const days = daysLeft(card)
    slot.setText('txt_count', `${formatMoney(card.atOnce.itemNum)}金币`)
    slot.setText('btn_buy', priceText(card.price) + (isHeld(card) ? '续费' : '购买'))
    // With 0 days left the text is still set to "0天", but hidden.
    slot.getChild<UiText>('txt_left_time')!.setVar('times', `${days}天`).visible = days > 0
    // A card whose configuration yields no daily rewards takes them from the player's own record.
    const daily = card.daily.length > 0 ? card.daily : dailyRewardsOf(recordOf(card))
    for (const index of [0, 1]) {
      const cell = slot.getChild<UiComponent>(`reward_${index + 1}`)!
      fillRewardCell(cell, daily[index])
      cell.setPage('recive_reward', stateOf(card) === 'claimed' ? '已领取' : '未领取')
    }
  }

  protected async press(card: NewCard): Promise<void> {
    const bought = await this.buyPack({
      mallId: card.mallId,
      unlisted: { name: card.name, price: card.price },
      label: BUY_SCENE,
      roomId: 0,
      itemName: card.name,
      scenes: { rechargeJumpReason: '主动发起' },
      texts: { failed: '购买出错' },
      syncPkgFlag: true,
      lateRewards: [card.atOnce],
      // A late purchase goes through expect too, so its first daily reward is claimed in the same
      // way.
      onLate: () => this.expect(card),
    })
    if (!bought) return
    AppEmbedModule.instance.showReciveRewardsComp([card.atOnce], { fromScene: this.scenes.rewards })
    // expect sets justBought before its first await, so the card is remembered before the player
    // can close the rewards shown above.
    await this.expect(card)
  }

  private async expect(card: NewCard): Promise<void> {
    this.justBought = card
    // Asks the server for the player's cards even if this window has closed, because the red dot in the hall depends on
    // them.
    await pause(REFRESH_AFTER_PURCHASE_MS)
    await MonthCardModule.requestMonthCardList()
    if (this.isAlive) this.showList()
  }

  protected override afterClaim(): void {
    this.showList()
  }

  protected override async afterRewards(): Promise<void> {
    const card = this.justBought
    // Cleared before the wait, so that rewards closed in the meantime don't start a second wait
    // for the same card.
    this.justBought = null
    // Without a purchase the wait is skipped. A renewed card already has days left, so it passes
    // as soon as it is checked. If a new card doesn't appear in time, nothing is claimed now and
    // the player is told to come back later.
    if (!card || (await withWaiting(MonthCardModule.waitCardReady(card)))) this.claimNext()
    else if (this.isAlive) toast('月卡到账中，请稍后领取')
  }

  protected failureText(reason: unknown): string {
    // Shows the server's message if the reason is a non-empty string; an Error object or an empty
    // string gives the general text.
    return (typeof reason === 'string' && reason) || '领取失败，请稍后重试'
  }
}
