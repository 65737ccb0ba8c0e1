import { logger } from '../../framework/core/logger'
import { MONTH_CARDS_CHANGED } from '../../framework/managers/month-card-mgr'
import { getActivity } from '../../framework/services/activity-service'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { tellFailure, withWaiting } from '../../framework/ui/tell'
import { inYuan } from '../../hall/common/price-text'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UIEvents } from '../../shell/common/ui-events'
import { Trace } from '../../shell/report/trace'
import { ActivityWindow } from '../shared/activity-window'
import { NEW_DAY } from '../shared/days'
import type { Card } from './cards'
import { isClaimable, isHeld, MonthCardModule } from './month-card-module'

/** The name of all month cards in the analytics, when the player taps or buys a card. */
export const BUY_SCENE = '超值月卡'

/**
 * Base of the windows that show up to four month cards. The window claims the cards' daily rewards by itself. After
 * each card it waits until the player has closed the rewards, and then claims those of the next card.
 */
export abstract class CardsWindow<Kind extends Card> extends ActivityWindow {
  protected abstract readonly cards: Kind[]
  /** The names in the analytics for this window and for the window of its rewards. */
  protected abstract readonly scenes: { page: string; rewards: string }
  /**
   * The activity that `btn_new_card` opens. The window of the new month cards leads to the old cards, and the window of
   * the old cards to the new ones.
   */
  protected abstract readonly other: string

  protected readonly ui = this.parts({
    btn_new_card: UiButton,
    item_1: UiComponent,
    item_2: UiComponent,
    item_3: UiComponent,
    item_4: UiComponent,
  })
  private isClaiming = false
  /**
   * Cards whose reward couldn't be claimed today. The window doesn't try again by itself, but only when the player
   * presses the card's button.
   */
  private readonly failed = new Set<Kind>()

  protected abstract fillCard(slot: UiComponent, card: Kind): void
  protected abstract press(card: Kind): void
  protected abstract failureText(reason: unknown): string

  protected override registEvents(): void {
    this.ui.btn_new_card.onClick(() => this.openOther())
    for (const [index, card] of this.offered.entries())
      this.slots[index]?.getChild('btn_buy')?.onClick(() => this.press(card))
    this.listen(MONTH_CARDS_CHANGED, this.fill)
    this.listen(NEW_DAY, () => {
      this.failed.clear()
      this.fill()
      this.claimNext()
    })
    // Claims the next card's reward only in the next tick. If the player has left the screen, this window closes before
    // that tick, and nothing more is claimed.
    this.listen(UIEvents.RECEIVE_REWARD_BTN_CLICK, () =>
      this.scheduleOnce(0, () => {
        this.showList()
        this.afterRewards()
      }),
    )
  }

  protected override async onUiLoad(): Promise<void> {
    this.showList()
    // Asks for the cards again. Since the login, a card may have been added, or its reward may have been claimed on
    // another device.
    await withWaiting(MonthCardModule.requestMonthCardList())
    this.claimNext()
  }

  /** Fills the window, and reports to the analytics that the window was shown. */
  protected showList(): void {
    this.fill()
    const prices = this.offered.map(({ price }) => inYuan(price)).join('_')
    Trace.logPopupSuperMonthlycardDialog(this.fromScene, this.scenes.page, prices)
  }

  protected fill(): void {
    for (const [index, slot] of this.slots.entries()) {
      const card = this.cards[index]
      slot.visible = !!card
      if (!card) continue
      slot.setPage('c_held', Number(isHeld(card)))
      this.fillCard(slot, card)
    }
  }

  protected afterClaim(): void {}

  protected afterRewards(): void {
    this.claimNext()
  }

  protected claimNext(): void {
    const card = this.cards.find((each) => isClaimable(each) && !this.failed.has(each))
    if (card) this.claim(card)
  }

  protected async claim(card: Kind): Promise<void> {
    if (this.isClaiming || this.isDisposed) return
    this.isClaiming = true
    const rewards = await withWaiting(MonthCardModule.requestMonthCardReward(card)).catch((reason: unknown) => {
      logger.warn('[MonthCard] 领取月卡奖励失败', reason)
      this.failed.add(card)
      if (this.isAlive) tellFailure(reason, this.failureText(reason))
    })
    this.isClaiming = false
    if (this.isDisposed) return
    if (rewards) this.afterClaim()
    if (rewards?.length) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: this.scenes.rewards })
    else this.claimNext()
  }

  protected openOther(): void {
    this.closeWin()
    getActivity(this.other)?.show()
  }

  private get slots(): UiComponent[] {
    const { item_1, item_2, item_3, item_4 } = this.ui
    return [item_1, item_2, item_3, item_4]
  }

  private get offered(): Kind[] {
    return this.cards.slice(0, this.slots.length)
  }
}
