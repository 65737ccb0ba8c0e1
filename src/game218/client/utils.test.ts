/*
 * Checks the text helpers for money, dates and shared invitations, and the rule that reports on
 * clicks need a room id. The logger, the configuration and the analytics service are replaced by
 * spies, so that the tests can count calls and choose the data.
 */
import { expect, test, vi } from 'vitest'
import { logger } from '../../framework/core/logger'
import { configMgr } from '../../framework/managers/config-mgr'
import { seeded, useRandom } from '../../platform/base/random'
import { TOVI } from '../../sdk/core/service'
import { TraceGame } from './trace-game'
import { Utils } from './utils'

// Each row holds the value, the long form and the short form. Digits are cut off, not rounded:
// 19999 gives 1.99万, and 1234567 gives 123.4万 in the short form.
test.each([
  [0, '0', '0'],
  ['12345', '1.23万', '1.23万'],
  ['x', '0', '0'],
  [2500.5, '2500.5', '2500.5'],
  [9999, '9999', '9999'],
  [10000, '1万', '1万'],
  [10050, '1.00万', '1.00万'],
  [19999, '1.99万', '1.99万'],
  [10290, '1.02万', '1.02万'],
  [1234567, '123.45万', '123.4万'],
  [12345678, '1234.56万', '1234万'],
  [100000000, '1亿', '1亿'],
  [123456789, '1.23亿', '1.23亿'],
  [-12345, '-1.23万', '-1.23万'],
])('%s as money', (value, long, short) => {
  vi.spyOn(logger, 'warn').mockImplementation(() => {})
  expect([Utils.formatMoney(value), Utils.formatMoneyShort(value)]).toEqual([long, short])
})

test('dates', () => {
  // Months count from 0 in `Date`, so 2 means March.
  const date = new Date(2024, 2, 5, 7, 8, 9, 30)
  expect(Utils.formatDate(date, 'yyyy-mm-dd hh:ii:ss')).toBe('2024-03-05 07:08:09')
  expect(Utils.formatDate(date, 'yy/m/d h:i:s.S')).toBe('24/3/5 7:8:9.30')
})

test('something to share', () => {
  // The seed makes the draw repeatable, and both common entries are alike, so either one gives the
  // expected result.
  useRandom(seeded(1))
  const share = {
    common: [
      { image: 'a.png', title: ['来玩'] },
      { image: 'a.png', title: ['来玩'] },
    ],
    box: [],
  }
  vi.spyOn(configMgr, 'getConfig').mockReturnValue(share)
  expect(Utils.randomShare('common')).toEqual({ image: 'a.png', title: '来玩' })
  // "box" has an empty list and "team" has no entry at all; both must give empty texts.
  for (const kind of ['box', 'team']) expect(Utils.randomShare(kind)).toEqual({ image: '', title: '' })
})

test('reports on clicks need a room', () => {
  const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {})
  const sent = vi.spyOn(TOVI.Service.instance(), 'dataEvent').mockImplementation(() => {})
  // The first test spies on the same method, so earlier calls are cleared before the count.
  warn.mockClear()
  TraceGame.logClickGameButton(0, '', '游戏内', '准备')
  expect([sent.mock.calls.length, warn.mock.calls.length]).toEqual([0, 1])
  TraceGame.logClickGameButton(7, '新手', '游戏内', '准备')
  TraceGame.logClickOnekeyArrangeCardsButton(0.126)
  expect(sent.mock.calls).toEqual([
    ['c_click_game_button', { room_id: 7, room_name: '新手', button_scenes: '游戏内', button_name: '准备' }],
    ['c_click_onekey_arrange_cards_button', { arrange_cards_consuming: 0.13 }],
  ])
})
