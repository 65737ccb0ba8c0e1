/*
 * Models what one chair's client knows by decoding the messages sent to it. `hear` wraps a body as
 * a packet and picks a reader by sub opcode from `game` or `frame`. The reader takes fields in
 * wire order and stores them in the client, with the state of the current hand in `now`. `view`
 * then picks out what matters in the current `scene`, so a client that heard the whole hand can be
 * compared with one that joined midway. Skipped fields must still be read at their exact width, or
 * later fields shift.
 */
import { GameShare, opcodes as op } from '../../src/game218/client/global-def'
import { ByteArchive, byteArchive, type FieldTypes } from '../../src/net/core/byte-archive'
import { packetOf } from '../../src/net/core/wire'
import { gs_opcodes as frame } from '../../src/net/defs/gs-opcodes'
import { without } from './hand'
import { four } from './layouts'

const { GAME_SCENE_FREE: FREE, GAME_SCENE_DIS_CARD: DEALT, GAME_SCENE_DOUBLE_TIMES: DOUBLING } = GameShare
const { GAME_SCENE_JIN_GONG: TRIBUTE, GAME_SCENE_FAN_GONG: RETURN, GAME_SCENE_OUT_CARD: PLAY } = GameShare

/**
 * A u16 count comes first, then one byte per card: a count of 3 consumes 5 bytes in all.
 */
const cards = (a: ByteArchive) => [...a.read(a.u16())]
const fourCards = (a: ByteArchive) => four(() => cards(a))

/**
 * A function rather than a constant, so that each hand gets new arrays; readers change some of
 * them in place.
 */
const newHand = () => ({
  hand: [] as number[],
  partnersHand: [] as number[],
  order: [] as number[],
  played: four((): number[] => []),
  turn: 0,
  holder: 0,
  play: [0, 0],
  gifts: four(() => 0),
  mustGive: four(() => false),
  mustReturn: four(() => false),
  choices: four(() => 0),
  isAuto: four(() => false),
  ranks: four(() => 0),
  counts: four(() => 27),
  latest: four((): number[] => []),
  previous: four((): number[] => []),
})

type HandKey = keyof ReturnType<typeof newHand>

/**
 * Fields left over from an earlier phase stay in `now` but are omitted here. For example, `gifts`
 * no longer counts once play has begun.
 */
const neededKeys: { readonly [scene: number]: readonly HandKey[] } = {
  [FREE]: [],
  [DEALT]: ['hand', 'order', 'played'],
  [DOUBLING]: ['hand', 'order', 'choices'],
  [TRIBUTE]: ['hand', 'order', 'gifts', 'mustGive'],
  [RETURN]: ['hand', 'order', 'gifts', 'mustGive', 'mustReturn'],
  [PLAY]: [
    ...(['hand', 'order', 'played', 'turn', 'holder', 'play', 'isAuto', 'ranks', 'counts'] as const),
    ...(['latest', 'previous', 'partnersHand'] as const),
  ],
}

type Readers = { readonly [sub: number]: (a: ByteArchive) => void }

/** What a client can know of the table from its messages alone. */
export class TestClient {
  scene: number = FREE
  round = 0
  levels: number[] = []
  rank = 0
  totals = four(() => 0)
  scores = four(() => 0)
  isSetOver = false
  now = newHand()
  /** The sub opcodes of all messages so far. */
  readonly heard: number[] = []

  constructor(readonly chair: number) {}

  /** Reads a message. Throws if the reader for this message leaves a part of it unread. */
  hear(readers: Readers, sub: number, body: readonly unknown[]): void {
    // Recorded before the reader is looked up, so opcodes without a reader are listed too.
    this.heard.push(sub)
    const a = new ByteArchive(packetOf(0, 0, sub, body))
    if (!readers[sub]) return
    readers[sub](a)
    if (a.peek() !== byteArchive.EOF) throw new Error(`${sub} is longer than what is read of it`)
  }

  /** All that a client must know in the present phase of the hand. */
  get view(): unknown {
    const { scene, round, totals, levels } = this
    // The arrays are the live ones, not copies: a later message can change a view taken earlier,
    // as with `isAuto`.
    return [scene, round, totals, levels, neededKeys[scene]!.map((key) => [key, this.now[key]])]
  }

