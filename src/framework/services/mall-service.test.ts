/*
 * Runs the mall service against an in-memory host, whose clock and network the tests control, and
 * a small imitation of the mall's server. An order goes in through `buy` or `exchange`, and the
 * tests then compare its result, the `sales` that the server booked and the texts `shown` to the
 * player. These variables are shared by all tests, so `beforeEach` sets them anew, builds a fresh
 * service and logs in player 7. Time passes through the host's clock, so a test that expects a
 * later delivery has to run that clock first.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import type { Fate, Passage } from '../../platform/host/memory-network'
import { readMarkup } from '../../platform/ui/markup'
import { TOVI } from '../../sdk/core/service'
import { quillo } from '../../sdk/http'
import { DAY, dateText, HOUR } from '../../sdk/http/calendar'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { ServiceCenter } from '../core/service-center'
import { timer } from '../core/timer'
import { AppEmbedModule } from '../ui/app-embed-module'
import { type MallItemRecord, MallPriceType, MallPrototype } from './mall-prototype'
import { MallService, type PurchaseResult } from './mall-service'
import { SessionStateService } from './session-state-service'

const SHOP = 'http://api.test/mall/mall_item'

let host: MemoryHost
let mall: MallService
let lobby: { working: boolean; querySystemTime(): void }
/** What the mall has sold, and to whom. */
let sales: { userId: string; item: number }[]
/** The mall's answer to all orders while it refuses them; null while it sells. */
let refusal: object | null
/** All questions and messages that the player has read. */
let shown: string[]
/** The player's answer to every question. */
let agrees: boolean

ServiceCenter.instance.start()

/**
 * Compares the name exactly, including its case, and gives an empty string for a missing header.
 */
const header = (headers: [string, string][] = [], name: string) => headers.find(([each]) => each === name)?.[1] ?? ''

/** Milliseconds by which the mall's clock is ahead of the device's. */
let shopSkew: number
const shopTime = () => dateText(host.clock.now() + shopSkew)

/**
 * The user id and the lobby's state are set before the event is sent, so that whatever reacts to
 * the event finds the new player.
 */
function logIn(userId: string): void {
  quillo.userid = userId
  lobby.working = true
  mvc.send(EVT.PlazaInited)
}

beforeEach(async () => {
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  host = await installMemoryHost()
  timer.shutdown()
  timer.start()
  sales = []
  // By default the mall's clock is ten minutes behind the device's, so sale times in the log don't
  // agree with the device's time.
  shopSkew = -600000
  refusal = null
  shown = []
  agrees = true
  const log: object[] = []
  host.network.serve(SHOP, ({ url, headers }) => {
    // A refused order returns before anything is booked, so it appears neither in `sales` nor in
    // the log.
    if (refusal) return { body: refusal }
    // The item's id is the part of the path after the slash: `/mall/mall_item/1` gives 1.
    const item = Number(url.slice(SHOP.length + 1))
    sales.push({ userId: header(headers, 'x-qz-userid'), item })
    log.push({ mall_item_id: item, sale_time: shopTime() })
    return { body: { code: 200, data: { givepkg_items: [] } } }
  })
  // Answers with all sales of the current test, whatever the request asks for.
  host.network.serve(`${SHOP}/mall_sale_log`, () => ({ body: { code: 200, data: { records: log } } }))
  Object.assign(quillo, { stage: 'prev', domain: 'api.test', tokenExpireTime: Number.POSITIVE_INFINITY })

  AppEmbedModule.instance.registAdapter({
    showToast: (text: string) => shown.push(text),
    showAlert: (text: string, _options: unknown, answer: (alert: unknown, agreed: boolean) => void) => {
      // Questions carry colour markup. Only the text of the runs is kept, so the tests can compare
      // plain sentences.
      shown.push(
        readMarkup(text)
          .map((run) => run.text)
          .join(''),
      )
      // The answer comes before `showAlert` returns, so no test has to wait for the player.
      answer(null, agrees)
    },
  } as never)
  lobby = { working: false, querySystemTime() {} }
  laterSingletons.plazaCtrl = lobby as never
  mall = new MallService()
  ServiceCenter.instance.register(new SessionStateService())
  ServiceCenter.instance.register(mall)
  logIn('7')
})

/**
 * Drives the clock until the purchase has resolved. A plain `await` could wait forever, because
 * the waits inside a purchase end only when this clock moves.
 */
async function resultOf(purchase: Promise<PurchaseResult>): Promise<PurchaseResult | undefined> {
  let result: PurchaseResult | undefined
  purchase.then((value) => {
    result = value
  })
  await host.clock.until(() => !!result)
  return result
}

/**
 * The item is passed in directly, so the operator's content isn't needed. A record without a price
 * costs 0, and so leads to no question and no recharge.
 */
const buy = (record: MallItemRecord, exchangeCount = 1) =>
  resultOf(mall.purchaseMall({ mallPrototype: new MallPrototype({ item_id: 1, ...record }), exchangeCount }))

