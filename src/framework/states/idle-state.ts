import { laterSingletons } from '../core/later-singletons'
import { GameState } from './game-state'

/** The state before the app has started, and for a moment after a logout. */
export class IdleState extends GameState {
  protected override readonly commands = { '': () => laterSingletons.logic.go('boot') }
}
