import { expect, test } from 'vitest'
import type { Account } from '../server/accounts'
import { mallItem } from '../server/content/mall'
import { rechargeOf } from '../server/content/recharges'
import type { Sale } from '../server/http/goods'
import { seeded } from '../src/platform/base/random'
import type { Fate, Passage } from '../src/platform/host/memory-network'
import { ErrorCode } from '../src/sdk/core/sdk-defs'
import type { Callbacks, PayPlugin } from '../src/sdk/core/sdk-types'
import { UNCONFIRMED } from '../src/sdk/pay/pay-error'
import { Operator, PAY_BY } from './support/operator'
import { report, seeds } from './support/seeds'
import { openWorld, type World } from './support/world'

/** How many things the player does in an evening. */
const STEPS = 15
/** Milliseconds after the last step. By then all that the player has ordered has come, or he has read why not. */
const UNTIL_SETTLED = 240_000
/** An order that is still waiting or asking the player after so many milliseconds never ends: the test fails. */
const TOO_LONG = 180_000

/**
 * What the player can order, by the name that he reads. `id`: the item's id, 0 for premium coin alone; `counts`: how
 * many he may order at once; `brings`: the rewards of one.
 */
const THINGS: Record<string, { id: number; counts: number[]; brings: Record<string, number> }> = {
  超级加倍卡: { id: 185132, counts: [1, 3, 5], brings: { 超级加倍卡: 1 } },
  // Sold up to nine times a day.
  红桃福卡x100: { id: 155477, counts: [1, 2, 5], brings: { 红桃福卡: 100 } },
  // Sold once a day.
  每日惊喜礼包: { id: 155283, counts: [1], brings: { 金币: 1800000, 记牌器: 2, 超级加倍卡: 1 } },
  '6元充值': { id: 0, counts: [1], brings: { Z币: 60 } },
}

/**
 * When the player pays an order. 'twice': he begins two payments in the same window, pays the second at once, and
 * perhaps the first one later.
 */
const WISHES = ['now', 'now', 'later', 'later', 'never', 'never', 'twice'] as const

/** The address to which the app sends an order, with the item's id. */
const EXCHANGE = /mall_item\/(\d+)$/

/** An order as the player remembers it. */
interface Order {
  name: string
  count: number
  wish: (typeof WISHES)[number]
  /** He has agreed to pay from the balance. */
  isAgreed: boolean
  /** He has read that the order has failed or may have failed, so nothing has to come. */
  isExcused: boolean
  /** The numbers of the payments that he has begun for it. */
  recharges: string[]
  /** How many of them he has paid, without those whose money he gets back. */
  paid: number
  /** How many messages he had read before he first paid; `Infinity` until then. */
  readBefore: number
}

const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0)
const countOf = (sales: readonly Sale[]) => sum(sales.map(({ count }) => count))

/** All that the player has ordered and read between two reloads of the app. */
class Visit {
  readonly orders: Order[] = []
  readonly texts: string[] = []
  /** The rewards that he has been shown, by name. */
  readonly shown = new Map<string, number>()
  /** Sales that belong to no order of this visit: made on his phone, or ordered before the reload. */
  readonly elsewhere = new Set<Sale>()
  /**
   * Items with an order that got no answer, or whose money was given back. The app may take a sale from `elsewhere` for
   * the sale of that order.
   */
  readonly unanswered = new Set<number>()
  private readonly firstSale: number

  constructor(private readonly account: Account) {
    this.firstSale = account.goods.sales.length
  }

