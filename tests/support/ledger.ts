import type { Account } from '../../server/accounts'
import { GIVE, type Grant } from '../../server/content/grant'
import { mallItem } from '../../server/content/mall'
import { rechargeOf } from '../../server/content/recharges'
import { signinOf } from '../../server/content/signins'
import type { ApiRequest } from '../../server/http/signature'
import type { TableHost } from '../../server/room/game-table'
import { tools } from '../../server/table/tools'
import type { User } from '../../server/users'
import { opcodes } from '../../src/game218/client/global-def'
import type { World } from './world'

type Purse = Record<'beans' | 'gold' | 'wealth' | 'tickets', number>

const GIVEN: Record<number, keyof Purse> = {
  [GIVE.GIVE_ITEM_TYPE_HB]: 'beans',
  [GIVE.GIVE_ITEM_TYPE_RANDOM_HB]: 'beans',
  [GIVE.GIVE_ITEM_TYPE_WEALTH]: 'wealth',
  [GIVE.GIVE_ITEM_TYPE_AWDTICKET]: 'tickets',
}
const PAID: Record<string, keyof Purse> = { gold: 'gold', wealth: 'wealth', happyBeans: 'beans', ticket: 'tickets' }

/** The requests whose answers list what was given. */
const RECEIPTS =
  /^(POST \/mall\/mall_item\/\d|PUT \/(quest|mall\/user_month|activity|user\/mail)|POST \/activity\/(ref|gift))/

/** What the user has, with what is in his bank. */
const purseOf = ({ profile: { beans, gold, wealth, tickets }, bank }: User): Purse => ({
  beans: beans + bank.beans,
  gold,
  wealth: wealth + bank.wealth,
  tickets,
})

function giftsIn(told: unknown): Grant[] {
  if (typeof told !== 'object' || told === null) return []
  if (!('give_item_type' in told && 'give_count' in told)) return Object.values(told).flatMap(giftsIn)
  return [{ type: Number(told.give_item_type), amount: Number(told.give_count) }]
}

/**
 * Keeps a book of what each player must have, by price lists, the answers to requests and the results of hands. `audit`
 * compares it with what the back end has.
 */
export class Ledger {
  readonly faults: string[] = []
  readonly counts = { purchases: 0, payments: 0 }
  private readonly books = new Map<Account, Purse>()
  /** The player's last touch: who was logged in, and the items that were bought by it. */
  private touch = { userId: 0, bought: new Set<number>() }
  /**
   * Who has ordered what, as "userId itemId". The last touch doesn't always tell it: a parked order is sent at its
   * player's next login, when the last touch may still be another player's.
   */
  private readonly wishes = new Set<string>()
  /** The last touch before each request. */
  private readonly causes = new WeakMap<ApiRequest, Ledger['touch']>()

  /** Create it before the app is opened, so that it sees every request. */
  constructor(private readonly world: World) {
    const { network, server } = world
    const { http } = network
    const traced: typeof http = (request, done) => {
      this.causes.set(request, this.touch)
      http(request, done)
    }
    Object.assign(network, { http: traced })
    const answer = server.backend.request.bind(server.backend)
    server.backend.request = async (request) => {
      const reply = await answer(request)
      if (reply.type === 'application/json') this.readReceipt(request, String(reply.body))
      return reply
    }
    world.onTable = ({ host }) => this.watch(host)
  }

  /** Books what the account has at this moment. */
  open(account: Account): void {
    this.books.set(account, purseOf(account.user))
  }

  /** Call it before each touch. One touch, or one double tap, may buy an item only once. */
  touched(userId: number): void {
    this.touch = { userId, bought: new Set() }
    this.overhear()
  }

  /** Notes each order where the app makes it, because without a network no request shows it. */
  private overhear(): void {
    const mall = this.world.app.ServiceCenter.instance.getService('MallService')
    if (!mall || Object.hasOwn(mall, 'purchaseMall')) return
    const purchase = mall.purchaseMall.bind(mall)
    mall.purchaseMall = (order, ...more) => {
      this.wishes.add(`${this.touch.userId} ${order.mallPrototype.itemId}`)
      return purchase(order, ...more)
    }
  }

