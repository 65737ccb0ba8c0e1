/*
 * Checks with tables of cases which referrals a device shows, which one is offered next and which
 * prize type is chosen. The chance is an argument, so no case depends on a random number.
 */
import { expect, test } from 'vitest'
import { isVisible, nextInTurn } from './referral-rules'
import { PrizeType, prizeTypeFor } from './reward-policy'

test.each([
  [{ os: 'ALL', app_channel: ' Vivo , RELEASE ' }, true],
  [{}, true],
  [{ os: 'ios' }, false],
  [{ app_channel: 'oppo' }, false],
  [{ status: 2 }, false],
])('%o is shown on a vivo phone: %s', (referral, shown) => {
  expect(isVisible({ id: 1, status: 1, ...referral }, { os: 'android', channel: 'vivo' })).toBe(shown)
})

test.each([
  [{ 1: 2 }, 1],
  [{ 1: 3 }, 2],
  [{ 1: 3, 2: 3 }, 1],
  [{ 1: -1, 2: 3 }, 2],
  [{ 1: -1, 2: -1 }, undefined],
])('when the player has ignored the referrals %o times, he is shown %s', (passed, id) => {
  // Patience is 3 here, so 3 ignored offers pass the turn on. If both are used up, the first
  // returns.
  expect(nextInTurn([{ id: 1 }, { id: 2 }], passed, 3)?.id).toBe(id)
})

test.each([
  [0, 0.9, PrizeType.video],
  [1, 0, PrizeType.share],
  [6, 0.25, PrizeType.video],
  [6, 0.26, PrizeType.share],
  [7, 0, PrizeType.share],
])('after %i rewards today and with the chance %f, the prize type is %i', (used, chance, type) => {
  // After 7 rewards no rate applies, so even chance 0 gives sharing.
  expect(prizeTypeFor({ videoAndShareFixed: [1, 0], videoAndShareRate: ['6_2500'] }, used, chance)).toBe(type)
})
