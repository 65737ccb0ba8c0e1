/*
 * Sets up a new hand from the server's messages: the start clears what the last hand left behind,
 * the deal fills the player's own cards and the counts, and further messages settle the level and
 * who leads. Fields have no names on the wire, so each read takes whatever comes next. JavaScript
 * evaluates the properties of an object literal from top to bottom, which is why their order here
 * is the message's layout and must not be changed.
 */
import type { ByteArchive } from '../../../net/core/byte-archive'
import { OutCardType } from '../../rules/out-card-type'
import { GameClientEvent as Evt } from '../game-client-interface'
import { GameShare, opcodes as op } from '../global-def'
import { cards, four, ifMore, list, type Readers, skip } from './fields'

const { INVALID_CHAIR_ID: NONE, HAND_COUNT } = GameShare

/**
 * Reads which players have drawn the two bright cards (dealt face up), and at which seats the players are shown in this
 * hand. The two players with the bright cards are partners, so they are shown opposite each other.
 */
export const readSeats = (a: ByteArchive) => ({
  oneBrightCardChairID: a.u16(),
  ...skip(a, 'uint16'),
  twoBrightCardChairID: a.u16(),
  ...skip(a, 'uint16'),
  virtualChairID: four(() => a.u16()),
  chairIdVirtual: four(() => a.u16()),
})

/** The readers of the messages with which a hand begins. */
export const handReaders: Readers = {
  [op.SUB_S_GAME_START](client, a) {
    client.set({
      isGameEnd: false,
      swapCardList: [],
      gongPaiSwapSnapshots: [],
      _winBombTimes: 1,
      loseBombTimes: 1,
      curChairId: NONE,
      maxChairId: NONE,
      maxCardType: OutCardType.Null,
      maxKeyCard: 0,
    })
    client.baseScore = a.u32()
    // The levels precede the banker in the message, but `setLevels` runs only once `bankerChairId`
    // has its new value.
    const levels = [a.u8(), a.u8()]
    client.bankerChairId = a.u16()
    client.setLevels(levels)
    // `ifMore` adds no key if the message has ended. Of the four start balances only the player's
    // own is kept.
    client.set({
      nowMainCard: a.u8(),
      ...skip(a, 'uint8'),
      ...readSeats(a),
      baseTimes: a.u32(),
      ...ifMore(a, () => ({ curRound: a.u32() })),
      ...ifMore(a, () => ({ selfStartWealth: four(() => a.i32())[client.myChairId] ?? 0 })),
      baHongTaoMode: a.bool(),
      ...ifMore(a, () => ({ playBombType: a.u8(), strRoundKey: a.text() })),
    })
    client.setChairs('dwCardNum', () => 0)
    client.setGameScene(client.canXiPai ? GameShare.GAME_SCENE_XI_PAI : GameShare.GAME_SCENE_DIS_CARD)
    client.dispatchEvent(Evt.GameStart)
  },

  [op.SUB_S_DIS_CARD](client, a) {
    client.userAllOutCards = []
    client.setOwnHand(cards(a))
    client.setChairs('dwCardNum', () => HAND_COUNT)
    client.setGameScene(GameShare.GAME_SCENE_DIS_CARD)
    client.dispatchEvent(Evt.GameDisCard)
  },

  [op.SUB_S_RANDOM_MAIN](client, a) {
    client.setLevels([a.u8(), a.u8()], 0)
    // Must follow `setLevels`, which may store another number than the one sent: a 14 ends up as 1
    // in `mainCard`.
    client.nowMainCard = client.mainCard[0]!
    client.dispatchEvent(Evt.RandomMain)
  },

  [op.SUB_S_XI_PAI](client, a) {
    client.setGameScene(GameShare.GAME_SCENE_DIS_CARD)
    client.dispatchEvent(Evt.GameXiPaiSingle, a.u16())
  },

  [op.SUB_S_QIANGCHU_SINGLE](client, a) {
    client.dispatchEvent(Evt.QiangChuSingle, client.getViewFromChair(a.u16()))
  },

  [op.SUB_S_QIANGCHU_RESULT](client, a) {
    client.curChairId = a.u16()
    client.dispatchEvent(Evt.QiangChuResult, client.curPos)
  },

  [op.SUB_S_UPDATE_CAN_QIANGCHU](client, a) {
    client.canGrapFirstOut = a.bool()
    client.dispatchEvent(Evt.QiangChuUpdate)
  },

  /** Reads the groups that the player had arranged before he lost the connection. */
  [op.SUB_S_SORTED_CARD_TYPES](client, a) {
    const groups = new Map<number, number[][]>()
    // The last argument is evaluated before `list` calls the callback, so the count is read first
    // although it is written last. The same goes for the inner list.
    list(
      a,
      () => {
        const cardType = a.u8()
        const lists = list(a, () => cards(a), a.u8())
        // A type can occur more than once. Its lists are then joined under one entry, in the order
        // in which they arrive.
        groups.set(cardType, [...(groups.get(cardType) ?? []), ...lists])
      },
      a.u8(),
    )
    const saved = [...groups].map(([cardType, lists]) => ({ cardType, cards: lists }))
    client._pendingSortedCardTypes = saved
    client.dispatchEvent(Evt.GameCardSorts, saved)
  },
}
