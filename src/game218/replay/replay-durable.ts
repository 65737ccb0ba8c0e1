import { substrWith } from '../../framework/core/helpers'
import { logger } from '../../framework/core/logger'
import type { ReplayByteArchive } from '../../framework/services/replay-byte-archive'
import { CardDef } from '../../net/defs/card-def'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { type Chair, GameShare, type View } from '../client/global-def'
import type { CardVO } from '../rules/card-def'
import { createCardRules } from '../rules/card-rules'
import { EBoomDoubleType, type Hands } from './replay-data'

export interface ReplayVoPlayer {
  chairId: Chair
  uId: number
  name: string
}

export const CHAIRS: readonly Chair[] = [0, 1, 2, 3]

const { GAME_PLAYER } = GameShare
const { CARD_COLOR_FANG_KUAI, CARD_COLOR_MEI_HUA, CARD_COLOR_HONG_TAO, CARD_COLOR_HEI_TAO } = CardDef
const ALL_SUITS = [CARD_COLOR_FANG_KUAI, CARD_COLOR_MEI_HUA, CARD_COLOR_HONG_TAO, CARD_COLOR_HEI_TAO]
const LONGEST_NAME = 6

const namesEveryChair = (chairs: readonly Chair[]) => CHAIRS.every((chair) => chairs.includes(chair))

function readSeat(reader: ReplayByteArchive): ReplayVoPlayer {
  const chairId = reader.readUint16()
  const uId = reader.readInt32()
  const name = substrWith(reader.readString(), LONGEST_NAME)
  // Skipped: the player's score before the hand.
  reader.readInt32()
  return { chairId, uId, name }
}

/**
 * The state of the table in a recording: the players, their hands and the level. `ReplayParseClient` updates this state
 * with each message that it reads.
 */
export class ReplayDurable {
  /** The four players, sorted by chair. */
  readonly players: readonly ReplayVoPlayer[]
  /**
   * This recording has its own rules with its own card objects. With shared objects, another table or recording could
   * change the powers of the cards.
   */
  readonly rules = createCardRules()
  /** The level of the hand, 0 until a message names it. */
  level = 0
  isEightWildsMode = false
  boomDoubleType = EBoomDoubleType.None
  handCardsVo: Hands = CHAIRS.map(() => [])
  rank: readonly number[] = []

  private readonly main: ReplayVoPlayer
  /** The chairs in the order of their turns. */
  private order = CHAIRS

  constructor(reader: ReplayByteArchive, playerCount: number, mainUid?: number) {
    const seats = playerCount === GAME_PLAYER ? CHAIRS.map(() => readSeat(reader)) : []
    if (!namesEveryChair(seats.map(({ chairId }) => chairId))) throw new RangeError('not four seats')
    this.players = seats.sort((a, b) => a.chairId - b.chairId)
    this.main = this.checkId(mainUid)
    this.rules.gameHelperInit()
  }

  get mainViewUId(): number {
    return this.main.uId
  }

  chairToView(chair: Chair): View {
    return (this.order.indexOf(chair) - this.order.indexOf(this.main.chairId) + GAME_PLAYER) % GAME_PLAYER
  }

  viewToChair(view: View): Chair {
    return this.order[(this.order.indexOf(this.main.chairId) + view) % GAME_PLAYER]!
  }

  getPlayerByViewId(view: View): ReplayVoPlayer {
    return this.players[this.viewToChair(view)]!
  }

  partnerOf(chair: Chair): Chair {
    return this.viewToChair(this.chairToView(chair) + 2)
  }

  /**
   * Sets the order of turns. In some rooms, the turns don't follow the order of the chairs, because the two players who
   * draw the bright cards (cards that are dealt face up) become partners. An order that lacks a chair is ignored.
   */
  seatInOrder(order: readonly Chair[]): void {
    if (namesEveryChair(order)) this.order = order
  }

  /**
   * `values` are the levels of the two teams: chairs 0 and 2, and chairs 1 and 3. The hand is played at the level of
   * the banker's team.
   */
  setLevels(values: readonly number[], banker: Chair, isEightWildsMode: boolean): void {
    this.level = values[banker % 2]!
    this.isEightWildsMode = isEightWildsMode
    const suits = isEightWildsMode ? ALL_SUITS : [CARD_COLOR_HONG_TAO]
    this.rules.setGameWild(...suits.map((suit) => suit + this.level))
  }

  /** The card objects for these card bytes, strongest card first. */
  cardsOf(bytes: readonly number[]): CardVO[] {
    if (!bytes.every((byte) => this.rules.CARD_VOS.has(byte))) throw new RangeError(`no such cards: ${bytes}`)
    return this.rules.idToCards(bytes).sort((a, b) => b.power - a.power)
  }

  /** Removes cards from a hand. This makes a new array, because earlier steps hold the old one. */
  takeCards(chair: Chair, bytes: readonly number[]): void {
    const hand = [...this.handCardsVo[chair]!]
    for (const byte of bytes) {
      const place = hand.findIndex(({ id }) => Number(id) === byte)
      if (place >= 0) hand.splice(place, 1)
      else logger.warn(`[ReplayParseClient] 出牌编码 ${byte} 未在手牌中找到,跳过删除(chairId=${chair})`)
    }
    this.handCardsVo = this.handCardsVo.with(chair, hand)
  }

  private checkId(uid?: number): ReplayVoPlayer {
    const seatOf = (id?: number) => this.players.find(({ uId }) => uId === id)
    const wanted = seatOf(uid)
    if (wanted) return wanted
    const own = seatOf(theMyself.getId())
    logger.error(`【ReplayDurable】玩家${uid}不存在,启用${own ? '自己的' : '0号玩家'}回放视角`)
    return own ?? this.players[0]!
  }
}
