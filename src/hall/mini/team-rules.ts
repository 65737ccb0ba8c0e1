import { EUserTeamState } from '../../framework/core/enums'
import type { TeamUser } from '../../net/lobby/model/team'
import type { Point } from '../../platform/base/geometry'

export interface TeamRoom {
  min: number
  max: number
  /** True if `min` and `max` limit the player's coins, false if they limit his eggs (`wealth`, another currency). */
  countsCoins: boolean
}

export const isReady = (member: TeamUser): boolean => member.getTeamStatus() === EUserTeamState.Ready

/** Why the captain's team can't go into the room; null when it can. */
export function startRefusal(members: readonly TeamUser[], captainId: number, room: TeamRoom | null): string | null {
  if (members.length < 2) return '邀请队友后才可开始游戏'
  if (!members.every(isReady)) return '有队员未准备'
  if (!room) return '暂无组队房间'
  const purse = (member: TeamUser) => (room.countsCoins ? member.getHappBean() : member.getWealth())
  const poor = members.find((member) => purse(member) < room.min)
  if (poor) return `${poor.getNickName()}金币不足`
  const rich = members.find((member) => purse(member) > room.max)
  return rich ? `${rich.getId() === captainId ? '您' : '队友'}的金币超过房间上限，无法进入` : null
}

const NAME_WIDTH = 155
const WIDE = /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe6f\uff00-\uff60\uffe0-\uffe6]/

/** Shortens a name so that it fits on a member's card. `size` is the font size. */
export function fitNickname(name: string, size = 26): string {
  const letters = [...name]
  const widthOf = (count: number) =>
    letters.slice(0, count).reduce((sum, letter) => sum + (WIDE.test(letter) ? size : (size * letter.length) / 2), 0)
  let count = letters.length
  if (widthOf(count) <= NAME_WIDTH) return name
  while (count > 1 && widthOf(count) > NAME_WIDTH - size - 2) count--
  return `${letters.slice(0, count).join('')}…`
}

/** Which button the host has drawn at this point of the friends' canvas; null for none. */
export function canvasButtonAt({ x, y }: Point, isAuthorized: boolean): 'authorize' | 'others' | 'invite' | null {
  const isIn = (left: number, right: number, top: number, bottom: number) =>
    x >= left && x <= right && y >= top && y <= bottom
  if (!isAuthorized) return isIn(93, 343, 209, 279) ? 'authorize' : null
  if (isIn(0, 436, 436, 506)) return 'others'
  return [0, 1, 2, 3, 4].some((row) => isIn(277, 417, 18.5 + 88 * row, 69.5 + 88 * row)) ? 'invite' : null
}
