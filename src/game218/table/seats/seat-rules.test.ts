/*
 * Checks when a seat shows its number of cards, when it warns, and which card it shows after the
 * tribute.
 */
import { expect, test } from 'vitest'
import { GameShare } from '../../client/global-def'
import { isRunningLow, receivedCard, showsCount } from './seat-rules'

const { GAME_SCENE_DIS_CARD: DEAL, GAME_SCENE_OUT_CARD: PLAY } = GameShare

// The limit of 27 is the full hand, so the number shows even during the deal and nothing warns. A
// limit of 0 is a real limit and must not fall back to 9, so 1 card stays hidden.
test.each([
  { cards: 10, report: null, inPlay: false, inDeal: false, warns: false },
  { cards: 9, report: null, inPlay: true, inDeal: false, warns: true },
  { cards: 0, report: null, inPlay: false, inDeal: false, warns: false },
  { cards: 6, report: 5, inPlay: false, inDeal: false, warns: false },
  { cards: 5, report: 5, inPlay: true, inDeal: false, warns: true },
  { cards: 1, report: 0, inPlay: false, inDeal: false, warns: false },
  { cards: 27, report: 27, inPlay: true, inDeal: true, warns: false },
  { cards: 2, report: 27, inPlay: true, inDeal: true, warns: false },
])('$cards cards where the room reports from $report', ({ cards, report, ...shown }) => {
  expect({
    inPlay: showsCount(cards, PLAY, report),
    inDeal: showsCount(cards, DEAL, report),
    warns: isRunningLow(cards, report),
  }).toEqual(shown)
})

test('after the tribute each of a pair shows the card of the other', () => {
  // Chair 3 gave 0x41 and chair 0 gave 0x13. Chair 1 is in no swap and gets 0.
  const swaps = [{ chair1: 3, chair2: 0, card1: 0x41, card2: 0x13 }]
  expect([0, 1, 3].map((chair) => receivedCard(swaps, chair))).toEqual([0x41, 0, 0x13])
})
