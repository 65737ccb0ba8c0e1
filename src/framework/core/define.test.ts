/*
 * Checks the helpers and shared settings of the framework's core: numbered event names, channel
 * lists, merging, shortening, server settings and storage. The server test changes the shared
 * `server` and `site` objects and doesn't restore them.
 */
import { expect, test } from 'vitest'
import { memoryStore, useStorage } from '../../platform/engine/storage'
import { CMD } from './cmd'
import { isChannelAllowed, ObjectUtils, queryToJson, server, site, substrWith } from './define'
import { EVT } from './evt'
import { storage } from './storage'

test('events and commands keep the values that their places give them', () => {
  expect([EVT.GameStateChange, EVT.RoomInited, EVT.PopupFlowFinished]).toEqual(['_LMB0', '_LMB65', '_LMB101'])
  // `EnterRoom` is the fifth name in its list, hence `_cmd5`. A name inserted before it would
  // shift this number and fail the test.
  expect([CMD.Reconnect, CMD.EnterRoom, CMD.FrameGameMetaData]).toEqual(['_cmd1', '_cmd5', '_cmd45'])
})

// Blank or non-text entries don't restrict anything, case and outer spaces don't matter, and a
// denial wins over a permission.
test.each([
  ['release', undefined, undefined, true],
  ['release', [' ', 5], [], true],
  ['release', ['vivo'], undefined, false],
  ['release', ['All'], undefined, true],
  [' ViVo ', ['all'], ['vivo'], false],
  ['release', ['release'], ['all'], false],
])('channel %j with allowed %j and denied %j: %j', (channel, allowed, denied, expected) => {
  expect(isChannelAllowed(channel, allowed, denied)).toBe(expected)
})

test('records from outside are laid over ours without reaching what all objects share', () => {
  // `JSON.parse` makes `__proto__` an ordinary key of its own, whereas an object literal would set
  // the prototype.
  const source = JSON.parse(
    '{"a":{"y":3},"l":[9],"z":null,"__proto__":{"bad":1},"constructor":{"prototype":{"bad":1}}}',
  )
  // Objects merge key by key, a list replaces the old list whole, and the null for `z` adds
  // nothing.
  expect(ObjectUtils.deepMerge({ a: { x: 1, y: 2 }, l: [1, 2] }, source)).toEqual({ a: { x: 1, y: 3 }, l: [9] })
  expect({}).not.toHaveProperty('bad')
  expect({ ...queryToJson('a=1&&b&=2&c=3=4&__proto__=5') }).toEqual({
    a: '1',
    b: undefined,
    c: '3',
    ['__proto__']: '5',
  })
})

// The emoji counts as one character although it takes up two UTF-16 units, so the cut must not
// split it.
test.each([
  ['', 6, ''],
  ['abcdef', 6, 'abcdef'],
  ['abcdefghij', 6, 'abcdef...'],
  ['abcde😀g', 6, 'abcde😀...'],
])('%j shortened to %i is %j', (text, length, expected) => {
  expect(substrWith(text, length)).toBe(expected)
})

test('an operator moves the app to other servers, field by field', () => {
  server.gaming = [{ host: 'old' }]
  site.init(null)
  // The single `connect` object becomes a list of one, while `gaming`, which the record leaves
  // out, keeps its old value.
  site.init({ statics: 's', server: { connect: { host: 'new', port: 1 } } })
  expect(server).toMatchObject({ connect: [{ host: 'new', port: 1 }], gaming: [{ host: 'old' }] })
  expect(site).toMatchObject({ download: '', statics: 's' })
})

test('stored values come back as they were, foreign texts as they are', () => {
  useStorage(memoryStore(new Map([['foreign', 'abc']])))
  storage.setItem('list', [1, { a: 2 }])
  storage.setItem('gone', 1)
  storage.setItem('gone', undefined)
  expect(['foreign', 'list', 'gone', 'never'].map((key) => storage.getItem(key))).toEqual([
    'abc',
    [1, { a: 2 }],
    '',
    '',
  ])
})
