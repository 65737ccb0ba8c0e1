/*
 * Lets robots play whole hands, and puts small hands written as card texts through single rules:
 * moves, tribute, robot choices, scores and levels. `handOf` turns texts into sorted hands, and
 * `placesOf` turns cards into places, because moves name places. The long test links the parts in
 * the order they need: wild cards are set, cards are sorted, tribute is exchanged, play runs to
 * its end, and the ranks go through `settle` into the `GameSet`, whose banker, rank and tribute
 * shape the next hand.
 */
import { expect, test } from 'vitest'
import { createCardRules } from '../../src/game218/rules/card-rules'
import { bytesOf, levelSeven } from '../../src/game218/rules/cards-model-fixture'
import { seeded } from '../../src/platform/base/random'
import { deal, dealUnshuffled } from './deck'
import { GameSet } from './game-set'
import { Hand, sorted } from './hand'
import { type Outlook, outlookOf, Robot } from './robot'
import { OPPOSITE } from './seating'
import { settle } from './settlement'
import { isResisted, type Tribute } from './tribute'

const ALL = [0, 1, 2, 3]
const HANDS = 250
const inOrder = (cards: readonly number[]) => cards.toSorted((a, b) => a - b)

/** A hand at level 7, chair 0 leads. */
const handOf = (texts: readonly string[], tribute: Tribute | null = null) => {
  const rules = levelSeven()
  const cards = texts.map((text) => sorted(rules, bytesOf(text)))
  return new Hand(rules, cards, OPPOSITE, 0, tribute)
}

/**
 * Reads the hand as it is now, so places must be looked up again after each play. Equal cards
 * share the first place, so a text that names one card twice gives a play that is refused.
 */
const placesOf = (hand: Hand, chair: number, text: string) =>
  bytesOf(text).map((card) => hand.cards[chair]!.indexOf(card))

test.each([
  ['classic', [0x30], deal],
  ['eight wild cards', [0x10, 0x20, 0x30, 0x40], deal],
  ['not shuffled', [0x30], dealUnshuffled],
])(
  'robots play hand after hand to the end: %s',
  (_, suits, dealCards) => {
    const random = seeded(11)
    const rules = createCardRules()
    const robot = new Robot(rules)
    const wholeDeck = inOrder(deal(random).flat())
    const newSet = () => new GameSet({ goal: 14, hands: 0, promotion: 3, hasTeams: true, hasTribute: true }, random)
    let set = newSet()
    let turns = 0
    for (let round = 1; round <= HANDS; round++) {
      if (set.isOver) set = newSet()
      // The robot, the sorting and the hands share this rules object, so the wild cards must be
      // set before the cards are sorted. Four suits from two decks make eight wild cards.
      rules.setGameWild(...suits.map((suit) => suit + set.rank))
      const cards = dealCards(random).map((hand) => sorted(rules, hand))
      const isPaid = set.tribute && !isResisted(set.tribute, cards)
      const hand = new Hand(rules, cards, OPPOSITE, set.banker, isPaid ? set.tribute : null)
      hand.askTribute()
      // Goes round twice, because returns can start only when all payments are made. With givers 1
      // and 3 and receivers 0 and 2, the first round takes the payments and the second the
      // returns. A chair that owes nothing has no offers, and -1 is refused.
      for (const chair of [...ALL, ...ALL]) hand.give(chair, hand.offers(chair)[0] ?? -1)
      hand.start()
      expect(hand.cards.map((held) => held.length)).toEqual([27, 27, 27, 27])
      for (let turn = 0; hand.phase === 'play'; turn++, turns++) {
        const places = robot.play(outlookOf(hand, hand.turn))
        const isAllowed = places ? hand.play(hand.turn, places) : hand.pass(hand.turn)
        // A robot that passes when it should lead is refused, which ends the test here instead of
        // repeating the same turn forever.
        if (!isAllowed || turn > 300) throw new Error(`round ${round} is stuck`)
      }
      expect(inOrder([...hand.cards, ...hand.played].flat())).toEqual(wholeDeck)
      expect(inOrder(hand.ranks)).toEqual([1, 2, 3, 4])
      const stakes = { base: 25, doublings: ALL.map(() => 2 ** Math.floor(random() * 3)), purses: [300, 50, 9000, 0] }
      const { scores } = settle(hand.ranks, OPPOSITE, stakes)
      expect(scores.reduce((a, b) => a + b)).toBe(0)
      for (const chair of ALL) expect(scores[chair]! + stakes.purses[chair]!).toBeGreaterThanOrEqual(0)
      set.finish(hand.ranks, OPPOSITE, scores)
    }
    expect(turns / HANDS).toBeLessThan(110)
  },
  120_000,
)

