/*
 * Fills a badge with a signed, formatted score and, where the end state has one, a remark in
 * brackets, or hides the component if no score is given.
 */
import { formatMoney } from '../../framework/core/texts'
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiComponent } from '../../platform/ui/component'
import { EEndState } from './replay-data'

/**
 * Indexed by `EEndState`, so the order must match the enum.
 */
const END_STATES = ['', '赢取上限', '托管', '破产', '托管+破产', '托管+上限']

/** Shows how much the player at a seat has won or lost in the recorded hand. */
export class ReplayEndScoreComp extends FuiComp {
  private readonly ui = this.parts({ badge: UiComponent })

  setScore(score?: number, endState = EEndState.None): void {
    // Read before `visible` changes, so that redrawing a visible score doesn't repeat the
    // animation.
    const isNew = !this.visible
    this.visible = score !== undefined
    if (score === undefined) return
    const { badge } = this.ui
    const state = END_STATES[endState]
    badge.setPage('type', score >= 0 ? 'win' : 'lose')
    badge.setText(
      'txt_score',
      `${score >= 0 ? '+' : ''}${formatMoney(score)}${state ? `[size=20] (${state})[/size]` : ''}`,
    )
    if (isNew) this.play('rise')
  }
}
