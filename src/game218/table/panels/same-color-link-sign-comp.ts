/*
 * Shows a yes or no for each suit on four buttons, and passes the suit's number to a handler when
 * its button is clicked.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'

const SUIT_BUTTONS = [
  [4, 'cbb_heitao'],
  [3, 'cbb_hongtao'],
  [2, 'cbb_meihua'],
  [1, 'cbb_fangkuai'],
] as const

/** A button for each suit, lit if the suit has a straight flush. */
export class SameColorLinkSignComp extends FuiComp {
  private readonly ui = this.parts({
    cbb_heitao: UiButton,
    cbb_hongtao: UiButton,
    cbb_meihua: UiButton,
    cbb_fangkuai: UiButton,
  })

  protected override bindUi(): void {
    // A click must not change the lit state, which comes from `setTipsBtnStatus` alone.
    for (const [, name] of SUIT_BUTTONS) this.ui[name].changeStateOnClick = false
    this.setTipsBtnStatus(() => false)
  }

  /**
   * Unlit suits are also disabled. `isLit` is called twice for each suit, so it must give the same
   * answer both times.
   */
  setTipsBtnStatus(isLit: (suit: number) => boolean): void {
    for (const [suit, name] of SUIT_BUTTONS) {
      this.ui[name].selected = isLit(suit)
      this.ui[name].enabled = isLit(suit)
    }
  }

  setOnSuitClick(onSuit: (suit: number) => void): void {
    for (const [suit, name] of SUIT_BUTTONS) this.ui[name].setClick(() => onSuit(suit))
  }
}
