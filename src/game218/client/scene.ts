/*
 * Decodes the two binary messages that bring a player up to date, and writes their fields into the
 * `GameClient`. The fields carry no names, so they must be read in exactly the order sent, and
 * unneeded ones must still be read past. The head comes first: it clears the old hand and sets the
 * bomb type that the scene's bomb counts depend on. The scene then reads a common part, the part
 * of the current phase and a common end, and finally raises an event.
 */
import type { ByteArchive } from '../../net/core/byte-archive'
import type { GameClient } from './game-client'
import { GameClientEvent as Evt } from './game-client-interface'
import { GameShare, PlayMode } from './global-def'
import { readDoublings } from './readers/doubling'
import { cards, four, ifMore, list, type Readers, skip } from './readers/fields'
import { readSeats } from './readers/hand'
import { bombTimes } from './readers/play'

const { GAME_SCENE_FREE, GAME_SCENE_XI_PAI, HAND_COUNT } = GameShare

/**
 * Reads the room's settings, and which items ("tools") the players use in this hand. The server sends this data when a
 * player enters the room or reconnects. Older servers send only the first fields.
 */
export function readSceneHead(client: GameClient, a: ByteArchive): void {
  // Has to come before any reading, because it also clears fields that are filled below, such as
  // `toolStateMap`, `userAllOutCards`, `_hpLockPercent` and `playBombType`.
  client.resetData()
  const { superDoubleCard } = client
  // A pair of item id and "in use", so that `Object.fromEntries` turns the pair 35, true into `{
  // 35: true }`.
  const tool = () => [a.u32(), a.bool()]

  client.firstOutTime = a.u16()
  // Starts with the full time; if cards are being played, the scene message later replaces it with
  // the time left.
  client.leftOutCardTime = client.firstOutTime
  // The result is dropped; the call only moves past the list.
  list(a, () => a.u32())
  client.toolStateMap = four(() => Object.fromEntries(list(a, tool)))
  client.userAllOutCards = four(() => cards(a))
  list(a, tool)
  // An object literal is evaluated from top to bottom, so the order of these lines is the order of
  // the bytes. Moving one would shift all fields after it.
  client.set({
    ...skip(a, 'uint32'),
    ...ifMore(a, () => skip(a, 'bool')),
    ...ifMore(a, () => ({ revenue: a.u32() })),
    ...ifMore(a, () => skip(a, 'uint32')),
    ...ifMore(a, () => skip(a, 'bool')),
    ...ifMore(a, () => ({ curRound: a.u32() })),
    ...ifMore(a, () => skip(a, 'bool')),
    ...ifMore(a, () => ({ xipaiCost: a.u32(), canXiPai: a.bool(), xipaiTime: a.u32(), ...skip(a, 'uint32') })),
    ...ifMore(a, () => skip(a, 'uint32', 'uint32')),
    ...ifMore(a, () => ({ roomMode: a.u32() })),
  })

  if (a.peek() > 0) {
    client.playWithDoubleMode = a.bool()
    superDoubleCard.minDoubleMoney = a.u32()
    superDoubleCard.minBuyMoney = a.u32()
    superDoubleCard.itemId = a.u32()
    superDoubleCard.doubleTime = a.u16()
    client.jipaiqiId = a.u32()
    client.firstOutCardChairId = a.u16()
    readDoublings(client, a)
  }
  client.set({
    promoteScore: a.u32(),
    promoteMode: a.u32(),
    ...skip(a, 'bool', 'bool', 'bool', 'uint32', 'uint32', 'uint32', 'uint16'),
    _hpLockPercent: a.u16(),
    selfStartWealth: a.u32(),
    ...skip(a, 'bool', 'bool', 'bool', 'uint32'),
  })
  // Sends two of the ids above again, now with their mall ids. These later values replace the
  // earlier ones.
  if (a.peek() > 0) {
    a.bool()
    client.jipaiqiId = a.u32()
    superDoubleCard.itemId = a.u32()
    client.jipaiqiMallId = a.u32()
    superDoubleCard.mallItemId = a.u32()
  }
  client.set({
    ...skip(a, 'bool', 'bool', 'bool', 'uint8', 'uint16', 'uint32', 'uint32', 'uint32'),
    goalScore: a.u8(),
    ...skip(a, 'bool'),
    playMode: a.u8(),
    ...skip(a, 'bool', 'bool', 'uint32', 'uint32', 'bool', 'uint32', 'uint32'),
    isRandomMain: a.bool(),
    playBombType: a.u8(),
    ...skip(a, 'uint32'),
    promotionLevel: a.u8(),
    limitCardsTipCnt: a.u8(),
    ...skip(a, 'bool', 'uint32'),
  })
  if (client.playMode === PlayMode.TuantuanZhuan) client.gameTypeTTZ = true
  // The count is a single byte here. Although `a.u8()` is written last, it is read before the
  // entries, because arguments are evaluated before `list` runs.
  list(a, () => a.pop(['uint32', 'uint32']), a.u8())
  client.set({
    ...skip(a, 'bool', 'uint16', 'uint16', 'uint16'),
    boxTuoGuanTime: a.u8(),
    ...skip(a, 'bool', 'uint16', 'bool', 'uint32', 'bool', 'uint32', 'bool', 'string'),
    ...skip(a, 'uint16', 'uint16', 'uint16', 'uint16'),
    baHongTaoMode: a.bool(),
  })
}

