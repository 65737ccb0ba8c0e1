import { logger } from '../../framework/core/logger'
import type { ReplayByteArchive } from '../../framework/services/replay-byte-archive'
import { type Chair, GameShare, opcodes as op } from '../client/global-def'
import type { ReplayMessage } from './replay-data'
import { CHAIRS, type ReplayDurable } from './replay-durable'

type Decoder = (reader: ReplayByteArchive) => ReplayMessage | null

const RANKS = 13
/**
 * The most cards that a hand can have. A player who has received a tribute holds one card more until he gives one back.
 */
const MOST_CARDS = GameShare.HAND_COUNT + 1

const fourBytes = (reader: ReplayByteArchive) => CHAIRS.map(() => reader.readUint8())
const fourWords = (reader: ReplayByteArchive) => CHAIRS.map(() => reader.readUint16())

function readChair(reader: ReplayByteArchive): Chair {
  const chair = reader.readUint16()
  if (!CHAIRS.includes(chair)) throw new RangeError(`no chair ${chair}`)
  return chair
}

function readCards(reader: ReplayByteArchive): number[] {
  const count = reader.readUint16()
  if (count > MOST_CARDS) throw new RangeError(`${count} cards`)
  return [...reader.readArray(count)]
}

/**
 * Reads recorded messages and updates the table with them. Recorded messages differ from those of a live game: they
 * contain all four hands, and the message at the end is shorter.
 */
export class ReplayParseClient {
  private readonly unknown = new Set<number>()

  constructor(private readonly table: ReplayDurable) {}

  /** Reads a message. Returns null if the message is unknown, is ignored, or only updates the table. */
  decode(opCode: number, reader: ReplayByteArchive): ReplayMessage | null {
    const decoder = this.decoders[opCode]
    if (decoder) return decoder(reader)
    if (!this.unknown.has(opCode)) logger.info(`【parseVoMsg】 未处理的回放消息: ${opCode}`)
    this.unknown.add(opCode)
    return null
  }

  private get standing() {
    const { handCardsVo, rank } = this.table
    return { handCardsVo, rank }
  }

  private readHands(reader: ReplayByteArchive): null {
    this.table.handCardsVo = CHAIRS.map(() => this.table.cardsOf(readCards(reader)))
    return null
  }

  private readonly decoders: { readonly [opCode: number]: Decoder } = {
    [op.SUB_S_GAME_START]: (reader) => {
      // Skipped: the base score.
      reader.readUint32()
      const levels = [reader.readUint8(), reader.readUint8()].map((byte) => ((byte - 1) % RANKS) + 1)
      const banker = reader.readUint16()
      // Skipped: the level once more, the bright card, and who has drawn its two copies.
      reader.readArray(2 + 8)
      this.table.seatInOrder(fourWords(reader))
      // Skipped: the place of each chair in the order of turns, the base multiplier, the number of the hand and the
      // players' four balances.
      reader.readArray(8 + 4 + 4)
      for (const _ of CHAIRS) reader.readInt32()
      this.table.setLevels(levels, banker, reader.readBool())
      if (reader.remainingBytes > 0) this.table.boomDoubleType = reader.readUint8()
      return null
    },

    [op.SUB_S_DIS_CARD]: (reader) => this.readHands(reader),

    [op.SUB_S_GAME_PLAY]: (reader) => {
      const curChairId = readChair(reader)
      // Skipped: how the tribute went, and its cards.
      reader.readArray(1 + 4)
      this.readHands(reader)
      return { opCode: op.SUB_S_GAME_PLAY, curChairId, ...this.standing, rank: [] }
    },

    [op.SUB_S_OUT_CARD]: (reader) => {
      // Skipped: the next player's chair.
      reader.readUint16()
      const curChairId = readChair(reader)
      const told = { type: reader.readUint8(), keyCard: reader.readUint8(), cardsValue: readCards(reader) }
      // Skipped: whether the play ends the hand, the base score and its multiplier.
      reader.readArray(1 + 4 + 4)
      const cards = this.table.cardsOf(told.cardsValue)
      const play = this.table.rules.check(cards)
      const outCard = { ...told, cardsVo: play?.cards.length === cards.length ? play.cards : cards }
      this.table.takeCards(curChairId, told.cardsValue)
      return { opCode: op.SUB_S_OUT_CARD, curChairId, outCard, ...this.standing }
    },

    [op.SUB_S_USER_STATUS]: (reader) => {
      this.table.rank = fourBytes(reader)
      return null
    },

    [op.SUB_S_PASS]: (reader) => ({
      opCode: op.SUB_S_PASS,
      nextChairId: reader.readUint16(),
      curChairId: readChair(reader),
      turnWinChairId: reader.readUint16(),
      ...this.standing,
    }),

    [op.SUB_S_GAME_END]: (reader) => {
      // Skipped: why the hand has ended, and who played last.
      reader.readArray(1 + 2)
      return {
        opCode: op.SUB_S_GAME_END,
        handCardsVo: this.table.handCardsVo,
        score: CHAIRS.map(() => reader.readInt32()),
        rank: fourBytes(reader),
        endState: CHAIRS.map(() => (reader.remainingBytes > 0 ? reader.readUint8() : 0)),
      }
    },

    [op.SUB_S_UPDATE_BOMB_TIMES]: (reader) => {
      const [winBombTimes, loseBombTimes] = [reader.readUint32(), reader.readUint32()]
      return winBombTimes || loseBombTimes ? { opCode: op.SUB_S_UPDATE_BOMB_TIMES, winBombTimes } : null
    },

    // This message is ignored, because `SUB_S_DOUBLE_OVER` repeats the choices of all players.
    [op.SUB_S_USER_DOUBLE]: () => null,
    [op.SUB_S_DOUBLE_OVER]: (reader) => ({ opCode: op.SUB_S_DOUBLE_OVER, doubleFlag: fourBytes(reader) }),
  }
}