  readonly game: Readers = {
    [op.SUB_S_GAME_START]: (a) => {
      // Must come before the fields are read, since `order` below is stored in the new hand.
      this.now = newHand()
      a.u32()
      this.levels = [a.u8(), a.u8()]
      a.u16()
      this.rank = a.u8()
      a.read(9)
      this.now.order = four(() => a.u16())
      a.read(12)
      this.round = a.u32()
      a.read(18)
      a.text()
    },
    [op.SUB_S_DIS_CARD]: (a) => {
      this.scene = DEALT
      this.now.hand = cards(a)
    },
    [op.SUB_S_TUO_GUAN]: (a) => {
      // The index is evaluated before the right-hand side, so the chair is read first and the flag
      // second. The other indexed assignments here rely on this too.
      this.now.isAuto[a.u16()] = a.bool()
    },
    [op.SUB_S_START_DOUBLE]: (a) => {
      this.scene = DOUBLING
      a.read(6)
    },
    [op.SUB_S_USER_DOUBLE]: (a) => {
      this.now.choices[a.u16()] = a.u8()
      a.bool()
    },
    [op.SUB_S_START_JINGONG]: (a) => {
      this.scene = TRIBUTE
      this.now.mustGive = four(() => a.bool())
      a.read(4)
    },
    [op.SUB_S_JINGONG]: (a) => {
      this.now.gifts[a.u16()] = a.u8()
    },
    [op.SUB_S_START_HUANGONG]: (a) => {
      this.scene = RETURN
      this.now.mustReturn = four(() => a.bool())
    },
    [op.SUB_S_HUANGONG]: (a) => {
      this.now.gifts[a.u16()] = a.u8()
    },
    [op.SUB_S_GAME_PLAY]: (a) => {
      this.scene = PLAY
      Object.assign(this.now, { turn: a.u16(), holder: GameShare.INVALID_CHAIR_ID })
      a.read(5)
      // Replaces the whole hand, because the tribute readers record gifts without moving cards in
      // `hand`.
      this.now.hand = cards(a)
    },
    [op.SUB_S_OUT_CARD]: (a) => {
      const { now } = this
      const [turn, chair, play] = [a.u16(), a.u16(), [a.u8(), a.u8()]]
      const played = cards(a)
      a.read(9)
      Object.assign(now, { turn, holder: chair, play })
      // With `order` [0, 2, 1, 3], chair 1 is at index 2, so its partner is at index (2 + 2) % 4 =
      // 0: chair 0.
      const partner = now.order[(now.order.indexOf(this.chair) + 2) % 4]
      if (chair === this.chair) now.hand = without(now.hand, played)
      // An empty `partnersHand` means that the partner's cards haven't been shown, so there is
      // nothing to take the play from.
      if (chair === partner && now.partnersHand.length > 0) now.partnersHand = without(now.partnersHand, played)
      now.counts[chair]! -= played.length
      // The newest cards go in front: [5] followed by [7, 7] gives [7, 7, 5].
      now.played[chair] = [...played, ...now.played[chair]!]
      this.acted(chair, played)
    },
    [op.SUB_S_PASS]: (a) => {
      const { now } = this
      now.turn = a.u16()
      const chair = a.u16()
      now.holder = a.u16()
      // Without a holder there is no play to beat, so the old one is cleared.
      if (now.holder === GameShare.INVALID_CHAIR_ID) now.play = [0, 0]
      this.acted(chair, [])
    },
    [op.SUB_S_USER_STATUS]: (a) => {
      this.now.ranks = four(() => a.u8())
    },
    [op.SUB_S_FRIEND_CARDS]: (a) => {
      a.u16()
      this.now.partnersHand = cards(a)
    },
    [op.SUB_S_GAME_END]: (a) => {
      this.scene = FREE
      a.read(3)
      this.scores = four(() => a.i32())
      a.read(4)
      // Read only to get past it: the lists vary in length, so their counts must be decoded.
      fourCards(a)
      this.totals = four(() => a.i32())
      a.read(176)
      // Skips the rest of the message up to its last 27 bytes. The skipped part is longer at private tables.
      const rest = a.inflateData.length - a.offset
      // The last 27 bytes are 2 for the levels, 16 skipped, 1 for the flag and 8 for the i64. If
      // 100 bytes remain, 73 are skipped.
      a.read(rest - 27)
      this.levels = [a.u8(), a.u8()]
      a.read(16)
      this.isSetOver = a.bool()
      a.i64()
    },
    // Keeps only `played`, which the frame's scene message doesn't carry; the rest is read to
    // reach the end.
    [op.SUB_S_SCENE_HEAD]: (a) => {
      const skip = (...types: (keyof FieldTypes)[]) => a.pop(types)
      a.u16()
      // The count is read before the block it measures: a count of 3 skips 12 bytes.
      a.read(4 * a.u16())
      for (let chair = 0; chair < 4; chair++) a.read(5 * a.u16())
      this.now.played = fourCards(a)
      a.read(5 * a.u16())
      skip('uint32', 'bool', 'uint32', 'uint32', 'bool', 'uint32', 'bool')
      skip('uint32', 'bool', 'uint32', 'uint32', 'uint32', 'uint32', 'uint32')
      skip('bool', 'uint32', 'uint32', 'uint32', 'uint16', 'uint32', 'uint16')
      skip('uint32', 'uint32', 'uint32', 'uint32')
      skip('uint32', 'uint32', 'bool', 'bool', 'bool', 'uint32', 'uint32', 'uint32', 'uint16')
      skip('uint16', 'uint32', 'bool', 'bool', 'bool', 'uint32')
      skip('bool', 'uint32', 'uint32', 'uint32', 'uint32')
      skip('bool', 'bool', 'bool', 'uint8', 'uint16', 'uint32', 'uint32', 'uint32')
      skip('uint8', 'bool', 'uint8', 'bool', 'bool', 'uint32', 'uint32', 'bool', 'uint32', 'uint32')
      skip('bool', 'uint8', 'uint32', 'uint8', 'uint8', 'bool', 'uint32')
      a.read(8 * a.u8())
      skip('bool', 'uint16', 'uint16', 'uint16', 'uint8', 'bool', 'uint16', 'bool', 'uint32', 'bool', 'uint32', 'bool')
      skip('string', 'uint16', 'uint16', 'uint16', 'uint16', 'bool')
    },
  }