  /**
   * What would be wrong if nothing more came: goods that he hasn't got or has got too often, and messages that aren't
   * true.
   */
  complaints(): string[] {
    const { texts, shown, elsewhere, unanswered } = this
    const complaints: string[] = []
    const [least, most] = [new Map<string, number>(), new Map<string, number>()]
    const add = (sums: Map<string, number>, thing: string, count: number) =>
      sums.set(thing, (sums.get(thing) ?? 0) + count)

    for (const [name, { id, brings }] of Object.entries(THINGS)) {
      const orders = this.orders.filter((order) => order.name === name && (order.paid > 0 || order.isAgreed))
      // Two payments for an order of five bring at least six (five and one), and at most ten.
      const wanted = sum(orders.map(({ count, paid }) => count * Math.max(1, paid)))
      const due = sum(orders.map(({ count, paid, isExcused }) => (paid > 0 ? count + paid - 1 : isExcused ? 0 : count)))
      const sales = this.account.goods.sales.slice(this.firstSale).filter(({ itemId }) => itemId === id)
      const got = id > 0 ? countOf(sales.filter((sale) => !elsewhere.has(sale))) : wanted
      // If the app can't tell the sales apart, it may have taken others for those of the orders. Premium coin can
      // always come from elsewhere.
      const others = id > 0 ? countOf(sales) - got : Infinity
      const mistakable = unanswered.has(id) ? others : 0
      if (got > wanted) complaints.push(`${name}: ${got} were bought, and he wanted ${wanted}`)

      const words = texts.filter((text) => text.includes(name) && /Z币余额|尚未购得/.test(text))
      const missing = sum(words.map((text) => Number(/其余(\d+)组/.exec(text)?.[1] ?? 5)))
      if (got + mistakable + missing < due)
        complaints.push(`${name}: he has ${got} of ${due}, and nobody tells him why`)
      if (got === wanted && words.some((text) => !text.includes('可能')))
        complaints.push(`${name}: he has all ${got} that he wanted, and reads ${words}`)

      for (const [thing, count] of Object.entries(brings)) {
        add(least, thing, (got - mistakable) * count)
        add(most, thing, (got + mistakable) * count)
      }
    }
    for (const [thing, count] of least) {
      const read = shown.get(thing) ?? 0
      if (read < count) complaints.push(`${thing}: he has got ${count}, and reads of ${read}`)
      if (read > most.get(thing)!) complaints.push(`${thing}: he reads of ${read}, and has got ${most.get(thing)}`)
    }
    return complaints
  }
}

/**
 * An evening of a player who orders two kinds of things again and again, and pays for some of them in every possible
 * way.
 */
class Evening {
  /** What has happened, for the message of a failed test. */
  readonly trail: string[] = []
  readonly faults: string[] = []
  readonly counts = { 'evenings of orders': 1, orders: 0, payments: 0 }
  private readonly chance: () => number
  /**
   * Decides which answers get lost. It is separate from `chance`, so that the player does the same things even if the
   * app sends more requests.
   */
  private readonly mishap: () => number
  private readonly operator: Operator
  private readonly account: Account
  /** The two things, not always different, that he orders this evening. */
  private readonly names: string[]
  /**
   * The share of the requests for log and list that fails: half of these never arrive, the others' answers get lost.
   */
  private readonly loss: number
  /** The share of his payments that the operator gives back. */
  private readonly refunds: number
  /** All premium coin that the player has ever had, spent or not. */
  private gold: number
  private visit!: Visit
  /** The numbers of payments that he has left open and may still pay. */
  private readonly open: string[] = []
  /** To be told how the payment in the channel's SDK has ended. */
  private plugin: Callbacks | undefined
  /** The port of a server that can't be reached, and until when. */
  private away = { port: '', until: 0 }
  /**
   * What happens to the next order from the balance. 'lost': the order gets lost; 'unanswered': only the answer does.
   */
  private next: 'answered' | 'lost' | 'unanswered' = 'answered'

