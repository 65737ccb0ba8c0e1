/*
 * Plays the player's part on the views from `bindViews`: taps and button clicks go into the
 * manager, and what comes out is compared, either as `HandCardSelected` events collected in `told`
 * or as the text of the hand. `told` outlives a single test, so `heard` empties it on reading, and
 * some tests call it just to drop earlier reports.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SingletonManager } from '../../framework/core/singleton'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { GROUP_TYPE, logCards } from '../rules/card-def'
import { setGameWild } from '../rules/card-rules'
import { getVoFromHand } from '../rules/card-type-util'
import { bytesOf } from '../rules/cards-model-fixture'
import { OutCardType } from '../rules/out-card-type'
import { bindViews } from '../rules/test-views'
import { CardViewManager, type Selection } from './card-view-manager'
import { GameEvents } from './game-events'
import { ViewId } from './global-def'
import { TraceGame } from './trace-game'

const clock = new HandClock()
const told: Selection[] = []
/** The cards of each selection that was reported since the last call. */
const heard = () => told.splice(0).map(({ cards }) => logCards(...getVoFromHand(cards)))

beforeEach(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  useClock(clock)
  mvc.on(GameEvents.HandCardSelected, (selection: Selection) => told.push(selection), told)
  setGameWild(0x37)
})
afterEach(() => {
  SingletonManager.instance.releaseAll()
  mvc.offAll(told)
  told.length = 0
})

function deal(cards: string) {
  const manager = CardViewManager.inst
  const table = bindViews(manager)
  manager.setCards(bytesOf(cards))
  return { manager, ...table }
}

test.each(['row', 'col'] as const)('a selection in the layout "%s" is told as a play', (mode) => {
  const { manager, hand } = deal('●R ♠K ♥K ♠9 ♠9 ♦9 ♠8 ♠6 ♦5 ♠4 ♠3 ♥2')
  manager.setLayoutMode(mode)
  hand.tap('♠9 ♦9')
  // Indexes count from 0: ●R is 0, the kings are 1 and 2, the nines 3 to 5. The tapped ♠9 is the
  // first of two equal cards, so 4 is left out.
  const pair = { cardType: OutCardType.Pairs, keyCard: 9, indexs: [3, 5], onlyClearUp: false }
  expect(told.at(-1)).toMatchObject(pair)
  heard()

  // For a hint, the view first reports that the old selection was cleared.
  manager.resetTip()
  manager.setSelection(manager.getHeadTip()!, true)
  expect(heard()).toHaveLength(2)
  // The hand has only one ♠K, so the second finds no place and is dropped. The report follows the
  // order of the hand, not that of the request.
  manager.setSelectionByCard(bytesOf('♠9 ♠9 ♠K ♠K'), true)
  expect(heard()).toEqual(['', '♠K♠9♠9'])
  manager.setSelectionByCard(bytesOf('♠Q'), true)
  expect(told.at(-1)).toMatchObject({ cards: [], cardType: OutCardType.Null })
})

test('a double tap on an arranged group selects that group alone, and an arrangement can be undone', () => {
  const { manager, hand } = deal('●R ♠K ♥K ♠7 ♠6 ♦5 ♠4 ♠3')
  const toast = vi.spyOn(AppEmbedModule.instance, 'showToast').mockImplementation(() => {})
  hand.tap('♠K')
  manager.onClearUpButtonClick()
  expect(toast).toHaveBeenCalledWith('理牌只支持炸弹，同花顺，顺子，木板，钢板。')
  // A refused arrangement leaves ♠K selected, which would spoil the straight tapped next.
  hand.clearSelection()

  hand.tap('♠7 ♠6 ♦5 ♠4 ♠3')
  manager.onClearUpButtonClick()
  expect(hand.text).toBe('●R ♠K♥K ♠7♠6♦5♠4♠3')
  hand.tap('♠K')
  heard()
  // ♠K is already in the last selection, so only ♦5 counts as added. It lies in an arranged group,
  // and that whole group replaces both cards.
  hand.tap('♦5', true)
  expect([told[0]?.onlyClearUp, ...heard()]).toEqual([true, '♠7♠6♦5♠4♠3'])
  manager.onClearUpResetClick()
  expect(hand.text).toBe('●R ♠K♥K ♠7 ♠6 ♦5 ♠4 ♠3')
})

test('cards that could be a double or a triple link are read as the play that they answer', () => {
  const { manager, hand } = deal('♥7 ♥7 ♠6 ♥6 ♠5 ♥5 ♠K')
  const kinds = [GROUP_TYPE.PAIR, GROUP_TYPE.TRIPLE].map((kind) => {
    // The two ♥7 can complete 5-5-6-6-7-7 or, with one for each rank, 5-5-5-6-6-6. The kind of the
    // play on the table decides.
    manager.setOutCards(ViewId.LEFT, bytesOf('♠3 ♥3 ♠4 ♥4 ♥7 ♥7'), false, kind)
    hand.clearSelection()
    hand.tap('♥7 ♥7 ♠6 ♥6 ♠5 ♥5')
    return told.at(-1)?.cardType
  })
  expect(kinds).toEqual([OutCardType.DoubleLink, OutCardType.TripleLink])
})

test('the whole hand is arranged at a push of a button, and reported once', async () => {
  const trace = vi.spyOn(TraceGame, 'logClickOnekeyArrangeCardsButton').mockImplementation(() => {})
  const cards = '♠K ♥K ♦K ♣K ♠Q ♥Q ♦Q ♣Q ♠J ♠T ♥T ♠9 ♥9 ♠8 ♥8 ♠6 ♦6 ♠5 ♥5 ♦5 ♠4 ♥4 ♦4 ♠3 ♥3 ♠2 ♥2'
  const { manager, hand } = deal(cards)
  const done = vi.fn()
  const arrange = async () => {
    manager.quicksort(done)
    await clock.run(500)
  }
  await arrange()
  expect(done.mock.calls).toEqual([[true]])
  // Only the first arrangement of a full hand is logged with its stacks, here 8 for 27 cards; the
  // next one logs just the time.
  expect(trace.mock.calls[0]).toEqual([expect.any(Number), 8, expect.stringMatching(/^0x46,0x45.*\|0x4B\|/)])

  manager.onClearUpResetClick()
  await arrange()
  expect(trace.mock.calls[1]).toEqual([expect.any(Number)])

  // The table is left before the end.
  manager.onClearUpResetClick()
  // The search still runs to its end, but its result is dropped without calling `done`, so the
  // count stays at two.
  hand.isDisposed = true
  await arrange()
  expect(done).toHaveBeenCalledTimes(2)
})
