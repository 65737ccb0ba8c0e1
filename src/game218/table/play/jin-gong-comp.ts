import { FuiComp } from '../../../framework/ui/fui-comp'
import { CardViewManager } from '../../client/card-view-manager'
import type { HandCardVO } from '../../rules/out-card-type'
import { GongPaiTipCardComp } from './gong-pai-tip-card-comp'
import { defaultTribute, narrowed } from './tribute-choice'

const SUITS = [1, 2, 3, 4, 5] as const
const PADDING = 20
const GAP = 16

/**
 * Lets the player choose his tribute. Shows the possible cards, one of each suit, and marks the one that is selected in
 * the hand.
 */
export class JinGongComp extends FuiComp {
  private readonly ui = this.parts({
    compCard_1: GongPaiTipCardComp,
    compCard_2: GongPaiTipCardComp,
    compCard_3: GongPaiTipCardComp,
    compCard_4: GongPaiTipCardComp,
    compCard_5: GongPaiTipCardComp,
  })
  private offers: { cell: GongPaiTipCardComp; card: HandCardVO }[] = []

  private get candidates(): HandCardVO[] {
    return this.offers.map(({ card }) => card)
  }

  /**
   * Shows the cards that can be the tribute. Selects one of them as a suggestion, if possible one that breaks no
   * straight flush.
   */
  caculateJinGongCards(): void {
    const cards = CardViewManager.inst
    const bySuit = cards.getJinGongCards()
    let x = PADDING
    this.offers = SUITS.flatMap((suit) => {
      const cell = this.ui[`compCard_${suit}`]
      const [card, ...twins] = bySuit[suit] ?? []
      cell.visible = !!card
      if (!card) return []
      cell.setCard(card.cardVO, twins.length + 1)
      cell.setClick(() => cell.selected || select(card))
      cell.x = x
      x += cell.width + GAP
      return { cell, card }
    })
    this.width = x - GAP + PADDING
    const first = defaultTribute(this.candidates, cards.getCurrentHandVOs())
    this.visible = !!first
    if (first) select(first)
  }

  /**
   * Marks the card that is selected in the hand. Only one card can be the tribute. So if several cards are selected,
   * this deselects all but one, and is then called again for the new selection.
   */
  followSelection(selected: readonly HandCardVO[]): void {
    if (!this.visible) return
    const lit = this.offers.find(({ cell }) => cell.selected)?.card
    const meant = selected.length > 1 ? narrowed(selected, this.candidates, lit) : undefined
    if (meant) select(meant)
    else
      for (const { cell, card } of this.offers)
        cell.selected = selected.length === 1 && selected[0]!.cardVO.id === card.cardVO.id
  }
}

const select = (card: HandCardVO) => CardViewManager.inst.setSelection([card], true)
