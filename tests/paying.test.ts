/*
 * Orders goods in the shop and at other offers, pays by page, link, aggregator or SDK, and checks
 * that the player is told once, and correctly, what has come. `shopper` logs a buyer in and
 * collects his messages. A test then begins an order, gets from `confirm` a function that makes
 * the payment, and calls it early, late or not at all. Between these steps the lobby, the mall,
 * the payment list or the sales log is disturbed, often through `world.trouble`, which holds one
 * disturbance at a time. `hears` lets time pass and empties the collected messages.
 */
import { expect, test } from 'vitest'
import { ITEM } from '../server/content/items'
import { levelOf } from '../server/content/vip'
import { HOST_EVENT } from '../src/platform/host/host'
import type { UiList } from '../src/platform/ui/list'
import { ErrorCode } from '../src/sdk/core/sdk-defs'
import type { Callbacks, PayPlugin } from '../src/sdk/core/sdk-types'
import { dateText, dayStart, HOUR, timeOf } from '../src/sdk/http/calendar'
import { UNCONFIRMED } from '../src/sdk/pay/pay-error'
import { loseAnswer, offered, rewardsShown, salesTo, takeRewards, unlist } from './support/buyer'
import { Operator, PAY_BY } from './support/operator'
import { answerOtherwise, tap } from './support/steps'
import { openWorld, type World } from './support/world'

const [BUYER, OTHER] = [{ phone: '13800000001' }, { phone: '13800000002' }]
const [SURPRISE, MONTH_CARD, DRESS, SCENERY] = [155283, 185307, 185134, 185137]
const COUNTERS = 'batch/basic'
const PIGGY_BANK = 65008
/** An item that brings a hundred cards. */
const CARDS = 155477
/**
 * One costs 10 premium coin, as the balances in the tests show: an order for five takes 100 down
 * to 50.
 */
const SUPER_DOUBLE = 185132
const FIRST_RECHARGE = 'list.NewFirstRecharge.btn'

/**
 * Logs a player in whose operator offers the one way to pay `payCode`. All messages and rewards that the player sees
 * are noted: `hears` gives them.
 */
async function shopper(payCode: number, prepare?: (operator: Operator) => void) {
  const world = await openWorld()
  const operator = Object.assign(new Operator(world), { payCode })
  operator.followLinks()
  // Runs before the login, so that failures set here already apply to what the login requests.
  prepare?.(operator)
  await world.login(BUYER)
  const told: string[] = []
  const app = world.app.AppEmbedModule.instance
  const { ui } = (await import('../src/sdk/core/ports')).sdk
  // Bound before it is replaced, because the replacement calls it. The rewards window therefore
  // really opens, whereas a toast is only noted and not passed on.
  const show = app.showReciveRewardsComp.bind(app)
  app.showToast = ui.showToast = (text) => void told.push(text)
  app.showReciveRewardsComp = (rewards, options) => {
    told.push(`rewards ${rewards[0]?.itemNum}`)
    return show(rewards, options)
  }
  return {
    world,
    operator,
    /** Lets `ms` pass, and gives what the player has seen since the last call. */
    async hears(ms = 4000): Promise<string[]> {
      // With 0 no time passes, and the call merely clears what was noted so far. Tests use that
      // before the step that matters.
      await world.run(ms)
      return told.splice(0)
    },
    /** Confirms the payment, so that its page or link opens. Gives a function that makes the payment. */
    async confirm(): Promise<() => void> {
      await tap(world, 'confirm_pay_btn')
      // A page on screen comes first; without one the newest link counts. The address is read now,
      // so the payment can still be made after the page has been closed or the player has logged
      // out.
      const url = world.screen.page?.url ?? operator.links.at(-1)!
      return () => void world.server.backend.request({ method: 'POST', url })
    },
  }
}

/**
 * The bytes of a JSON answer. A `world.trouble` function can return them to put another answer in
 * place of the server's.
 */
const encoded = (reply: object) => new TextEncoder().encode(JSON.stringify(reply))

const account = ({ server, user }: World) => server.backend.accounts.get(user.id)!

const isAsked = ({ screen }: World) => screen.shown.includes('ToviPayComp')

/** The numbers of two statuses in the payment list. */
const [PAID, DOUBTFUL] = [1, 4]

/** The address of the payment list. */
const LIST = /order_list/

/** From now on the payment list gives all payments this status, or names none of them. */
const listPayments = (world: World, status: number | null) =>
  answerOtherwise<object[]>(world, LIST, (list) =>
    status === null ? [] : list.map((payment) => ({ ...payment, recharge_status_enum: status })),
  )

function loseLobby(world: World, ms: number): void {
  // The end is fixed in the clock's time, so the trouble stops by itself and needs no clearing. It
  // takes the place of any earlier `world.trouble`, and the cut ends the connection that is
  // already open.
  const until = world.clock.now() + ms
  world.trouble = ({ url }) => (url.includes(':6004') && world.clock.now() < until ? 'cut' : undefined)
  world.network.cut()
}

/** Opens a tab of the shop, and orders one of its items there. */
const inShop = (tab: string) => async (world: World) => {
  if (!world.screen.find('listview_content')) world.app.AppEmbedModule.instance.openShop(tab)
  await world.run()
  const cards = (world.screen.find('listview_content') as UiList).items
  const name = tab === 'zb' ? '60Z币' : '120万金币'
  // The cards share the name of their button, so the card is found by its title first and its own
  // button is pressed.
  world.app.driver.press(cards.find((card) => card.getChild('txt_name')?.text === name)!.getChild('btn_buy'))
  await world.run()
}

/** Orders the first pack of the daily surprise. */
async function atSurprise(world: World): Promise<void> {
  if (!world.screen.find('btn_buy_1')) await tap(world, 'DailySurprise')
  await tap(world, 'btn_buy_1')
}

test.each([
  ['a pack that is sold once a day', atSurprise, 1800000],
  ['coins without a limit', inShop('hpbean'), 1200000],
  ['premium coin', inShop('zb'), 60],
])('%s: whichever way it is paid, the player is told once, and what is true', async (_, begin, amount) => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  const { screen, user } = world
  const rewards = `rewards ${amount}`
  // Prepares the next way to pay: the rewards are closed, no premium coin is left that could pay
  // from the balance, the daily pack is on sale again a day later, and old messages are dropped.
  const nextDay = async () => {
    await takeRewards(world)
    user.change({ gold: 0 })
    await world.sleepUntil(world.clock.now() + 86400000)
    await hears(0)
  }

  // The first link stays unpaid, and the item can be ordered again at once. The second link is paid 30 seconds later.
  await begin(world)
  await confirm()
  await begin(world)
  const payLink = await confirm()
  expect([await hears(30000), isAsked(world)]).toEqual([[], false])
  payLink()
  expect(await hears()).toEqual([rewards])
  if (begin === atSurprise) expect(offered(world, 'btn_buy_1')).toBe('(已购买)')
  await nextDay()

  // The first page is closed unpaid, and coins that come from elsewhere aren't taken for the goods. The second is paid.
  operator.payCode = PAY_BY.page
  await begin(world)
  await confirm()
  user.add('beans', 5000)
  screen.page!.close()
  expect([await hears(), isAsked(world)]).toEqual([[UNCONFIRMED], true])
  // No new order is begun: the payment window is still open after the unpaid page, and is simply
  // confirmed again.
  const payPage = await confirm()
  payPage()
  screen.page!.close()
  expect([await hears(), isAsked(world)]).toEqual([[rewards], false])
  await nextDay()

  // The first payment is made only when the player has already begun a second one: that page closes.
  operator.payCode = PAY_BY.aggregator
  await begin(world)
  const arrive = await confirm()
  screen.page!.close()
  await hears()
  await confirm()
  arrive()
  expect([await hears(), isAsked(world), screen.page]).toEqual([[rewards], false, null])
  // Ten more seconds, in which a second message about the same payments would show up.
  expect(await hears(10000)).toEqual([])
})

