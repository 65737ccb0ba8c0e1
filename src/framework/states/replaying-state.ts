/*
 * Announces a replay on the bus when it is entered, first as `ReplayStarted` and then as a change
 * of state, and goes back to the hall on `ExitReplay`.
 */
import { mvc } from '../../net/core/mvc'
import { CMD } from '../core/cmd'
import { GameStateCode } from '../core/enums'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import type { ReplayContext } from '../services/replay-service'
import { GameState } from './game-state'

export interface ReplayParam {
  gameId?: number
  replayCtx?: ReplayContext
}

export class ReplayingState extends GameState {
  protected override readonly commands = { [CMD.ExitReplay]: () => laterSingletons.logic.go('plaza') }

  /**
   * `go` passes undefined when it has no param; the default `{}` then gives gameId 0 and no uuid.
   */
  override enter({ gameId = 0, replayCtx }: ReplayParam = {}): void {
    super.enter()
    mvc.send(EVT.ReplayStarted, { gameId, uuid: replayCtx?.uuid })
    mvc.send(EVT.GameStateChange, { code: GameStateCode.Replaying, gameId, replayCtx })
    logger.info(`[gs->replay] 进入回放状态, gameId=${gameId}`)
  }
}
