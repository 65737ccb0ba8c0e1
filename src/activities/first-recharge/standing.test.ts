/*
 * Checks the offer's stages and its countdown with plain facts and fixed times, without a server
 * or a player. Each stage row overrides some facts of `newcomer` and expects the stage, followed
 * by a word for each flag that is true.
 */
import { expect, test } from 'vitest'
import { discountLeft, type Facts, formatTime2Str, standingOf } from './standing'

const unsigned = { isSignedToday: false, hasClaimable: false }
const signed = { isSignedToday: true, hasClaimable: false }
const buyer = { bought: true, mayClaim: true }
const newcomer: Facts = {
  boughtEarlierOffer: false,
  bought: false,
  isDiscounted: true,
  mayClaim: false,
  completed: 'not',
  signin: unsigned,
}

// A buyer whose `signin` is null keeps the badge, because `isDue` counts him as not signed, but
// gets no popup.
test.each<[Partial<Facts>, string]>([
  [{ boughtEarlierOffer: true }, 'closed'],
  [{}, 'discounted entry popup badge'],
  [{ isDiscounted: false, signin: null }, 'normal entry popup'],
  [buyer, 'claiming entry popup badge'],
  [{ ...buyer, signin: null }, 'claiming entry badge'],
  [{ ...buyer, signin: signed }, 'claiming entry'],
  [{ ...buyer, signin: { ...signed, hasClaimable: true } }, 'claiming entry popup'],
  [{ ...buyer, completed: 'today', signin: signed }, 'completed entry'],
  [{ ...buyer, completed: 'today', signin: { ...signed, hasClaimable: true } }, 'completed entry popup'],
  [{ ...buyer, completed: 'earlier' }, 'over'],
  [{ ...buyer, mayClaim: false }, 'over'],
])('%j: %s', (facts, expected) => {
  const { stage, hasEntry, popsUp, hasBadge } = standingOf({ ...newcomer, ...facts })
  expect([stage, hasEntry && 'entry', popsUp && 'popup', hasBadge && 'badge'].filter(Boolean).join(' ')).toBe(expected)
})

// 4320 minutes are 259200 seconds. At 1000 + 259200 the discount still runs with 0 seconds left;
// one second later it is null. While `seen` is 0, `now` doesn't matter.
test.each([
  [0, 4320, 999999, '3天 00:00:00'],
  [1000, 4320, 1001, '2天 23:59:59'],
  [1000, 4320, 1000 + 2 * 86400 + 55, '23:59:05'],
  [1000, 4320, 1000 + 3 * 86400, '00:00:00'],
  [1000, 4320, 1001 + 3 * 86400, null],
  [1000, 0, 1000, null],
])('a discount first seen at %i, of %i minutes, has at %i: %s', (seen, minutes, now, text) => {
  const left = discountLeft(seen, minutes, now)
  expect(left === null ? null : formatTime2Str(left)).toBe(text)
})
