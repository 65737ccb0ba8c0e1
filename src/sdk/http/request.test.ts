/*
 * Tests requests from the endpoint functions down to a fake transport. The transport stores each
 * request in `sent` and answers with the current `outcome` after 10 ms on a hand-driven clock, so
 * nothing happens later until a test advances `time`. The callbacks write to `log`, which shows
 * both their order and how often they ran. `beforeEach` resets this shared state along with the
 * global settings in `quillo`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { type HttpOutcome, type HttpRequest, useHttp } from '../../platform/io/http'
import {
  appLogin,
  checkupdate,
  getQuestAward,
  getUserMonthCards,
  loadAppUserStorage,
  mailList,
  mailRead,
  mobileUserChoiceLogin,
  refreshOAuthToken,
  requesttRelief,
} from './endpoints'
import { quillo, setUserId } from './quillo'
import { QuilloRequest, type RawCallback } from './request'
import { HeadersSign } from './sign'

let time: HandClock
let sent: HttpRequest[]
let outcome: HttpOutcome

/**
 * A string becomes the body as it is, which allows empty and unreadable replies. Other values are
 * written as JSON.
 */
const reply = (body: unknown, status = 200): HttpOutcome => ({
  kind: 'reply',
  status,
  body: new TextEncoder().encode(typeof body === 'string' ? body : JSON.stringify(body)),
})

const headersOf = (request: HttpRequest | undefined) => Object.fromEntries(request?.headers ?? [])

/**
 * Emptied before each test, not replaced, because the callbacks below are built once and write to
 * this same array.
 */
const log: unknown[][] = []
const callbacks = {
  success: (data: unknown) => void log.push(['success', data]),
  fail: (code: number, msg: string) => void log.push(['fail', code, msg]),
  complete: () => void log.push(['complete']),
}
const raw = (answer: { code: number }) => void log.push(['raw', answer.code])

beforeEach(() => {
  time = new HandClock()
  // Must come before the settings below, which take the token's expiry from this clock.
  useClock(time)
  sent = []
  log.length = 0
  outcome = reply({ code: 200, msg: 'ok', data: {} })
  useHttp((request, done) => {
    sent.push(request)
    // `outcome` is read when the answer is due, not when the request is sent, so a test can still
    // change it in between.
    time.setTimeout(() => done(outcome), 10)
  })
  Object.assign(quillo, {
    appid: '21801',
    appSecret: 'key',
    stage: 'test',
    domain: 'host',
    userid: '7',
    token: 't',
    deviceid: 'd',
    tokenExpireTime: time.now() + 1000,
  })
  // The flag is static and would otherwise stay true after the test with the expired token.
  QuilloRequest.TokenFetching = false
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'debug').mockImplementation(() => {})
})

// The code in the body counts more than the HTTP status: 1419 on status 500 is still 1419. An
// empty body on status 502 gives 2, and an unreadable one gives 1001. The data 0 is a success, but
// null makes `fail` run even with code 200.
test.each([
  ['a success', reply({ code: 200, msg: '', data: 0 }), 200, ['success', 0]],
  ['a success without data', reply({ code: 200, msg: 'none', data: null }), 200, ['fail', 200, 'none']],
  [
    'a success whose nulls are left out',
    reply({ code: 200, msg: '', data: { users: null, list: [null, { text: null, count: 0 }] } }),
    200,
    ['success', { list: [{ count: 0 }] }],
  ],
  ['a refusal without words', reply({ code: 1419, msg: null }), 1419, ['fail', 1419, '']],
  ['a refusal on an error status', reply({ code: 1419, msg: 'no' }, 500), 1419, ['fail', 1419, 'no']],
  ['an empty error', reply('', 502), 2, ['fail', 2, '请求失败, status: 502']],
  ['a page in the place of the reply', reply('<html>'), 1001, ['fail', 1001, 'request failed']],
  ['an error without a code', reply({ message: 'timed out' }, 504), 1001, ['fail', 1001, 'request failed']],
  ['a broken line', { kind: 'error', progress: 1, message: '' }, 3, ['fail', 3, '请求错误, readyState: 1']],
  ['no answer', { kind: 'timeout', progress: 1, message: '' }, 4, ['fail', 4, '请求超时, readyState: 1']],
] as [string, HttpOutcome, number, unknown[]][])('%s reaches each callback once', (_, result, code, last) => {
  outcome = result
  mailRead({ mailId: 5, ...callbacks }, raw)
  time.advance(20)
  expect(log).toEqual([['raw', code], last, ['complete']])
})

