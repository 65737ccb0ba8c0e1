import { apiErrorCode, mallItem, quillo, type Reply } from '../../sdk/http'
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

/** Failed on the way, timed out, or no answer of the API. */
const WITHOUT_ANSWER = [2, 3, 4, apiErrorCode.RequestFailed]

/** Whether the server may have carried the order out, or still may. */
export const isUncertain = ({ code = 0 }: { code?: number }): boolean => WITHOUT_ANSWER.includes(code)