test('who pays late is no longer offered the link for a second payment once the first has brought the pack', async () => {
  const { world, operator, hears } = await shopper(PAY_BY.link)
  const { host } = world.app
  // As a browser does that opens pages only in a tap.
  const open = host.actions.openUrl
  host.actions.openUrl = (url) => host.emit(HOST_EVENT.pageHeld, () => open(url))
  await atSurprise(world)
  // The page opens only through the function that comes with the event, which runs once the player
  // agrees to the question.
  await tap(world, 'confirm_pay_btn', 'btn_agree')
  const [first] = operator.links
  await atSurprise(world)
  await tap(world, 'confirm_pay_btn')
  expect(world.screen.message).toContain('打开')
  world.server.backend.request({ method: 'POST', url: first! })
  // The question has vanished, and the list still holds the first link alone: the link for the
  // second payment was never opened.
  expect([await hears(), world.screen.message, operator.links]).toEqual([['rewards 1800000'], '', [first]])
})

test('the player is told what has become of a payment only when the servers show it', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.page)
  const { screen, user } = world

  // The payment list can't be read, and another amount of premium coin comes: nobody knows whether the player has paid.
  await inShop('zb')(world)
  operator.fails = (url) => url.includes('order_list')
  await confirm()
  // 7 is not the 60 that were ordered, so this money says nothing about the order.
  user.add('gold', 7)
  screen.page!.close()
  expect(await hears()).toEqual([UNCONFIRMED])
  await tap(world, 'close_btn', 'btn_back')
  // The stray 7 must go before the next order, whose course is judged by the balance.
  user.change({ gold: 0 })
  operator.fails = () => false
  await hears()

  // The mall doesn't answer after the payment for a pack, but the pack's price leaves the balance. The money must not be
  // taken for that of the unpaid order for premium coin.
  await atSurprise(world)
  const pay = await confirm()
  operator.fails = (url) => url.includes('/mall/')
  pay()
  screen.page!.close()
  expect([await hears(), isAsked(world)]).toEqual([['rewards 1800000'], false])
  operator.fails = () => false
  await takeRewards(world)

  // The page reports "paid" before the money has come. When it comes, the player has already begun to pay again.
  await tap(world, 'btn_buy_2')
  const arrive = await confirm()
  screen.page!.goTo('qzgame://paySuccessed')
  expect(await hears()).toEqual(['支付成功，到账可能稍有延迟'])
  await tap(world, 'btn_buy_2')
  arrive()
  expect([await hears(), isAsked(world)]).toEqual([[expect.stringMatching(/^rewards/)], false])
  await takeRewards(world)

  // The payment brings its premium coin, but the mall doesn't sell the pack for it.
  await tap(world, 'btn_buy_3')
  const payInVain = await confirm()
  const { orders } = world.server.backend.accounts.get(user.id)!.goods
  // The newest order stands first. Without its item number the payment still credits premium coin,
  // but the mall sells nothing for it.
  orders[0]!.mallItemId = 0
  payInVain()
  screen.page!.goTo('qzgame://paySuccessed')
  expect(await hears(20000)).toEqual([
    '支付成功，到账可能稍有延迟',
    expect.stringMatching(/^\d+Z币已到账，.+尚未购得$/),
  ])
  // The label has no brackets: the pack counts as unsold and can be ordered again.
  expect(offered(world, 'btn_buy_3')).toMatch(/^\d+元$/)
})

test('a sales log that is late or has wrong times neither hides a sale nor adds one', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  const { buyMallItem } = await import('../src/hall/common/purchase')
  const begin = async () => {
    buyMallItem({ mallId: DRESS, showRewards: { fromScene: '商城' } })
    await world.run()
  }
  type Log = { records: { sale_time: string }[] }
  // The changed log works through `world.trouble`. Clearing that ends the change, and whoever sets
  // another trouble has to call the present one as well.
  const logs = (change: (records: Log['records']) => unknown) =>
    answerOtherwise<Log>(world, /sale_log/, ({ records }) => ({ records: change(records) }))

  // The log is empty, but the page reports "paid" and the payment's money was spent at once: the item has come.
  logs(() => [])
  await begin()
  const pay = await confirm()
  pay()
  await world.run()
  world.screen.page!.goTo('qzgame://paySuccessed')
  expect(await hears()).toEqual(['rewards 1'])
  await takeRewards(world)
  await tap(world, 'btn_refuse')

  // The log shows that sale only after the next order was left unpaid, and must not make that one come.
  await begin()
  await confirm()
  world.screen.page!.close()
  // Ends the empty log. The first sale becomes visible now, while the second order is still
  // unpaid.
  world.trouble = null
  expect(await hears()).toEqual([UNCONFIRMED])
  await tap(world, 'close_btn')
  await hears(0)

  // An order from the balance gets lost. The log dates the old sale an hour later, which must not make the order come.
  world.user.change({ gold: 100 })
  await world.run()
  await begin()
  logs((records) => records.map((sale) => ({ ...sale, sale_time: dateText(timeOf(sale.sale_time) + HOUR) })))
  // Kept so that all other traffic still goes through it. Otherwise the new trouble would end the
  // shifted sale times, and the test would no longer check them.
  const otherClock = world.trouble!
  world.trouble = (passage) => (passage.url.endsWith(`/${DRESS}`) ? 'cut' : otherClock(passage))
  await tap(world, 'btn_agree')
  // No rewards are reported. The old sale now seems younger than the lost order, but it must not
  // pass for it.
  expect(await hears()).toEqual(['网络异常，结果请以实际到账为准'])
})

test('only its buyer is told of a VIP pack that is paid by link, and after a logout he can order again', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  const { screen, user } = world
  const atPack = async () => {
    await tap(world, 'aristocrat_level')
    await screen.pick('list_switch', 0)
    await tap(world, 'btn_buy')
  }
  const point = 150
  user.changeVip({ point, level: levelOf(point), expiry: world.clock.now() / 1000 + 86400 })
  user.change({ gold: 5000 })
  await world.run()
  await atPack()
  expect(screen.message).toContain('是否使用')
  await world.logout()
  // With 5000 premium coin the question was 是否使用. With none it is 是否继续, and agreeing leads to a
  // payment.
  user.change({ gold: 0 })
  await world.login(BUYER)
  await atPack()
  expect(screen.message).toContain('是否继续')
  await tap(world, 'btn_agree')
  const pay = await confirm()
  await world.logout()
  await world.login(OTHER)
  // Drops what the other player's own login has brought, so that the silence after the payment can
  // be checked.
  await hears(0)
  pay()
  expect(await hears()).toEqual([])
  await world.logout()
  await world.login(BUYER)
  expect(await hears()).toEqual([expect.stringMatching(/^rewards/)])
})

