/*
 * Checks how `claim` turns the server's reply and the result of `look` into an ending. Replies are
 * handed over directly, without a network. `claim` remembers lost answers per key between calls,
 * so the order of the tries in a row matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Reply } from '../../sdk/http'
import type { Ending } from '../../sdk/http/ending'
import { claim } from './claim'

const DONE: Reply = { code: 200, msg: '', data: { coins: 5 } }
const LOST: Reply = { code: 4, msg: '请求超时, readyState: 1' }
const REFUSED: Reply = { code: 7, msg: '已领取' }

const GRANTED: Ending = { end: 'granted', data: { coins: 5 } }
/**
 * Has 3 coins where the server's answer has 5, which shows that the data came from `look`.
 */
const HELD: Ending = { end: 'granted', data: { coins: 3 } }
const DENIED: Ending = { end: 'refused', ...REFUSED }
const UNKNOWN: Ending = { end: 'unknown' }

const has = async () => ({ coins: 3 })
const hasNot = async () => null
const isDown = () => Promise.reject(new Error('no way'))

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

// Each row is a series of claims under one key, its title, so rows don't affect each other. With
// nobody to look, the first refusal after a lost answer ends as unknown, but it settles the key,
// so the next refusal is passed on.
test.each<[what: string, tries: [Reply, (() => Promise<object | null>)?, Ending?][]]>([
  ['an answer is taken as it is', [[DONE, isDown, GRANTED]]],
  ['a refusal too, also by who has it from elsewhere', [[REFUSED, has, DENIED]]],
  ['a lost answer, and he has it', [[LOST, has, HELD]]],
  ['a failure of the server, which may have come after the deed', [[{ code: 500, msg: '系统繁忙' }, has, HELD]]],
  ['a lost answer, which may still have its effect', [[LOST, hasNot, UNKNOWN]]],
  [
    'refused only because the first try was carried out',
    [
      [LOST, isDown, UNKNOWN],
      [REFUSED, has, HELD],
      [REFUSED, has, DENIED],
    ],
  ],
  [
    'refused though the first try was lost on its way',
    [
      [LOST, hasNot, UNKNOWN],
      [REFUSED, hasNot, DENIED],
    ],
  ],
  [
    'nobody can look',
    [
      [LOST, undefined, UNKNOWN],
      [REFUSED, undefined, UNKNOWN],
      [REFUSED, undefined, DENIED],
      [DONE, undefined, GRANTED],
    ],
  ],
])('%s', async (key, tries) => {
  for (const [reply, look, outcome] of tries) expect(await claim(key, (hear) => hear(reply), look)).toEqual(outcome)
})

test('a claim that is under way is not sent again', async () => {
  const send = vi.fn()
  const first = claim('twice', send)
  expect(await claim('twice', send)).toEqual(UNKNOWN)
  // `claim` calls `send` before its first wait, so the callback is already recorded here.
  send.mock.calls[0]![0](DONE)
  expect([await first, send.mock.calls.length]).toEqual([GRANTED, 1])
})
