import { expect, test } from 'vitest'
import { seeded } from '../../platform/base/random'
import { type CardGroup, type CardVO, GROUP_TYPE, logCards } from './card-def'
import { createCardRules } from './card-rules'
import { groupTypeToSvrDef } from './card-type-util'
import { bytesOf } from './cards-model-fixture'
import { FoldCards } from './fold-cards'
import { searchFlushStraight, searchStraight } from './group-search'
import { OutCardType } from './out-card-type'
import { compare } from './play-order'

const table = (level: number, eightWilds = false) => {
  const rules = createCardRules()
  rules.setGameWild(...(eightWilds ? [1, 2, 3, 4] : [3]).map((suit) => suit * 16 + level))
  return rules
}

test.each<[string, string, OutCardType, number, GROUP_TYPE?]>([
  ['a wild card pairs up', '♠5 ♥5', OutCardType.Pairs, 15],
  ['a level card keeps its place in a run', '♣3 ♦4 ♠5 ♥6 ♣7', OutCardType.Link, 7],
  ['like jokers', '●B ●B', OutCardType.Pairs, 16],
  ['four jokers', '●B ●R ●B ●R', OutCardType.FourKings, 1017],
  ['a wild card in a bomb', '♠7 ♥7 ♣7 ♦7 ♥5', OutCardType.Bomb, 507],
  ['the higher pair becomes the triple', '♠9 ♣9 ♠4 ♦4 ♥5', OutCardType.Hulu, 9],
  ['but jokers stay a pair', '●B ●B ♠9 ♥5 ♥5', OutCardType.Hulu, 9],
  ['low ace', '♠A ♠2 ♠3 ♠4 ♠5', OutCardType.SameColorLink, 525],
  ['high ace', '♥T ♥J ♥Q ♥K ♥A', OutCardType.SameColorLink, 534],
  ['two ways: triple link', '♠3 ♦3 ♠4 ♦4 ♥5 ♥5', OutCardType.TripleLink, 4],
  ['two ways, answering a double link', '♠3 ♦3 ♠4 ♦4 ♥5 ♥5', OutCardType.DoubleLink, 5, GROUP_TYPE.PAIR],
])('level 5, %s: %s', (_, text, type, power, answered) => {
  const group = table(5).check(bytesOf(text), answered)!
  expect([groupTypeToSvrDef(group), group.power]).toEqual([type, power])
})

/**
 * The judge is a second, simple way to read cards, to compare with. It has a list of all plays, each with the cards
 * that it asks for, and lays the given cards on them one by one.
 */
interface Play {
  type: OutCardType
  /** Orders the plays of one type and size. */
  strength: number
  /** The cards that the play asks for. Only straight flushes ask for a suit. Ranks 14 and 15 are the jokers. */
  asks: { rank: number; suit?: number }[]
}

function everyPlay(level: number): Play[] {
  const plays: Play[] = []
  const order = (rank: number) => (rank > 13 ? rank + 2 : rank === level ? 15 : rank === 1 ? 14 : rank)
  const same = (rank: number, count: number) => Array.from({ length: count }, () => ({ rank }))
  const add = (type: OutCardType, strength: number, asks: Play['asks']) => plays.push({ type, strength, asks })

  for (let rank = 1; rank <= 15; rank++) {
    add(OutCardType.Single, order(rank), same(rank, 1))
    add(OutCardType.Pairs, order(rank), same(rank, 2))
    if (rank > 13) continue
    add(OutCardType.Three, order(rank), same(rank, 3))
    for (let count = 4; count <= 16; count++) add(OutCardType.Bomb, order(rank), same(rank, count))
    for (let pair = 1; pair <= 15; pair++) {
      if (pair !== rank) add(OutCardType.Hulu, order(rank), [...same(rank, 3), ...same(pair, 2)])
    }
  }
  add(OutCardType.FourKings, 0, [...same(14, 2), ...same(15, 2)])
  for (let top = 2; top <= 14; top++) {
    const run = (ranks: number, width: number) =>
      Array.from({ length: ranks }, (_, i) => same(((top - i - 1) % 13) + 1, width)).flat()
    add(OutCardType.TripleLink, top, run(2, 3))
    if (top > 2) add(OutCardType.DoubleLink, top, run(3, 2))
    if (top < 5) continue
    add(OutCardType.Link, top, run(5, 1))
    for (const suit of [1, 2, 3, 4]) {
      add(
        OutCardType.SameColorLink,
        top,
        run(5, 1).map((ask) => ({ ...ask, suit })),
      )
    }
  }
  return plays
}

/**
 * How many of the asked cards are missing, so that wild cards must replace them. A missing joker counts 99, because
 * nothing can replace it.
 */
function gaps(play: Play, cards: readonly CardVO[]): number {
  const left = cards.filter((card) => !card.isWild)
  let missing = 0
  for (const { rank, suit } of play.asks) {
    const at = left.findIndex((card) => card.value === rank && (suit ?? card.color) === card.color)
    if (at >= 0) left.splice(at, 1)
    else missing += rank > 13 ? 99 : 1
  }
  return missing
}

const wildsIn = (cards: readonly CardVO[]) => cards.filter((card) => card.isWild).length

/** If cards can be read as several plays, the type that comes first here counts. */
const READINGS = [
  OutCardType.FourKings,
  OutCardType.SameColorLink,
  OutCardType.Bomb,
  OutCardType.Link,
  OutCardType.TripleLink,
  OutCardType.DoubleLink,
  OutCardType.Hulu,
]

