import { late } from '../core/late'
import { GameState } from './game-state'

/** Before the app has started, and for a moment after a logout. */
export class IdleState extends GameState {
  protected override readonly commands = { '': () => late.logic.go('boot') }
}
