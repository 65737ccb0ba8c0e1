import { methodOfMode, typeOfMode } from '../../../framework/core/room-mode'
import { FramePlayMethodDesc, FrameRoomTypeDesc } from '../../client/global-def'
import type { TableState } from '../../client/table-state'

const GAP = '  '

export function privateRoomLine(boxId: number, options: TableState['boxOpt']): string {
  const { tuoguanTime, isRealTimeTip, limitCardsTipCnt, isPlayWithJinGong } = options
  return [
    `房间号: ${boxId}`,
    tuoguanTime > 0 ? `托管${tuoguanTime}秒` : '无托管',
    isRealTimeTip ? '实时报牌' : `剩${limitCardsTipCnt}张报牌`,
    ...(isPlayWithJinGong ? ['有进还贡'] : []),
  ].join(GAP)
}

/**
 * The line on the table that describes the room. `baseScore` is null between two hands. Then the line doesn't mention
 * the base score.
 */
export function roomLine(roomMode: number, baseScore: number | null): string {
  const name = `${FramePlayMethodDesc[methodOfMode(roomMode)] ?? ''}${FrameRoomTypeDesc[typeOfMode(roomMode)] ?? ''}场${GAP}`
  return baseScore === null ? name : `底分: ${baseScore}${GAP}${name}`
}
