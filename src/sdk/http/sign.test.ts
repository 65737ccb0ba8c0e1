/*
 * Checks the text that `HeadersSign` feeds to its HMAC. The table calls the query and body
 * builders directly, and the last test recomputes the digest over a text written out by hand, so a
 * changed order, separator or line break gives another signature.
 */
import { expect, test } from 'vitest'
import { hmacSha256Hex } from '../../platform/io/digest'
import { HeadersSign } from './sign'

const URL = 'http://test-host/user/mail'

// Each row ends with the expected query part and body part. The line break belongs to the part, so
// an empty body adds nothing at all.
test.each([
  ['sorts a query and drops empty values', { method: 'get', url: `${URL}?b=2&a=&c` }, `\n${URL}?a&b=2&c`, ''],
  [
    'takes the data of a get for its query',
    { method: 'get', url: URL, data: { b: '金币', a: 1 } },
    `\n${URL}?a=1&b=%E9%87%91%E5%B8%81`,
    '',
  ],
  [
    'sorts a body and writes its values as JSON',
    { method: 'post', url: URL, data: { b: 1, a: 'x', c: '', d: { e: 2 } } },
    `\n${URL}`,
    '\na=x&b=1&c&d={"e":2}',
  ],
  [
    'reads a body that arrived as text',
    { method: 'put', url: URL, data: '{"b":true,"a":null}' },
    `\n${URL}`,
    '\na&b=true',
  ],
  ['signs the first member of a list', { method: 'post', url: URL, data: [{ a: 1 }, { b: 2 }] }, `\n${URL}`, '\na=1'],
  ['has nothing to sign in an absent body', { method: 'delete', url: URL }, `\n${URL}`, ''],
])('%s', (_, request, query, body) => {
  const signer = new HeadersSign(request, 'key')
  expect(signer.buildQuerySignString()).toBe(query)
  expect(signer.buildJsonSignString()).toBe(body)
})

test('signs the fixed headers, then the business headers, in their order', () => {
  // The list is out of order on purpose. "x-qz-stage" must not reach the signed text, the token
  // "null" counts as empty, and "age" has no header, so its bare name is signed.
  const headers = [
    ['x-qz-nonce', '7'],
    ['x-qz-token', 'null'],
    ['x-qz-version', 'v3.1'],
    ['x-qz-stage', 'test'],
    ['city', '1'],
    ['x-qz-business-headers', 'city,action,x-qz-third-ad-id,age'],
    ['x-qz-third-ad-id', '9'],
  ].flat()
  const signer = new HeadersSign({ url: URL, method: 'get', headers }, 'key')
  const text =
    'action&x-qz-version=v3.1&x-qz-business-headers=city,action,x-qz-third-ad-id,age&x-qz-appid&' +
    `x-qz-business-appid&x-qz-userid&x-qz-token&x-qz-timestamp&x-qz-nonce=7\nage&city=1\n${URL}`
  expect(signer.sign()).toBe(hmacSha256Hex('key', text))
})
