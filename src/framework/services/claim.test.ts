import { beforeEach, expect, test, vi } from 'vitest'
import type { Reply } from '../../sdk/http'
import { UNCERTAIN_TEXT } from '../../sdk/http/failure-text'
import { claim, UNKNOWN_END } from './claim'

const DONE: Reply = { code: 200, msg: '', data: { coins: 5 } }
const LOST: Reply = { code: 4, msg: '请求超时, readyState: 1' }
const REFUSED: Reply = { code: 7, msg: '已领取' }
const UNKNOWN = { code: UNKNOWN_END, msg: UNCERTAIN_TEXT }
const HELD = { ...DONE, data: { coins: 3 } }

const has = async () => ({ coins: 3 })
const hasNot = async () => null
const isDown = () => Promise.reject(new Error('no way'))

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

test.each<[what: string, tries: [Reply, (() => Promise<object | null>)?, unknown?][]]>([
  ['an answer is taken as it is', [[DONE, isDown, DONE]]],
  ['a refusal too, also by who has it from elsewhere', [[REFUSED, has, REFUSED]]],
  ['a lost answer, and he has it', [[LOST, has, HELD]]],
  ['a lost answer, which may still have its effect', [[LOST, hasNot, UNKNOWN]]],
  [
    'refused only because the first try was carried out',
    [
      [LOST, isDown, UNKNOWN],
      [REFUSED, has, HELD],
      [REFUSED, has, REFUSED],
    ],
  ],
  [
    'refused though the first try was lost on its way',
    [
      [LOST, hasNot, UNKNOWN],
      [REFUSED, hasNot, REFUSED],
    ],
  ],
  [
    'nobody can look',
    [
      [LOST, undefined, UNKNOWN],
      [REFUSED, undefined, UNKNOWN],
      [REFUSED, undefined, REFUSED],
      [DONE, undefined, DONE],
    ],
  ],
])('%s', async (key, tries) => {
  for (const [reply, look, outcome] of tries) expect(await claim(key, (hear) => hear(reply), look)).toEqual(outcome)
})

test('a claim that is under way is not sent again', async () => {
  const send = vi.fn()
  const first = claim('twice', send)
  expect(await claim('twice', send)).toEqual(UNKNOWN)
  send.mock.calls[0]![0](DONE)
  expect([await first, send.mock.calls.length]).toEqual([DONE, 1])
})
