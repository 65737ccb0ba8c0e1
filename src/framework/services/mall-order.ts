import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { getOrderListInfo, mallItem, mallSaleLog, quillo, type Reply } from '../../sdk/http'
import { endingOf } from '../../sdk/http/ending'
import { type PaymentStatus, paymentStatus } from '../../sdk/pay/payment-status'
import { M_ERR_NONE } from '../core/define'
import { serverNow } from '../core/server-time'
import type { LoggedSale } from './evidence'
import { MallPriceType } from './mall-enums'
import type { PurchaseOption, PurchaseRequest } from './mall-types'

/**
 * One order of one player, and what the app has done about it. When a player orders the same item twice, these are two
 * orders. Times are milliseconds of `clock`, unless said otherwise.
 */
export interface MallOrder {
  readonly userId: string
  /** The id of the item; 0 when the player buys only premium coin. */
  readonly mallId: number
  readonly exchangeCount: number
  readonly priceType: MallPriceType
  readonly request: PurchaseRequest
  readonly option?: PurchaseOption
  /**
   * When the player ordered, in milliseconds of the server's clock. The app checks whether midnight has passed since
   * then, because prices and counters change every day.
   */
  readonly orderedAt: number
  /** Missing when the order is paid from the balance. Each payment has an order of its own. */
  readonly payment?: Payment
  /** The premium coin that the order takes from the balance; 0 for an order with a payment or in another currency. */
  cost: number

  /** The earliest time at which the mall can have carried out the order. */
  since: number
  /** When an order from the balance was last sent; undefined before that. */
  sentAt?: number
  /**
   * The result of `MallService.stockOf` before the sale; 0 for an item without a limit. If `stockOf` later gives a
   * smaller number, the item's counters already contain this sale.
   */
  stock: number
  /**
   * Whether the order waits in `ParkedOrders` until the app is connected to the lobby again, or had to wait there
   * before it was sent.
   */
  isParked?: boolean
  /** When the pay page or the channel's SDK reported that the player has paid; undefined without such a report. */
  reportedAt?: number
  /** When the app has found out that the goods have come; undefined until then. */
  cameAt?: number
  /** Resolves when the item's counters (how often the player may still buy the item) contain this sale. */
  counted?: Promise<void>
}

export interface Payment {
  /** The payment's number in the payment list. */
  number: string
  /** The premium coin that the payment brings. */
  zb: number
}

/** Makes an order of the player who is logged in. */
export const orderOf = (request: PurchaseRequest, option?: PurchaseOption, payment?: Payment): MallOrder => ({
  userId: quillo.userid,
  mallId: request.mallId ?? 0,
  exchangeCount: request.exchangeCount ?? 1,
  priceType: request.priceType ?? MallPriceType.Free,
  request,
  option,
  orderedAt: serverNow(),
  payment,
  cost: 0,
  since: clock.now(),
  stock: 0,
})

/** Whether the order belongs to the player who is logged in. */
export const isOwn = (order: MallOrder): boolean => order.userId === quillo.userid

const priceTypeNames = new Map([
  [MallPriceType.Free, 'free'],
  [MallPriceType.ZB, 'gold'],
  [MallPriceType.Wealth, 'wealth'],
  [MallPriceType.Hpbean, 'happyBeans'],
  [MallPriceType.Ticket, 'ticket'],
  [MallPriceType.Item, 'item'],
  [MallPriceType.Advise, 'advise'],
])

/** Sends an order that is paid from the balance. Rejects without sending anything if the price type is unknown. */
export async function sendOrder({ mallId, exchangeCount, priceType, request }: MallOrder): Promise<Reply> {
  const price_type = priceTypeNames.get(priceType)
  if (!price_type) throw new Error(`Unsupported MallPriceType: ${priceType}`)
  const params = {
    mall_inst_id: request.mallInstId,
    mall_item_id: mallId,
    price_type,
    exchange_count: exchangeCount,
    sync_pkg_flag: request.syncPkgFlag,
    third_ad_id: request.thirdAdId,
    third_ad_platform: request.thirdAdPlatform,
    aristocrat_scheme_id: request.aristocrat_scheme_id,
    fast_use_flag: request.fastUseFlag,
    lottery_id: request.lotteryId ? String(request.lotteryId) : undefined,
  }
  return new Promise((resolve) => mallItem(params, resolve))
}

/** The latest sales to the player, 20 at most and none older than a week; null when the log can't be read. */
export async function readSalesLog(mallInstId?: number): Promise<LoggedSale[] | null> {
  const { code, data } = await new Promise<Reply>((resolve) =>
    mallSaleLog({ page_index: 1, page_size: 20, days: 7, mall_inst_id: mallInstId }, resolve),
  )
  const { records } = (data ?? {}) as { records?: ({ mall_item_id?: number; sale_time?: string } | null)[] }
  if (code !== M_ERR_NONE || !Array.isArray(records)) return null
  // The server's clock is this many milliseconds ahead of `clock`.
  const ahead = serverNow() - clock.now()
  const names = records.map((record) => `${record?.mall_item_id} ${record?.sale_time}`)
  return records.map((record, index) => ({
    // The log has no ids, so make one from the item and the time. A number tells apart two sales of one item in the
    // same second.
    id: `${names[index]} ${names.slice(0, index).filter((name) => name === names[index]).length}`,
    mallId: record?.mall_item_id ?? 0,
    soldAt: TOVI.Service.instance().getTime(record?.sale_time ?? '') - ahead,
  }))
}

/**
 * The status of each of the player's payments. The keys are the numbers of the payments. Null when the list can't be
 * read.
 */
export async function readPaymentList(): Promise<Map<string, PaymentStatus> | null> {
  const { code, data } = await new Promise<Reply>((resolve) => getOrderListInfo({ recharge_status: '' }, resolve))
  if (code !== M_ERR_NONE || !Array.isArray(data)) return null
  return new Map(data.map((each) => [String(each?.order_no), paymentStatus(each?.recharge_status_enum)]))
}

/**
 * Whether the answer leaves unclear what becomes of the order: the server may have carried it out, or may still do so.
 */
export const isUncertain = ({ code = 0, msg = '', message = msg }: Partial<Reply> & { message?: string }): boolean =>
  endingOf({ code, msg: message }).end === 'unknown'
