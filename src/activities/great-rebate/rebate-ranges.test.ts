/*
 * Checks `giftFor` against the configuration file itself, at the edges of the ranges and for room
 * modes without a gift.
 */
import { expect, test } from 'vitest'
import config from '../../../assets/config/greatRebate.json'
import { giftFor } from './rebate-ranges'

// Both limits are inclusive: in mode 12 a loss of 150000 still brings 185298, and 150001 brings
// the next gift. The same loss of 150001 brings 185298 in mode 13, because each mode has its own
// ranges.
test.each([
  [12, 9999, undefined],
  [12, 10000, 185298],
  [12, 150000, 185298],
  [12, 150001, 185299],
  [13, 150001, 185298],
  [14, 600000, undefined],
  [62, 900000000, 185303],
  [11, 150000, undefined],
])('in a room of mode %i a loss of %i brings the gift %s', (roomMode, loss, id) => {
  expect(giftFor(config[218], roomMode, loss)?.id).toBe(id)
})