/** For each phase of a hand, reads the fields that the server sends only in this phase. */
const phases: Readers = {
  // The message has no card counts in this phase, so each player is given a full hand.
  [GameShare.GAME_SCENE_DIS_CARD](client, a) {
    client.setChairs('dwCardNum', () => HAND_COUNT)
    client.leftTime = a.u16()
  },

  // `setChairs` and `four` go through all chairs for one field before the next field starts: four
  // bools, then four bytes, then four more bytes.
  [GameShare.GAME_SCENE_JIN_GONG](client, a) {
    client.setChairs('dwCardNum', () => HAND_COUNT)
    client.setChairs('canJinGong', () => a.bool())
    client.jinGongCards = four(() => a.u8())
    client.setChairs('gongCard', () => a.u8())
    client.leftTime = a.u16()
  },

  [GameShare.GAME_SCENE_FAN_GONG](client, a) {
    client.setChairs('dwCardNum', () => HAND_COUNT)
    client.setChairs('canJinGong', () => a.bool())
    client.setChairs('canHuanGong', () => a.bool())
    client.setChairs('gongCard', () => a.u8())
    client.leftTime = a.u16()
  },

  [GameShare.GAME_SCENE_OUT_CARD](client, a) {
    client.set({ curChairId: a.u16(), maxChairId: a.u16(), maxCardType: a.u8(), maxKeyCard: a.u8() })
    client.setChairs('bTuoGuan', () => a.bool())
    client.setChairs('rank', () => a.u8())
    client.setChairs('curOutCardList', () => cards(a))
    client.setChairs('lastOutCardList', () => cards(a))
    client.setChairs('dwCardNum', () => a.u16())
    // `resetData` has set this to `NONE`. With unchanged seats, chair 1 gets chair 3.
    client.friendChairId = client.getFriendChairId(client.myChairId)
    // Read before the partner is looked up, so that the bytes are consumed even if no player is
    // found.
    const partnersCards = cards(a)
    const partner = client.getSelfPlayer(client.friendChairId)
    if (partner) partner.chairData.cardList = partnersCards
    client.setChairs('bOutCard', () => a.bool())
    client.leftOutCardTime = a.u16()
  },

  // Unlike in the other phases, the time stands before the flags of the chairs.
  [GameShare.GAME_SCENE_DOUBLE_TIMES](client, a) {
    client.setChairs('dwCardNum', () => HAND_COUNT)
    client.leftTime = a.u16()
    client.setChairs('maskDoubleTime', () => a.bool())
    client.setChairs('doubleTimesFlag', () => a.u16())
  },
}

/**
 * Reads the state of the table and of the hand in progress, for a player who has just entered the room or has
 * reconnected.
 */
export function readFrameScene(client: GameClient, a: ByteArchive): void {
  const scene = client.getGameScene()
  client.set({
    baseScore: a.u32(),
    readyTime: a.u16(),
    jinGongTime: a.u16(),
    huanGongTime: a.u16(),
    outCardTime: a.u16(),
    gameTypeTTZ: a.bool(),
    playWithJinGong: a.bool(),
    ...skip(a, 'bool'),
    isBoxMode: a.bool(),
    boxLifeTime: a.u32(),
  })
  client.setChairs('totalScore', () => a.i32())
  if (scene === GAME_SCENE_FREE) a.bool()
  if (a.peek() > 0) {
    // Must be set before `setLevels`, which takes the wild card from the team of this chair.
    client.bankerChairId = a.u16()
    client.setLevels([a.u8(), a.u8()])
    client.nowMainCard = a.u8()
  }
  if (scene === GAME_SCENE_FREE) {
    client.dispatchEvent(Evt.GameFrameSceneBoxComplete)
    return
  }

  client.setOwnHand(cards(a))
  client.set({ ...skip(a, 'uint8'), ...readSeats(a) })
  // A phase without an entry has no bytes of its own at this point.
  phases[scene]?.(client, a)
  a.bool()
  client.set({
    baseTimes: a.u32(),
    ...ifMore(a, () => ({ _winBombTimes: bombTimes(client, a.u32()) })),
    ...ifMore(a, () => ({ loseBombTimes: bombTimes(client, a.u32()) })),
  })
  // The time for shuffling follows the common end of the message, so it can't be read by an entry
  // in `phases`.
  if (scene === GAME_SCENE_XI_PAI) {
    client.leftTime = a.u16()
    client.xipaiTime = client.leftTime
  }
  // Raised last, so that listeners find the complete state.
  client.dispatchEvent(Evt.GameFrameSceneComplete)
}