test('a month card that the content does not list can be bought, and is claimed when it is paid', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  unlist(world, MONTH_CARD)
  await tap(world, 'list.MonthCard.btn', 'item_1.btn_buy')
  const pay = await confirm()
  pay()
  expect(await hears()).toEqual(['rewards 600000'])
  await takeRewards(world)
  // Closing the first rewards brings a second window with 200000, which is noted while
  // `takeRewards` runs. `hears(0)` only has to fetch it.
  expect([await hears(0), offered(world, 'item_1.btn_buy')]).toEqual([['rewards 200000'], '3元续费'])
})

test('a payment for premium coin is not called failed while the lobby does not answer', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  await inShop('zb')(world)
  const pay = await confirm()
  world.trouble = ({ url }) => (url.includes(':6004') ? 'drop' : undefined)
  pay()
  world.screen.page!.close()
  expect(await hears(8000)).toEqual(['支付成功，到账可能稍有延迟'])
  world.trouble = null
  world.network.cut()
  // Only the last message counts here, since others may come while the connection is restored.
  expect([(await hears(8000)).at(-1), isAsked(world)]).toEqual(['rewards 60', false])
})

test('the SDK of a phone may be ready late, and may be paid after a minute without a word', async () => {
  const { world, hears } = await shopper(PAY_BY.sdk)
  const { useNativeBridge } = await import('../src/platform/host/bridge')
  const { FakeNative } = await import('../src/platform/host/fake-native')
  const { vendorModule } = await import('../src/sdk/channels/vendor-module')
  const { sdk } = await import('../src/sdk/core/ports')
  const native = new FakeNative()
  useNativeBridge(native)
  const pay = new (vendorModule('alipay')!.pay!)()
  pay.init({})
  sdk.core.registerPlugins('yoppay', { pay })
  await world.run(20000)
  // The SDK reports that it is ready 20 seconds after it was registered, but still before the
  // order is placed.
  native.say('pay', JSON.stringify({ action: 'init', code: 0 }))

  await atSurprise(world)
  await tap(world, 'confirm_pay_btn')
  expect(await hears(55000)).toEqual([])
  // 55 and 10 seconds make 65. The player hears nothing for most of the first minute, and then
  // that the payment is unconfirmed, though it can still arrive.
  expect(await hears(10000)).toEqual([UNCONFIRMED])
  const { number } = account(world).goods.orders[0]!
  // This way to pay opens neither page nor link, so the address is built from the number of the
  // newest order.
  const url = `http://127.0.0.1:8080/recharge/till?order_no=${number}`
  world.server.backend.request({ method: 'POST', url })
  expect([await hears(20000), isAsked(world)]).toEqual([['rewards 1800000'], false])
})

test.each([
  ['a moment for late counters', false],
  ['until the player has closed the shop that he has opened meanwhile', true],
])('the popups of the login wait %s', async (_, isShopping) => {
  const world = await openWorld()
  world.offerPopups()
  world.trouble = ({ url, toServer }) => (!toServer && url.includes(COUNTERS) ? 1500 : undefined)
  const seen = new Set<string>()
  await world.login()
  if (isShopping) {
    await world.screen.press('btn_shop')
    await world.run(4000)
    // Four seconds are well beyond the 1500 ms by which the counters are late, so it is the open
    // shop that holds the popups back.
    expect(world.screen.shown).toEqual(['HallMainComp', 'ShopMainComp'])
    world.app.stage.emit('key', 'Escape')
  }
  // The popups come one after another. Each round notes the window on top and closes it with
  // Escape, and six rounds must include the one that is looked for.
  for (let i = 0; i < 6; i++) {
    await world.run()
    seen.add(world.screen.shown.at(-1)!)
    world.app.stage.emit('key', 'Escape')
  }
  expect([...seen]).toContain('NewVersionPerksMainComp')
})

test('a pack is sold only when its counters are known and fresh; lost ones are asked for again', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  const { user } = world
  // The payment is made after a restart, when the app has forgotten the order. The fresh counters show the sale.
  await atSurprise(world)
  const pay = await confirm()
  await world.open()
  operator.followLinks()
  await world.login()
  pay()
  await atSurprise(world)
  // Toasts are read from the screen here: the app was opened anew, and the functions that
  // `shopper` replaced belong to the one before.
  expect([world.screen.toast, offered(world, 'btn_buy_1')]).toEqual(['已达购买上限', '(已购买)'])

  operator.fails = (url) => url.includes(COUNTERS)
  await world.open()
  await world.login()
  await atSurprise(world)
  expect([world.screen.toast, isAsked(world)]).toEqual(['商品信息获取失败', false])
  const { HourlyBenefitsModule } = await import('../src/activities/hourly-benefits/hourly-benefits-module')
  // Without counters the number is 0. Once they have been asked for again, within the ten seconds
  // below, it is 4.
  expect(HourlyBenefitsModule.getHourlyBenefitsTimes()).toBe(0)
  operator.fails = () => false
  await hears(10000)
  expect([offered(world, 'btn_buy_1'), HourlyBenefitsModule.getHourlyBenefitsTimes()]).toEqual(['(已购买)', 4])

  // The mall carries out the order, but the answer is an error of the server: the player gets his rewards all the same.
  user.change({ gold: 1000 })
  await world.run()
  await tap(world, 'btn_buy_2')
  operator.fails = (url) => /mall_item\/\d/.test(url)
  await tap(world, 'btn_agree')
  await takeRewards(world)
  // The ids of the packs follow one another: `SURPRISE + 1` is the second pack, which was sold
  // although its answer was an error.
  expect([offered(world, 'btn_buy_2'), salesTo(world, user.id).slice(-2)]).toEqual([
    '(已购买)',
    [SURPRISE, SURPRISE + 1],
  ])

  // The same with "repeated request": the browser has sent the order twice, and the first one was carried out.
  operator.fails = () => false
  // Only the reply is exchanged. The order itself reaches the mall and is carried out, as the
  // label in the end confirms.
  world.trouble = ({ kind, url }) =>
    kind === 'reply' && /mall_item\/\d/.test(url) ? encoded({ code: 403, msg: '重复的请求' }) : undefined
  await tap(world, 'btn_buy_3')
  await tap(world, 'btn_agree')
  await takeRewards(world)
  expect(offered(world, 'btn_buy_3')).toBe('(已购买)')
})

test.each([
  ['without an answer', undefined],
  ['over which the server has failed', { code: 500, msg: '服务器内部错误' }],
])('the player hears of an order %s in the end, though a second one was refused', async (_, failure) => {
  const { world, operator, hears } = await shopper(PAY_BY.page)
  // The row without a failure of its own keeps the operator's default.
  if (failure) operator.failure = failure
  world.user.change({ gold: 1000 })
  await world.run()
  operator.fails = (url) => /mall_item/.test(url)
  await atSurprise(world)
  await tap(world, 'btn_agree')
  expect(await hears()).toEqual(['网络异常，结果请以实际到账为准'])
  // Orders would pass again, but neither counters nor sales log can be read. What became of the
  // first order is therefore unknown, and a second one has to be refused.
  operator.fails = (url) => /batch|sale_log/.test(url)
  await tap(world, 'btn_buy_1', 'btn_agree')
  expect(await hears()).toEqual(['上一笔购买仍在确认，请稍后再试'])
  operator.fails = () => false
  expect([await hears(), offered(world, 'btn_buy_1')]).toEqual([['rewards 1800000'], '(已购买)'])
})

