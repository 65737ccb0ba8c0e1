/*
 * Keeps each seat's doubling choice and the resulting multiplier in step with the server, then
 * tells the scene through events. Messages that carry a choice go through `choose`, which derives
 * the multiplier. `readDoublings` gets the multiplier and works back to the choice. Lists hold one
 * value for each entry of `playerList`, in that order, so every entry has to be read.
 */
import type { ByteArchive } from '../../../net/core/byte-archive'
import type { ChairVo } from '../chair-vo'
import type { GameClient } from '../game-client'
import { GameClientEvent as Evt } from '../game-client-interface'
import { GameShare, opcodes as op } from '../global-def'
import { cards, type Readers } from './fields'

/** Stores a player's choice: 0 keeps his stake as it is, 1 doubles it, 2 doubles it twice. */
function choose(seat: ChairVo, choice: number): void {
  seat.maskDoubleTime = true
  seat.doubleTimesFlag = choice
  // Choice 0 gives max(1, 0) = 1, choice 1 gives 2 and choice 2 gives 4.
  seat.doubleTimesGameTimes = Math.max(1, 2 * choice)
}

/** Reads by how much each player's stake is multiplied. */
export function readDoublings(client: GameClient, a: ByteArchive): void {
  for (const { chairData } of client.playerList) {
    const times = a.u32()
    chairData.doubleTimesGameTimes = times
    // Undoes the formula in `choose`: 1, 2 and 4 become 0, 1 and 2. While `inPlay()` is false, the
    // flag keeps its earlier value.
    if (client.inPlay()) chairData.doubleTimesFlag = Math.floor(times / 2)
  }
}

export const doublingReaders: Readers = {
  [op.SUB_S_START_DOUBLE](client, a) {
    cards(a)
    client.baseScore = a.u32()
    client.setGameScene(GameShare.GAME_SCENE_DOUBLE_TIMES)
    client.dispatchEvent(Evt.GameStartDoubleScene)
  },

  [op.SUB_S_USER_DOUBLE](client, a) {
    const chair = a.u16()
    const player = client.getSelfPlayer(chair)
    if (!player) return
    choose(player.chairData, a.u8())
    const isLast = a.bool()
    client.dispatchEvent(Evt.GameUserDouble, client.getViewFromChair(chair))
    if (isLast) client.dispatchEvent(Evt.GameDoubleEnd)
  },

  [op.SUB_S_DOUBLE_OVER](client, a) {
    for (const { chairData } of client.playerList) choose(chairData, a.u8())
    client.dispatchEvent(Evt.GameDoubleResult)
  },

  [op.SUB_S_UPDATE_DOUBLE_TIMES]: readDoublings,

  [op.SUB_S_USER_NEED_BUY_DOUBLE_TOOl](client, a) {
    client.dispatchEvent(Evt.NeedBuyDoubleTool, { chairId: a.u16(), toolId: a.u32(), isNeedBuyFlag: a.bool() })
  },
}
