/*
 * Announces a replay on the bus when the state is entered, and offers the command that leads back
 * to 'plaza'.
 */
import { mvc } from '../../../net/core/mvc'
import { CMD } from '../cmd'
import { GameStateCode } from '../enums'
import { EVT } from '../evt'
import { late } from '../late'
import { logger } from '../logger'
import { GameState } from './game-state'

export interface ReplayParam {
  gameId?: number
  replayCtx?: { uuid?: string }
}

export class ReplayingState extends GameState {
  protected override readonly commands = { [CMD.ExitReplay]: () => late.logic.go('plaza') }

  /**
   * Entering without a parameter is allowed: `gameId` is then 0, and the events carry no uuid or
   * `replayCtx`.
   */
  override enter({ gameId = 0, replayCtx }: ReplayParam = {}): void {
    super.enter()
    mvc.send(EVT.ReplayStarted, { gameId, uuid: replayCtx?.uuid })
    mvc.send(EVT.GameStateChange, { code: GameStateCode.Replaying, gameId, replayCtx })
    logger.info(`[gs->replay] 进入回放状态, gameId=${gameId}`)
  }
}
