/*
 * Checks which pack `rungFor` offers for a given largest payment, including the packs it falls
 * back on when none suits.
 */
import { expect, test } from 'vitest'
import { rungFor } from './ladder'

// With a largest payment of 3 yuan, the pack of 30 suits exactly. Sold out with limit 1 it is
// still offered; with limit 3 it is skipped, and 60 is next.
test.each([
  ['he has never paid', { maxPay: 0 }, 10],
  ['as much as he has paid will do', { maxPay: 6 }, 60],
  ['it has to be more', { maxPay: 6, mode: 0 }, 120],
  ['he has paid more than any costs', { maxPay: 200 }, 120],
  ['his pack, sold once, is gone', { maxPay: 3, gone: [30] }, 30],
  ['his pack, sold three times, is gone', { maxPay: 3, limit: 3, gone: [30] }, 60],
  ['only cheaper ones are left', { maxPay: 6, limit: 3, gone: [60, 120] }, 30],
  ['all are gone', { maxPay: 0, limit: 3, gone: [10, 30, 60, 120] }, 120],
])('when %s', (_, given: { maxPay: number; mode?: number; limit?: number; gone?: number[] }, price) => {
  const { maxPay, mode = 1, limit = 1, gone = [] } = given
  // The prices are out of order on purpose, because `rungFor` has to sort them itself.
  const ladder = [60, 10, 120, 30].map((price) => ({ price, limit, isSoldOut: gone.includes(price) }))
  expect(rungFor(ladder, maxPay, mode)?.price).toBe(price)
})
