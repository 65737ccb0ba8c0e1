/*
 * Runs `confirmPayment` and `payDirectly` against fakes of the server, the plug-ins, the web page
 * and the host. The fakes write what happens into `log` in order, and the analytics plug-in
 * collects event names in `events`, so the tests compare sequences. A test picks the outcome
 * through `usable`, `order`, `visit` and `pluginEnd` before it pays. All of these except `usable`
 * are reset before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { useNativeBridge } from '../../platform/host/bridge'
import { FakeNative } from '../../platform/host/fake-native'
import { host } from '../../platform/host/host'
import { pluginStarted, registerPlugins } from '../core/plugins'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import type { Callbacks, PayMethod } from '../core/sdk-types'
import { UNCONFIRMED } from './pay-error'
import { confirmPayment, firstChoice, payDirectly } from './pay-flow'

type Scene = { url: string; onClose(): void; paySuccessed?(): void }

const ORDER = { recharge_order_no: 'A1', price: 6, third_order_id: 'T1', url: 'https://pay/1', msg: '下单成功' }
const item = { recharge_id: 9, item_name: '金币', amount: 6 }

/** What the player and the caller see, in order. */
let log: unknown[][]
let events: string[]
let usable: number
/** Closes the web page, or has it report the payment. */
let visit: (scene: Scene) => void
let order: { data?: unknown; refusal?: string }
let pluginEnd: (callbacks: Callbacks) => void

const note =
  (name: string) =>
  (...args: unknown[]) =>
    void log.push([name, ...args])

/**
 * Logs the request before answering it at once, so the order comes first in `log`, and tests that
 * don't care about it skip the entry with `slice(1)`.
 */
const orderAt = (road: string) => (request: Callbacks & { platform?: string; body: object }) => {
  log.push([road, request.platform, request.body])
  if (order.refusal) request.fail(5, order.refusal)
  else request.success(order.data)
}

// The plug-ins are registered once for all tests. Their functions look up `events` and `pluginEnd`
// only when called, so they see the values that `beforeEach` has replaced.
pluginStarted('analytics', { init() {}, logEventWithJsonString: (name: string) => events.push(name) } as never)
const plugin = { init() {}, pay: (_order: unknown, callbacks: Callbacks) => pluginEnd(callbacks) }
// No other name gets a payment plug-in, which is what sends code 75 to a web page and makes "oppo"
// fail below.
for (const name of ['alipay', 'yoppay']) registerPlugins(name, { pay: plugin })

beforeEach(() => {
  useClock(new HandClock())
  log = []
  events = []
  order = { data: ORDER }
  // By default the player closes the page without a report of payment.
  visit = ({ onClose }) => onClose()
  pluginEnd = ({ success }) => success('paid')
  host.actions.openUrl = note('openUrl')
  host.facts.address = 'https://game/'
  Object.assign(sdk, {
    core: {
      config: { appId: 21801, channel: 'release' },
      // The token holds "+" and "&", which would turn into a space or cut the value short if it
      // went into a query unescaped.
      getLastUserInfo: () => ({ user_id: 7, oauth_token: 'a+b&c' }),
    },
    api: {
      getPlatform: () => 'pc',
      getPaymentUsable: ({ success }: Callbacks) => success({ payment_type: usable }),
      appPay: orderAt('appPay'),
      aggPay: orderAt('aggPay'),
      webOrder: orderAt('webOrder'),
      forThisPayment: (run: unknown) => run,
      notifyPaySuccess: note('paid'),
      notifyPayHandedOver: note('handed over'),
    },
    ui: {
      showLoading: async () => ({ hide() {} }),
      showToast: note('toast'),
      showWebScene: (scene: Scene) => {
        log.push(['web', scene.url])
        visit(scene)
      },
    },
  })
})

const PAID = ['paid', { rechargeOrderNo: 'A1', thirdOrderId: 'T1' }]
const CLOSED = ['closed']
const NO_LINK = ['toast', '未获取到支付链接', 4000]
const UNSEEN = ['toast', UNCONFIRMED, 4000]

const confirm = (meta: Partial<PayMethod>) =>
  confirmPayment({
    itemInfo: item,
    meta: { method: 'alipay', name: '', icon: '', ...meta },
    comp: { dispose: note('closed') },
  })

