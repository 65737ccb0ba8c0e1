/*
 * Keeps one user's results in one game, as the lobby reports them. The game's id is fixed when the
 * record is made; updateField then reads the other values through the table below and marks them
 * in the inherited mask.
 */
import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'

/** Score and rounds of a user in one game. */
export class UserGameInfo extends Updatable {
  score = 0
  winRound = 0
  lostRound = 0
  drawRound = 0
  fleeRound = 0
  breakRound = 0
  gameData = 0

  constructor(private readonly gameId: number) {
    super(GameDefine.USER_GAME_ATTR_END)
  }

  getGameId(): number {
    return this.gameId
  }
  getScore(): number {
    return this.score
  }
  getWinRound(): number {
    return this.winRound
  }
  getLostRound(): number {
    return this.lostRound
  }
  getDrawRound(): number {
    return this.drawRound
  }
  getFleeRound(): number {
    return this.fleeRound
  }
  getBreakRound(): number {
    return this.breakRound
  }
  /**
   * The total is computed on each call, so it can't drift from its parts. With 3 won, 2 lost, 1
   * drawn, none fled and 1 broken it is 7.
   */
  getPlayRounds(): number {
    return this.winRound + this.lostRound + this.drawRound + this.fleeRound + this.breakRound
  }
  getGameData(): number {
    return this.gameData
  }

  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, userGameInfoFields, this.m_updateMask, 'zero')
  }
}

/**
 * The score is signed and can fall below zero, unlike the round counts. The game's id has no
 * entry, so a message can't move a record to another game.
 */
export const userGameInfoFields: Fields<UserGameInfo> = {
  [GameDefine.USER_GAME_ATTR_SCORE]: ['int32', 'score'],
  [GameDefine.USER_GAME_ATTR_WINROUND]: ['uint32', 'winRound'],
  [GameDefine.USER_GAME_ATTR_LOSTROUND]: ['uint32', 'lostRound'],
  [GameDefine.USER_GAME_ATTR_DRAWROUND]: ['uint32', 'drawRound'],
  [GameDefine.USER_GAME_ATTR_FLEEROUND]: ['uint32', 'fleeRound'],
  [GameDefine.USER_GAME_ATTR_BREAKROUND]: ['uint32', 'breakRound'],
  [GameDefine.USER_GAME_ATTR_GAME_EXT_DATA_V2]: ['uint32', 'gameData'],
}
