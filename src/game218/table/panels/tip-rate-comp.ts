/*
 * Writes the result of a hand into the panel's texts, all in one assignment to `gameEndData`,
 * which also picks the page by `winType`.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiText } from '../../../platform/ui/text'
import type { HandEnd } from '../../client/settlement'
import { totalMultiplier } from './multiplier'

/** Shows the factors that make up the player's multiplier. */
export class TipRateComp extends FuiComp {
  private readonly ui = this.parts({
    txt_Bombs: UiText,
    txt_KouType: UiText,
    txt_RateSelf: UiText,
    txt_RateRival: UiText,
    txt_RateTotal: UiText,
  })

  set gameEndData(end: HandEnd) {
    const { txt_Bombs, txt_KouType, txt_RateSelf, txt_RateRival, txt_RateTotal } = this.ui
    // Without an entry of type 1, the player's own factor counts as 1.
    const me = end.playerData.find(({ type }) => type === 1) ?? { type: 1, doubleTimes: 1 }
    this.setPage('result', end.winType)
    txt_Bombs.text = `x${end.bombTimes}`
    txt_KouType.text = `x${end.rate ?? 1}`
    txt_RateSelf.text = `x${me.doubleTimes}`
    // Shows the sum unevaluated: rival doublings of 2 and 4 give `x(2+4)/2`.
    txt_RateRival.text = `x(${end.rivalDoubles.join('+')})/2`
    txt_RateTotal.text = `x${totalMultiplier(end, me)}`
  }
}
