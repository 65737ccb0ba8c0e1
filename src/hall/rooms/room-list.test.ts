/*
 * Checks what the room list shows: its tabs, the recommended card, the texts on a card and the
 * displayed number of players. The tabs share one tree that is only read, while the other tests
 * build their own nodes or counters.
 */
import { expect, test } from 'vitest'
import { getRawRoomInfo } from './node-props'
import { bestCard, cardsOf, tabsOf } from './room-list'
import { baseScoreText, conditionText } from './room-texts'
import { ShownPopulation } from './shown-population'
import { game, type RoomMarks, room, station } from './test-tree'

const tree = game(
  station('classic', { props: 'PlayMethod=1' }),
  station('hidden', { props: 'PlayMethod=2&BlackList=release' }),
  station('old', { props: 'PlayMethod=3' }),
  station('unshuffled', { props: 'PlayMethod=3' }),
  station('group', { props: 'PlayMethod=4', option: 64 }, room(41)),
  room(61, { scoreType: 4 }),
)

// The group brings up the game's own tab, as it is entered directly; the match room 61 doesn't.
// Given methods set the order of the tabs, and for method 3 the later station, `unshuffled`,
// replaces `old`.
test.each([
  [[], 'game classic old unshuffled'],
  [['3', '2', '1', '6'], 'unshuffled classic'],
  [['4'], 'game'],
])('tabs for the methods %j', (methods, expected) => {
  const names = tabsOf(tree, 'release', methods).map((tab) => tab.getName())
  expect(names.join(' ')).toBe(expected)
})

test.each([
  [6000, '13'],
  [20000, '14'],
  [500, '12'],
])('with %i coins the card %s is recommended', (coins, expected) => {
  const rooms = [1000, 5000, 20000].map((minScore, i) => room(12 + i, { minScore }))
  // The hidden room and the empty station yield no card, so the fallback for 500 coins is room 12.
  const tab = station('', {}, room(11, { props: 'BlackList=all' }), station('empty', {}), ...rooms)
  expect(bestCard(cardsOf(tab, 'release'), coins)?.node.getName()).toBe(expected)
})

// Amounts are cut, not rounded: 59999 reads 5万 (万 is 10,000), and 20999 reads 2万 rather than 2.1万.
test.each<[RoomMarks, string, string]>([
  [{ minScore: 200, maxScore: 59999, displayField1: '底分300/局' }, '200-5万', '300'],
  [{ minScore: 50000, displayField1: '15000', props: 'RoomTag=8' }, '5万以上', '1.5万起'],
  [{ minScore: 150000000, maxScore: 0, displayField1: '20999' }, '1亿以上', '2万'],
  [{}, '0以上', '0'],
])('a card for %j reads %s and %s', (marks, condition, baseScore) => {
  const node = room(11, marks)
  const info = getRawRoomInfo(node)!
  expect([conditionText(info), baseScoreText(node, info)]).toEqual([condition, baseScore])
})

test('the shown population is near the real one, steady for a minute, and then drifts or follows', () => {
  for (let id = 1; id <= 50; id++) {
    const shown = new ShownPopulation()
    const first = shown.of(id, 1000, 0)
    expect(Math.abs(first - 1005)).toBeLessThanOrEqual(205)
    // The real number has dropped to 0, but the shown one must hold until 60.
    expect(shown.of(id, 0, 59)).toBe(first)
    const drifted = shown.of(id, 1000, 60)
    // The extra 1 leaves space for rounding down.
    expect(drifted).toBeGreaterThanOrEqual(Math.max(1000, first * 0.95 - 1))
    expect(drifted).toBeLessThanOrEqual(Math.max(1000, first * 1.05))
    expect(shown.of(id, 0, 120)).toBeLessThanOrEqual(10)
  }
})
