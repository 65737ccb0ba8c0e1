import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { escapeMarkup } from '../../platform/ui/markup'
import type { PayItem, PayWitness } from '../../sdk/core/sdk-types'
import { TOVI } from '../../sdk/core/service'
import { getPurchasableTimes, quillo, type Reply } from '../../sdk/http'
import { daysBetween } from '../../sdk/http/calendar'
import { M_ERR_NONE } from '../core/define'
import { EVT } from '../core/evt'
import { pause, poll } from '../core/in-time'
import { logger } from '../core/logger'
import { isNetworkReady, serverNow, waitNetworkReady } from '../core/server-time'
import { getService, type Service } from '../core/service-center'
import { AppEmbedModule } from '../ui/app-embed-module'
import { isOwn, type MallOrder, orderOf } from './mall-order'
import { type MallCounterRecord, MallDynData, MallPriceType } from './mall-prototype'
import type {
  MallItemResData,
  PayScenes,
  PurchaseOption,
  PurchaseRequest,
  PurchaseResult,
  RechargeRecord,
} from './mall-types'
import { OrderBook } from './order-book'
import { ParkedOrders } from './parked-orders'

export * from './mall-types'

/**
 * If the server doesn't send the counters (how often the player may still buy each item), the app requests the counters
 * again after this many milliseconds. Each further wait is twice as long.
 */
const FIRST_RETRY = 1000
/** The longest wait between two requests for the counters, in milliseconds. */
const LONGEST_RETRY = 60000

const content = () => getService('AppContentService')

/** Told to a player who orders an item again before the app knows how his earlier order has ended. */
const IN_DOUBT = '上一笔购买仍在确认，请稍后再试'

const refused = (message: string): PurchaseResult => ({ isRecharge: false, success: false, message })
const unpaid = (more: Partial<PurchaseResult>): PurchaseResult => ({ isRecharge: true, success: false, ...more })

const marked = (text: string): string => `[color=#FB6706]${escapeMarkup(text)}[/color]`

/** Sells the mall's items. The player pays from his balance, or with money when he has too little premium coin. */
export class MallService implements Service {
  readonly name = 'MallService'
  private readonly counters = new Map<number, MallDynData>()
  readonly orders = new OrderBook(this)
  private readonly parked = new ParkedOrders(this.orders, (order, data) => this.sold(order, data))
  private recharges: RechargeRecord[] = []
  /** Counts the logins. When a newer login has begun, an older call of `initMallDynData` stops its requests. */
  private logins = 0
  /** False from the login until the server has sent the counters of all items that have a limit. */
  private hasCounters = true

  onUpdate(): void {
    this.flushPendingExchange()
  }

  /**
   * Requests the counters of all items that have a limit, and resolves after the first request. If that request fails,
   * repeats it in the background, and calls `onLate` when the counters have come.
   */
  async initMallDynData(onLate?: () => void): Promise<void> {
    const login = ++this.logins
    this.counters.clear()
    const shelves = content()?.getMallInstances() ?? []
    const ids = shelves
      .flatMap(({ id }) => content()?.getMallPrototypesByInstId(id) ?? [])
      .filter((item) => item.isCounted)
      .map((item) => item.itemId)
    const ask = async () => {
      const isTold = ids.length === 0 || (await this.askCounters(ids))
      if (login === this.logins) this.hasCounters = isTold
      return isTold
    }
    const askAgain = async (wait: number): Promise<void> => {
      await pause(wait)
      // If the player has logged in again meanwhile, stop here, because each login requests the counters itself.
      if (login !== this.logins) return
      if (isNetworkReady() && (await ask())) onLate?.()
      else askAgain(Math.min(wait * 2, LONGEST_RETRY))
    }
    this.hasCounters = false
    if (!(await ask())) askAgain(FIRST_RETRY)
  }

  /**
   * Waits until the counters of all items have come, but at most three seconds. Gives false if the counters are still
   * missing then.
   */
  waitForCounters(): Promise<boolean> {
    return poll(() => this.hasCounters, 15, 200)
  }