  constructor(private readonly world: World) {
    this.chance = seeded(world.seed * 15485863)
    this.mishap = seeded(world.seed * 32452843)
    this.operator = new Operator(world)
    this.account = world.server.backend.accounts.create({}, '13800000001')
    this.names = [this.pick(Object.keys(THINGS)), this.pick(Object.keys(THINGS))]
    const { operator } = this
    operator.payLag = this.pick([0, 0, 3000, 8000, 30_000])
    operator.saleLag = this.pick([0, 0, 300, 1500, 3000])
    operator.logLag = this.pick([0, 5000, 30000])
    operator.logSkew = this.pick([0, 0, 120_000, -120_000])
    operator.listLag = this.pick([0, 2000, 4000])
    operator.firstStatus = this.pick([0, 4])
    operator.patience = this.pick([Number.POSITIVE_INFINITY, 5000, 40_000])
    this.refunds = this.pick([0, 0, 0.3])
    operator.onSale = (number, sale) => {
      if (!this.visit.orders.some(({ recharges }) => recharges.includes(number))) this.visit.elsewhere.add(sale)
    }
    this.loss = this.pick([0, 0.1, 0.15])
    // The player begins with no premium coin, or with enough for four of the first thing.
    const [, price = 0] = mallItem(THINGS[this.names[0]!]!.id)?.price ?? []
    this.account.user.add('gold', this.pick([0, 4]) * price)
    this.gold = this.account.user.profile.gold
    const { payLag, saleLag, logLag, logSkew, listLag, firstStatus, patience } = operator
    this.note(`${this.gold}Z币, payments begin with ${firstStatus} and are closed after ${patience}`)
    this.note(`sales ${saleLag} late, log ${logLag} late and ${logSkew} off, list ${listLag} late`)
    this.note(`the operator hears of payments ${payLag} late, and gives ${this.refunds * 100}% back`)
    this.note(`${this.loss * 100}% of log and list are lost`)
    world.trouble = (passage) => this.fateOf(passage)
  }

  async spend(): Promise<void> {
    const { world, faults, account } = this
    await this.enter()
    for (let step = 0; step < STEPS; step++) {
      await this.step()
      await this.look(this.pick([0, 1000, 5000, 20000]))
    }
    this.away.until = 0
    this.next = 'answered'
    this.note('[all is well]')
    await this.look(UNTIL_SETTLED)

    faults.push(...this.visit.complaints())
    const { gold } = account.user.profile
    const due = this.gold - sum(account.goods.sales.map(({ itemId, count }) => mallItem(itemId)!.price[1] * count))
    const seen = world.app.mySelf.zb
    if (gold !== due || seen !== gold) faults.push(`he has ${gold}Z币, not ${due}, and sees ${seen}`)
    if (`${world.screen.shown}` !== 'HallMainComp') faults.push(`${world.screen.shown} stays`)
  }

  /** Logs in, and notes from then on all messages and rewards that the player sees. */
  private async enter(): Promise<void> {
    const { world } = this
    await world.login()
    const visit = new Visit(this.account)
    this.visit = visit
    const { sdk } = await import('../src/sdk/core/ports')
    const app = world.app.AppEmbedModule.instance
    const show = app.showReciveRewardsComp.bind(app)
    app.showToast = sdk.ui.showToast = (text) => {
      this.note(`“${text}”`)
      visit.texts.push(text)
    }
    app.showReciveRewardsComp = (rewards, options) => {
      this.note(`恭喜获得 ${rewards.map(({ itemNum, itemName }) => `${itemNum} ${itemName}`)}`)
      for (const { itemName, itemNum } of rewards) visit.shown.set(itemName, (visit.shown.get(itemName) ?? 0) + itemNum)
      return show(rewards, options)
    }
    const pay = (_order: unknown, callbacks: Callbacks) => {
      this.plugin = callbacks
    }
    sdk.core.registerPlugins('yoppay', { pay: { init() {}, pay } as PayPlugin })
  }

  private async step(): Promise<void> {
    const { world } = this
    const steps: Record<string, () => unknown> = {
      order: () => this.order(),
      pay: () => {
        const number = this.pick(this.open)
        if (number) this.pay(number)
      },
      phone: () => this.buyOnPhone(),
      lose: () => {
        this.next = this.pick(['lost', 'unanswered'])
        this.note(`[the next order is ${this.next}]`)
      },
      away: () => {
        this.away = { port: this.pick([':8080', ':6004']), until: world.clock.now() + this.pick([3000, 15000]) }
        this.note(`[${this.away.port} is away]`)
        if (this.away.port === ':6004') world.network.cut()
      },
      reload: async () => {
        // After a reload the app doesn't know its orders any more. So only reload when the player has been told of all.
        if (this.visit.complaints().length > 0) return
        this.note('(reload)')
        this.away.until = 0
        await world.open()
        await this.enter()
        await this.order()
      },
    }
    const usual = ['order', 'order', 'order', 'order', 'pay', 'pay', 'phone', 'reload']
    await steps[this.pick([...usual, ...Object.keys(steps)])]!()
  }

