import { i8 } from '../../src/net/core/byte-archive'
import { gs_opdata } from '../../src/net/defs/gs-opdata'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import type { Handlers } from './requests'

/**
 * Requests about private tables. The lobby only tells the client in which room the table is. The owner sets the table
 * up in that room, and his friends sit down there.
 */
export const boxHandlers: Handlers = {
  [lmb.LMB_SUB_USER_CREATE_BOX]({ user, lobby }, body, answer) {
    const reply = (result: number, ...ids: number[]) => answer(lmb.LMB_SUB_R_USER_CREATE_BOX, i8(result), ...ids)
    if (lobby.rooms.placeOf(user.id)) return reply(gs_opdata.GAMEBOX_ERR_CREATED_BOX)
    const box = lobby.rooms.openBox(user, body.u32())
    if (box) reply(gs_opdata.GAMEBOX_ERR_SUCCESS, box.number, box.room.seed.id)
    else reply(gs_opdata.GAMEBOX_ERR_NO_EMPTY_TABLE)
  },

  [lmb.LMB_SUB_USER_JOIN_BOX]({ lobby }, body, answer) {
    body.u32()
    const box = lobby.rooms.findBox(body.u32())
    const seed = box?.table && box.room.seed
    if (seed) answer(lmb.LMB_SUB_R_USER_JOIN_BOX, i8(gs_opdata.GAMEBOX_ERR_SUCCESS), seed.id, seed.gameId)
    else answer(lmb.LMB_SUB_R_USER_JOIN_BOX, i8(gs_opdata.GAMEBOX_ERR_NOT_EXISTS))
  },

  /**
   * Whether the user sits at a private table. If not, the answer must be `GAMEBOX_ERR_FAILED`, because the client opens
   * the hall only after this answer.
   */
  [lmb.LMB_SUB_USER_QUERY_BOX]({ user, lobby }, _body, answer) {
    const place = lobby.rooms.placeOf(user.id)
    if (!place?.box) return answer(lmb.LMB_SUB_R_USER_QUERY_BOX, i8(gs_opdata.GAMEBOX_ERR_FAILED))
    const ids = [place.box, place.roomId, place.gameId]
    answer(lmb.LMB_SUB_R_USER_QUERY_BOX, i8(gs_opdata.GAMEBOX_ERR_SUCCESS), ...ids)
  },
}