/** The player buys the item on another device. His balance stays the same. */
const soldElsewhere = (itemId: number) => (world: World) =>
  void account(world).goods.sales.push({ itemId, count: 1, time: world.clock.now() })
/** Sets the coins in the player's piggy bank on the server. */
const fillBox = (coins: number) => (world: World) => void account(world).goods.savings.set(PIGGY_BANK, coins)

test.each([
  ['all packs of the day, when one of them is bought', 'DailySurprise', 'btn_total_buy', soldElsewhere(SURPRISE)],
  ['one pack, when all of the day are bought together', 'DailySurprise', 'btn_buy_1', soldElsewhere(185323)],
  ['the savings of a piggy bank that is emptied', 'list.PiggyBank.btn', 'btn_buy', fillBox(0)],
  ['the first recharge, when it is bought at the other price', FIRST_RECHARGE, 'btn_buy', soldElsewhere(155365)],
])('no money is taken for %s meanwhile', async (_, entry, button, end) => {
  const { world, operator, hears } = await shopper(PAY_BY.page)
  // Filled for all rows, though only the piggy bank needs it. That row empties it again through
  // its `end`.
  fillBox(2000000)(world)
  await tap(world, entry)
  operator.fails = (url) => /batch/.test(url)
  await tap(world, button)
  expect([isAsked(world), await hears()]).toEqual([false, ['商品信息获取失败']])
  operator.fails = () => false
  end(world)
  // The second press meets readable counters, which now show the change made elsewhere. It is
  // refused for another reason than the first, and again before any payment window opens.
  await tap(world, button)
  expect([isAsked(world), await hears()]).toEqual([false, [expect.stringMatching(/当前不可购买|已达购买上限/)]])
  expect(offered(world, button)).toMatch(/^\(/)
})

test('a pack that is ordered before midnight and paid after it counts for the new day', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  const { clock } = world
  const midnight = dayStart(clock.now(), 1)
  // The time to run is taken from the clock, so whatever earlier steps have used up doesn't shift
  // the moment.
  const untilMidnight = (ms: number) => world.run(midnight - ms - clock.now())
  await world.sleepUntil(midnight - 30000)
  soldElsewhere(SURPRISE)(world)
  if (!world.screen.find('btn_buy_1')) await tap(world, 'DailySurprise')
  // The counters are requested before midnight and come after it. They say "sold out", but only of the old day.
  await untilMidnight(1000)
  world.trouble = ({ kind, url }) => (kind === 'reply' && url.includes(COUNTERS) ? 2000 : undefined)
  // The counters are asked for 1 second before midnight and held for 2 seconds, so they arrive
  // about 1 second after it.
  await tap(world, 'btn_buy_1')
  await world.run(3000)
  world.trouble = null
  expect([isAsked(world), await hears(0)]).toEqual([true, []])

  await tap(world, 'close_btn')
  await world.sleepUntil(midnight + 86400000 - 30000)
  if (!world.screen.find('btn_buy_1')) await tap(world, 'DailySurprise')
  await world.run(midnight + 86400000 - 5000 - clock.now())
  await tap(world, 'btn_buy_1')
  const pay = await confirm()
  // The order was begun 5 seconds before midnight. Eight more seconds put the payment into the new
  // day, in which the pack must then count as bought.
  await world.run(8000)
  pay()
  world.screen.page!.goTo('qzgame://paySuccessed')
  await takeRewards(world)
  expect(offered(world, 'btn_buy_1')).toBe('(已购买)')
})

/** The beginning of the message that only one of five ordered items was bought. */
const PARTLY = '已购得1组红桃福卡x100，其余4组'

// A row gives the way to pay, the disturbance between confirming and paying, the messages, and the
// cards that come. One item comes with the payment itself, and the other four are ordered from the
// credited balance. A disturbance can therefore leave the player with 100 cards instead of 500.
test.each<[string, number, (world: World, operator: Operator) => unknown, string[], number]>([
  ['on a page', PAY_BY.page, () => {}, ['rewards 500'], 500],
  ['by a link', PAY_BY.link, () => {}, ['rewards 500'], 500],
  [
    'by a link, and the money comes the next day',
    PAY_BY.link,
    (world) => world.sleepUntil(dayStart(world.clock.now(), 1) + 60000),
    [`${PARTLY}未购得，款项留作Z币余额`, 'rewards 100'],
    100,
  ],
  [
    'on a page, and the line breaks with the order for the others',
    PAY_BY.page,
    (world) => (world.trouble = ({ url, toServer }) => (toServer && url.endsWith(`/${CARDS}`) ? 'cut' : undefined)),
    [`${PARTLY}可能延迟到账，未购得的部分留作Z币余额`, 'rewards 100'],
    100,
  ],
  [
    'on a page, and the answer to that order is lost',
    PAY_BY.page,
    (world) => loseAnswer(world, new RegExp(`/${CARDS}$`)),
    ['rewards 500'],
    500,
  ],
  [
    'by a link, while the line is lost for a moment and the payment list is late',
    PAY_BY.link,
    async (world, operator) => {
      operator.listLag = 20000
      await world.run(10000)
      // The payment follows directly, so it falls into these 3 seconds without a lobby, and the
      // payment list shows it only much later.
      loseLobby(world, 3000)
    },
    ['rewards 500'],
    500,
  ],
])('an order for five items that is paid %s', async (_, payCode, meddle, heard, cards) => {
  const { world, operator, hears, confirm } = await shopper(payCode)
  const { buyMallItem } = await import('../src/hall/common/purchase')
  // A minute before midnight, the player has got the free cards of the day, which don't count here.
  await world.sleepUntil(dayStart(world.clock.now(), 1) - 60000)
  const free = world.user.itemCount(ITEM.wildCard)
  buyMallItem({ mallId: CARDS, exchangeCount: 5, showRewards: { fromScene: '商城' } })
  await world.run()
  const pay = await confirm()
  await hears(0)
  await meddle(world, operator)
  pay()
  world.screen.page?.goTo('qzgame://paySuccessed')
  expect(await hears(60000)).toEqual(heard)
  // The payment brings 300 premium coin, and a hundred cards cost 60. All five packs leave 300 -
  // 500 * 0.6 = 0, a single one leaves 300 - 100 * 0.6 = 240.
  expect([world.user.itemCount(ITEM.wildCard) - free, world.user.profile.gold]).toEqual([cards, 300 - cards * 0.6])
})

/** Orders an item, and agrees to the question if there is one. */
const order = async (world: World, mallId: number, exchangeCount = 1) => {
  const { buyMallItem } = await import('../src/hall/common/purchase')
  buyMallItem({ mallId, exchangeCount, showRewards: { fromScene: '商城' } })
  await world.run()
  // A message is there only if the order asks something first. Otherwise the payment window is
  // already open, and there is nothing to agree to.
  if (world.screen.message) await tap(world, 'btn_agree')
}