/**
 * Added to the cards of a case, so that the player isn't about to go out. They form no play with the case's own cards.
 */
const MANY = '♠2 ♦2 ♣2 ♥2 ♠2 ♦2 ♠Q ♦Q ♣Q ♥Q ♠Q ♦Q'
const FULL_HOUSE = '♠5 ♦5 ♣5 ♠4 ♦4'

test.each<[name: string, cards: string, standing: string, choice: string, seen?: Partial<Outlook>, isEight?: boolean]>([
  ['leads no jokers as the pair of a triple', `●R ●R ♠3 ♦3 ♣3 ${MANY}`, '', '♠3 ♦3 ♣3'],
  ['answers with no level cards as the pair', `♠7 ♦7 ♠9 ♦9 ♣9 ${MANY}`, FULL_HOUSE, ''],
  ['spends them on a rival who has few', `♠7 ♦7 ♠9 ♦9 ♣9 ${MANY}`, FULL_HOUSE, '♠7 ♦7 ♠9 ♦9 ♣9', { rivalHolds: 7 }],
  ['answers low', `♠A ♦A ♠9 ${MANY}`, '♠5', '♠9'],
  ['keeps a rival from going out', `♠A ♦A ♠9 ${MANY}`, '♠5', '♦A', { rivalMayGoOut: true }],
  ['does so over the partner', `♠A ♠K ${MANY}`, '♠J', '♠A', { rivalMayGoOut: true, isPartners: true }],
  ['but not with a bomb', MANY, '♠J', '', { rivalMayGoOut: true, isPartners: true }],
  ['keeps two of eight wild cards early', `♠7 ♦7 ${MANY}`, '♠A ♦A', '', {}, true],
  ['spends them late', `♠7 ♦7 ${MANY}`, '♠A ♦A', '♠7 ♦7', { rivalHolds: 4 }, true],
  ['never over the partner', `♠7 ♦7 ${MANY}`, '♠A ♦A', '', { rivalMayGoOut: true, isPartners: true }, true],
])('a robot %s', (_, text, played, choice, seen, isEight) => {
  const rules = levelSeven(isEight)
  const cards = sorted(rules, bytesOf(text))
  // Chair 0 puts down all his cards in a separate hand, which yields a real `Play` for the robot
  // to answer. The other chairs hold nothing, so that hand is over at once.
  const other = new Hand(rules, [bytesOf(played), [], [], []], OPPOSITE, 0)
  other.start()
  const standing = other.play(0, [...bytesOf(played).keys()])
  const calm = { isPartners: false, partnerHolds: 22, rivalHolds: 22, rivalMayGoOut: false }
  const places = new Robot(rules).play({ cards, standing, ...calm, ...seen }) ?? []
  expect(inOrder(places.map((place) => cards[place]!))).toEqual(inOrder(bytesOf(choice)))
})

test('a rival may go out with as many cards as the play has, unless he has passed on it', () => {
  // Chair 2 looks after chair 1 has passed on a single card. In the first case chair 3 holds one
  // card and could go out. In the second he holds two, and chair 1, who holds one, has already
  // passed.
  const mayGoOut = (second: string, fourth: string) => {
    const hand = handOf(['♠5 ♠6 ♠8', second, '♠9 ♠A', fourth])
    hand.start()
    hand.play(0, placesOf(hand, 0, '♠5'))
    hand.pass(1)
    return outlookOf(hand, 2).rivalMayGoOut
  }
  expect([mayGoOut('♦3 ♦4', '♦K'), mayGoOut('♦3', '♦K ♦Q')]).toEqual([true, false])
})

