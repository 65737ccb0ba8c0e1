import { mallItem, mallSaleLog, quillo, type Reply } from '../../sdk/http'
import { endingOf } from '../../sdk/http/ending'
import { M_ERR_NONE } from '../core/define'
import { MallPriceType } from './mall-enums'
import type { PurchaseRequest } from './mall-types'

/** What the server is asked to sell, and to whom. */
export interface MallOrder
  extends Pick<
    PurchaseRequest,
    'syncPkgFlag' | 'fastUseFlag' | 'mallInstId' | 'thirdAdId' | 'thirdAdPlatform' | 'lotteryId'
  > {
  userId: string
  mallId: number
  exchangeCount: number
  priceType: MallPriceType
  aristocratSchemeId?: number
}

/** An order of the player in whose name requests are sent now. */
export const orderOf = (request: PurchaseRequest): MallOrder => ({
  userId: quillo.userid,
  mallId: request.mallId ?? 0,
  exchangeCount: request.exchangeCount ?? 1,
  priceType: request.priceType ?? MallPriceType.Free,
  syncPkgFlag: request.syncPkgFlag,
  fastUseFlag: request.fastUseFlag,
  mallInstId: request.mallInstId,
  thirdAdId: request.thirdAdId,
  thirdAdPlatform: request.thirdAdPlatform,
  lotteryId: request.lotteryId,
  aristocratSchemeId: request.aristocrat_scheme_id,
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
export async function sendOrder(order: MallOrder): Promise<Reply> {
  const priceType = priceTypeNames.get(order.priceType)
  if (!priceType) throw new Error(`Unsupported MallPriceType: ${order.priceType}`)
  const params = {
    mall_inst_id: order.mallInstId,
    mall_item_id: order.mallId,
    price_type: priceType,
    exchange_count: order.exchangeCount,
    sync_pkg_flag: order.syncPkgFlag,
    third_ad_id: order.thirdAdId,
    third_ad_platform: order.thirdAdPlatform,
    aristocrat_scheme_id: order.aristocratSchemeId,
    fast_use_flag: order.fastUseFlag,
    lottery_id: order.lotteryId ? String(order.lotteryId) : undefined,
  }
  return new Promise((resolve) => mallItem(params, resolve))
}

/** When the item was sold to the player of late; null when the log can't be read. */
export async function salesOf({
  mallId,
  mallInstId,
}: Pick<MallOrder, 'mallId' | 'mallInstId'>): Promise<string[] | null> {
  const { code, data } = await new Promise<Reply>((resolve) =>
    mallSaleLog({ page_index: 1, page_size: 20, days: 7, mall_inst_id: mallInstId }, resolve),
  )
  const { records } = (data ?? {}) as { records?: ({ mall_item_id?: number; sale_time?: string } | null)[] }
  if (code !== M_ERR_NONE || !Array.isArray(records)) return null
  return records.filter((record) => record?.mall_item_id === mallId).map((record) => record?.sale_time ?? '')
}

/** Whether the server may have carried the order out, or still may. */
export const isUncertain = ({ code = 0, msg = '', message = msg }: Partial<Reply> & { message?: string }): boolean =>
  endingOf({ code, msg: message }).end === 'unknown'
