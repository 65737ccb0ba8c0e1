/*
 * Times the search for hints and for arrangements over 60 seeded deals, and sets each figure
 * beside a deep copy of the hand. A deal brings its own rules, a hand and plays to answer. From
 * these come lists of closures, and `timeOf` runs such a list several times over and picks the
 * time at the wanted share. The seeds are fixed, so the deals stay the same from one run of the
 * bench to the next.
 */
import { sortGen } from '../src/game218/rules/arrange'
import { CARD_CONF, type CardGroup } from '../src/game218/rules/card-def'
import { createCardRules } from '../src/game218/rules/card-rules'
import { CardsModel } from '../src/game218/rules/cards-model'
import type { CardRules } from '../src/game218/rules/types'
import { seeded } from '../src/platform/base/random'

interface Figure {
  name: string
  ms: number
  yardstick: string
  yardstickMs: number
}

const HANDS = 60
const ROUNDS = 5
const WILD_BYTES = [0x17, 0x27, 0x37, 0x47]
const DECK = Object.values(CARD_CONF).flat()

interface Deal {
  rules: CardRules
  hand: number[]
  plays: CardGroup[]
}

/** Hands of 27 cards with 0 to 8 wild cards, strongest first, and plays of another hand to answer. */
function deals(): Deal[] {
  return Array.from({ length: HANDS }, (_, seed) => {
    const random = seeded(seed)
    // Goes round from 0 to 8: seed 13 gives 4 wild cards, which 23 others fill up to 27.
    const wildCount = seed % 9
    const rules = createCardRules()
    rules.setGameWild(...(wildCount > 2 ? WILD_BYTES : [0x37]))
    // Two copies of each wild byte, as in the doubled deck: eight with four bytes, but two with a
    // single one. So counts above 2 need all four.
    const wilds = wildCount > 2 ? [...WILD_BYTES, ...WILD_BYTES] : [0x37, 0x37]
    const shuffled = [...DECK, ...DECK]
      .filter((byte) => !wilds.includes(byte))
      .map((byte) => ({ byte, at: random() }))
      .sort((a, b) => a.at - b.at)
      .map(({ byte }) => byte)
    const powers = new Map(rules.idToCards(DECK).map((card) => [Number(card.id), card.power]))
    // `splice` takes these cards out of the pile, so the rival's 27 below come from the rest.
    const hand = [...wilds.slice(0, wildCount), ...shuffled.splice(0, 27 - wildCount)]
    const { value: rival } = sortGen(rules.idToCards(shuffled.slice(0, 27))).next()
    const plays = [...rival.bombs, ...rival.others].map((group) => rules.check(group.cards)!)
    return { rules, hand: hand.sort((a, b) => powers.get(b)! - powers.get(a)!), plays }
  })
}

/**
 * The time within which this share of the runs ends. It is the median of several rounds, because other work of the
 * machine disturbs single ones.
 */
function timeOf(share: number, runs: readonly (() => void)[]): number {
  const rounds = Array.from({ length: ROUNDS }, () => {
    const times = runs.map((run) => {
      const start = performance.now()
      run()
      return performance.now() - start
    })
    // With 60 runs a share of 0.5 gives index 30, and 0.95 gives index 57, after which two runs
    // are left. The share must stay below 1, or the index is past the end.
    return times.sort((a, b) => a - b)[Math.floor(times.length * share)]!
  })
  return rounds.sort((a, b) => a - b)[ROUNDS >> 1]!
}

export function hintsBench(): Figure[] {
  const tables = deals().map((deal) => {
    const model = new CardsModel(deal.rules)
    model.setCards(deal.hand)
    return { ...deal, model }
  })
  const answers = tables.flatMap(({ model, plays }) =>
    plays.map((play) => () => {
      // The leading hints use the same model, so each run first sets what has to be beaten.
      model.setMaxOuts(play.cards, 1)
      model.resetTip()
    }),
  )
  const leads = tables.map(({ model }) => () => {
    model.setMaxOuts([])
    model.resetTip()
  })
  const copies = tables.map(({ model }) => () => {
    structuredClone(model.getCurrentHandVOs())
  })
  const arrange = (untilEnd: boolean) =>
    tables.map(({ rules, hand }) => () => {
      const search = sortGen(rules.idToCards(hand))
      // `next` is called before `untilEnd` is looked at, so `false` takes one step of the search
      // and `true` goes on until the generator is done.
      while (!search.next().done && untilEnd);
    })

  const yardstick = 'a deep copy of the hand'
  const yardstickMs = timeOf(0.5, copies)
  const figure = (name: string, ms: number): Figure => ({ name, ms, yardstick, yardstickMs })
  return [
    figure('hints against a play, median', timeOf(0.5, answers)),
    figure('hints against a play, 95 of 100 below', timeOf(0.95, answers)),
    figure('leading hints, median', timeOf(0.5, leads)),
    figure('leading hints, 95 of 100 below', timeOf(0.95, leads)),
    figure('first arrangement of a hand, median', timeOf(0.5, arrange(false))),
    figure('best arrangement of a hand, median', timeOf(0.5, arrange(true))),
    figure('best arrangement of a hand, 95 of 100 below', timeOf(0.95, arrange(true))),
  ]
}
