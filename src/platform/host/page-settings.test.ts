/*
 * Checks which first answers let the app start, when a lost server counts as moved, and how soon a
 * server that is back is noticed. Each test installs the memory host, then replaces its HTTP with
 * prepared answers that arrive by the hand clock, and turns that clock to let requests and pauses
 * pass.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { files } from '../engine/files'
import { type HttpOutcome, useHttp } from '../io/http'
import { installMemoryHost } from './memory'
import { fetchSettings, haveServersMoved } from './page-settings'

const reply = (status: number, text: string): HttpOutcome => ({
  kind: 'reply',
  status,
  body: new TextEncoder().encode(text),
})
const own = '{"stage":"prod"}'
/**
 * `isPage` looks for the doctype and `id="stage"`, so the row with the page itself fails if
 * `index.html` loses either.
 */
const page = readFileSync(join(import.meta.dirname, '../../../index.html'), 'utf8')

test.each<[string, HttpOutcome, boolean]>([
  ['settings', reply(200, own), true],
  ['no such file', reply(404, 'Not Found'), true],
  ['the page itself', reply(200, page), true],
  ['nothing in time', { kind: 'timeout', progress: 1, message: '' }, false],
  ['a lost line', { kind: 'error', progress: 1, message: '' }, false],
  ['a server in trouble', reply(503, page), false],
  ["somebody else's page", reply(200, '<!doctype html><title>Wi-Fi</title>'), false],
  ['half a file', reply(200, own.slice(0, -1)), false],
])('the app starts after %s, or is patient', async (_name, first, isEnough) => {
  const said = vi.spyOn(console, 'error').mockReset().mockReturnValue()
  const { clock } = await installMemoryHost()
  const answers = [first]
  useHttp((_request, done) => void clock.setTimeout(() => done(answers.shift() ?? reply(200, '{"stage":"later"}')), 10))
  let isReady = false
  void fetchSettings().then(() => {
    isReady = true
  })
  // The first answer comes at 10 and the next request only after a pause of 1000, so at 500 just
  // the first answer has counted.
  await clock.run(500)
  expect(isReady).toBe(isEnough)
  // The log names the settings file only after a wrong answer. If no answer came, the file may be correct, and the
  // operator needn't look for a mistake in the file.
  expect(said.mock.calls.flat().includes('[config/appStatic.json]')).toBe(first.kind === 'reply' && !isEnough)
  await clock.run(5000)
  expect(isReady).toBe(true)
  if (!isEnough) expect(files.readText('config/appStatic.json')).toBe('{"stage":"later"}')
})

const named = (lobby: string, more = {}) => JSON.stringify({ server: { connect: [{ host: lobby }] }, ...more })

// The last two columns are the results for 'line' and 'web side'. The lobby's address counts only
// for 'line', while `mshost` and `secret` count for both.
test.each([
  ['the same servers, and another stage', named('wss://old', { stage: 'test' }), false, false],
  ['another lobby', named('wss://new'), true, false],
  ['another account service', named('wss://old', { mshost: 'new' }), true, true],
  ['another secret', named('wss://old', { secret: 'new' }), true, true],
  ['no settings', '', false, false],
])('an app that has begun with settings looks again and finds %s', async (_name, now, forLine, forWebSide) => {
  const { clock } = await installMemoryHost()
  const answers = [named('wss://old'), now, now]
  useHttp((_request, done) => void clock.setTimeout(() => done(reply(200, answers.shift()!)), 10))
  void fetchSettings()
  await clock.run(100)
  // Both looks start before the clock turns, and each takes one of the two remaining answers.
  // Awaiting one here would hang, because its answer comes only when the clock runs.
  const looks = [haveServersMoved('line'), haveServersMoved('web side')]
  await clock.run(100)
  expect(await Promise.all(looks)).toEqual([forLine, forWebSide])
})

test('a server that is back after an hour is found within half a minute', async () => {
  const { clock } = await installMemoryHost()
  const back = clock.now() + 3_600_000
  useHttp(({ timeout }, done) => {
    const outcome: HttpOutcome =
      clock.now() < back ? { kind: 'timeout', progress: 1, message: '' } : reply(200, '{"stage":"back"}')
    clock.setTimeout(() => done(outcome), outcome.kind === 'reply' ? 10 : timeout)
  })
  void fetchSettings()
  // The longest wait follows a request sent just before the hour is over: 20000 until it times
  // out, 1000 of pause and 10 for the answer, together 21010 of the 30000 allowed.
  await clock.run(3_630_000)
  expect(files.readText('config/appStatic.json')).toBe('{"stage":"back"}')
})