test.each([
  [1, 5, 'first', 'rewards 1', 40],
  [5, 1, 'first', 'rewards 5', 10],
  [1, 5, 'second', 'rewards 5', 10],
  [5, 1, 'second', 'rewards 1', 40],
])('after orders for %i and %i of an item, paying the %s brings only that', async (one, two, paid, heard, gold) => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  const { user } = world
  await order(world, SUPER_DOUBLE, one)
  const payFirst = await confirm()
  await order(world, SUPER_DOUBLE, two)
  const paySecond = await confirm()
  // The balance would pay for four more, which must not be bought.
  if (heard === 'rewards 1') user.change({ gold: 40 })
  await hears()
  if (paid === 'first') payFirst()
  else paySecond()
  // Five cost 50 and are paid with 60, which leaves 10. A single one is covered by its own
  // payment, so the 40 from above stay whole; anything less would mean that more was bought.
  expect([await hears(90000), user.profile.gold]).toEqual([[heard], gold])
})

test.each([
  ['that is unpaid', DOUBTFUL, UNCONFIRMED],
  ['that the operator has called paid by mistake', PAID, '支付成功，到账可能稍有延迟'],
])('an order %s stays cancelled when the player buys the same on another device', async (_, status, heard) => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  const { user } = world
  // Five packs cost 300, so 240 is 60 short and the order needs a payment. The same 240 must still
  // be there in the end.
  user.change({ gold: 240 })
  await world.run()
  await order(world, CARDS, 5)
  await confirm()
  listPayments(world, status)
  world.screen.page!.close()
  expect(await hears()).toEqual([heard])
  world.trouble = null
  if (isAsked(world)) await tap(world, 'close_btn')
  expect(await hears()).toEqual([])
  await world.logout()
  // The sale happens while he is logged out, so the next login finds a sale of the very item that
  // he had ordered. It must not revive that order or touch the balance.
  soldElsewhere(CARDS)(world)
  await world.login(BUYER)
  expect([await hears(15000), user.profile.gold]).toEqual([[], 240])
})

test.each<[string, (world: World, pay: () => void) => unknown, string[]]>([
  ['keeps it', (_, pay) => pay(), []],
  [
    'spends it at once',
    async (world, pay) => {
      pay()
      await world.run(500)
      // 50 and the 10 just paid make 60. Five super doubles take 50 of them, and the player must
      // still be told of the 10 that came.
      await order(world, SUPER_DOUBLE, 5)
    },
    ['rewards 5'],
  ],
  [
    'has an order waiting for the lobby',
    async (world, pay) => {
      world.trouble = ({ url }) => (url.includes(':6004') ? 'cut' : undefined)
      world.network.cut()
      await world.run(50)
      pay()
      // The lobby is away, so this order has to wait. That is why the message about the unstable
      // network comes before its rewards.
      await order(world, SUPER_DOUBLE, 5)
      await world.run(20000)
      world.trouble = null
    },
    ['网络不稳定，奖励可能延迟到账', 'rewards 5'],
  ],
])('who pays for a pack that he already has is told of the premium coin, and %s', async (_, go, more) => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  // The pack costs 60, so the payment adds only 10, which is the amount in the last message.
  world.user.change({ gold: 50 })
  await world.run()
  await order(world, SURPRISE)
  const pay = await confirm()
  // Sold before the payment is made. The money then finds a pack that can't be bought again today,
  // and stays on the balance.
  soldElsewhere(SURPRISE)(world)
  expect(await hears(20000)).toEqual([])
  await go(world, pay)
  expect(await hears(100000)).toEqual([...more, expect.stringMatching(/^10Z币已到账，.+尚未购得$/)])
})

test.each<[string, (world: World) => unknown]>([
  ['the lobby is back', (world) => world.network.cut()],
  [
    'he logs in again, after another player',
    async (world) => {
      await world.logout()
      await world.login(OTHER)
      await world.logout()
      await world.login(BUYER)
    },
  ],
])('an order whose answer is lost with the lobby is told of when %s', async (_, comeBack) => {
  const { world, hears } = await shopper(PAY_BY.page)
  world.user.change({ gold: 50 })
  await world.run()
  // The lobby is silent in both directions, but of the mall only the answers are lost: the order
  // itself is carried out.
  world.trouble = ({ kind, url }) =>
    url.includes(':6004') || (kind === 'reply' && /mall_item\/\d/.test(url)) ? 'drop' : undefined
  await order(world, SUPER_DOUBLE, 5)
  expect(await hears(20000)).toEqual(['网络异常，结果请以实际到账为准'])
  world.trouble = null
  await comeBack(world)
  expect(await hears(20000)).toEqual(['rewards 5'])
})

test.each([true, false])('the sale of a payment does not make a lost order come (reported: %s)', async (isHeard) => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  const { screen, user } = world
  user.change({ gold: 200 })
  await world.run()
  // The order for three is cut before it reaches the mall, so there is no sale for it.
  world.trouble = ({ url, toServer }) => (toServer && url.endsWith(`/${CARDS}`) ? 'cut' : undefined)
  await order(world, CARDS, 3)
  expect(await hears(8000)).toEqual(['网络异常，结果请以实际到账为准'])
  world.trouble = null
  user.change({ gold: 0 })
  await world.run()
  await order(world, CARDS)
  const pay = await confirm()
  pay()
  if (isHeard) screen.page!.goTo('qzgame://paySuccessed')
  else screen.page!.close()
  // Exactly one message, for 100 cards. The sale of the paid pack must not also be taken for the
  // lost order, which would have shown 300.
  expect(await hears(15000)).toEqual(['rewards 100'])
})

test.each([
  ['for an item that is sold twice', CARDS, 'rewards 100', 'rewards 100'],
  [
    'for an item that is sold only once',
    SURPRISE,
    'rewards 1800000',
    expect.stringMatching(/^60Z币已到账，.+尚未购得$/),
  ],
])('the player is told of both payments that he has made from one window, %s', async (_, mallId, first, second) => {
  const { world, hears, confirm } = await shopper(PAY_BY.aggregator)
  await order(world, mallId)
  const payLate = await confirm()
  world.screen.page!.close()
  await hears()
  // The payment window stayed open after the first page, so both payments belong to one order
  // window. The later one is paid first.
  const pay = await confirm()
  pay()
  world.screen.page!.close()
  expect(await hears()).toEqual([first])
  payLate()
  // Cards can be sold again, so the late payment brings another hundred. The daily pack can't, so
  // its 60 remain as premium coin.
  expect(await hears(20000)).toEqual([second])
})

test('who pays in another tab during a hand is told what has come when he is back, and once', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  await world.enterRoom(2180012)
  await world.player.reach('table')
  const payments: (() => void)[] = []
  for (const mallId of [CARDS, SURPRISE, DRESS]) {
    await order(world, mallId)
    payments.push(await confirm())
  }
  // The last payment brings its premium coin, but not the dress.
  account(world).goods.orders[0]!.mallItemId = 0
  await hears(0)
  world.app.host.setShown(false)
  for (const pay of payments) {
    pay()
    // The app is hidden, so nothing is reported for 20 seconds after each payment, although the
    // goods arrive.
    expect(await hears(20000)).toEqual([])
  }
  world.app.host.setShown(true)
  // At the table the player gets short texts in the order of the payments instead of rewards
  // windows.
  expect(await hears(20000)).toEqual([
    '红桃福卡x100已到账',
    '每日惊喜礼包已到账',
    expect.stringMatching(/^\d+Z币已到账，.+尚未购得$/),
  ])
})

