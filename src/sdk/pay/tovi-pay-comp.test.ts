/*
 * Drives the payment screen as a player would, with the clock, network and user interface
 * simulated by `player`. The tests open the screen by `showPay`, let the clock run, then press
 * buttons or log out. They check the requests, messages, open screens and callbacks that result.
 */
import { expect, test, vi } from 'vitest'
import type { UiList } from '../../platform/ui/list'
import type { UiText } from '../../platform/ui/text'
import { player } from '../account/screens/test-player'
import { ErrorCode } from '../core/sdk-defs'

/**
 * The recommended method comes second, so selecting it at the start differs from falling back to
 * the first. Without `payments`, confirming goes straight to `strategies.sdk`, which asks for the
 * order at once.
 */
const payChannels = [
  { method: 'wechat', name: '微信支付', icon: 'pay_wechat' },
  { method: 'alipay', name: '支付宝', icon: 'pay_alipay', recommended: true },
]

test('the player sees what he pays, chooses how, and may leave', async () => {
  const one = await player({ config: { tovi: { config: { payChannels } } } })
  const heard: unknown[][] = []
  const callbacks = { success: () => {}, fail: (...failure: unknown[]) => void heard.push(failure) }
  one.quillo.tokenExpireTime = Number.POSITIVE_INFINITY
  // The close button reports through `sdk.api.notifyPayFail`, not through the callbacks given to
  // the screen. The single entry expected in `heard` also rules out a second report.
  one.sdk.api.setPayCallback(callbacks)
  one.ToviUI.showPay({ ...callbacks, itemInfo: { amount: 6, item_name: '{金币}' } })
  await one.clock.run(300)
  const texts = ['item_name_txt', 'cost_txt'].map((name) => (one.find(`item_des_comp.${name}`) as UiText).shownText)
  expect(texts).toEqual(['{金币}', '6元'])
  const rows = (one.find('payment_list') as UiList).items
  const chosen = () => rows.map((row) => row.getController('isSelect')!.selectedIndex)
  expect(chosen()).toEqual([0, 1])
  rows[0]!.emit('click')
  expect(chosen()).toEqual([1, 0])
  await one.press('confirm_pay_btn')
  expect([one.requests[0]!.path, one.hears(), one.sees()]).toEqual([
    '/recharge/app/pay/wechat',
    'none',
    ['ToviPayComp'],
  ])
  await one.press('close_btn')
  expect([heard, one.sees()]).toEqual([[[ErrorCode.PAY_IAP_CANCEL, '用户取消支付']], []])
})

// The columns are the case, the part of the address whose reply is late, the buttons pressed
// meanwhile and the number of pages expected.
test.each([
  ['cancelled while the way to pay is asked for', 'usable', ['btnCancel'], 0],
  ['cancelled while the order is made', 'order', ['btnCancel'], 0],
  ['cancelled and closed', 'order', ['btnCancel', 'close_btn'], 0],
  ['cancelled and confirmed again', 'order', ['btnCancel', 'confirm_pay_btn'], 1],
])('a payment that is %s opens no page for what was given up', async (_, slow, presses, pages) => {
  // `payments` makes `payByMethod` ask the server for a code first, and `WebPayStrategy` refuses a
  // method without `payUrl`.
  const method = { method: 'wechat_h5', name: '微信支付', icon: 'pay_wechat', payments: [108], payUrl: 'https://till' }
  const one = await player({ config: { tovi: { config: { payChannels: [method] } } } })
  const opened: unknown[] = []
  one.ToviUI.showWebScene = (scene) => void opened.push(scene)
  one.sdk.core.getLastUserInfo = () => null
  one.quillo.tokenExpireTime = Number.POSITIVE_INFINITY
  one.answers['/usable'] = [{ code: 200, data: { payment_type: 108 } }]
  one.answers['/order'] = [{ code: 200, data: { recharge_order_no: 'A1' } }]
  one.network.decideFate = ({ kind, url }) => (kind === 'reply' && url.includes(slow) ? 5000 : undefined)
  one.ToviUI.showPay({ success() {}, fail() {}, itemInfo: { amount: 6 } })
  await one.clock.run(300)
  await one.press('confirm_pay_btn')
  await one.clock.run(3100)
  for (const button of presses) await one.press(button)
  // The buttons are pressed at 3100 ms, before the reply due after 5000 ms. Another 6000 ms brings
  // in the late replies, also that of a second attempt, so a page opened by a cancelled attempt
  // would be counted.
  await one.clock.run(6000)
  expect(opened).toHaveLength(pages)
})

test('a payment that is still being asked about ends with the logout', async () => {
  const one = await player({ config: { tovi: { config: { payChannels } } } })
  const { TOVI } = await import('../core/service')
  const callbacks = { success() {}, fail: vi.fn() }
  one.sdk.api.setPayCallback(callbacks)
  one.ToviUI.showPay({ ...callbacks, itemInfo: { amount: 6 } })
  await one.clock.run(300)
  TOVI.Service.instance().logout()
  // Logging out closes the screen and tells the caller once, with the same code and text as the
  // close button.
  expect([one.sees(), callbacks.fail.mock.calls]).toEqual([[], [[ErrorCode.PAY_IAP_CANCEL, '用户取消支付']]])
})

test('the player reads nothing of what went wrong on the way', async () => {
  const one = await player({ config: { tovi: { config: { payChannels } } } })
  one.quillo.tokenExpireTime = Number.POSITIVE_INFINITY
  one.network.decideFate = () => 'cut'
  one.ToviUI.showPay({ success() {}, fail() {}, itemInfo: { amount: 6 } })
  await one.clock.run(300)
  await one.press('confirm_pay_btn')
  // The screen stays open after the failure, so the player can try again.
  expect([one.hears(), one.sees()]).toEqual(['支付失败，请稍后再试。', ['ToviPayComp']])
})
