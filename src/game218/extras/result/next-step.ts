import { methodOfMode, typeOfMode } from '../../../framework/core/room-mode'
import { StringDef } from '../string-def'

/** The upper limit for a player's coins in a room that sets no limit. */
const NO_LIMIT = 2100000000
const GUIDES_A_DAY = 2

export interface Standing {
  /**
   * The player's coins. While the player sits at a table, the balance comes from the room, because the lobby's balance
   * is outdated then.
   */
  coins: number
  /**
   * The player's balance in the room, whether or not he has a seat. This balance is compared with `scoreMax` and
   * `promoteScore`.
   */
  roomCoins: number
  scoreMin: number
  scoreMax: number
  /**
   * Players with at least this many coins are invited to rooms of `promoteMode`. If one of the two fields is 0, nobody
   * is invited.
   */
  promoteScore: number
  promoteMode: number
  guidesToday: number
}

/**
 * `moveUp` leads to rooms of the next mode, `recommend` to any room of the same variant that suits the player's coins.
 */
export type NextStep = 'topUp' | 'moveUp' | 'invite' | 'recommend' | 'stay'

/**
 * Compares the player's coins with the limits of the room, and decides what he must do or is offered before his next
 * hand. `stay` means that he can play on in this room.
 */
export function nextStep(standing: Standing): NextStep {
  const { coins, roomCoins, scoreMin, scoreMax, promoteScore, promoteMode, guidesToday } = standing
  const limit = scoreMax > 0 ? scoreMax : NO_LIMIT
  if (coins < scoreMin) return 'topUp'
  if (roomCoins >= limit) return 'moveUp'
  if (guidesToday < GUIDES_A_DAY && promoteScore > 0 && promoteMode > 0 && roomCoins >= promoteScore) return 'invite'
  return coins > limit ? 'recommend' : 'stay'
}

export function invitation(roomMode: number, targetMode: number): string {
  const name = `${StringDef.GAME_MODE[methodOfMode(targetMode)] ?? ''}${StringDef.ROOM_TYPE[typeOfMode(targetMode)] ?? ''}`
  const room = `[color=#FF0000]${name}[/color]`
  return methodOfMode(roomMode) === 1
    ? `高级场有玩家向您发起牌局邀请，\n邀请您去${room}\n共同打出精彩对局！`
    : `您的牌技已击败本场90%的玩家！\n推荐您去${room}\n玩的更爽，称霸全场！`
}