test('only the first purchase of a pack is doubled: a second one, paid late, is shown without the extra', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  await inShop('hpbean')(world)
  const payLate = await confirm()
  world.user.change({ gold: 60 })
  await world.run()
  await inShop('hpbean')(world)
  // Agrees to pay from the balance. This sale comes before the paid one and therefore takes the
  // extra for the first purchase.
  await tap(world, 'btn_agree')
  await hears()
  expect(rewardsShown(world)).toEqual(['120万 金币', '120万 加送金币'])
  await takeRewards(world)
  payLate()
  await hears()
  expect(rewardsShown(world)).toEqual(['120万 金币'])
})

test.each<[string, Partial<Operator>]>([
  ['hears of it after half a minute', { payLag: 30000 }],
  ['has a late payment list', { listLag: 14000 }],
])('who has paid and waits no longer reads nothing false, and is told once, if the operator %s', async (_, ways) => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.page)
  Object.assign(operator, ways)
  await order(world, CARDS, 5)
  const pay = await confirm()
  pay()
  await hears(3000)
  // The page is closed 3 seconds after the payment. Neither operator shows it by then: one hears
  // of it after 30 seconds, the other lists it after 14.
  world.screen.page!.close()
  await tap(world, 'btnCancel')
  expect([await hears(), isAsked(world)]).toEqual([[UNCONFIRMED], true])
  // The payment window closes by itself as soon as the goods are found, so the player isn't led to
  // pay again.
  expect([await hears(30000), isAsked(world)]).toEqual([['rewards 500'], false])
})

test('who never got to a pay page has cancelled, and who got to one may have paid', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  const cancelOrder = async () => {
    world.trouble = ({ kind, url }) => (kind === 'reply' && url.includes('web/order') ? 5000 : undefined)
    await tap(world, 'confirm_pay_btn')
    // The answer to the order takes 5 seconds and the player cancels after 3.5, so no page to pay
    // on has opened.
    await hears(3500)
    await tap(world, 'btnCancel')
    world.trouble = null
  }
  await order(world, CARDS)
  await cancelOrder()
  await tap(world, 'close_btn')
  expect(await hears()).toEqual(['用户取消支付', '支付取消'])
  await order(world, CARDS)
  await confirm()
  world.screen.page!.close()
  await hears()
  await cancelOrder()
  await tap(world, 'close_btn')
  // The page of the first attempt was open, and something may still be paid there. Cancelling the
  // second attempt must not turn that doubt into a cancelled payment.
  expect(await hears()).toEqual([UNCONFIRMED])
})

test('nobody is told of a payment whose money is given back', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  await order(world, CARDS)
  const pay = await confirm()
  // Marked before it is paid, so that the operator gives the money back from the start.
  operator.refunds.add(account(world).goods.orders[0]!.number)
  pay()
  expect(await hears(120000)).toEqual([])
})

test('who has paid twice for a pack, and gets the money of one payment back, is told of the pack once', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  await atSurprise(world)
  const payFirst = await confirm()
  // The first order has to be marked now, while it is the newest. After the next order `orders[0]`
  // would be that one.
  operator.refunds.add(account(world).goods.orders[0]!.number)
  await atSurprise(world)
  const paySecond = await confirm()
  await hears()
  loseLobby(world, 1000)
  payFirst()
  paySecond()
  expect(await hears(120000)).toEqual(['rewards 1800000'])
})

test.each([
  ['all items of an order that is paid by link come, though the payment list can’t be read at first', LIST, 3000, 500],
  ['all items come, though neither payment list nor sales log can be read for long', /order_list|sale_log/, 20000, 500],
  ['an item that is paid by link is told of, though the payment list can never be read', LIST, HOUR, 100],
])('%s', async (_, path, ms, cards) => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  const until = world.clock.now() + ms
  // The trouble ends by the clock. An `HOUR` outlasts the 30 seconds in which the test listens, so
  // in that row the list is never read.
  world.trouble = ({ url }) => (path.test(url) && world.clock.now() < until ? 'cut' : undefined)
  // The rows name cards, while an order counts packs of a hundred: 500 cards are an order for 5.
  await order(world, CARDS, cards / 100)
  const pay = await confirm()
  pay()
  expect(await hears(30000)).toEqual([`rewards ${cards}`])
})

test.each([
  ['comes in two parts', [PAID, PAID], [20, 40]],
  [
    'comes when the operator no longer doubts the payment',
    [PAID, DOUBTFUL, DOUBTFUL, DOUBTFUL, PAID],
    [0, 0, 0, 0, 60],
  ],
  ['belongs to a payment that no list names', [null, null], [60, 0]],
])('the player is told of premium coin that %s', async (_, statuses, coins) => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  listPayments(world, statuses[0]!)
  await inShop('zb')(world)
  // The returned function is not called: the premium coin is added by hand below, in step with the
  // statuses.
  await confirm()
  for (const [i, status] of statuses.entries()) {
    listPayments(world, status)
    // Every ten seconds the next status and the next part of the money come. Whether it is 20 and
    // then 40 or 60 at once, the player must hear a single message for the full 60.
    world.user.add('gold', coins[i]!)
    await world.run(10000)
  }
  expect(await hears(0)).toEqual(['rewards 60'])
})

test.each<[string, Partial<Operator>, string[], boolean]>([
  ['whose sales log is late and has wrong times', { logLag: 30000, logSkew: -120000 }, ['rewards 1800000'], false],
  ['who closes the unpaid payment', { firstStatus: 0, patience: 1000 }, [UNCONFIRMED], true],
])('who closes the pay page is told the truth by an operator %s', async (_, ways, heard, isAskedAgain) => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.page)
  Object.assign(operator, ways)
  await atSurprise(world)
  const pay = await confirm()
  // Three seconds outlast the `patience` of 1000 ms. In that row the payment reaches a closed
  // order, brings nothing, and leaves the window open.
  await hears(3000)
  pay()
  world.screen.page!.close()
  expect([await hears(), isAsked(world)]).toEqual([heard, isAskedAgain])
})

test('a player whose page says that he has paid is told of his goods at once, though the payment list is silent', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  await atSurprise(world)
  const pay = await confirm()
  world.trouble = ({ kind, url }) => (kind === 'reply' && LIST.test(url) ? 'drop' : undefined)
  pay()
  world.screen.page!.goTo('qzgame://paySuccessed')
  // 1500 ms instead of the usual 4000: the message must not wait for a payment list whose answer
  // never comes.
  expect(await hears(1500)).toEqual(['rewards 1800000'])
})

test('a pack that is sold while the lobby is away is not called unsold', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  Object.assign(operator, { saleLag: 1500, logLag: 30000 })
  await atSurprise(world)
  const pay = await confirm()
  pay()
  await hears(1000)
  // The sale follows the payment by 1500 ms, and the lobby goes after 1000, so the sale happens
  // out of its sight. The log shows it only after 30 seconds, too late to be taken as proof of no
  // sale before.
  loseLobby(world, 20000)
  expect(await hears(60000)).toEqual(['rewards 1800000'])
})

test('premium coin that comes while the lobby is away is told of, though the payment list is very late', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  operator.listLag = 26000
  await inShop('zb')(world)
  const pay = await confirm()
  await hears(10000)
  loseLobby(world, 1000)
  // Paid while the lobby is away for a second, so the client may find the new balance only when it
  // is back, with no entry in the payment list for another while.
  pay()
  expect(await hears(60000)).toEqual(['rewards 60'])
})