// The number is how many requests are sent in all. A timeout or a code of 500 repeats a request
// that reads, a 403 doesn't, and changes are sent once whatever their HTTP method. The last row
// switches to user "8" before the second attempt, which then isn't made.
test.each([
  ['no answer', mailList, { kind: 'timeout', progress: 1, message: '' }, 2],
  ['a failure of the server', mailList, reply({ code: 500, msg: 'down' }), 2],
  ['a refusal', mailList, reply({ code: 403, msg: 'no' }), 1],
  ['no answer to a change', mailRead, { kind: 'timeout', progress: 1, message: '' }, 1],
  ['no answer to a change by GET', refreshOAuthToken, { kind: 'timeout', progress: 1, message: '' }, 1],
  ['no answer before another player logs in', mailList, { kind: 'timeout', progress: 1, message: '' }, 1, '8'],
] as [string, (params: never, raw: RawCallback) => unknown, HttpOutcome, number, string?][])(
  'after %s, only a request that reads is sent once more',
  (_, send, failure, times, userid = '7') => {
    outcome = failure
    // One object serves the different endpoints: `mailId` fills a path and `refresh_token` a
    // query, and each endpoint picks what it knows.
    send({ mailId: 5, refresh_token: 'r', ...callbacks } as never, raw)
    // Lets the first answer arrive at 10 ms but stops before the second attempt, so the user can
    // change in between. The 1000 ms below cover the pause and the second answer.
    time.advance(20)
    setUserId(userid)
    time.advance(1000)
    expect(sent).toHaveLength(times)
    // The callbacks hear of the final result alone, even when two requests were sent.
    expect(log.map(([name]) => name)).toEqual(['raw', 'fail', 'complete'])
  },
)

test('an expired login token holds everything back but logins and the like', () => {
  // A token counts as expired at the very millisecond of its expiry.
  quillo.tokenExpireTime = time.now()
  getUserMonthCards(raw)
  mailRead({ mailId: 5, ...callbacks }, raw)
  // Even a request that is never sent reports its failure later, not during the call.
  expect(log).toEqual([])
  time.advance(20)
  expect(log).toEqual([
    ['raw', 1000],
    ['raw', 1000],
    ['fail', 1000, '用户凭证过期'],
  ])
  expect(QuilloRequest.TokenFetching).toBe(true)
  expect(sent).toEqual([])

  outcome = reply({ code: 200, msg: '', data: { oauth_token: 'new' } })
  // Both are sent although the token has expired and `TokenFetching` is true. The 0 stays in the
  // URL, while the undefined `channel` is left out.
  refreshOAuthToken({ refresh_token: 'r', cancellation_behavior: 0 })
  checkupdate({ query: { osversion: 'Windows 11', channel: undefined } })
  time.advance(20)
  expect(sent.map(({ url }) => url)).toEqual([
    'http://test-host/account/mini/login/refresh_token?refresh_token=r&cancellation_behavior=0',
    'http://test-host/autoupdate/update?osversion=Windows%2011',
  ])
  expect([quillo.token, QuilloRequest.TokenFetching]).toEqual(['new', false])
})

test('a request carries the signature over what is sent', () => {
  mailRead({ mailId: 5 })
  // The request is handed to the transport during the call, so the clock needn't advance.
  const [request] = sent
  const headers = headersOf(request)
  expect(headers).toMatchObject({
    action: 'readed',
    'x-qz-version': 'v3.1',
    'x-qz-appid': '21801',
    'x-qz-userid': '7',
    'x-qz-token': 't',
    'x-qz-timestamp': String(time.now()),
    'x-qz-stage': 'test',
    'x-qz-deviceid': 'd',
    'Content-Type': 'application/x-www-form-urlencoded',
  })
  // Built from what the transport received, not from the settings, so the signature is compared
  // with the address, headers and body that really went out.
  const received = {
    url: request!.url,
    method: request!.method,
    headers: request!.headers!.flat(),
    data: request!.body,
  }
  expect(headers['x-qz-sign']).toBe(new HeadersSign(received, 'key').sign().toUpperCase())
})

// Only "prod" uses HTTPS. "prev" asks the same host by HTTP, and "test" puts its own name before
// the host.
test.each([
  ['prod', 'https://host/user/mail/5'],
  ['prev', 'http://host/user/mail/5'],
  ['test', 'http://test-host/user/mail/5'],
])('stage %s asks %s', (stage, url) => {
  quillo.stage = stage
  mailRead({ mailId: 5 })
  expect(sent[0]?.url).toBe(url)
})

test('endpoints with rules of their own', () => {
  appLogin({ platform: 'mobile/jiguang', code: 'c', action: 'login', cancellation_behavior: 0 })
  appLogin({ platform: 'ios', body: { code: 'own' }, code: 'c' })
  mobileUserChoiceLogin({ body: { device_token: 'x' } })
  loadAppUserStorage({ keys: ['a', 'b'] })
  getQuestAward({ quest_id: 3 })
  requesttRelief({ relief_scheme_id: 1, relief_rule_id: 2 })
  // Cuts off the scheme and host, which are the same for all six requests. A PUT without fields
  // has an empty body, a GET has none.
  expect(sent.map(({ method, url, body }) => [method, url.slice('http://test-host'.length), body])).toEqual([
    ['PUT', '/account/app/login/mobile/jiguang', '{"code":"c","cancellation_behavior":0}'],
    ['PUT', '/account/app/login/ios', '{"code":"own"}'],
    ['POST', '/account/app/login/mobile/user_choose', '{"device_token":"x"}'],
    ['GET', '/game/cloud/storage/user/a,b?target=7', undefined],
    ['PUT', '/quest/3', ''],
    ['GET', '/activity/relief/1?relief_rule_id=2', undefined],
  ])
  const [first, , choice, , quest, relief] = sent.map(headersOf)
  expect(first).toMatchObject({ action: 'login' })
  expect(choice).toMatchObject({ 'x-qz-userid': '' })
  expect(quest).not.toHaveProperty('x-qz-business-headers')
  expect(relief).toMatchObject({ 'x-qz-business-headers': 'x-qz-third-ad-id', 'x-qz-third-ad-id': '' })
})