  readonly frame: Readers = {
    [frame.GR_SUB_R_FRAME_GAMEINFO]: (a) => {
      this.scene = a.u8()
      this.round = a.u32()
      if (a.peek() > 0) a.u32()
    },
    // Needs `scene` from the game info message, because the layout depends on it: a free table has
    // an extra flag and ends after `rank`.
    [frame.GR_SUB_R_FRAME_SCENE]: (a) => {
      a.read(20)
      this.totals = four(() => a.i32())
      if (this.scene === FREE) a.bool()
      a.u16()
      this.levels = [a.u8(), a.u8()]
      this.rank = a.u8()
      if (this.scene === FREE) return
      this.now.hand = cards(a)
      a.read(9)
      this.now.order = four(() => a.u16())
      a.read(8)
      this.scenes[this.scene]!(a)
      a.read(13)
    },
  }

  /**
   * The phase's own middle part of the frame's scene message. The caller reads the shared fields
   * before it and the 13 bytes after it.
   */
  private readonly scenes: Readers = {
    [DEALT]: (a) => {
      a.u16()
    },
    [DOUBLING]: (a) => {
      a.read(6)
      // Each choice takes two bytes here, but one in the message for a single player's double.
      this.now.choices = four(() => a.u16())
    },
    [TRIBUTE]: (a) => {
      this.now.mustGive = four(() => a.bool())
      a.read(4)
      this.now.gifts = four(() => a.u8())
      a.u16()
    },
    [RETURN]: (a) => {
      this.now.mustGive = four(() => a.bool())
      this.now.mustReturn = four(() => a.bool())
      this.now.gifts = four(() => a.u8())
      a.u16()
    },
    [PLAY]: (a) => {
      const { now } = this
      Object.assign(now, { turn: a.u16(), holder: a.u16(), play: [a.u8(), a.u8()] })
      now.isAuto = four(() => a.bool())
      now.ranks = four(() => a.u8())
      now.latest = fourCards(a)
      now.previous = fourCards(a)
      now.counts = four(() => a.u16())
      now.partnersHand = cards(a)
      a.read(6)
    },
  }

  /**
   * A pass arrives as an empty list: after [5] and then a pass, `previous` is [5] and `latest` is
   * []. The old value must be moved before it is overwritten.
   */
  private acted(chair: number, played: number[]): void {
    this.now.previous[chair] = this.now.latest[chair]!
    this.now.latest[chair] = played
  }
}
