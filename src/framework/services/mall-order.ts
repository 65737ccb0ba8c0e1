import { theMyself } from '../../net/lobby/model/plaza-user'
import { TOVI } from '../../sdk/core/service'
import { getOrderListInfo, mallItem, mallSaleLog, quillo, type Reply } from '../../sdk/http'
import { endingOf } from '../../sdk/http/ending'
import { M_ERR_NONE } from '../core/define'
import { serverNow } from '../core/server-time'
import { MallPriceType } from './mall-enums'
import type { PurchaseOption, PurchaseRequest } from './mall-types'

/** How sure it is that the mall has sold it. What waits for the lobby is only planned. */
export enum OrderState {
  Planned,
  /** A page or a link has opened on which it can be paid. */
  Offered,
  Sent,
  /** The payment says so, or the operator's list. */
  Paid,
  Come,
}

/** What one player has ordered once: two orders of one thing are two records. */
export interface MallOrder {
  userId: string
  /** 0 for premium coin alone. */
  mallId: number
  exchangeCount: number
  priceType: MallPriceType
  request: PurchaseRequest
  option?: PurchaseOption
  /** By the server's clock. */
  orderedAt: number
  sentAt?: number
  state: OrderState
  /** For the lobby, with the failed tries so far, and since when. */
  waiting?: { attempt: number; since: number }
  /** What the counters showed before anything could be sold; 0 where they can't tell of this sale. */
  stock: number
  /** The sales in the log before it was sent, where that is known. */
  earlierSales?: string[]
  /** The number of its payment, and the status that this had before anybody could pay. */
  paymentNo?: string
  unpaidStatus?: number
  /** What is known of it: 'changed' where only the operator knows what its status says now. */
  payment?: 'made' | 'open' | 'changed'
  /** In premium coin, until the balance has fallen by so much: before that, nothing has been sold. */
  cost?: number
  /** The least premium coin that he has had since, as if no other order had cost any. */
  leastZb: number
}

/** An order of the player in whose name requests are sent now. */
export const orderOf = (request: PurchaseRequest, option?: PurchaseOption): MallOrder => ({
  userId: quillo.userid,
  mallId: request.mallId ?? 0,
  exchangeCount: request.exchangeCount ?? 1,
  priceType: request.priceType ?? MallPriceType.Free,
  request,
  option,
  orderedAt: serverNow(),
  state: OrderState.Planned,
  stock: 0,
  leastZb: theMyself.getGold(),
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

export interface Sale {
  /** Its time, and which of those that have the same one. */
  id: string
  time: number
}

/** The item's sales to the player of late, oldest first; null when the log can't be read. */
export async function salesOf({ mallId, request }: MallOrder): Promise<Sale[] | null> {
  const { code, data } = await new Promise<Reply>((resolve) =>
    mallSaleLog({ page_index: 1, page_size: 20, days: 7, mall_inst_id: request.mallInstId }, resolve),
  )
  const { records } = (data ?? {}) as { records?: ({ mall_item_id?: number; sale_time?: string } | null)[] }
  if (code !== M_ERR_NONE || !Array.isArray(records)) return null
  const times = records.filter((record) => record?.mall_item_id === mallId).map((record) => record?.sale_time ?? '')
  const sales = times.map((text, index) => ({
    id: `${text} #${times.slice(0, index).filter((each) => each === text).length}`,
    time: TOVI.Service.instance().getTime(text),
  }))
  return sales.sort((a, b) => a.time - b.time)
}

/** The operator's list of his payments: the status of each, by its number; null when it can't be read. */
export async function payments(): Promise<Map<string, number> | null> {
  const { code, data } = await new Promise<Reply>((resolve) => getOrderListInfo({ recharge_status: '' }, resolve))
  if (code !== M_ERR_NONE || !Array.isArray(data)) return null
  return new Map(data.map((each) => [String(each?.order_no), Number(each?.recharge_status_enum)]))
}

/** Whether the server may have carried the order out, or still may. */
export const isUncertain = ({ code = 0, msg = '', message = msg }: Partial<Reply> & { message?: string }): boolean =>
  endingOf({ code, msg: message }).end === 'unknown'
