import { ask } from '../../framework/core/ask'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { MallPrototype } from '../../framework/services/mall-prototype'
import { buyMallItem, mallItem } from '../../hall/common/purchase'
import { mallSaleLog } from '../../sdk/http/endpoints'
import { createRedTip } from '../../shell/common/red-tip'

export interface SaleRecord {
  mall_item_id: number
  sale_time?: string
  exchange_status?: number
}

const RED_PACKET_TICKET = 20205
/** With this many tickets or more, the activity's button in the hall has a red dot. */
const MIN_TICKETS_FOR_BADGE = 100

const instanceId = (): number => configMgr.getConfig<number>('global.exchangeMallInstantId') ?? 0

let hasConverted = false

/** The part of the mall that sells prizes for tickets. */
export const ExchangeModule = {
  redTip: createRedTip(),
  /** From where the window was last opened. */
  fromScene: '',

  refreshRedTip(): void {
    this.redTip.showRedPointIf(mySelf.ticket >= MIN_TICKETS_FOR_BADGE)
  },

  getShopData(): MallPrototype[] {
    const entries = getService('AppContentService')?.getMallInstanceItems(instanceId()) ?? []
    return entries.flatMap(({ item_id = 0 }) => mallItem(item_id) ?? [])
  },

  /** Rejects with the server's message if the request fails. */
  async requestRecords(): Promise<SaleRecord[]> {
    const query = { page_index: 1, page_size: 180, days: 50, mall_inst_id: instanceId() }
    const data = await ask<{ records?: SaleRecord[] } | undefined>((hear) => mallSaleLog(query, hear))
    return data?.records ?? []
  },

  /**
   * Exchanges all red-packet tickets (红包券) of the player for the mall item that the operator has configured, without
   * telling him. Does so only once in a run of the app.
   */
  silentConvert(): void {
    if (hasConverted) return
    const mallId = configMgr.getConfig<number>('global.ticketExchangeMallId') ?? 0
    const item = mallItem(mallId)
    if (!item) {
      logger.warn(`[Exchange] 静默兑换跳过：${mallId ? `商城项 ${mallId} 不存在` : 'ticketExchangeMallId 未配置'}`)
      return
    }
    const exchangeCount = mySelf.getItemNum(RED_PACKET_TICKET)
    if (exchangeCount <= 0) return
    hasConverted = true
    const openScenes = this.fromScene || '奖券兑换'
    buyMallItem({
      mallId,
      exchangeCount,
      priceType: item.priceType,
      syncPkgFlag: true,
      silent: true,
      scenes: { openScenes, rechargeJumpReason: '主动发起', buyScenes: '奖券兑换-静默兑换红包券' },
    })
  },
}
