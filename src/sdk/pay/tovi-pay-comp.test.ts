import { expect, test } from 'vitest'
import type { UiList } from '../../platform/ui/list'
import type { UiText } from '../../platform/ui/text'
import { player } from '../account/screens/test-player'
import { ErrorCode } from '../core/sdk-defs'

const payChannels = [
  { method: 'wechat', name: '微信支付', icon: 'pay_wechat' },
  { method: 'alipay', name: '支付宝', icon: 'pay_alipay', recommended: true },
]

test('the player sees what he pays, chooses how, and may leave', async () => {
  const one = await player({ config: { tovi: { config: { payChannels } } } })
  const heard: unknown[][] = []
  const callbacks = { success: () => {}, fail: (...failure: unknown[]) => void heard.push(failure) }
  one.quillo.tokenExpireTime = Number.POSITIVE_INFINITY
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