  /**
   * Asks the server how often the player may still buy these items (the items' counters). Resolves to false if the
   * request fails.
   */
  async askCounters(ids: number[]): Promise<boolean> {
    const player = quillo.userid
    const askedAt = clock.now()
    // The counters belong to the day of the request, even if the answer comes after midnight.
    const asked = serverNow()
    const { code, data, msg } = await new Promise<Reply>((resolve) =>
      getPurchasableTimes({ id_list: ids.join(',') }, resolve),
    )
    if (player !== quillo.userid) return false
    if (code !== M_ERR_NONE || !Array.isArray(data)) {
      logger.warn('[App-MallService] 商城动态数据获取失败: ', code, msg)
      return false
    }
    // Keep counters that a sale has lowered since the request, because the answer may not contain that sale.
    const isStale = (id: number) => (this.counters.get(id)?.loweredAt ?? 0) > askedAt
    for (const record of data) if (!isStale(record?.mall_item_id)) this.upsertMallDynData(record, asked)
    return true
  }

  /** `asked`: when the record was requested, by the server's clock. The default is the current time. */
  upsertMallDynData(record: MallCounterRecord | null, asked?: number): void {
    const id = record?.mall_item_id
    if (!record || typeof id !== 'number') return
    const known = this.counters.get(id)
    if (known) known.updateFrom(record, asked)
    else this.counters.set(id, MallDynData.fromVo(record, asked))
  }

  getMallDynData(mallId: number): MallDynData | undefined {
    return this.counters.get(mallId)
  }

  /** See `MallPrototype.getPurchasableTimes`. */
  getPurchasableTimes(mallId: number): [canBuy: boolean, left: number, limit: number] {
    const counters = this.counters.get(mallId)
    const template = content()?.getMallPrototypeByItemId(mallId)
    if (template) return template.getPurchasableTimes(counters)
    if (!counters) return [false, 0, 0]
    const { purchasableTimes, purchasableTotalTimes } = counters
    return [true, Math.min(purchasableTimes, purchasableTotalTimes > 0 ? purchasableTotalTimes : Infinity), 0]
  }

  /** How often the player may still buy the item; 0 also for an item without a limit. */
  getPurchasableTimesByMallId(mallId: number): number {
    const [canBuy, left] = this.getPurchasableTimes(mallId)
    return canBuy ? left : 0
  }

  /**
   * A number that gets smaller with each sale of the item. Compared with an earlier result, it shows whether the
   * counters already contain a sale. 0 for an item without a limit, and while the counters are unknown.
   */
  stockOf(mallId: number): number {
    const counters = this.counters.get(mallId)
    const template = content()?.getMallPrototypeByItemId(mallId)
    return counters && template ? template.getPurchasableTimes(counters)[1] + template.getDiscountTimes(counters) : 0
  }

  /** Lowers the counters after a sale, without asking the server. */
  decreaseAllLimitTimes(mallId: number, times = 1): void {
    const counters = this.counters.get(mallId)
    if (!counters) return
    content()?.getMallPrototypeByItemId(mallId)?.renew(counters)
    counters.decreaseAllLimitTimes(times)
    counters.loweredAt = clock.now()
  }

  /** Sets the recharges (premium coin for money) that the player can buy. An empty list is ignored. */
  initRecharges(recharges: RechargeRecord[]): void {
    if (recharges.length > 0) this.recharges = recharges
  }

  getRecharges(): RechargeRecord[] {
    return this.recharges
  }

  /** Buys an item by its id. If the operator's content doesn't list the item, `request` has to name the price. */
  async purchase(request: PurchaseRequest, option?: PurchaseOption, scenes?: PayScenes): Promise<PurchaseResult> {
    const mallPrototype = content()?.getMallPrototypeByItemId(request.mallId ?? 0)
    if (mallPrototype) return this.purchaseMall({ ...request, mallPrototype }, option, scenes)
    return this.costOf(request) > theMyself.getGold() ? this.recharge(request, scenes) : this.exchange(request, option)
  }