test('an item is not paid twice while the answer to its order is lost and the sales log is late', async () => {
  const { world, operator, hears } = await shopper(PAY_BY.page)
  const { user } = world
  operator.logLag = 30000
  user.change({ gold: 100 })
  await world.run()
  loseAnswer(world, new RegExp(`/${SUPER_DOUBLE}$`))
  await order(world, SUPER_DOUBLE, 5)
  expect(await hears(9000)).toEqual(['网络异常，结果请以实际到账为准'])
  await order(world, SUPER_DOUBLE, 5)
  expect(await hears(20000)).toEqual(['上一笔购买仍在确认，请稍后再试', 'rewards 5'])
  // 100 - 50: the first order was carried out once, and the refused second one has cost nothing.
  expect(user.profile.gold).toBe(50)
})

test('a parked order is not given up while the mall may have carried it out', async () => {
  const { world, hears } = await shopper(PAY_BY.page)
  world.user.change({ gold: 100 })
  await world.run()
  const until = world.clock.now() + 8000
  let sent = 0
  world.trouble = ({ kind, url, toServer }) => {
    if (url.includes(':6004') && world.clock.now() < until) return 'cut'
    if (!url.endsWith(`/${SUPER_DOUBLE}`)) return undefined
    // The first two attempts never reach the mall and the third does, but its answer is dropped.
    // After two plain failures the client must still allow for a sale.
    if (toServer) return ++sent < 3 ? 'cut' : undefined
    return kind === 'reply' ? 'drop' : undefined
  }
  world.network.cut()
  await world.run(50)
  await order(world, SUPER_DOUBLE, 5)
  // Five minutes, so that an order given up too early, or one sent once more, would show in the
  // messages.
  expect(await hears(300000)).toEqual(['网络不稳定，奖励可能延迟到账', 'rewards 5'])
})

test('a parked order without an answer is not sent again while the sales log may be late', async () => {
  const { world, hears } = await shopper(PAY_BY.page)
  const { clock, user } = world
  user.change({ gold: 100 })
  await world.run()
  const isAway = clock.now() + 8000
  let isLost = false
  world.trouble = ({ kind, url, data }) => {
    if (url.includes(':6004') && clock.now() < isAway) return 'cut'
    if (kind !== 'reply') return undefined
    // Only the first answer to the order is lost. A second order would be answered normally, and
    // would show up as a second purchase.
    if (url.endsWith(`/${SUPER_DOUBLE}`) && !isLost) {
      isLost = true
      return 'drop'
    }
    if (!url.includes('sale_log')) return undefined
    const reply = JSON.parse(new TextDecoder().decode(data))
    // Sales younger than 30 seconds are left out, so the log can't show the first order yet. An
    // empty log at this point doesn't mean that nothing was sold.
    const records = reply.data.records.filter(
      (sale: { sale_time: string }) => timeOf(sale.sale_time) < clock.now() - 30000,
    )
    return encoded({ ...reply, data: { records } })
  }
  world.network.cut()
  await world.run(50)
  await order(world, SUPER_DOUBLE, 5)
  expect(await hears(10000)).toEqual(['网络不稳定，奖励可能延迟到账'])
  // Nobody knows yet whether the first order was carried out.
  await order(world, SUPER_DOUBLE, 5)
  expect(await hears(1000)).toEqual(['上一笔购买仍在确认，请稍后再试'])
  // One message and 50 premium coin left mean one purchase, although two orders were placed.
  expect([await hears(90000), user.profile.gold]).toEqual([['rewards 5'], 50])
})

test('a parked order is cancelled and costs nothing when the player buys the same on another device', async () => {
  const { world, hears } = await shopper(PAY_BY.page)
  world.user.change({ gold: 100 })
  await world.run()
  world.trouble = ({ url }) => (url.includes(':6004') ? 'cut' : undefined)
  world.network.cut()
  await world.run(50)
  await order(world, SUPER_DOUBLE, 5)
  await hears(5000)
  // The sale is entered while the order waits, so the client finds the item already bought when
  // the lobby returns.
  soldElsewhere(SUPER_DOUBLE)(world)
  world.trouble = null
  expect([await hears(20000), world.user.profile.gold]).toEqual([['之前未完成的购买已取消，未扣费'], 100])
})

test.each([
  ['by link, wins a hand', PAY_BY.link, 120000, false],
  ['by link, loses a hand', PAY_BY.link, -120000, false],
  ['by link, wins a hand while the lobby is away', PAY_BY.link, 120000, true],
  ['on a page, wins a hand', PAY_BY.page, 120000, false],
])('a player who pays for coins %s: he is shown only the coins that he has bought', async (_, payCode, won, isAway) => {
  const { world, confirm } = await shopper(payCode)
  await inShop('hpbean')(world)
  const pay = await confirm()
  if (isAway) {
    world.trouble = ({ url }) => (url.includes(':6004') ? 'cut' : undefined)
    world.network.cut()
    await world.run(50)
  }
  // The pack's coins and its extra come one after the other.
  const { user } = world
  const add = user.add.bind(user)
  const lags = [60, 140]
  user.add = (balance, amount) => {
    // The first two additions of coins, the pack and its extra, take 60 and 140 ms. After that the
    // list is empty, and the coins of the hand are added at once.
    const lag = balance === 'beans' && lags.shift()
    if (lag) world.clock.setTimeout(() => add(balance, amount), lag)
    else add(balance, amount)
  }
  pay()
  // 300 ms are more than both delays, so the pack is complete before the result of the hand
  // changes the same balance.
  await world.run(300)
  user.add('beans', won)
  await world.run(100)
  world.trouble = null
  world.screen.page?.goTo('qzgame://paySuccessed')
  await world.run(15000)
  // 120000 won or lost must not show in these amounts: they describe the goods, not the change of
  // the balance.
  expect(rewardsShown(world)).toEqual(['120万 金币', '120万 加送金币'])
})

test('the extra of a first pack is shown also when the counters are unknown', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link, (operator) => {
    // Set through `prepare`, so the counters already fail during the login and the client never
    // learns them in this test.
    operator.fails = (url) => url.includes(COUNTERS)
  })
  await inShop('hpbean')(world)
  const pay = await confirm()
  pay()
  await hears()
  expect(rewardsShown(world)).toEqual(['120万 金币', '120万 加送金币'])
})

test('a piggy bank that has grown before its link is paid shows all coins that came', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  fillBox(1500000)(world)
  await tap(world, 'list.PiggyBank.btn', 'btn_buy')
  const pay = await confirm()
  // The order was placed at 1500000. The player must be shown what the payment actually empties,
  // not what stood there when he ordered.
  fillBox(1900000)(world)
  pay()
  expect(await hears()).toEqual(['rewards 1900000'])
})

test('when the dearest recharge is not enough for an order, the player gets as many items as it pays for', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.page)
  const { buyMallItem } = await import('../src/hall/common/purchase')
  buyMallItem({ mallId: SCENERY, exchangeCount: 99, showRewards: { fromScene: '商城' } })
  await world.run()
  await tap(world, 'btn_agree')
  const pay = await confirm()
  await hears(0)
  pay()
  world.screen.page!.goTo('qzgame://paySuccessed')
  // 49 and 50 make the 99 that were ordered. The dearest recharge pays for exactly 49, which is
  // why the balance ends at 0.
  expect(await hears(8000)).toEqual(['已购得49组阳光海滩（7天），其余50组未购得，款项留作Z币余额', 'rewards 49'])
  expect(world.user.profile.gold).toBe(0)
})