  /** Pays at the till, and books what must come of it. */
  payAtTill(url: string): void {
    const number = new URL(url).searchParams.get('order_no')
    const account = [...this.books.keys()].find(({ goods }) => goods.orders.some((each) => each.number === number))
    const order = account?.goods.orders.find((each) => each.number === number && !each.isPaid)
    const sales = account?.goods.sales.length
    // Read before the payment, because an operator takes the item out of a payment that he has heard of.
    const itemId = order?.mallItemId ?? 0
    this.audit()
    this.world.server.backend.request({ method: 'POST', url })
    if (!account || !order) return
    this.counts.payments++
    this.book(account.user.id, 'gold', rechargeOf(order.rechargeId)!.gold)
    if (account.goods.sales.length === sales) return
    this.charge(account.user.id, itemId, 1)
    this.grant(account.user.id, mallItem(itemId)!.gives)
    // The player may get a bonus, which no answer tells of. So accept more coins than were promised, but not fewer.
    const [book, purse] = [this.books.get(account)!, purseOf(account.user)]
    book.beans = Math.max(book.beans, purse.beans)
  }

  audit(): void {
    for (const [account, book] of this.books) {
      const [has, due] = [JSON.stringify(purseOf(account.user)), JSON.stringify(book)]
      if (has === due) continue
      this.faults.push(`money: ${account.user.id} has ${has}, not ${due}`)
      this.open(account)
    }
  }

  private book(userId: number, balance: keyof Purse | undefined, amount: number): void {
    for (const [{ user }, book] of this.books) if (balance && user.id === userId) book[balance] += amount
  }

  private grant(userId: number, gifts: readonly Grant[]): void {
    for (const { type, amount } of gifts) this.book(userId, GIVEN[type], amount)
  }

  /** Books the price of an item. Returns whether the item costs anything. */
  private charge(userId: number, itemId: number, count: number): boolean {
    const [kind, price] = mallItem(itemId)!.price
    this.book(userId, PAID[kind], -price * count)
    return kind in PAID && price > 0
  }

  private readReceipt(request: ApiRequest, reply: string): void {
    const call = `${request.method} ${new URL(request.url).pathname}`
    const isSignin = call.startsWith('POST /activity/signin/')
    if (!isSignin && !RECEIPTS.test(call)) return
    const { data } = JSON.parse(reply)
    if (!data) return
    const userId = Number(request.headers?.find(([name]) => /^x-qz-userid$/i.test(name))?.[1])
    const id = Number(call.split('/').at(-1))
    this.grant(userId, isSignin ? this.signinGifts(userId, id) : giftsIn(data))
    if (!call.startsWith('POST /mall/')) return

    const { exchange_count: count, fast_use_flag: isThrown } = JSON.parse(request.body ?? '')
    if (!this.charge(userId, id, count)) return
    this.counts.purchases++
    const touch = this.causes.get(request)!
    if (touch.userId !== userId && !this.wishes.has(`${userId} ${id}`))
      this.faults.push(`money: ${userId} has paid for ${id}, which ${touch.userId} wanted`)
    if (touch.bought.has(id) && !isThrown) this.faults.push(`money: one touch has bought ${id} twice`)
    touch.bought.add(id)
  }

  /**
   * What a sign-in gives by the calendar. Nothing if the player has to claim the reward, because the answer to that
   * claim lists it.
   */
  private signinGifts(userId: number, id: number): Grant[] {
    const { isClaimed, rewards } = signinOf(id)!
    const taken = [...this.world.server.backend.accounts.get(userId)!.goods.signins.get(id)!.taken]
    return isClaimed ? [] : (rewards[(taken.at(-1)! % 10) - 1] ?? [])
  }

  /** Whether the user has exactly `beans` coins less than his book says. */
  private lacks(user: User | undefined, beans: number): boolean {
    return [...this.books].some(
      ([account, book]) => account.user === user && book.beans - purseOf(user).beans === beans,
    )
  }

  private watch(host: TableHost): void {
    const pay = (chair: number, amount: number) => this.book(host.seat(chair)?.user.id ?? 0, 'beans', amount)
    const { beginHand, endHand, send } = host
    // A player who has no card counter pays for one, once a hand.
    const { price } = tools.cardCounter
    const counting = new Set<number>()
    host.beginHand = () => {
      counting.clear()
      for (const chair of [0, 1, 2, 3]) pay(chair, -host.rules.fee)
      beginHand.call(host)
    }
    host.endHand = (results) => {
      if (results.reduce((sum, { beans }) => sum + beans, 0) > 0) this.faults.push('money: a hand has made coins')
      for (const [chair, { beans }] of results.entries()) pay(chair, beans)
      endHand.call(host, results)
    }
    host.send = (chair, sub, ...body) => {
      if (sub === opcodes.SUB_S_UNLIMITED_HAPPY_BEAN) pay(chair, Number(body[1]))
      if (sub === opcodes.SUB_S_USE_TOOL && !counting.has(chair) && this.lacks(host.seat(chair)?.user, price)) {
        counting.add(chair)
        pay(chair, -price)
      }
      send.call(host, chair, sub, ...body)
    }
  }
}