// `lossAmong` decides: the lone ten costs 1, but one of four twos costs 5. One of five nines costs
// 4, since four remain. At equal cost the weaker card comes first, so ♦8 goes before the nines.
test.each([
  ['a card that stands alone', '♠T ♠8 ♦8 ♠2 ♦2 ♣2 ♥2', '♠T'],
  ['the lowest lone pair', '♠K ♠9 ♦9 ♠8 ♦8 ♠3 ♦3 ♣3 ♠2 ♦2 ♣2 ♥2', '♦8'],
  ['none of a straight flush', '♦T ♣T ♠6 ♠5 ♠4 ♠3 ♠2', '♦T'],
  ['of bombs one that stays a bomb', '♠9 ♠9 ♦9 ♣9 ♥9 ♠2 ♦2 ♣2 ♥2', '♦9'],
])('the table returns for a tribute %s', (_, cards, returned) => {
  const hand = handOf([cards, '♠A', '♦A', '♣A'], { givers: [1], receivers: [0] })
  hand.askTribute()
  hand.give(1, 0)
  expect(hand.offers(0)[0]).toBe(placesOf(hand, 0, returned)[0])
})

test('a wrong move changes nothing', () => {
  const hand = handOf(['♠3 ♠5 ♥5 ♦9 ♣9', '♠4 ♠6 ♥6 ♦K ♣K', '♠8 ♥8', '♠A ♥A'])
  // The text includes the private counters, so a refused move that changed the number of passes
  // would show.
  const state = () => JSON.stringify(hand)
  const refuse = (chair: number, ...places: number[]) => {
    const before = state()
    expect(hand.play(chair, places)).toBeNull()
    expect(state()).toBe(before)
  }
  refuse(0, 0)
  expect(hand.pass(0)).toBe(false)
  hand.start()
  expect(hand.pass(0)).toBe(false)
  refuse(1, 0)
  refuse(0)
  refuse(0, 255)
  refuse(0, 0, 0)
  refuse(0, ...placesOf(hand, 0, '♠5 ♦9'))
  expect(hand.play(0, placesOf(hand, 0, '♦9 ♣9'))).toMatchObject({ chair: 0, cards: bytesOf('♦9 ♣9') })
  refuse(1, ...placesOf(hand, 1, '♠6 ♥6'))
  refuse(1, ...placesOf(hand, 1, '♦K'))
  expect(hand.pass(2)).toBe(false)
})

test('who went out with the last play is followed by his partner, and both partners out end the hand', () => {
  const hand = handOf(['♠9', '♠4 ♠5', '♠3 ♠8', '♠6 ♠T'])
  const play = (chair: number, text: string) => expect(hand.play(chair, placesOf(hand, chair, text))).not.toBeNull()
  hand.start()
  play(0, '♠9')
  expect([hand.pass(1), hand.pass(2), hand.turn, hand.standing?.chair]).toEqual([true, true, 3, 0])
  // Three others held cards after chair 0 played, so this third pass is the last one needed. Chair
  // 0 has no cards left, so his partner leads.
  expect([hand.pass(3), hand.turn, hand.standing]).toEqual([true, 2, null])
  play(2, '♠3')
  play(3, '♠6')
  expect([hand.pass(1), hand.turn]).toEqual([true, 2])
  play(2, '♠8')
  // Chair 2 goes out second and his partner is already out, so the hand ends. Chair 3 sits next
  // after chair 2 and gets place 3, which leaves place 4 for chair 1.
  expect([hand.phase, hand.ranks]).toEqual(['over', [1, 4, 2, 3]])
})

