import { methodOfMode, typeOfMode } from '../../../framework/core/room-mode'
import { StringDef } from '../string-def'

/** A room without an upper limit has this one. */
const NO_LIMIT = 2100000000
const GUIDES_A_DAY = 2

export interface Standing {
  /** The room's count for who sits at a table, else the lobby's. */
  wealth: number
  /** The room's count wherever it knows the player. */
  roomWealth: number
  scoreMin: number
  scoreMax: number
  /** From this wealth on he is invited to the rooms of that mode; 0 for never. */
  promoteScore: number
  promoteMode: number
  guidesToday: number
}

/** `moveUp` leads to the next kind of room, `recommend` to whichever fits. */
export type NextStep = 'topUp' | 'moveUp' | 'invite' | 'recommend' | 'stay'

/** What stands between a player and his next hand in this room. */
export function nextStep(standing: Standing): NextStep {
  const { wealth, roomWealth, scoreMin, scoreMax, promoteScore, promoteMode, guidesToday } = standing
  const limit = scoreMax > 0 ? scoreMax : NO_LIMIT
  if (wealth < scoreMin) return 'topUp'
  if (roomWealth >= limit) return 'moveUp'
  if (guidesToday < GUIDES_A_DAY && promoteScore > 0 && promoteMode > 0 && roomWealth >= promoteScore) return 'invite'
  return wealth > limit ? 'recommend' : 'stay'
}

export function invitation(roomMode: number, targetMode: number): string {
  const name = `${StringDef.GAME_MODE[methodOfMode(targetMode)] ?? ''}${StringDef.ROOM_TYPE[typeOfMode(targetMode)] ?? ''}`
  const room = `[color=#FF0000]${name}[/color]`
  return methodOfMode(roomMode) === 1
    ? `高级场有玩家向您发起牌局邀请，\n邀请您去${room}\n共同打出精彩对局！`
    : `您的牌技已击败本场90%的玩家！\n推荐您去${room}\n玩的更爽，称霸全场！`
}