  private async order(): Promise<void> {
    const { world, chance } = this
    const { texts, orders } = this.visit
    const name = this.pick(this.names)
    const { id, counts } = THINGS[name]!
    const [count, wish, way] = [this.pick(counts), this.pick(WISHES), this.pick(['page', 'aggregator', 'sdk', 'link'])]
    const order: Order = {
      name,
      count,
      wish,
      isAgreed: false,
      isExcused: false,
      recharges: [],
      paid: 0,
      readBefore: Infinity,
    }
    orders.push(order)
    this.counts.orders++
    this.operator.payCode = PAY_BY[way as keyof typeof PAY_BY]
    this.note(`orders ${count} ${name}, by ${way}: ${wish}`)

    const read = texts.length
    let isOver = false
    this.begin(id, count).then(() => {
      isOver = true
    })
    const end = world.clock.now() + TOO_LONG
    while (!isOver && world.clock.now() < end) {
      if (world.screen.message.includes('Z币')) {
        const isAgreed = chance() < 0.9
        order.isAgreed ||= isAgreed && world.screen.message.includes('是否使用')
        await world.screen.press(isAgreed ? 'btn_agree' : 'btn_refuse')
      } else if (world.screen.shown.at(-1) === 'ToviPayComp') await this.atPayment(order)
      await this.look(500)
    }
    if (!isOver) this.faults.push(`${name}: the order never ends`)
    order.isExcused = texts.slice(read).some((text) => !text.includes('Z币'))
    const since = texts.slice(order.readBefore)
    if (since.some((text) => /支付(失败|取消)|取消支付/.test(text)))
      this.faults.push(`${name}: he has paid, and reads ${since}`)
    if (texts.slice(read).filter((text) => text === UNCONFIRMED).length > order.recharges.length)
      this.faults.push(`${name}: he reads the same twice`)
  }

  private async begin(mallId: number, exchangeCount: number): Promise<unknown> {
    const { buyMallItem, buyRecharge } = await import('../src/hall/common/purchase')
    if (mallId > 0) return buyMallItem({ mallId, exchangeCount, showRewards: { fromScene: '商城' } })
    const mall = this.world.app.ServiceCenter.instance.getService('MallService')!
    return buyRecharge(mall.findSuitableRecharge(undefined, 60)!, {}, '商城')
  }

  /**
   * The payment window is open. The player confirms, then pays on a page, by a link or in the channel's SDK, or leaves
   * it unpaid.
   */
  private async atPayment({ recharges, wish }: Order): Promise<void> {
    const { world, account, chance } = this
    const { screen } = world
    if (recharges.length === (wish === 'twice' ? 2 : 1)) return screen.press('close_btn')
    const known = account.goods.orders.map(({ number }) => number)
    await screen.press('confirm_pay_btn')
    await world.run(1000)
    const number = account.goods.orders.find((each) => !known.includes(each.number))?.number
    // Without a new payment the window may also have closed by itself, because an earlier payment was made.
    if (!number) return chance() < 0.5 && screen.find('close_btn') ? screen.press('close_btn') : undefined

    recharges.push(number)
    if (wish !== 'never') this.open.push(number)
    const isPaid = wish === 'now' || recharges.length === 2
    if (isPaid) this.pay(number)
    await world.run(this.pick([0, 500, 4000, 20_000]))
    const isHeard = isPaid && chance() < 0.6
    const { page } = screen
    const { plugin } = this
    this.plugin = undefined
    if (isHeard) page?.goTo('qzgame://paySuccessed')
    else page?.close()
    // He may not want to wait until the app has looked for the payment.
    if (chance() < 0.3 && screen.find('btnCancel')) await screen.press('btnCancel')
    if (isHeard) plugin?.success({})
    else if (wish === 'never') plugin?.fail(ErrorCode.PAY_IAP_CANCEL, '支付取消')
    else plugin?.fail(ErrorCode.PAY_IAP_OZNA_TIME_OUT, '支付超时')
  }

