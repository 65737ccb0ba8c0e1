/*
 * Shows the old month cards, pays out their daily rewards and leads the player to the new cards.
 * The base class claims what is due; a press claims a reward by hand or, if none is due, asks
 * whether to open the new cards. The same question follows the last rewards if the player holds no
 * new card.
 */
import { formatMoney } from '../../framework/core/texts'
import { askThen } from '../../framework/ui/tell'
import { priceText } from '../../hall/common/price-text'
import type { UiComponent } from '../../platform/ui/component'
import { Trace } from '../../shell/report/trace'
import { activityPacks } from '../shared/activity-window'
import { newCards, type OldCard, oldCards } from './cards'
import { BUY_SCENE, CardsWindow } from './cards-window'
import { daysLeft, isClaimable, isHeld, NEW_CARDS, stateOf } from './month-card-module'

const UPGRADE = '大会员月卡现已全面升级，无法充值原月卡，是否开启新月卡？（开启后不影响原有月卡）'

/** The window for the old month cards, which still give rewards but can't be bought any more. */
export class OldMonthCardMainComp extends CardsWindow<OldCard> {
  static readonly PACKS = [...activityPacks('actOldMonthCard'), { bundle: 'hall', path: 'fui/aristocrat' }]
  static readonly MAIN_PACK = 'actOldMonthCard'

  protected readonly cards = oldCards()
  protected readonly scenes = { page: '老月卡', rewards: '旧月卡' }
  protected readonly other = NEW_CARDS

  protected fillCard(slot: UiComponent, card: OldCard): void {
    const state = stateOf(card)
    const price = priceText(card.price)
    const [atOnce] = card.rewards ?? []
    // Styles count from 1 and pages from 0, so style 4 selects page 3.
    slot.setPage('card_type', card.id - 1)
    slot.title = card.name
    slot.icon = atOnce ? `ui://${atOnce.img}` : ''
    slot.setText('txt_count', atOnce ? `${formatMoney(atOnce.count)}金币` : '')
    // A claimed card offers renewal at its price, but pressing it leads to the question about the
    // new cards, as does a card that isn't held.
    slot.setText('btn_buy', { none: price, claimable: '领取', claimed: `${price}续费` }[state])
    for (const index of [0, 1]) {
      const cell = slot.getChild<UiComponent>(`reward_${index + 1}`)!
      const reward = card.dailyRewards?.[index]
      cell.visible = !!reward
      if (!reward) continue
      cell.icon = `ui://${reward.img}`
      cell.setText('txt_name', reward.name)
      // A card that isn't held shows its full term, a held one the days that remain.
      cell.setText('txt_time', `${state === 'none' ? card.day : daysLeft(card)}天`)
      cell.setPage('c_received', Number(state === 'claimed'))
    }
  }

  protected press(card: OldCard): void {
    Trace.logClickMallItem(BUY_SCENE, card.mallId, this.fromScene, 0, '', card.name, card.price)
    // Calls claim directly and so bypasses the list of failed cards, which lets the player retry.
    if (isClaimable(card)) this.claim(card)
    else this.offerNewCards()
  }

  protected override afterRewards(): void {
    // A card whose claim failed can still be claimable. claimNext then skips it, and the question
    // isn't asked either.
    if (this.cards.some(isClaimable)) this.claimNext()
    else if (!newCards().some(isHeld)) this.offerNewCards()
  }

  protected failureText(): string {
    return '领取失败'
  }

  private offerNewCards(): void {
    // The player may answer after this window has closed, and then nothing should open.
    askThen(UPGRADE, () => this.isAlive && this.openOther(), 1)
  }
}