// Columns: the code that the server calls usable, the method's own codes, the expected order call
// (null if no order is made) and the log entries after it. Code 75 ends without `CLOSED`, because
// an unconfirmed payment leaves the screen open.
test.each([
  ['its own plug-in without codes', 0, undefined, ['appPay', 'alipay'], [PAID, CLOSED]],
  ['the plug-in of an aggregator', 78, [78], ['aggPay', 'yoppay'], [PAID, CLOSED]],
  ['a page where that plug-in is missing', 75, [75], ['aggPay', 'chinaums'], [['web', ORDER.url], UNSEEN]],
  ['a link outside the app', 103, [103], ['aggPay', 'sumapay'], [['openUrl', ORDER.url], ['handed over'], CLOSED]],
  ['nothing, for an unknown code without a page', 999, [999], null, [['toast', '未配置支付链接', 4000]]],
])('a method pays by %s', async (_, code, payments, made, end) => {
  usable = code
  await confirm({ payments })
  // Spreading undefined adds nothing, so a method without codes sends no `payment_type`.
  const body = { platform: 'pc', ...(payments && { payment_type: code }), ...item }
  expect(log).toEqual([...(made ? [[...made, body]] : []), ...end])
})

test('the hosted page gets the login in one piece and decides the payment once', async () => {
  usable = 108
  // The page reports the payment and then closes. The close must not add the `UNSEEN` toast after
  // `PAID`.
  visit = ({ onClose, paySuccessed }) => {
    paySuccessed?.()
    onClose()
  }
  await confirm({ payments: [108], payUrl: 'https://pay/page' })
  const [, [, url], ...end] = log as [unknown, [string, string], ...unknown[]]
  expect(Object.fromEntries(new URL(url).searchParams)).toMatchObject({
    order_no: 'A1',
    userId: '7',
    token: 'a+b&c',
    appid: '21801',
    scheme: 'qzgame://paySuccessed',
  })
  expect(end).toEqual([PAID, CLOSED])
})

// The faults are functions because `beforeEach` replaces `order` and `pluginEnd` after this table
// is built. The last event shows how far the payment got.
test.each([
  ['a refused order', () => Object.assign(order, { refusal: '限额' }), '限额', 'tovi_receive_create_order_result'],
  [
    'a cancel in the plug-in',
    () => {
      pluginEnd = ({ fail }) => fail(ErrorCode.PAY_IAP_CANCEL, '支付取消')
    },
    '支付取消',
    'ozna_complete_recharge',
  ],
])('%s is shown and leaves the screen open', async (_, fault, text, lastEvent) => {
  fault()
  await confirm({})
  // The toast is the only entry after the order, so `dispose` wasn't called.
  expect(log.slice(1)).toEqual([['toast', text, 4000]])
  expect(events.at(-1)).toBe(lastEvent)
})

// Only the native app accepts the link with its own scheme. The link " //pay/1" loses its space
// and gains "https:", while markup and a number are refused in both places.
test.each([
  ['alipays://pay?A1', NO_LINK, ['handed over']],
  [' //pay/1', ['openUrl', 'https://pay/1'], ['handed over']],
  ['<form action="https://pay/1">', NO_LINK, NO_LINK],
  [8812, NO_LINK, NO_LINK],
])('a payment link %s is opened or refused, in a browser and in a native app', async (url, inBrowser, inNativeApp) => {
  usable = 103
  order.data = { ...ORDER, url }
  await confirm({ payments: [103] })
  expect(log[1]).toEqual(inBrowser)
  log = []
  // With the native bridge in use, opening a link no longer goes through `host.actions.openUrl`,
  // so the entry after the order is "handed over". The bridge is removed again for the later
  // tests.
  useNativeBridge(new FakeNative())
  await confirm({ payments: [103] })
  useNativeBridge(null)
  expect(log[1]).toEqual(inNativeApp)
})

test('direct payment goes to the SDK of the item and reports once', async () => {
  const callbacks = { success: note('success'), fail: note('fail') }
  await payDirectly({ itemInfo: { ...item, channel: 'alipay' }, ...callbacks })
  // The payment is reported through `notifyPaySuccess`, and the caller's own `success` leaves no
  // entry.
  expect(log.slice(1)).toEqual([PAID])
  expect(events).toEqual([
    'tovi_send_create_order_request',
    'tovi_receive_create_order_result',
    'tovi_initiate_payment_order',
    'ozna_start_recharge',
    'ozna_complete_recharge',
    'tovi_complete_recharge',
  ])
  log = []
  await payDirectly({ itemInfo: { ...item, channel: 'oppo' }, ...callbacks })
  expect(log.slice(1)).toEqual([['fail', ErrorCode.PAY_ERROR_NO_PLUGIN, '支付插件未配置']])
})

// Without a recommended method the first one is taken, and an empty list gives undefined.
test('the recommended method is chosen first', () => {
  const methods = [{ method: 'a' }, { method: 'b', recommended: true }] as PayMethod[]
  expect([firstChoice(methods)?.method, firstChoice(methods.slice(0, 1))?.method, firstChoice([])]).toEqual([
    'b',
    'a',
    undefined,
  ])
})