  private pay(number: string): void {
    const { goods } = this.account
    const { texts, orders } = this.visit
    const payment = goods.orders.find((each) => each.number === number)!
    const { gold, price } = rechargeOf(payment.rechargeId)!
    const order = orders.find(({ recharges }) => recharges.includes(number))
    this.note(`pays ${price}元 ${order ? `for ${order.count} ${order.name}` : 'elsewhere'}`)
    if (this.open.includes(number)) this.open.splice(this.open.indexOf(number), 1)
    if (this.operator.isClosed(payment)) {
      this.note('[the payment is closed]')
      return
    }
    const isRefunded = this.chance() < this.refunds
    if (isRefunded) this.operator.refunds.add(number)
    const url = `http://127.0.0.1:8080/recharge/till?order_no=${number}`
    this.world.server.backend.request({ method: 'POST', url })
    this.counts.payments++
    if (order) order.readBefore = Math.min(order.readBefore, texts.length)
    if (isRefunded) {
      this.note('[and gets his money back]')
      if (order) this.visit.unanswered.add(THINGS[order.name]!.id)
      return
    }
    this.gold += gold
    if (order) order.paid++
  }

  /**
   * The player buys something on his phone, of which this app isn't told. Not while the operator is late: nobody could
   * then tell this payment from another one for the same thing.
   */
  private buyOnPhone(): void {
    const { account, world } = this
    if (this.operator.payLag > 0) return
    const number = `${account.user.id}-phone-${world.clock.now()}`
    const mallItemId = THINGS[this.pick([...this.names, '6元充值'])]!.id
    const rechargeId = mallItemId === THINGS.超级加倍卡!.id ? 214 : 216
    account.goods.orders.unshift({ number, rechargeId, time: world.clock.now(), isPaid: false, mallItemId })
    this.pay(number)
  }

  /** Lets time pass. The player closes windows with rewards and alerts about the connection. */
  private async look(ms: number): Promise<void> {
    const { world } = this
    const end = world.clock.now() + ms
    do {
      const { shown, message } = world.screen
      if (shown.at(-1) === 'ReceiveRewardsComp') await world.screen.press('btn_ok')
      if (shown.at(-1) === 'AlertComp' && !message.includes('Z币')) {
        this.note(`reads ${message}`)
        await world.player.act()
      }
      await world.run(500)
    } while (world.clock.now() < end)
  }

  private fateOf({ url, kind, toServer }: Passage): Fate {
    const isAway = url.includes(this.away.port) && this.world.clock.now() < this.away.until
    const mallId = Number(EXCHANGE.exec(url)?.[1])
    const isLost = mallId > 0 && this.next !== 'answered' && toServer === (this.next === 'lost')
    if (mallId > 0 && (isAway || isLost)) this.visit.unanswered.add(mallId)
    if (isLost) this.next = 'answered'
    if (isAway || isLost) return kind === 'reply' ? 'drop' : 'cut'
    if (!/mall_sale_log|order_list/.test(url)) return undefined
    if (this.mishap() < this.loss / 2) return kind === 'reply' ? 'drop' : 'cut'
    return undefined
  }

  private note(text: string): void {
    this.trail.push(`${Math.floor(this.world.clock.now() / 1000) % 3600}s ${text}`)
  }

  private pick = <T>(choices: readonly T[]): T => choices[Math.floor(this.chance() * choices.length)]!
}

test.each(seeds(4))('the player gets what he pays for, once, and reads only what is true: seed %i', async (seed) => {
  const evening = new Evening(await openWorld(seed))
  await evening.spend()
  expect(evening.faults, evening.trail.join('\n')).toEqual([])
  report(evening.counts)
})
