import { clock } from '../../platform/base/clock'
import { TOVI } from '../../sdk/core/service'
import { getOrderListInfo, mallItem, mallSaleLog, quillo, type Reply } from '../../sdk/http'
import { endingOf } from '../../sdk/http/ending'
import { M_ERR_NONE } from '../core/define'
import { serverNow } from '../core/server-time'
import type { LoggedSale } from './evidence'
import { MallPriceType } from './mall-enums'
import type { PurchaseOption, PurchaseRequest } from './mall-types'

/** What one player has ordered once, and what the app has done about it. Two orders of one thing are two records. */
export interface MallOrder {
  readonly userId: string
  /** 0 for premium coin alone. */
  readonly mallId: number
  readonly exchangeCount: number
  readonly priceType: MallPriceType
  readonly request: PurchaseRequest
  readonly option?: PurchaseOption
  /** By the server's clock. */
  readonly orderedAt: number
  /** Missing where the order is paid from the balance. A second payment is a second order. */
  readonly payment?: Payment
  /** The premium coin that the order takes from the balance. */
  cost: number

  /** From then on the mall could sell it, by the steady clock. */
  since: number
  /** What the counters showed before that; 0 where they can't tell of this sale. */
  stock: number
  /** The order waits until the lobby is back. */
  isParked?: boolean
  /** The pay page has said "paid". */
  isSaidPaid?: boolean
  /** When the app has found out that the goods have come, by the steady clock. */
  cameAt?: number
  /** Is kept when the counters know of the sale. */
  counted?: Promise<void>
}

export interface Payment {
  /** As in the payment list. */
  number: string
  /** The premium coin that it brings. */
  zb: number
}

/** An order of the player in whose name requests are sent now. */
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

/** Rejects an order that can't be written down, before anything is sent. */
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

/** What the mall has sold to the player of late; null when the log can't be read. */
export async function readSalesLog(mallInstId?: number): Promise<LoggedSale[] | null> {
  const { code, data } = await new Promise<Reply>((resolve) =>
    mallSaleLog({ page_index: 1, page_size: 20, days: 7, mall_inst_id: mallInstId }, resolve),
  )
  const { records } = (data ?? {}) as { records?: ({ mall_item_id?: number; sale_time?: string } | null)[] }
  if (code !== M_ERR_NONE || !Array.isArray(records)) return null
  const ahead = serverNow() - clock.now()
  const names = records.map((record) => `${record?.mall_item_id} ${record?.sale_time}`)
  return records.map((record, index) => ({
    // Two may have been sold in the same second.
    id: `${names[index]} ${names.slice(0, index).filter((name) => name === names[index]).length}`,
    mallId: record?.mall_item_id ?? 0,
    soldAt: TOVI.Service.instance().getTime(record?.sale_time ?? '') - ahead,
  }))
}

/** The status of each of the player's payments, by its number; null when the list can't be read. */
export async function readPaymentList(): Promise<Map<string, number> | null> {
  const { code, data } = await new Promise<Reply>((resolve) => getOrderListInfo({ recharge_status: '' }, resolve))
  if (code !== M_ERR_NONE || !Array.isArray(data)) return null
  return new Map(data.map((each) => [String(each?.order_no), Number(each?.recharge_status_enum)]))
}

/** Whether the server may have carried the order out, or still may. */
export const isUncertain = ({ code = 0, msg = '', message = msg }: Partial<Reply> & { message?: string }): boolean =>
  endingOf({ code, msg: message }).end === 'unknown'
