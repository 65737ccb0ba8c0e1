/*
 * Replays recordings through `ReplayParseRgf` and compares the steps and tricks with what was put
 * in. Whole hands come from `recordHands` and are checked against the results recorded with them.
 * For single rules, `told` puts hand-made messages into the real recording `real`, whose header
 * and seats stay valid. The helpers from `record` to `pass` write their fields in the order in
 * which `ReplayParseClient` reads them, so both must change together. The spies on the logger last
 * for the whole file, and the first test clears `warn` before it counts calls.
 */
import { expect, test, vi } from 'vitest'
import { bytes } from '../../../server/lobby/wire'
import { cardList } from '../../../server/table/layouts'
import { type HandRecording, recordingFile } from '../../../server/table/recording'
import { KINDS_OF_TABLE, recordHands } from '../../../server/table/test-recordings'
import { logger } from '../../framework/core/logger'
import { u8, u16 } from '../../net/core/byte-archive'
import { seeded } from '../../platform/base/random'
import { opcodes as op, VIEWS } from '../client/global-def'
import { EBoomDoubleType } from './replay-data'
import { ReplayParseRgf } from './replay-parse-rgf'
import { isWon, onTheTable, takerOver } from './snapshots'

/** How many hands are played for each kind of table. */
const HANDS = Number(process.env.HANDS ?? 6)