const forZb: MallItemRecord = { display_name: '礼包', price_type: MallPriceType.ZB, price: 6 }

test('premium coin is spent only when the player agrees, unless the item is free for him', async () => {
  theMyself.setGold(20)
  expect(await buy(forZb, 2)).toMatchObject({ success: true, isRecharge: false })
  agrees = false
  expect(await buy(forZb)).toMatchObject({ success: false, declined: true, message: '已取消' })
  expect(shown).toEqual(['是否使用12Z币购买2组礼包？', '是否使用6Z币购买礼包？'])

  // With one free purchase left, the cost is 6 * max(0, 1 - 1) = 0. An empty balance is therefore
  // enough, and the sale then uses up the free purchase.
  theMyself.setGold(0)
  mall.upsertMallDynData({ mall_item_id: 1, limit_free_times: 1 })
  expect(await buy(forZb)).toMatchObject({ success: true })
  expect([sales.length, mall.getMallDynData(1)?.limitFreeTimes]).toEqual([2, 0])

  // One of the ten pieces is free, so the question names 6 * 9 = 54, which the balance of 60
  // covers.
  theMyself.setGold(60)
  mall.upsertMallDynData({ mall_item_id: 1, limit_free_times: 1 })
  expect(await buy(forZb, 10)).toMatchObject({ declined: true })
  expect(shown.at(-1)).toBe('是否使用54Z币购买10组礼包？')
})

test('an item with a limit is sold only as often as the limit allows', async () => {
  // Two of the five purchases are left. Three are too many; buying two lowers the counter to 0, so
  // the next order is turned down before it reaches the server.
  mall.upsertMallDynData({ mall_item_id: 1, purchasable_total_times: 2 })
  const limited = { purchase_total_limit_times: 5 }
  expect(await buy(limited, 3)).toMatchObject({ message: '超出可购买次数' })
  expect(await buy(limited, 2)).toMatchObject({ success: true })
  expect(await buy(limited)).toMatchObject({ message: '当前不可购买' })
  refusal = { code: 90001, msg: '已售罄' }
  expect(await buy({})).toEqual({ isRecharge: false, success: false, code: 90001, message: '已售罄' })
})

test('a short balance is filled up by the smallest recharge that is enough, or else by the largest', async () => {
  const paid: unknown[] = []
  // The payment succeeds at once, but the balance stays at 10, so each of the three orders is
  // reckoned from the same amount.
  vi.spyOn(TOVI.Service.instance(), 'pay').mockImplementation((item, { success }) => {
    paid.push(item)
    success?.(null)
  })
  // The list is not in rising order, so the choice can't depend on the order in which the
  // recharges are given.
  mall.initRecharges(
    [120, 30, 60].map((zbCount) => ({ id: zbCount, name: `${zbCount}Z币`, price: zbCount / 10, zbCount })),
  )
  theMyself.setGold(10)

  // Ten pieces cost 60 and 50 are missing, so 60 is the smallest recharge that is enough. Twelve
  // pieces lack 62 and need 120. A hundred lack 590, which no recharge reaches, so the largest is
  // taken.
  expect(await buy(forZb, 10)).toEqual({ isRecharge: true, success: true })
  expect(await buy(forZb, 12)).toMatchObject({ success: true })
  expect(await buy(forZb, 100)).toMatchObject({ success: true })
  // `mall_item_price` is the price of one piece, not the total of the order.
  expect(paid).toMatchObject([
    { recharge_id: 60, amount: 6, mall_item_id: 1, mall_auto_exchange: true, mall_item_price: 6 },
    { recharge_id: 120 },
    { recharge_id: 120 },
  ])
  // The first order asked nothing: its recharge brings exactly the price.
  expect(shown).toEqual([
    '礼包花费72Z币，当前还缺少62Z币，即将花费12元购买120Z币，是否继续?',
    '礼包花费600Z币，当前还缺少590Z币，即将花费12元购买120Z币，是否继续?',
  ])
})

/**
 * The sale log lies under the same path as the orders, so its requests and replies have to be left
 * out by name.
 */
const isOrder = ({ url, kind }: Passage) => kind === 'request' && !url.includes('log')
const isAnswer = ({ url, kind }: Passage) => kind === 'reply' && !url.includes('log')

