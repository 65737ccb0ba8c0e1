/*
 * Checks at which coin counts the decision about the next hand changes, and that the wording of an
 * invitation depends on the room the player comes from.
 */
import { expect, test } from 'vitest'
import { invitation, type NextStep, nextStep, type Standing } from './next-step'

const room = { scoreMin: 1000, scoreMax: 20000, promoteScore: 15000, promoteMode: 12, guidesToday: 0 }

test.each<[number, Partial<Standing>, NextStep]>([
  [999, {}, 'topUp'],
  [1000, {}, 'stay'],
  [14999, {}, 'stay'],
  [15000, {}, 'invite'],
  [15000, { guidesToday: 1 }, 'invite'],
  [15000, { guidesToday: 2 }, 'stay'],
  [15000, { promoteMode: 0 }, 'stay'],
  [15000, { promoteScore: 0 }, 'stay'],
  [20000, { guidesToday: 2 }, 'moveUp'],
  [20000, { scoreMax: 0, promoteScore: 0 }, 'stay'],
  [20001, { roomCoins: 5000 }, 'recommend'],
])('%i coins, %o: %s', (coins, more, step) => {
  // `coins` fills both balances unless a row overrides one. In the last row, 20001 coins exceed
  // the limit of 20000, but the 5000 in the room are too few for `moveUp` or `invite`.
  expect(nextStep({ ...room, coins, roomCoins: coins, ...more })).toBe(step)
})

test('an invitation names the room, in other words from a classic one', () => {
  expect(invitation(13, 14)).toContain('邀请您去[color=#FF0000]经典高级场[/color]')
  expect(invitation(31, 32)).toContain('推荐您去[color=#FF0000]不洗牌初级场[/color]')
})
