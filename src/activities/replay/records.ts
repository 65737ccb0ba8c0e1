import { formatMoney } from '../../framework/core/texts'
import { dateText, timeOf } from '../../sdk/http/calendar'

/**
 * The play method (variant of the game) of private rooms. Private rooms have no level, so the list shows only the name
 * of the play method.
 */
const AMONG_FRIENDS = 5

/** A finished hand as the server lists it. */
export interface ReplayRecord {
  game_round_key?: string
  game_room_id: number
  end_time?: string
  game_info?: { players?: { user_id: number; result_score: number; rank?: number }[] }
}

export interface RoomKind {
  playMethod: number
  modeName?: string
  roomTypeName?: string
}

export interface RecordRow {
  uuid: string
  playMethod: number
  /** The name of the game's variant (play method). */
  modeName: string
  roomName: string
  time: string
  isWin: boolean
  score: string
  /** The player's place, from 1 on; 0 for none. */
  rank: number
}

function timeText(endTime = ''): string {
  const end = timeOf(endTime)
  return Number.isNaN(end) ? '' : `结束：${dateText(end).slice(5, 16).replace('-', '/')}`
}

/**
 * The hand as a row of the list. Null if the list leaves the hand out: the player wasn't in it, it didn't have four
 * players, or its room has no room type.
 */
export function rowOf(record: ReplayRecord, userId: number, room: RoomKind | null): RecordRow | null {
  const players = record.game_info?.players ?? []
  const own = players.find(({ user_id }) => user_id === userId)
  if (players.length !== 4 || !own || !room?.roomTypeName) return null
  const isWin = own.result_score >= 0
  const { playMethod, modeName = '', roomTypeName } = room
  return {
    uuid: record.game_round_key ?? '',
    playMethod,
    ...(playMethod === AMONG_FRIENDS
      ? { modeName: '', roomName: modeName }
      : { modeName, roomName: `${roomTypeName}场` }),
    time: timeText(record.end_time),
    isWin,
    score: `${isWin ? '+' : ''}${formatMoney(own.result_score)}`,
    rank: own.rank ?? 0,
  }
}