test.each([
  ['one pays the first', { givers: [3], receivers: [0] }, { 3: '♠K' }, { 0: '♠2' }, [[3, 0]], 3],
  [
    'the better card is for the first',
    { givers: [3, 1], receivers: [2, 0] },
    { 1: '♠A', 3: '♠K' },
    { 2: '♠3', 0: '♠T' },
    [
      [1, 2],
      [3, 0],
    ],
    1,
  ],
])('tribute: %s', (_, tribute, paid, returned, exchanges, leader) => {
  // The ♥7 is wild and is passed over, so chair 1 owes the ♠A and chair 3 the ♠K.
  const texts = ['●R ♠7 ♠J ♠T ♠2', '♥7 ♠A ♠Q', '♠7 ♠J ♠3', '♥7 ♠K ♠4']
  const hand = handOf(texts, tribute)
  hand.askTribute()
  const give = (gifts: object) => {
    for (const [chair, text] of Object.entries(gifts)) {
      const [place] = placesOf(hand, Number(chair), text)
      for (const wrong of hand.cards[Number(chair)]!.keys()) {
        if (!hand.offers(Number(chair)).includes(wrong)) expect(hand.give(Number(chair), wrong)).toBe(false)
      }
      expect(hand.give(Number(chair), place!)).toBe(true)
      expect(hand.give(Number(chair), place!)).toBe(false)
    }
  }
  give(paid)
  give(returned)
  expect(hand.exchanges.map(({ giver, receiver }) => [giver, receiver])).toEqual(exchanges)
  hand.start()
  expect(hand.turn).toBe(leader)
  for (const [giver, receiver] of exchanges as [number, number][]) {
    expect(hand.cards[receiver]).toContain(hand.gifts[giver])
    expect(hand.cards[giver]).toContain(hand.gifts[receiver])
  }
  expect(hand.cards.map((cards) => cards.length)).toEqual([5, 3, 3, 3])
})

test('two red jokers free from the tribute', () => {
  const hands = [bytesOf('●R'), bytesOf('●R'), [], bytesOf('●B')]
  expect(isResisted({ givers: [0, 1], receivers: [2, 3] }, hands)).toBe(true)
  expect(isResisted({ givers: [0], receivers: [2] }, hands)).toBe(false)
})

const RICH = [9000, 9000, 9000, 9000]

// The third case fits a payment from each loser to each winner of half the base times both
// factors: chair 3 pays 50 × 4 × 2 = 400 and 50 × 4 × 1 = 200. In the last case chair 1 pays only
// the 100 he has, so each winner gets 250.
test.each([
  ['first and second', [1, 3, 2, 4], [1, 1, 1, 1], RICH, [400, -400, 400, -400]],
  ['first and third', [2, 1, 4, 3], [1, 1, 1, 1], RICH, [-200, 200, -200, 200]],
  ['first and last, doubled', [1, 2, 4, 3], [2, 1, 1, 4], RICH, [500, -150, 250, -600]],
  ['a loser who has less', [1, 3, 2, 4], [1, 1, 1, 1], [0, 100, 0, 9000], [250, -100, 250, -400]],
])('score: %s', (_, ranks, doublings, purses, scores) => {
  expect(settle(ranks, OPPOSITE, { base: 100, doublings, purses }).scores).toEqual(scores)
})

test('levels rise by the partner’s place, stop at the ace, and end the set with a win at it', () => {
  const set = new GameSet({ goal: 14, hands: 0, promotion: 4, hasTeams: true, hasTribute: true }, () => 0)
  const after = (...ranks: number[]) => {
    set.finish(ranks, OPPOSITE, [0, 0, 0, 0])
    return [...set.levels, set.rank]
  }
  // The partner is second, so the team rises by `promotion`: 2 + 4 = 6. Below, a partner in place
  // 3 brings 5 - 3 = 2 levels, and one in place 4 brings one.
  expect(after(1, 3, 2, 4)).toEqual([6, 2, 6])
  expect(set.tribute).toEqual({ givers: [1, 3], receivers: [0, 2] })
  expect(after(2, 1, 4, 3)).toEqual([6, 4, 4])
  expect(set.tribute).toEqual({ givers: [2], receivers: [1] })
  expect(after(1, 2, 4, 3)).toEqual([7, 4, 7])
  after(1, 3, 2, 4)
  // Four steps from 11 would reach 15, but the rise stops at the ace, 14, whose rank is 1.
  expect(after(1, 3, 2, 4)).toEqual([14, 4, 1])
  expect(after(3, 1, 4, 2)).toEqual([14, 8, 8])
  // The other team won the hand before, so this one was played at level 8. The win leaves team 0
  // at 14 and only makes chair 0 the banker again.
  expect(after(1, 3, 2, 4)).toEqual([14, 8, 1])
  expect(set.isOver).toBe(false)
  after(4, 2, 1, 3)
  expect(set.isOver).toBe(true)
})
