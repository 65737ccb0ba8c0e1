/*
 * Checks the rules for a turn with tables of cases: the page of buttons, the time before an
 * automatic pass, the seats that have passed, and the cards allowed as tribute and return. Cards
 * are written as names and read under the rules for level seven.
 */
import { expect, test } from 'vitest'
import { GameShare } from '../../client/global-def'
import { bytesOf, levelSeven } from '../../rules/cards-model-fixture'
import { OutCardType } from '../../rules/out-card-type'
import { isReturn, isTribute, OpPanelState, pageOf, passersOf, type Situation, secondsToPass } from './turn'

const { GAME_SCENE_FREE, GAME_SCENE_OUT_CARD, GAME_SCENE_JIN_GONG, GAME_SCENE_FAN_GONG } = GameShare
const rules = levelSeven()
const cards = (names: string) => rules.idToCards(bytesOf(names))

/**
 * Unchanged, this situation gives `FollowOut`. Each case below overrides only the fields that
 * matter to it.
 */
const myTurn: Situation = {
  scene: GAME_SCENE_OUT_CARD,
  isGameEnd: false,
  isMyTurn: true,
  isLead: false,
  canBeat: true,
  canJinGong: false,
  canHuanGong: false,
  hasGiven: false,
}

test.each<[Partial<Situation>, keyof typeof OpPanelState]>([
  [{}, 'FollowOut'],
  [{ isLead: true, canBeat: false }, 'FirstOut'],
  [{ canBeat: false }, 'CanNotOut'],
  [{ isMyTurn: false }, 'Other'],
  [{ isGameEnd: true }, 'Other'],
  [{ scene: GAME_SCENE_FREE }, 'Other'],
  [{ scene: GAME_SCENE_JIN_GONG, canJinGong: true }, 'JinGong'],
  [{ scene: GAME_SCENE_JIN_GONG, canJinGong: true, hasGiven: true }, 'Other'],
  [{ scene: GAME_SCENE_FAN_GONG, canJinGong: true }, 'Other'],
  [{ scene: GAME_SCENE_FAN_GONG, canHuanGong: true, isMyTurn: false }, 'HuanGong'],
])('%j shows the page %s', (now, page) => expect(pageOf({ ...myTurn, ...now })).toBe(OpPanelState[page]))

// Both limits matter: four cards are too many for the short time, and a play of type `Three` isn't
// above `Three`.
test.each([
  [2, OutCardType.Bomb, 3],
  [4, OutCardType.Bomb, 5],
  [2, OutCardType.Three, 5],
])('%i cards that cannot beat the type %i pass after %i seconds', (held, type, seconds) => {
  expect(secondsToPass(held, type)).toBe(seconds)
})

// In "---- x-x-" seat 2 played after seat 0, so its play isn't the lead. The three turns before
// seat 0's play were passes, which makes that the lead, and seats 1 and 3 passed after it. In the
// last row no play qualifies as the lead, so seat 1 counts simply because its latest turn was a
// pass.
test.each([
  ['---- ---x', []],
  ['---- -x--', [2, 3]],
  ['---- x-x-', [1, 3]],
  ['--xx --x-', [1, 3]],
  // Seat 1 closed the last trick with its pass.
  ['--x- --xx', []],
  ['-xx x-x', [1]],
])('after the turns "%s" (x a play), with seat 0 to play, %j have passed in this trick', (turns, views) => {
  const [before = '', latest = ''] = turns.split(' ')
  const seats = [...latest].map((turn, view) => ({ view, before: before[view] === 'x', latest: turn === 'x' }))
  expect(passersOf(seats)).toEqual(views)
})

test.each([
  ['●R', '●R ●R ●B', true],
  ['●B', '●R ●R ●B', false],
  ['●R ●R', '●R ●R ●B', false],
  ['♣A', '♥7 ♠A ♣A', true],
  ['♥7', '♥7 ♠A ♣A', false],
  ['♥7', '♥7 ♠7 ♣A', false],
  ['', '♥7', false],
])('"%s" as the tribute out of %s: %s', (selected, hand, is) => {
  expect(isTribute(cards(selected), cards(hand))).toBe(is)
})

// The ace counts as low here and is allowed, while the jack is above the ten. ♠7 is refused only
// because seven is the level.
test.each([
  ['♠A', true],
  ['♠T', true],
  ['♠7', false],
  ['♠J', false],
  ['●B', false],
  ['♠3 ♠4', false],
])('%s in return at level seven: %s', (selected, is) => expect(isReturn(cards(selected), 7)).toBe(is))
