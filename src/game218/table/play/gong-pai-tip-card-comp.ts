/*
 * Shows one card as a cell that can be marked as selected. The visibility of the mark is itself
 * the stored selection, so no separate flag has to be kept in step.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiObject } from '../../../platform/ui/object'
import { type CardVO, logCards } from '../../rules/card-def'
import { OutCardNodeComp } from '../cards/out-card-node-comp'

/** One of the cards among which `JinGongComp` lets the player choose his tribute. */
export class GongPaiTipCardComp extends FuiComp {
  private readonly ui = this.parts({ compCard: OutCardNodeComp, img_cardnum: UiObject, img_selected: UiObject })

  setCard(card: CardVO, count = 1): void {
    this.ui.compCard.setCardVO(card)
    // Appears from a count of 2, so the default of 1 hides it.
    this.ui.img_cardnum.visible = count > 1
    this.access = { role: 'button', name: `进贡 ${logCards(card)}` }
  }

  get selected(): boolean {
    return this.ui.img_selected.visible
  }
  set selected(on: boolean) {
    this.ui.img_selected.visible = on
  }
}
