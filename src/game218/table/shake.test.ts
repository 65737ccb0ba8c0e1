/*
 * Checks which plays shake the table and for how long, and that overlapping shakes end at rest.
 */
import { expect, test } from 'vitest'
import { installMemoryHost } from '../../platform/host/memory'
import { ensureUiRoot } from '../../platform/ui/root'
import { GameShare } from '../client/global-def'
import { shake, shakeOf } from './shake'

const { CARD_TYPE_BOMB: BOMB, CARD_TYPE_FOUR_KING: JOKERS, CARD_TYPE_THREE_LINK: PLATE } = GameShare

// A bomb of 7 cards gives 700 + 150 = 850. One of 10 would give 1300 and is cut to 1000.
test.each([
  [PLATE, 6, null],
  [BOMB, 5, null],
  [BOMB, 6, { delay: 0, duration: 700 }],
  [BOMB, 7, { delay: 0, duration: 850 }],
  [BOMB, 10, { delay: 0, duration: 1000 }],
  [JOKERS, 4, { delay: 600, duration: 1000 }],
])('a play of kind %i with %i cards', (kind, cards, plan) => {
  expect(shakeOf(kind, cards)).toEqual(plan)
})

test('a second bomb in the middle of a shake leaves the table where it was', async () => {
  const { clock } = await installMemoryHost()
  const table = ensureUiRoot()
  shake(table, 700)
  await clock.run(200)
  expect(table.x).not.toBe(0)
  shake(table, 700)
  // Longer than the 700 of the second shake, so both have ended.
  await clock.run(800)
  expect([table.x, table.y]).toEqual([0, 0])
})
