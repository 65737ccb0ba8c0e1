/*
 * Checks where played cards lie, how far they rise off other cards, and the fan at the borders
 * between its phases.
 */
import { expect, test } from 'vitest'
import { ViewId } from '../../client/global-def'
import { FAN_SECONDS, fanAt, playedPlaces, riseOff } from './played-layout'

/**
 * As high as a card's face, so centring adds no vertical offset.
 */
const view = { width: 600, height: 128 }

// Five cards leave 600 - 100 - 4 * 40 = 340 pixels free. Fourteen need a second line, so even the
// right seat begins at 0.
test.each([
  [5, ViewId.ME, 170],
  [5, ViewId.RIGHT, 340],
  [5, ViewId.LEFT, 0],
  [1, ViewId.TOP, 250],
  [14, ViewId.RIGHT, 0],
])('%i cards at seat %i begin at %i', (count, seat, x) => {
  expect(playedPlaces(count, view, seat)[0]).toEqual({ x, y: 0 })
})

test('a line holds thirteen cards', () => {
  const places = playedPlaces(27, view, ViewId.TOP)
  expect([12, 13, 26].map((card) => places[card])).toEqual([
    { x: 480, y: 0 },
    { x: 0, y: 56 },
    { x: 0, y: 112 },
  ])
})

// The five cards end at x = 430 and y = 134, so a stack at y = 90 needs a rise of 44.
test.each([
  ['reaches under it', { x: 420, y: 90 }, 44],
  ['ends below it', { x: 420, y: 140 }, 0],
  ['stands beside it', { x: 440, y: 90 }, 0],
])('a play rises off a stack that %s', (_, stack, rise) => {
  const others = [{ ...stack, width: 110, height: 160 }]
  expect(riseOff(playedPlaces(5, view, ViewId.ME), others)).toBe(rise)
})

// The times are running sums of `HOLD`, `FLIP`, `FAN` and `BACK`.
test.each([
  ['lies in a pile', 0, [-6, 0, 6], 0],
  ['has turned over', 0.055, [6, 0, -6], 0],
  ['is open and tilted', 0.235, [-6, 34, 74], -4],
  ['is at rest', FAN_SECONDS, [0, 40, 80], 0],
])('a fan %s', (_, time, places, rotation) => {
  expect(fanAt(time, playedPlaces(3, view, ViewId.LEFT))).toEqual(
    places.map((x) => ({ x: expect.closeTo(x), rotation: expect.closeTo(rotation) })),
  )
})
