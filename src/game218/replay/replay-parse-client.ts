import { logger } from '../../framework/core/logger'
import type { ReplayByteArchive } from '../../framework/services/replay-byte-archive'
import { type Chair, GameShare, opcodes as op } from '../client/global-def'
import type { ReplayMessage } from './replay-data'
import { CHAIRS, type ReplayDurable } from './replay-durable'

type Decoder = (reader: ReplayByteArchive) => ReplayMessage | null

const RANKS = 13
/** Who has received a tribute holds a card more for a while. */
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
 * Reads the recorded messages into their table. They are not those of the live game: they carry all four hands, and
 * the end is shorter.
 */
export class ReplayParseClient {
  private readonly unknown = new Set<number>()

  constructor(private readonly table: ReplayDurable) {}

  /** Null for a message that says no more than what it has done to the table. */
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
      // The base score.
      reader.readUint32()
      const levels = [reader.readUint8(), reader.readUint8()].map((byte) => ((byte - 1) % RANKS) + 1)
      const banker = reader.readUint16()
      // The level once more, the open card, and where its two copies lie.
      reader.readArray(2 + 8)
      this.table.seatInOrder(fourWords(reader))
      // The order the other way round, the base multiplier, the number of the hand and the four purses.
      reader.readArray(8 + 4 + 4)
      for (const _ of CHAIRS) reader.readInt32()
      this.table.setLevels(levels, banker, reader.readBool())
      if (reader.remainingBytes > 0) this.table.boomDoubleType = reader.readUint8()
      return null
    },

    [op.SUB_S_DIS_CARD]: (reader) => this.readHands(reader),

    [op.SUB_S_GAME_PLAY]: (reader) => {
      const curChairId = readChair(reader)
      // What became of the tribute, and its cards.
      reader.readArray(1 + 4)
      this.readHands(reader)
      return { opCode: op.SUB_S_GAME_PLAY, curChairId, ...this.standing, rank: [] }
    },

    [op.SUB_S_OUT_CARD]: (reader) => {
      // Who is next.
      reader.readUint16()
      const curChairId = readChair(reader)
      const told = { type: reader.readUint8(), keyCard: reader.readUint8(), cardsValue: readCards(reader) }
      // Whether it ends the hand, the base score and its multiplier.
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
      // Why it has ended, and who played last.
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

    // All choices are told again when the last one is made.
    [op.SUB_S_USER_DOUBLE]: () => null,
    [op.SUB_S_DOUBLE_OVER]: (reader) => ({ opCode: op.SUB_S_DOUBLE_OVER, doubleFlag: fourBytes(reader) }),
  }
}
