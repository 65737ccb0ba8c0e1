import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiText } from '../../../platform/ui/text'
import type { UiTouch } from '../../../platform/ui/touch'
import type { HandEnd, HandEndPlayer } from '../../client/settlement'
import { TipRateComp } from '../../table/panels/tip-rate-comp'

/** Puts a blank before a positive score, so that its digits line up with those of a negative score. */
const toTxt = (score: number): string => (score > 0 ? ` ${score}` : String(score))

/** One player's line in the result. */
export class PlayerInfoItemComp extends FuiComp {
  private readonly ui = this.parts({
    txt_Name: UiText,
    txt_Rate: UiText,
    txt_Score: UiText,
    btn_TipTimes: UiButton,
    comp_TipRate: TipRateComp,
  })

  protected override registEvents(): void {
    this.ui.btn_TipTimes.onClick(this.toggleRateTip, this)
  }

  /** `rate` is the player's total multiplier. */
  set player({ name, rate, score, type, rank, state }: HandEndPlayer & { rate: number }) {
    this.setPage('identity', type)
    this.setPage('rank', rank - 1)
    this.setPage('state', state)
    this.ui.txt_Name.text = name
    this.ui.txt_Rate.text = `x${rate}`
    this.ui.txt_Score.text = toTxt(score)
  }

  set result(hasWon: boolean) {
    this.setPage('result', hasWon ? 'win' : 'lose')
  }

  setTipRate(end: HandEnd): void {
    this.ui.comp_TipRate.gameEndData = end
  }

  rateTipHide(): void {
    this.setPage('rateTip', 'hidden')
  }

  /** Shows or hides the details of the multiplier. The tap must not reach the window, which would hide them again. */
  private toggleRateTip(touch: UiTouch): void {
    touch.stopPropagation()
    this.setPage('rateTip', this.ui.comp_TipRate.visible ? 'hidden' : 'shown')
  }
}
