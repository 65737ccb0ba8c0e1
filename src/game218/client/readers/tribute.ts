import { GameClientEvent as Evt } from '../game-client-interface'
import { GameShare, opcodes as op } from '../global-def'
import { four, list, type Reader, type Readers } from './fields'

/** Makes the reader for a card that a player gives, either as a tribute or in return for a tribute. */
const given =
  (event: typeof Evt.GameJinGong | typeof Evt.GameHuanGong): Reader =>
  (client, a) => {
    const chair = a.u16()
    const player = client.getSelfPlayer(chair)
    if (!player) return
    player.chairData.gongCard = a.u8()
    client.dispatchEvent(event, client.getViewFromChair(chair))
  }

/**
 * The readers for the tribute, in which the losers of the last hand give their highest card and get another one back.
 */
export const tributeReaders: Readers = {
  [op.SUB_S_START_JINGONG](client, a) {
    client.setChairs('canJinGong', () => a.bool())
    client.jinGongCards = four(() => a.u8())
    client.setGameScene(GameShare.GAME_SCENE_JIN_GONG)
    client.dispatchEvent(Evt.GameStartJinGong)
  },

  [op.SUB_S_JINGONG]: given(Evt.GameJinGong),

  [op.SUB_S_START_HUANGONG](client, a) {
    client.setChairs('canHuanGong', () => a.bool())
    client.setGameScene(GameShare.GAME_SCENE_FAN_GONG)
    client.dispatchEvent(Evt.GameStartHuanGong)
  },

  [op.SUB_S_HUANGONG]: given(Evt.GameHuanGong),

  [op.SUB_S_JINGONG_END](client, a) {
    const cardOf = (chair: number) => client.getSelfPlayer(chair)?.chairData.gongCard ?? 0
    client.swapCardList = list(a, () => [a.u16(), a.u16()])
    client.gongPaiSwapSnapshots = client.swapCardList.map(([chair1, chair2]) => ({
      chair1,
      chair2,
      card1: cardOf(chair1),
      card2: cardOf(chair2),
    }))
    client.dispatchEvent(Evt.GameJHGongEnd, client.swapCardList)
  },
}
