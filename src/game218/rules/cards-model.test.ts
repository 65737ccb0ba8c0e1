/*
 * Plays whole hands through the public methods of `CardsModel` and compares the stacks, printed as
 * text, with the expected ones. `handOf` deals a hand at level 7, where ♥7 is wild, and `pick`
 * fetches the hand's own card objects for a selection. Most steps build on the hand that the steps
 * before them left, so their order matters. The last two tests install their own clock and run
 * queued frames by hand, which makes the sliced search repeatable.
 */
import { expect, test } from 'vitest'
import { machineClock, useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { GROUP_TYPE } from './card-def'
import { CardsModel } from './cards-model'
import { bytesOf, levelSeven, textOf } from './cards-model-fixture'
import { GenSliceRunner } from './gen-slice-runner'
import { type ModelPorts, modelPorts } from './model-ports'
import { OutCardType } from './out-card-type'

function handOf(cards: string, ports: Partial<ModelPorts> = {}) {
  const model = new CardsModel(levelSeven(), { ...modelPorts, ...ports })
  model.setCards(bytesOf(cards))
  /** The first free hand cards of these names. */
  const pick = (names: string) => {
    // The row is a fresh array, so taking cards out of it leaves the hand alone. It makes a name
    // given twice yield two different objects, which the model tells apart by identity.
    const row = model.flattenAllStacks()
    return bytesOf(names).map(
      (byte) =>
        row.splice(
          row.findIndex((card) => card.cardVO.id === String(byte)),
          1,
        )[0]!,
    )
  }
  const shown = () => textOf(model.getAllStacks())
  return { model, pick, shown }
}

test('a hand goes through arranging, playing, tribute and restoring', () => {
  const { model, pick, shown } = handOf('●R ♥7 ♠K ♠9 ♦9 ♣9 ♥9 ♠8 ♠6 ♦5 ♠4 ♠3')
  expect(model.clearUpSelected(pick('♠3 ♠4 ♦5 ♠6 ♥7'))).toMatchObject({ success: true, area: 'right' })
  expect(model.clearUpSelected(pick('♠9 ♦9 ♣9 ♥9'))).toMatchObject({ success: true, area: 'left' })
  // The wild ♥7 fills no gap between three and six, so it goes to the end of the straight.
  expect(shown()).toBe('♠9♦9♣9♥9 ●R ♠K ♠8 ♠6♦5♠4♠3♥7')
  const saved = model.getAllSorts()

  // The indices follow the order of the deal, not the display, where the bomb now comes first.
  expect(model.getHandCardsRawIndices(pick('♠K ●R'))).toEqual([2, 0])
  expect(model.removeCardsInHand(bytesOf('♠K'))).toMatchObject({ matchedCount: 1 })
  expect(model.addCardsToHand(bytesOf('♦8 ♠2'))).not.toBeNull()
  expect(shown()).toBe('♠9♦9♣9♥9 ●R ♠8♦8 ♠2 ♠6♦5♠4♠3♥7')

  // A second model gets the same cards and the groups saved earlier. The saved groups don't
  // include the king or the two added cards, so the loose cards are passed separately.
  const ids = model.getCurrentHandIds()
  const fresh = new CardsModel(levelSeven())
  fresh.setCards(ids)
  expect(fresh.setSortedCards(saved, bytesOf('●R ♠8 ♦8 ♠2')).ids).toEqual(ids)
  expect(textOf(fresh.getAllStacks())).toBe(shown())

  // What a played card leaves of the straight comes loose, in the order in which the cards came.
  model.removeCardsInHand(bytesOf('♦5'))
  expect(shown()).toBe('♠9♦9♣9♥9 ●R ♥7 ♠8♦8 ♠6 ♠4 ♠3 ♠2')
  // Only the bomb is still arranged, hence one group and four cards. The nines return behind ♥7
  // because they were dealt after it.
  expect(model.defaultsort()).toMatchObject({ count: 1, movedCount: 4 })
  expect(shown()).toBe('●R ♥7 ♠9♦9♣9♥9 ♠8♦8 ♠6 ♠4 ♠3 ♠2')
})

test('of two equal cards the selected one leaves, and a bomb that shrinks stays a bomb', () => {
  const { model, pick, shown } = handOf('♠9 ♠9 ♦9 ♣9 ♥9 ♥9 ♠8 ♠8')
  model.clearUpSelected(pick('♠9 ♠9 ♦9 ♣9 ♥9 ♥9'))
  const [, second] = pick('♠8 ♠8')
  // Without this record, the removal would take the first ♠8 that it finds. The record is used
  // once, so the next removal searches the hand by id.
  model.recordSelectedCards([second!])
  model.removeCardsInHand(bytesOf('♠8'))
  expect(model.flattenAllStacks()).not.toContain(second)
  model.removeCardsInHand(bytesOf('♠9 ♥9'))
  expect(shown()).toBe('♠9♦9♣9♥9 ♠8')
  expect(model.getLeftStackCount()).toBe(1)
})

test('cards that cannot leave or enter change nothing and are reported', () => {
  const reports: string[] = []
  const { model, shown } = handOf('♠9 ♠9 ♦5', { reportCrash: (code) => reports.push(code) })
  expect(model.removeCardsInHand(bytesOf('♠9 ♠K'))).toBeNull()
  expect(model.addCardsToHand(bytesOf('♠9'))).toBeNull()
  // A single 0 passes the limit of two copies and is refused because it isn't a card of the deck.
  expect(model.addCardsToHand([0])).toBeNull()
  expect([shown(), model.getCurrentHandIds()]).toEqual(['♠9♠9 ♦5', bytesOf('♠9 ♠9 ♦5')])
  model.reset()
  expect(model.removeCardsInHand(bytesOf('♠9'))).toBeNull()
  // Just the two failed removals are reported as crashes. Refused additions are only logged, since
  // the caller then sets the whole hand again.
  expect(reports).toEqual(['Game218RemoveCardsMatchFail', 'Game218RemoveCardsNoData'])
})

test('a double link with wild cards is answered as the double link that it was played as', () => {
  const { model, pick } = handOf('♠6 ♦6 ♠5 ♦5 ♠4 ♦4 ♠2')
  // The wild cards could also complete 333 444. The named type makes the play 33 44 55, which has
  // power 5.
  model.setOutCards(1, bytesOf('♠3 ♦3 ♠4 ♣4 ♥7 ♥7'), GROUP_TYPE.PAIR)
  expect(model.resetTip()).toBe(true)
  expect(model.getNextTip()).toHaveLength(6)
  // A pass keeps the play to beat.
  model.setOutCards(2, [])
  expect(model.getMaxOutGroup()).toMatchObject({ type: GROUP_TYPE.PAIR, power: 5 })
  expect(model.getHandCardsOutInfo(pick('♠4 ♦4 ♠5 ♦5 ♠6 ♦6'))).toMatchObject({ keyCard: 6, bombLine: 0 })
})

// Key card and bomb line come from one number: six nines have power 609, so 609 % 100 gives 9 and
// 609 / 100 rounds down to 6. Four jokers get the fixed key card 16.
test.each<[string, OutCardType, number, number]>([
  ['●R ●R ●B ●B', OutCardType.FourKings, 16, 10],
  ['♠9 ♦9 ♣9 ♥9 ♥7 ♥7', OutCardType.Bomb, 9, 6],
  ['♠T ♠J ♠Q ♠K ♠A', OutCardType.SameColorLink, 14, 0],
  ['♠9 ♠8', OutCardType.Null, 0, 0],
])('the server is told what %s is', (cards, cardType, keyCard, bombLine) => {
  const { model, pick } = handOf(cards)
  expect(model.getHandCardsOutInfo(pick(cards))).toMatchObject({ cardType, keyCard, bombLine })
})

test('the tribute is a highest card that is not wild', () => {
  const tribute = (cards: string) =>
    handOf(cards)
      .model.tipJinGong()
      .map((suit) => suit && textOf([suit]))
  // Suits are numbered 1 to 4 for ♦♣♥♠ and 5 for jokers. Both red jokers share a place, while
  // equally high aces of two suits fill two places.
  expect(tribute('●R ●R ●B ♠7')).toEqual([null, null, null, null, null, '●R●R'])
  expect(tribute('♥7 ♥7 ♠A ♥A ♠K')).toEqual([null, null, null, '♥A', '♠A', null])
})

test('a selection that touches an arranged group becomes the group, as long as it can be played', () => {
  const { model, pick } = handOf('♠9 ♠8 ♦6 ♠5 ♠4 ♠3 ♠2')
  model.clearUpSelected(pick('♦6 ♠5 ♠4 ♠3 ♠2'))
  const selected = pick('♠9 ♠4')
  // The loose ♠9 drops out, because only the cards of the touched group are returned.
  expect(textOf([model.normalizeSelectionByClearUpGroups(selected)])).toBe('♦6♠5♠4♠3♠2')
  model.setOutCards(1, bytesOf('♠3 ♦3'))
  // `toBe` checks for the same array: a straight can't answer a pair, so the selection comes back
  // untouched.
  expect(model.normalizeSelectionByClearUpGroups(selected)).toBe(selected)
})

test('arranging and undoing by selection', () => {
  const { model, pick, shown } = handOf('♠K ♦K ♠Q ♦J ♠T ♠9 ♠8')
  expect(model.clearUpSelected(pick('♠K ♦K'))).toMatchObject({ success: false, stacks: [] })
  model.clearUpSelected(pick('♠K ♠Q ♦J ♠T ♠9'))
  // A straight that takes over cards of another one leaves the rest of it loose.
  model.clearUpSelected(pick('♠Q ♦J ♠T ♠9 ♠8'))
  expect(shown()).toBe('♠K♦K ♠Q♦J♠T♠9♠8')
  expect(model.onClearUpReset(pick('♦K'))).toBeNull()
  // One selected card is enough to break up its whole group of five.
  expect(model.onClearUpReset(pick('♠8'))).toMatchObject({ count: 1, movedCount: 5 })
  expect(shown()).toBe('♠K♦K ♠Q ♦J ♠T ♠9 ♠8')
})

test('one key arranges the loose cards, unless the hand changes meanwhile', () => {
  let time = 0
  // Every look at the clock takes a millisecond, so that the search needs several frames.
  useClock({ ...machineClock(), now: () => ++time })
  const frames: (() => void)[] = []
  const { model, pick, shown } = handOf('♠K ♦K ♠9 ♦9 ♣9 ♠8 ♦8 ♠6 ♦5 ♠4 ♦3 ♥2', {
    afterUpdate: (run) => frames.push(run),
  })
  const outcomes: boolean[] = []
  const press = () => model.quicksortAsync(({ changed }) => outcomes.push(changed))
  const runFrames = () => {
    while (frames.length > 0) frames.shift()!()
  }

  press()
  // Arranging by hand during the search raises the hand's version, so the finished result is
  // dropped and the caller hears `false`.
  model.clearUpSelected(pick('♠6 ♦5 ♠4 ♦3 ♥2'))
  runFrames()
  expect([outcomes.splice(0), shown()]).toEqual([[false], '♠K♦K ♠9♦9♣9 ♠8♦8 ♠6♦5♠4♦3♥2'])

  press()
  // The second press is ignored while the first search runs, so only one outcome arrives.
  press()
  expect(outcomes).toEqual([])
  runFrames()
  // The eights go beside the nines, since a pair above the jack stays on its own. The kings remain
  // loose, as groups of fewer than four cards aren't arranged.
  expect([outcomes.splice(0), shown()]).toEqual([[true], '♠K♦K ♠9♣9♦9♠8♦8 ♠6♦5♠4♦3♥2'])
  press()
  runFrames()
  expect(outcomes.splice(0), 'a pair is left').toEqual([false])

  press()
  model.reset()
  runFrames()
  press()
  // The search that `reset` cancelled never reports. The single outcome comes from the last press,
  // which finds no loose cards and answers at once.
  expect(outcomes).toEqual([false])
})

test('a long search runs in slices and ends with its last result when its time is up', () => {
  const clock = new HandClock()
  useClock(clock)
  const frames: (() => void)[] = []
  const search = function* (steps: number) {
    for (let step = 1; step < steps; step++) {
      clock.advance(3)
      yield step
    }
    return steps
  }
  const results: unknown[] = []
  const run = (steps: number) => {
    const options = { budgetMs: 20, afterUpdate: (next: () => void) => frames.push(next) }
    const runner = new GenSliceRunner(search(steps), options, (value, { computeMs, truncated }) =>
      results.push([value, computeMs, truncated]),
    )
    runner.start()
    return runner
  }
  run(100)
  while (frames.length > 0) frames.shift()!()
  run(5)
  while (frames.length > 0) frames.shift()!()
  run(100).cancel()
  while (frames.length > 0) frames.shift()!()
  // Each step costs 3 ms, so the budget of 20 ms is passed after seven steps, at 21 ms, and the
  // value 7 is delivered as truncated. The search of five steps advances the clock four times and
  // returns normally at 12 ms. The cancelled one leaves no entry.
  expect(results).toEqual([
    [7, 21, true],
    [5, 12, false],
  ])
})