test('the player is told once of each sale: by link, in one second with another, and of a parked order', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  const { buyMallItem } = await import('../src/hall/common/purchase')
  const begin = async () => {
    buyMallItem({ mallId: CARDS, showRewards: { fromScene: '商城' } })
    await world.run()
  }
  await begin()
  const pay = await confirm()
  // Enough for two packs of 60: one is bought next to the paid link, the other is the order that
  // gets parked below.
  world.user.change({ gold: 120 })
  await world.run()
  await begin()
  // Both are sold in the same second.
  await world.run(1000 - (world.clock.now() % 1000))
  pay()
  await tap(world, 'btn_agree')
  expect(await hears(8000)).toEqual(['rewards 100', 'rewards 100'])
  await takeRewards(world)

  const until = world.clock.now() + 8000
  world.trouble = ({ url }) => (url.includes(':6004') && world.clock.now() < until ? 'cut' : undefined)
  await begin()
  world.network.cut()
  await world.run(50)
  await tap(world, 'btn_agree')
  await hears(5000)
  loseAnswer(world, new RegExp(`/${CARDS}$`))
  // Messages about the network may come as well, so only rewards are counted. The log of sales
  // must then hold three: one by link, one from the balance, and the parked one.
  expect((await hears(60000)).filter((text) => text.startsWith('rewards'))).toEqual(['rewards 100'])
  expect(salesTo(world, world.user.id).filter((id) => id === CARDS)).toHaveLength(3)
})

test.each([
  ['from the balance', 60],
  ['by payment', 0],
])('a pack that is bought %s just before midnight can be bought again on the next day', async (_, gold) => {
  const { world, confirm } = await shopper(PAY_BY.page)
  world.user.change({ gold })
  await world.sleepUntil(dayStart(world.clock.now(), 1) - 8000)
  await atSurprise(world)
  world.trouble = ({ kind, url }) => (kind === 'reply' && /mall_item\/\d/.test(url) ? 4000 : undefined)
  if (gold > 0) await tap(world, 'btn_agree')
  else {
    const pay = await confirm()
    pay()
    await world.run(8000)
    world.screen.page!.goTo('qzgame://paySuccessed')
  }
  await world.run(8000)
  await takeRewards(world)
  // The sale exists, but it belongs to the day before. The button must be free again, even though
  // the answer or the report of the payment came around midnight.
  expect([salesTo(world, world.user.id).includes(SURPRISE), offered(world, 'btn_buy_1')]).toEqual([true, '6元'])
})

test.each([
  ['a VIP, by a link', PAY_BY.link, 50000, false],
  ['who is a VIP again by the payment, on a page', PAY_BY.page, 50000, true],
  ['who becomes one by the payment, on a page', PAY_BY.page, 29999, false],
])('coins from the shop for %s: he is shown as many as come', async (_, payCode, point, frozen) => {
  const { world, hears, confirm } = await shopper(payCode)
  const { user } = world
  // A frozen membership gets an expiry of 0, a running one a day from now. The expiry is in
  // seconds, hence the division of the clock's milliseconds.
  user.changeVip({ point, level: levelOf(point), frozen, expiry: frozen ? 0 : world.clock.now() / 1000 + 86400 })
  await world.run()
  await inShop('hpbean')(world)
  const { beans } = user.profile
  const pay = await confirm()
  pay()
  world.screen.page?.goTo('qzgame://paySuccessed')
  await hears()
  // `parseFloat` stops at 万, so 120万 金币 gives 120 and then 1200000. Adding up the lines covers
  // whatever extras a VIP gets.
  const shown = rewardsShown(world).map((text) => Number.parseFloat(text) * 10000)
  expect(shown.reduce((sum, each) => sum + each, 0)).toBe(user.profile.beans - beans)
})

test('an earlier payment that comes without its goods closes the window, and no later one passes for paid', async () => {
  const { world, hears, confirm } = await shopper(PAY_BY.aggregator)
  await order(world, CARDS, 5)
  const payLate = await confirm()
  world.screen.page!.close()
  await hears()
  await confirm()
  // Both orders lose their item, so whichever is paid brings premium coin alone.
  for (const each of account(world).goods.orders) each.mallItemId = 0
  payLate()
  expect(await hears(20000)).toEqual([
    '支付成功，到账可能稍有延迟',
    expect.stringMatching(/^300Z币已到账，.+尚未购得$/),
  ])
  expect(isAsked(world)).toBe(false)
  soldElsewhere(CARDS)(world)
  // The sale on the other device must not pass for the goods of the payment, and the 300 must not
  // be spent on the order afterwards.
  expect([await hears(60000), world.user.profile.gold]).toEqual([[], 300])
})

test('a payment is told once, though its SDK gives up after that', async () => {
  const { world, operator, hears, confirm } = await shopper(PAY_BY.link)
  const { sdk } = await import('../src/sdk/core/ports')
  let giveUp = () => {}
  const pay = (_: unknown, { fail }: Callbacks) => {
    giveUp = () => fail(ErrorCode.PAY_IAP_OZNA_TIME_OUT, '支付超时')
  }
  sdk.core.registerPlugins('yoppay', { pay: { init() {}, pay } as PayPlugin })
  await order(world, CARDS)
  const payLink = await confirm()
  operator.payCode = PAY_BY.sdk
  await order(world, CARDS)
  await tap(world, 'confirm_pay_btn')
  // Read while the order for the SDK is the newest, and used below to pay it, since this way has
  // neither page nor link.
  const { number } = account(world).goods.orders[0]!
  payLink()
  expect(await hears()).toEqual(['rewards 100'])
  world.server.backend.request({ method: 'POST', url: `http://127.0.0.1:8080/recharge/till?order_no=${number}` })
  expect(await hears()).toEqual(['rewards 100'])
  // The goods were reported already, so this late timeout must stay without any message.
  giveUp()
  expect(await hears()).toEqual([])
})

test.each<[string, (world: World) => unknown]>([
  [
    'is called paid before its premium coin comes',
    async (world) => {
      answerOtherwise<object[]>(world, /order_list/, (all) => all.map((each) => ({ ...each, recharge_status_enum: 1 })))
      world.app.mvc.send(world.app.EVT.PlazaInited)
      await world.run(5000)
    },
  ],
  [
    'brings a present',
    ({ user }) => {
      const add = user.add.bind(user)
      // The server adds 6 to any premium coin, so 66 arrive for an order of 60. The larger amount
      // must still be recognised as this payment, and is told as the 60 that were bought.
      user.add = (what, count) => add(what, what === 'gold' ? count + 6 : count)
    },
  ],
])('a payment that %s is told at once', async (_, prepare) => {
  const { world, hears, confirm } = await shopper(PAY_BY.link)
  await inShop('zb')(world)
  const pay = await confirm()
  // Runs after the order is confirmed and before it is paid, so the login and the order itself see
  // an ordinary server.
  await prepare(world)
  pay()
  expect(await hears()).toEqual(['rewards 60'])
})