const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {})
for (const level of ['info', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {})

const read = (recording: HandRecording, uid = 1) => new ReplayParseRgf(recordingFile(recording), uid).replayData
const inOrder = (cards: readonly number[]) => cards.toSorted((a, b) => a - b)

test.each(Object.keys(KINDS_OF_TABLE) as (keyof typeof KINDS_OF_TABLE)[])(
  'hands of a table replay to their own results, from any seat: %s',
  (kind) => {
    warn.mockClear()
    // The seat moves on with each hand, so at least four hands are needed to try every seat.
    // Player ids are the chair plus one.
    for (const [count, { recording, level, cardsLeft, isWinner }] of recordHands(kind, HANDS).entries()) {
      const chair = count % 4
      const data = read(recording, chair + 1)
      const { allSteps, allCycles, durable, rgfHeader } = data
      const end = allSteps.at(-1)!
      const dealt = allSteps[0]!.handCardsVo
      expect([rgfHeader.uuid, durable.level, durable.viewToChair(0)]).toEqual([recording.key, level, chair])
      expect(dealt.map((hand) => hand.length)).toEqual([27, 27, 27, 27])
      expect(dealt.flat().filter(({ isWild }) => isWild)).toHaveLength(kind === 'eight wilds' ? 8 : 2)
      expect(end).toMatchObject({
        score: recording.players.map(({ score }) => score),
        rank: recording.players.map(({ rank }) => rank),
      })
      expect(end.handCardsVo.map((hand) => inOrder(hand.map(({ id }) => Number(id))))).toEqual(cardsLeft.map(inOrder))
      expect([isWon(data, end), isWinner[durable.viewToChair(2)]]).toEqual([isWinner[chair], isWinner[chair]])
      // Steps after the last finished trick belong to no cycle. A complete hand has none, because
      // the message at its end closes the last trick.
      expect(allCycles.flatMap(({ steps }) => steps)).toHaveLength(allSteps.length)
      for (const step of allSteps)
        if (step.opCode === op.SUB_S_OUT_CARD)
          expect(inOrder(step.outCard.cardsVo.map(({ id }) => Number(id)))).toEqual(inOrder(step.outCard.cardsValue))
    }
    expect(warn).not.toHaveBeenCalled()
  },
  600000,
)

const real = recordHands('classic', 1)[0]!.recording
const NOBODY = 65535
const [S3, S4, S5] = [0x43, 0x44, 0x45]

const record = (sub: number, ...body: unknown[]) => ({ sub, body: bytes(...body) })
/**
 * Level 14 wraps round to 1, the ace: (14 - 1) % 13 + 1. The 50 empty bytes cover what the decoder
 * reads between the banker and the flag: 10 skipped, 8 for the seats, 16 skipped and 16 for the
 * balances.
 */
const start = (bombs = EBoomDoubleType.None) =>
  record(op.SUB_S_GAME_START, 100, u8(14), u8(5), u16(2), new Uint8Array(50), false, u8(bombs))
const begin = (...hands: number[][]) => record(op.SUB_S_GAME_PLAY, u16(0), new Uint8Array(5), ...hands.map(cardList))
const play = (chair: number, ...cards: number[]) =>
  record(op.SUB_S_OUT_CARD, u16(0), u16(chair), u8(1), u8(0), cardList(cards), false, 0, 0, false)
/**
 * With the default winner a pass leaves the trick open. Only `NOBODY` as the winner ends it.
 */
const pass = (chair: number, next = 0, winner = 0) => record(op.SUB_S_PASS, u16(next), u16(chair), u16(winner))
/**
 * Chair 0 holds a single card, so its first play empties the hand, which `takerOver` requires.
 */
const opening = begin([S3], [S4, S4, S5], [S5, 0x41, 0x31, 0x5e], [S5])
const told = (...messages: HandRecording['messages']) => read({ ...real, messages })

test('the seats are seen from the wanted one, or else from the first, and long names are cut', () => {
  const players = real.players.map((player, chair) => ({ ...player, name: '一二三四五六七'.slice(0, 4 + chair) }))
  const names = (uid: number) =>
    VIEWS.map((view) => read({ ...real, players }, uid).durable.getPlayerByViewId(view).name)
  // Player 3 sits on chair 2, so the views show chairs 2, 3, 0 and 1, with names of 6, 7, 4 and 5
  // characters. Only the seventh character is too many.
  expect(names(3)).toEqual(['一二三四五六', '一二三四五六...', '一二三四', '一二三四五'])
  expect(names(99)).toEqual(names(1))
})

test('aces are the level after kings, and a later recording leaves the cards of an earlier one alone', () => {
  const { allSteps, durable } = told(start(), opening)
  read(real)
  const cards = allSteps[0]!.handCardsVo[2]!.map(({ power, isWild }) => `${power}${isWild ? ' wild' : ''}`)
  expect(cards).toEqual(['16', '15', '15 wild', '5'])
  expect(durable.level).toBe(1)
})

test.each([
  [EBoomDoubleType.None, 3, 1],
  [EBoomDoubleType.Add, 3, 4],
  [EBoomDoubleType.Add, 0, 1],
  [EBoomDoubleType.multiply, 4, 4],
  [EBoomDoubleType.multiply, 0, 1],
])('a multiplier of kind %i told as %i shows as %i from the next play on', (kind, times, shown) => {
  // The second number must not be 0. If both were 0, the decoder would drop the message, and the
  // rows with 0 would test nothing.
  const update = record(op.SUB_S_UPDATE_BOMB_TIMES, times, 1, u16(0), false)
  // Seven messages give four steps, because the start, the update and the unknown 202 make none.
  // The pass after the update still shows 1, since only a play takes over the new multiplier.
  const { allSteps } = told(start(kind), opening, update, pass(1), record(202), play(2, S5), pass(3))
  expect(allSteps.map(({ bombTimes }) => bombTimes)).toEqual([1, 1, shown, shown])
})

test('a trick ends with its last pass, after which only a partner takes over', () => {
  const trick = (next: number) => [play(0, S3), pass(1), pass(2), pass(3, next, NOBODY)]
  const data = told(start(), opening, ...trick(2), play(1, S4, S3))
  const at = (index: number) => onTheTable(data, data.allSteps[index]!).map(({ uIdx }) => uIdx)
  // Step 0 is the opening. It belongs to the first trick, but only three steps before the current
  // one stay on the table.
  expect([at(4), at(5)]).toEqual([[1, 2, 3, 4], [5]])
  expect(data.allSteps.map((step) => takerOver(data, step))).toEqual([null, null, null, null, 2, null])
  // The recording breaks off, and its last play names a card that isn't held.
  expect(data.allSteps[5]).toMatchObject({ belongCycIdx: -1, handCardsVo: { 1: [{ value: 5 }, { value: 4 }] } })
  const other = told(start(), opening, ...trick(1))
  expect(takerOver(other, other.allSteps[4]!)).toBeNull()
})

test.each<[string, Partial<HandRecording>]>([
  ['three seats', { players: real.players.slice(1) }],
  ['a fifth chair', { messages: [opening, play(4, S3)] }],
  ['a card that no deck has', { messages: [begin([0x70], [], [], [])] }],
  ['a hand of 200 cards', { messages: [begin(Array(200).fill(S3), [], [], [])] }],
  ['a record that is cut short', { messages: [record(op.SUB_S_USER_STATUS, u8(1))] }],
  ['passes without end', { messages: Array(5000).fill(pass(1)) }],
])('a file with %s is refused', (_, fault) => {
  expect(() => read({ ...real, ...fault })).toThrow(RangeError)
})

test('what follows the end of the stream, or its 100,000th record, is not read', () => {
  const seats = recordingFile({ ...real, messages: [] })
  const steps = (...parts: Uint8Array[]) => new ReplayParseRgf(Buffer.concat(parts), 1).replayData.allSteps.length
  const [skipped, step] = [bytes(u16(6), 0, u16(202)), bytes(u16(12), 0, u16(op.SUB_S_PASS), pass(1).body)]
  // Cutting two bytes removes the zero length that ends the stream, so the added records are read.
  // Unknown messages count as records but not towards the limit on messages. After 99,999 of them
  // the pass is record 100,000, the last one read.
  const stream = (count: number) => Buffer.concat([seats.slice(0, -2), ...Array(count).fill(skipped), step])
  expect([steps(seats, step), steps(stream(99999)), steps(stream(100000))]).toEqual([0, 1, 0])
})

test('however a file is cut or spoilt, it is refused or every step of it can be shown', () => {
  const file = recordingFile(real)
  const random = seeded(1)
  const place = () => Math.floor(random() * file.length)
  for (let count = 0; count < 300; count++) {
    // Odd rounds cut the file, and even rounds overwrite one byte. The fixed seed repeats the same
    // damage in each run.
    const spoilt = count % 2 ? file.slice(0, place()) : file.with(place(), random() * 256)
    try {
      const data = new ReplayParseRgf(spoilt, 1).replayData
      for (const step of data.allSteps) {
        onTheTable(data, step)
        takerOver(data, step)
      }
    } catch (error) {
      // A `TypeError` from parsing or from showing a step would fail here, so damage has to be
      // caught by a deliberate check or by the reader's bounds.
      expect(error).toBeInstanceOf(RangeError)
    }
  }
})
