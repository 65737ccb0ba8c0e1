/*
 * Follows the play of a hand: whose turn it is, which play is the highest, what lies in front of
 * each player and how many cards he has left. A play or a pass from a chair without a player is
 * dropped before it changes the client. Passes build on what the plays before them stored, namely
 * `firstOutCardChairId` and the card counts, so the messages have to be handled in the order of
 * their arrival.
 */
import { OutCardType } from '../../rules/out-card-type'
import type { GameClient } from '../game-client'
import { GameClientEvent as Evt } from '../game-client-interface'
import { GameShare, opcodes as op, ViewId } from '../global-def'
import { cards, type Readers } from './fields'

const { INVALID_CHAIR_ID: NONE } = GameShare

/**
 * The factor by which bombs multiply the score. `count` is what the server sends: usually the number of bombs, but with
 * `isBombTypeMCL` the factor itself.
 */
export const bombTimes = (client: GameClient, count: number): number => (client.isBombTypeMCL ? count || 1 : count + 1)

/**
 * Removes one copy for each card played, since a hand can hold the same card twice: 0x16, 0x15,
 * 0x15 without 0x15 leaves 0x16, 0x15. A card that isn't in the hand is passed over; without the
 * check, `splice(-1, 1)` would take the last card instead. The given hand stays unchanged.
 */
function without(hand: readonly number[], played: readonly number[]): number[] {
  const left = [...hand]
  for (const card of played) {
    const at = left.indexOf(card)
    if (at >= 0) left.splice(at, 1)
  }
  return left
}

/** The readers of the messages that the server sends while the players play their cards. */
export const playReaders: Readers = {
  [op.SUB_S_GAME_PLAY](client, a) {
    client.curChairId = a.u16()
    const flag = a.u8()
    client.setChairs('gongCard', () => a.u8())
    client.setOwnHand(cards(a))
    client.setGameScene(GameShare.GAME_SCENE_OUT_CARD)
    client.dispatchEvent(Evt.GameCanPlay, { flag })
  },

  [op.SUB_S_OUT_CARD](client, a) {
    const next = a.u16()
    const chair = a.u16()
    const seat = client.getSelfPlayer(chair)?.chairData
    if (!seat) return
    client.set({
      curChairId: next,
      maxChairId: chair,
      firstOutCardChairId: chair,
      lastChairId: chair,
      maxCardType: a.u8(),
      maxKeyCard: a.u8(),
    })
    const played = cards(a)
    client.set({ isGameEnd: a.bool(), baseScore: a.u32(), baseTimes: a.u32() })

    const view = client.getViewFromChair(chair)
    // Only the hands at these two views are reduced. For the others the count below is all that
    // changes.
    if (view === ViewId.ME || view === ViewId.TOP) seat.cardList = without(seat.cardList, played)
    seat.bOutCard = true
    seat.lastOutCardList = seat.curOutCardList
    seat.curOutCardList = played
    seat.dwCardNum -= played.length
    // The newest play goes to the front. The fallback is needed because the deal empties the whole
    // array.
    client.userAllOutCards[chair] = [...played, ...(client.userAllOutCards[chair] ?? [])]
    client.dispatchEvent(Evt.GameOutCard, {
      gameEnd: client.isGameEnd,
      cardType: client.maxCardType,
      curChairId: chair,
    })
  },

  [op.SUB_S_PASS](client, a) {
    const next = a.u16()
    const chair = a.u16()
    const holder = a.u16()
    const seat = client.getSelfPlayer(chair)?.chairData
    if (!seat) return
    // The chair that made the latest play. Passes don't change this field.
    const winner = client.firstOutCardChairId
    const isClosed = holder === NONE
    const isWinnerOut = client.getSelfPlayer(winner)?.chairData.dwCardNum === 0
    // The lead passes to the partner only if all three hold: nobody holds the highest play any
    // more, the player who made it has no cards left, and the next chair is his partner's.
    client.set({
      curChairId: next,
      lastChairId: chair,
      maxChairId: holder,
      bJieFeng: isClosed && isWinnerOut && next === client.getFriendChairIdByMyChairId(winner),
    })
    seat.lastOutCardList = seat.curOutCardList
    seat.curOutCardList = []
    seat.bOutCard = true
    if (isClosed) client.set({ maxCardType: OutCardType.Null, maxKeyCard: 0 })
    client.dispatchEvent(Evt.GameCardPass, {
      lastChairId: client.getViewFromChair(chair),
      curChairId: client.getViewFromChair(next),
      maxChairId: holder,
      isJieFeng: client.bJieFeng,
    })
  },

  [op.SUB_S_USER_STATUS](client, a) {
    client.setChairs('rank', () => a.u8())
    client.dispatchEvent(Evt.GameUserRankUpdate)
  },

  [op.SUB_S_FRIEND_CARDS](client, a) {
    const chair = a.u16()
    const player = client.getSelfPlayer(chair)
    if (!player) return
    player.chairData.cardList = cards(a)
    client.friendChairId = chair
    client.dispatchEvent(Evt.GameFriendCardUpdate, chair)
  },

  [op.SUB_S_TUO_GUAN](client, a) {
    const chair = a.u16()
    const seat = client.getSelfPlayer(chair)?.chairData
    if (!seat) return
    seat.bTuoGuan = a.bool()
    if (seat.bTuoGuan) seat.dwTuoGuanTimes++
    client.dispatchEvent(Evt.GameTuoGuan, client.getViewFromChair(chair))
  },

  [op.SUB_S_UPDATE_BOMB_TIMES](client, a) {
    // Has to be read before `set` replaces it, because the event reports the change. With '+',
    // going from 1 to a count of 2 gives 3 and reports 2. With 'x', going from 2 to a count of 4
    // gives 4 and reports 4 / 2 = 2.
    const before = client.getWinBombTimes()
    const count = a.u32()
    client.set({ _winBombTimes: bombTimes(client, count), loseBombTimes: bombTimes(client, a.u32()) })
    const winBombTimes = client.getWinBombTimes()
    client.dispatchEvent(Evt.GameBombTimesUpdate, {
      operator: client.isBombTypeMCL ? 'x' : '+',
      curBombTimes: client.isBombTypeMCL ? count / before : Math.max(winBombTimes - before, 0),
      winBombTimes,
    })
  },

  /**
   * Reads how much time the next player has. A player who has let his time run out before gets less time than usual.
   */
  [op.SUB_S_UPDATE_OUTCARD_TIME](client, a) {
    const seconds = a.u16()
    a.pop(['uint16', 'uint16', 'uint16', 'uint16', 'uint16'])
    const isTiggPunishTip = a.bool()
    const viewId = client.getViewFromChair(a.u16())
    // Indexed by view, not by chair. With an `outCardTime` of 15, a time of 10 sets the mark and a
    // time of 15 clears it.
    client._timePunishState[viewId] = client.outCardTime > seconds
    client.leftOutCardTime = seconds
    client.dispatchEvent(Evt.UpdateOutCardTime, { viewId, isTiggPunishTip })
  },
}
