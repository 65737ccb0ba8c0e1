import { roomCtrl } from '../../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { GameClientEvent as Evt, GameRoomEvent } from '../game-client-interface'
import { GameShare, opcodes as op, ViewId } from '../global-def'
import { cards, four, list, type Readers } from './fields'

/**
 * The readers of the messages about chat, items and VIP levels, and of some messages that are passed on to activities.
 */
export const extraReaders: Readers = {
  [op.SUB_S_SHORT_MSG](client, a) {
    client.dispatchEvent(GameRoomEvent.GameUserChat, { pos: client.getViewFromChair(a.u16()), msgType: a.u8() })
  },

  [op.SUB_S_ALL_USE_TOOL](client, a) {
    client.updatePlayers()
    const item = () => ({ slotId: a.u32(), toolId: a.u32(), expiredTime: a.u32(), toolCounts: a.u32() })
    client.setChairs('toolInfo', () => list(a, item))
    client.dispatchEvent(Evt.GameUserDataUpdate)
  },

  [op.SUB_S_USE_TOOL](client, a) {
    const toolId = a.u32()
    a.u16()
    const chair = a.u16()
    if (chair !== client.myChairId) return
    client.userAllOutCards = four(() => cards(a))
    client.toolStateMap[chair] = { ...client.toolStateMap[chair], [toolId]: true }
    client.dispatchEvent(GameRoomEvent.UseItem, { pos: ViewId.ME, toolId })
  },

  [op.SUB_S_ARISTOCRAT_INFO](client, a) {
    for (const { chairData } of client.playerList) {
      const [level = 0, , isActive = false] = a.pop(['uint32', 'uint32', 'bool', 'bool'])
      chairData.aristocratLevel = level
      chairData.isFrozen = level > 0 && !isActive
    }
  },

  [op.SUB_S_RICH_WEEKLY_CARD](client, a) {
    client.setChairs('haveRichCard', () => a.bool())
    client.dispatchEvent(Evt.UpdateUserRichCardVaild)
  },

  [op.SUB_S_SAVING_BOX](client, a) {
    client.dispatchEvent(Evt.UpdateUserSaveBox, a.i32())
  },

  [op.SUB_S_UNLIMITED_HAPPY_BEAN](client, a) {
    a.u32()
    client._infiniteBeans = a.u32()
    AppEmbedModule.instance.setInfinitePlayReplenishCount(client._infiniteBeans)
  },

  /**
   * Reports a heavy loss to the activity that then makes the player an offer. A loss is heavy if it is at least
   * `threshold` percent of `stake`, for which our back end sends the fewest coins that the room demands.
   */
  [op.SUB_S_MIN_GAME_STAGE_COMEBACK](client, a) {
    const stake = a.u32()
    const loseScore = Math.abs(a.i32())
    const threshold = a.u16()
    client._loserValue = loseScore
    if (stake === 0 ? loseScore === 0 : loseScore * 100 < threshold * stake) return
    const { roomMode } = client
    const { roomId } = roomCtrl
    AppEmbedModule.instance.setGreatRebateData({ loseScore, roomMode, roomId, gameId: GameShare.GAME_ID })
  },
}