function judge(plays: Play[], cards: readonly CardVO[]): Play | undefined {
  const wilds = wildsIn(cards)
  return (
    plays
      .filter((play) => play.asks.length === cards.length && gaps(play, cards) === wilds)
      // Two rules of the game itself: four and more wild cards alone are a bomb, whatever else they could stand for, and
      // three wild cards beside two jokers are no play.
      .filter(({ type }) => wilds < cards.length || wilds < 4 || type === OutCardType.Bomb)
      .filter(({ type }) => type !== OutCardType.Hulu || cards.some((card) => !card.isWild && card.value < 14))
      .sort((a, b) => READINGS.indexOf(a.type) - READINGS.indexOf(b.type) || b.strength - a.strength)[0]
  )
}

/** Orders bombs and straight flushes of all sizes by strength; 0 for ordinary plays. */
const bombRank = ({ type, asks }: Play) =>
  type === OutCardType.FourKings
    ? 99
    : type === OutCardType.SameColorLink
      ? 5.5
      : type === OutCardType.Bomb
        ? asks.length
        : 0

function judgeBeats(a: Play, b: Play): boolean {
  if (bombRank(a) !== bombRank(b)) return bombRank(a) > bombRank(b)
  return a.type === b.type && a.strength > b.strength
}

/** Deals the cards of a random play, sometimes with a wrong one among them. */
function deal(plays: Play[], deck: CardVO[], chance: () => number): CardVO[] {
  const pick = <T>(list: readonly T[]) => list[Math.floor(chance() * list.length)]!
  const type = pick([...READINGS, ...READINGS, OutCardType.Single, OutCardType.Pairs, OutCardType.Three])
  const left = [...deck]
  return pick(plays.filter((play) => play.type === type && play.asks.length <= 12)).asks.flatMap(({ rank, suit }) => {
    const luck = chance()
    const fitting = left.filter((card) =>
      luck < 0.05 ? true : luck < 0.3 ? card.isWild : card.value === rank && (suit ?? card.color) === card.color,
    )
    return fitting.length > 0 ? left.splice(left.indexOf(pick(fitting)), 1) : []
  })
}

const deckOf = (rules: ReturnType<typeof table>) => rules.idToCards([1, 2].flatMap(() => [...rules.CARD_VOS.keys()]))

test.each([false, true])(
  'plays are read and compared as the judge does, eight wild cards: %s',
  (eightWilds) => {
    const chance = seeded(218)
    for (let level = 1; level <= 13; level++) {
      const rules = table(level, eightWilds)
      const plays = everyPlay(level)
      const deck = deckOf(rules)
      const before = JSON.stringify(deck)
      const found: { play: Play; group: CardGroup }[] = []
      for (let round = 0; round < 600; round++) {
        const cards = deal(plays, deck, chance)
        const group = rules.check(cards)
        const play = judge(plays, cards)
        const name = `level ${level}: ${logCards(...cards)}`
        expect(group ? groupTypeToSvrDef(group) : undefined, name).toBe(play?.type)
        if (!group || !play) continue
        expect(group.cards.map((card) => card.id).sort(), name).toEqual(cards.map((card) => card.id).sort())
        expect(group.cards.some((card) => cards.includes(card))).toBe(false)
        found.push({ play, group })
      }
      for (const a of found) {
        const b = found[Math.floor(chance() * found.length)]!
        for (const other of [b, ...found.filter(({ play }) => play.type === a.play.type).slice(0, 20)]) {
          const name = `level ${level}: ${logCards(...a.group.cards)} on ${logCards(...other.group.cards)}`
          // No two players can have four jokers.
          if (a.play.type === OutCardType.FourKings && other.play.type === OutCardType.FourKings) continue
          expect(compare(a.group, other.group), name).toBe(judgeBeats(a.play, other.play))
        }
      }
      expect(JSON.stringify(deck)).toBe(before)
    }
  },
  60_000,
)

test.each([false, true])('a hand gives every run that the judge can lay, eight wild cards: %s', (eightWilds) => {
  const chance = seeded(8)
  const rules = table(6, eightWilds)
  const plays = everyPlay(6)
  for (let round = 0; round < 200; round++) {
    const hand = deckOf(rules)
      .map((card) => ({ card, at: chance() - (card.isWild ? 0.3 : 0) }))
      .sort((a, b) => a.at - b.at)
      .slice(0, 12 + Math.floor(chance() * 16))
      .map(({ card }) => card)
    const fold = new FoldCards(hand)
    const flushes = searchFlushStraight(hand)
    const found = [1, 2, 3].flatMap((width) => searchStraight(width as 1 | 2 | 3, fold)).concat(...flushes)
    const named = found.map((group) => `${groupTypeToSvrDef(group)} ${group.power % 20}`)

    const laid = plays.flatMap((play) => {
      if (![5, 6, 7, 8].includes(play.type) || gaps(play, hand) > wildsIn(hand)) return []
      const flush = play.type === OutCardType.SameColorLink
      // If all five cards are wild, they count as the highest run.
      if (flush) return `8 ${gaps(play, hand) === 5 ? 14 : play.strength}`
      // Cards of one suit are a straight flush and no straight.
      const own = hand.filter((card) => !card.isWild && play.asks.some(({ rank }) => rank === card.value))
      const mixed = new Set(own.map((card) => card.color)).size > 1 && new Set(own.map((card) => card.value)).size > 1
      return play.type === OutCardType.Link && !mixed ? [] : `${play.type} ${play.strength}`
    })
    expect(named.sort(), logCards(...hand)).toEqual(laid.sort())
    for (const { cards, type, power } of found) {
      const fits = plays.some(
        (play) =>
          play.asks.length === cards.length &&
          play.strength === power % 20 &&
          gaps(play, cards) === wildsIn(cards) &&
          (type === GROUP_TYPE.FLUSH_STRAIGHT) === (play.type === OutCardType.SameColorLink),
      )
      expect(fits, logCards(...cards)).toBe(true)
    }
  }
})