  /**
   * Buys an item of the operator's content. If the price is premium coin, the player is asked first whether he agrees.
   */
  async purchaseMall(
    given: PurchaseRequest & Required<Pick<PurchaseRequest, 'mallPrototype'>>,
    option?: PurchaseOption,
    scenes?: PayScenes,
  ): Promise<PurchaseResult> {
    const { mallPrototype: template, exchangeCount = 1 } = given
    const [price, priceType] = template.getPrice(given.priceType)
    const request = { ...given, mallId: template.itemId, price, priceType, exchangeCount }

    const counters = this.counters.get(request.mallId)
    const [canBuy, left, limit] = template.getPurchasableTimes(counters)
    if (!canBuy) return refused('当前不可购买')
    if (limit > 0 && exchangeCount > left) return refused('超出可购买次数')

    const total = this.costOf(request)
    if (total > 0) {
      if (total > theMyself.getGold()) return this.recharge(request, scenes)
      const what = marked(template.displayName)
      const question =
        exchangeCount === 1
          ? `是否使用${marked(`${total}Z币`)}购买${what}？`
          : `是否使用${marked(`${total}Z币`)}购买${exchangeCount}组${what}？`
      if (!(await agrees(question))) return { ...refused('已取消'), declined: true }
    }
    return this.exchange(request, option)
  }

  /** The premium coin that the order takes from the balance. The player gets some items free the first times. */
  costOf({ mallId = 0, priceType, price = 0, exchangeCount = 1 }: PurchaseRequest): number {
    const free = this.counters.get(mallId)?.limitFreeTimes ?? 0
    return priceType === MallPriceType.ZB ? price * Math.max(0, exchangeCount - free) : 0
  }

  /**
   * Lets the player pay money for the premium coin that is missing. After the payment, the server itself sells him the
   * item, but only one piece. If he has ordered more, `watchPayment` must order the others.
   */
  async recharge(request: PurchaseRequest, scenes?: PayScenes): Promise<PurchaseResult> {
    const { mallId = 0, rechargeId, mallPrototype, watchPayment } = request
    if (this.orders.hasCharged(mallId)) return refused(IN_DOUBT)
    const total = this.costOf(request)
    const missing = total - theMyself.getGold()
    const recharge = this.findSuitableRecharge(rechargeId, missing)
    if (!recharge) return unpaid({ message: rechargeId ? `指定的充值项${rechargeId}未找到` : '未找到合适的充值项' })

    const { id, name, zbCount } = recharge
    const amount = Number(recharge.price)
    const question =
      `礼包花费${marked(`${total}Z币`)}，当前还缺少${marked(`${missing}Z币`)}，` +
      `即将花费${marked(`${amount}元`)}购买${marked(`${zbCount}Z币`)}，是否继续?`
    if (zbCount !== total && !(await agrees(question))) return unpaid({ declined: true, message: '已取消' })
    // Check again whether the player may buy the item: an earlier payment may have bought it while the question was
    // open.
    if (mallPrototype?.getPurchasableTimes(this.counters.get(mallId))[0] === false) return refused('当前不可购买')

    const item: PayItem = { recharge_id: id, item_name: name, amount, ...sceneFields(scenes) }
    if (request.aristocrat_scheme_id) item.aristocrat_scheme_id = request.aristocrat_scheme_id
    if (mallId > 0)
      Object.assign(item, {
        mall_auto_exchange: true,
        mall_item_id: mallId,
        auto_exchange_check: true,
        mall_item_name: mallPrototype?.displayName ?? `MallItem${mallId}`,
        mall_item_price: request.price,
      })
    const one = { ...request, exchangeCount: 1 }
    if (watchPayment) return watchPayment(one, recharge, (witness) => pay(item, witness))
    const paid = await pay(item)
    if (paid.success) await this.orders.settle(orderOf(one))
    return paid
  }

  /** Lets the player pay money for premium coin, without buying an item. */
  rechargeZb(
    id: string,
    name: string,
    amount: number,
    scenes?: PayScenes,
    witness?: PayWitness,
  ): Promise<PurchaseResult> {
    return pay({ recharge_id: Number(id), item_name: name, amount, ...sceneFields(scenes) }, witness)
  }