test.each<[string, (passage: Passage) => Fate]>([
  ['nothing', () => undefined],
  ['the order', (passage) => (isOrder(passage) ? 'drop' : undefined)],
  ['the line before the order arrives', (passage) => (isOrder(passage) ? 'cut' : undefined)],
  ['the answer', (passage) => (isAnswer(passage) ? 'drop' : undefined)],
  ['the line before the answer arrives', (passage) => (isAnswer(passage) ? 'cut' : undefined)],
  ['much time before the order arrives', (passage) => (isOrder(passage) ? 14000 : undefined)],
])('an order that was given while the lobby was away is carried out once, though %s is lost', async (_, fateOf) => {
  lobby.working = false
  await host.clock.run(1000)
  expect(await buy({})).toMatchObject({ success: false, message: '网络不稳定，奖励可能延迟到账' })
  // Only the first passage that matches is disturbed. After that `isLost` is true and everything
  // gets through, so a repeated order can succeed.
  let isLost = false
  host.network.decideFate = (passage) => {
    const fate = isLost ? undefined : fateOf(passage)
    isLost ||= fate !== undefined
    return fate
  }
  logIn('7')
  // Two minutes leave room for the delay of 14 seconds and for repeated attempts. Exactly one sale
  // must result, so the order is neither lost nor doubled.
  await host.clock.run(120000)
  expect([sales, shown]).toEqual([[{ userId: '7', item: 1 }], []])
})

test('with a slow device clock, an earlier sale of the item does not hold back a parked order', async () => {
  // The mall's clock is two minutes ahead. The first sale is logged at about T + 120 s, while the
  // second order is given at about T + 31 s by the device. Compared by the device's clock, that
  // sale would seem to belong to the second order.
  shopSkew = 120000
  // The event carries seconds, whereas the clock counts milliseconds.
  mvc.send(EVT.SyncSystemTime, (host.clock.now() + shopSkew) / 1000)
  // Sets the synchronised time back to the device's clock, so that the skew doesn't reach later
  // tests.
  onTestFinished(() => mvc.send(EVT.SyncSystemTime, host.clock.now() / 1000))
  expect(await buy({})).toMatchObject({ success: true })
  await host.clock.run(30000)
  lobby.working = false
  await host.clock.run(1000)
  expect(await buy({})).toMatchObject({ parked: true })
  logIn('7')
  await host.clock.run(5000)
  expect(sales).toHaveLength(2)
})

test.each([
  ['still waits', 0],
  ['was sent, and its answer lost', 1000],
])('a player who orders an item again while his first order %s pays once', async (_, later) => {
  lobby.working = false
  await host.clock.run(1000)
  await buy({})
  // With `later` at 0 no answer is dropped, as the first order hasn't had time to go out.
  // Otherwise every answer is lost until the fate is reset below.
  host.network.decideFate = (passage) => (isAnswer(passage) && later > 0 ? 'drop' : undefined)
  logIn('7')
  await host.clock.run(later)
  // This order may be refused as in doubt or take the parked one's place; either way only one sale
  // may follow.
  await buy({})
  host.network.decideFate = null
  await host.clock.run(60000)
  expect(sales).toHaveLength(1)
})

test('an order with isForNow fails while the lobby is away, and is not sent later', async () => {
  lobby.working = false
  await host.clock.run(1000)
  // Calls `exchange` directly, because `buy` can't pass `isForNow`.
  expect(await resultOf(mall.exchange({ mallId: 1, isForNow: true }))).toMatchObject({ message: '网络不稳定' })
  logIn('7')
  await host.clock.run(5000)
  expect(sales).toEqual([])
})

test('a parked order is sent only when the player who gave it is logged in', async () => {
  lobby.working = false
  await host.clock.run(1000)
  // Not awaited yet: the order is still waiting for the lobby when player 8 logs in. It belongs to
  // player 7, so it is parked rather than sent under the new id.
  const given = buy({})
  await host.clock.run(1000)
  logIn('8')
  expect(await given).toMatchObject({ success: false })
  await host.clock.run(5000)
  expect(sales).toEqual([])
  logIn('7')
  await host.clock.run(5000)
  expect(sales).toEqual([{ userId: '7', item: 1 }])
})

test.each([
  ['premium coin, the same day', MallPriceType.ZB, HOUR, 1, []],
  ['premium coin, the next day', MallPriceType.ZB, DAY, 0, ['之前未完成的购买已取消，未扣费']],
  ['a video, the next day', MallPriceType.Advise, DAY, 1, []],
])(
  'a parked order that is paid from the balance lapses at midnight, others do not: %s',
  async (_, priceType, wait, sold, told) => {
    lobby.working = false
    await host.clock.run(1000)
    // `exchange` skips the question and the balance check of `purchaseMall`, so `shown` holds only
    // what the player is told about the parked order.
    await resultOf(mall.exchange({ mallId: 1, priceType }))
    host.clock.skip(wait)
    logIn('7')
    await host.clock.run(5000)
    expect([sales.length, shown]).toEqual([sold, told])
  },
)

test('a parked order that is refused three times is given up, and the player is told', async () => {
  lobby.working = false
  await host.clock.run(1000)
  await buy({})
  refusal = { code: 90001, msg: '' }
  logIn('7')
  await host.clock.run(5000)
  // The mall sells again from here. That no sale follows shows that the order was given up, not
  // merely waiting for another attempt.
  refusal = null
  await host.clock.run(5000)
  expect([sales, shown]).toEqual([[], ['奖励发放异常，请联系客服处理']])
})