  /**
   * Gives the recharge (premium coin for money) with this `id`. Without an id, gives the smallest recharge that brings
   * at least `needed` premium coin, or the largest recharge if none brings enough.
   */
  findSuitableRecharge(id: number | undefined, needed: number): RechargeRecord | undefined {
    if (id) return this.recharges.find((each) => each.id === id)
    const rising = this.recharges.filter((each) => each.zbCount > 0).sort((a, b) => a.zbCount - b.zbCount)
    return rising.find((each) => each.zbCount >= needed) ?? rising.at(-1)
  }

  /**
   * Orders an item for which the player pays no money: the item is free, or paid from the balance or with a rewarded
   * video. If the app isn't connected to the lobby, the order is parked and sent later.
   */
  async exchange(request: PurchaseRequest, option?: PurchaseOption): Promise<PurchaseResult> {
    const order = orderOf(request, option)
    order.cost = this.costOf(request)
    request.onOrdered?.(order)
    const isReady = (await waitNetworkReady()) && isOwn(order)
    if (request.isForNow && !isReady) return refused('网络不稳定')
    if (!request.isForNow) {
      if (this.parked.hasInDoubt(order) || this.orders.hasCharged(order.mallId)) return refused(IN_DOUBT)
      if (!isReady) {
        this.parked.park(order)
        return { ...refused('网络不稳定，奖励可能延迟到账'), parked: true }
      }
      this.parked.replace(order)
    }
    const reply = await this.orders.send(order)
    if (reply.code !== M_ERR_NONE) {
      mvc.send(EVT.MallExchangeFail, reply)
      return { ...refused(reply.msg), code: reply.code }
    }
    this.sold(order, reply.data)
    return { isRecharge: false, success: true, mallItemResData: reply.data as MallItemResData }
  }

  flushPendingExchange(): Promise<void> {
    return this.parked.flush()
  }

  /**
   * Subtracts this sale from the item's counters (how often the player may still buy the item). If a new day has begun
   * since the order, only the server knows to which day the sale counts, so the counters are requested from the server.
   */
  async countSale({ mallId, exchangeCount, orderedAt, stock }: MallOrder): Promise<void> {
    if (!this.counters.has(mallId)) return
    if (daysBetween(orderedAt, serverNow()) > 0) await this.askCounters([mallId])
    // If `stockOf` is lower than before the sale, the server's counters have come meanwhile and contain the sale.
    else if (this.stockOf(mallId) >= stock) this.decreaseAllLimitTimes(mallId, exchangeCount)
  }

  private sold({ option }: MallOrder, res: unknown): void {
    mvc.send(EVT.MallExchangeSuc, { options: option, res: res as MallItemResData })
  }
}

/** Asks the player a question. Gives false also when another player has logged in before the answer. */
function agrees(question: string): Promise<boolean> {
  const player = quillo.userid
  return new Promise((resolve) =>
    AppEmbedModule.instance.showAlert(question, { buttonMod: 2 }, (_alert, agreed) =>
      resolve(agreed && player === quillo.userid),
    ),
  )
}

const sceneFields = ({ openScenes = '', buyScenes = '', rechargeJumpReason = '主动发起' }: PayScenes = {}) => ({
  open_scenes: openScenes,
  buy_scenes: buyScenes,
  recharge_jump_reason: rechargeJumpReason,
})

/** Opens the SDK's payment window, and resolves when the payment has ended there. */
function pay(item: PayItem, witness?: PayWitness): Promise<PurchaseResult> {
  const sdk = TOVI.Service.instance()
  if (!sdk.bRecharge()) return Promise.resolve(unpaid({ message: '充值不可用' }))
  return new Promise((resolve) =>
    sdk.pay(
      item,
      {
        async success() {
          // Wait for the lobby before the purchase ends, because the lobby tells the app of the new balances.
          await waitNetworkReady()
          resolve({ isRecharge: true, success: true })
        },
        cancel: (message) => resolve(unpaid({ cancelled: true, message })),
        fail: (code, message) => resolve(unpaid({ code, message: message || '支付失败' })),
        handedOver: () => resolve(unpaid({ handedOver: true })),
      },
      witness,
    ),
  )
}
