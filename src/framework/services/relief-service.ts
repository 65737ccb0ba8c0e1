import { mvc } from '../../net/core/mvc'
import { getRelief, quillo, type Reply, requesttRelief } from '../../sdk/http'
import { daysBetween } from '../../sdk/http/calendar'
import { M_ERR_NONE, ObjectUtils } from '../core/define'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'
import type { Service } from '../core/service-center'
import { claim } from './claim'
import type { GrantedItem } from './give-items'

/** Sent on the bus when the server has sent new data about the relief (free coins for a player who has hardly any). */
export const RELIEF_CHANGED = 'relief_changed'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof RELIEF_CHANGED, undefined> {}
}

/** The relief: coins that a player can claim when he has hardly any left. */
export interface ReliefInfo {
  adsRewardCount: number
  /** How often the player can claim the relief per day. */
  totalCount: number
  /** How often the player can still claim the relief today. */
  currentCount: number
  /** The coins that one claim gives. */
  reliefCount: number
  /** A player with more coins than this can't claim the relief. */
  reliefLimit: number
}

type Terms = [schemeId: number, ruleId: number, aristocratSchemeId: number, adId?: string]

interface ReliefData {
  last_times?: number
  daily_relieve_times?: number
  today_relieve_times?: number
  givepkg?: { givepkg_items?: GrantedItem[] }
  assets_relief_cond?: number
}

const NOTHING: ReliefInfo = { adsRewardCount: 0, totalCount: 0, currentCount: 0, reliefCount: 0, reliefLimit: 0 }

export class ReliefService implements Service {
  readonly name = 'ReliefService'
  private info: ReliefInfo | null = null
  private toldAt = 0

  constructor() {
    mvc.on(EVT.LoginOut, () => (this.info = null), this)
  }

  /**
   * The server's last answer about the relief (free coins); null before the first answer. If the answer is from an
   * earlier day, `currentCount` is set to the full number of claims per day.
   */
  getReliefInfo(): ReliefInfo | null {
    const { info } = this
    const isOld = daysBetween(this.toldAt, serverNow()) > 0
    return info && isOld ? { ...info, currentCount: info.totalCount } : info
  }

  /**
   * Asks the server how often the player can still claim the relief (free coins). If that fails, the old data stays.
   */
  async initReliefInfo(...terms: Terms): Promise<void> {
    const player = quillo.userid
    const reply = await new Promise<Reply>((resolve) => requesttRelief(fieldsOf(terms), resolve))
    if (player === quillo.userid) this.take(reply)
  }

  /**
   * Claims the relief (free coins) and gives the server's reply. Rejects with the `Ending` if the claim was refused, or
   * if nobody knows whether it was granted.
   */
  async getReliefRewards(...terms: Terms): Promise<Reply> {
    const player = quillo.userid
    const left = this.getReliefInfo()?.currentCount ?? 0
    const look = async () => {
      await this.initReliefInfo(...terms)
      return (this.getReliefInfo()?.currentCount ?? left) < left ? {} : null
    }
    const ending = await claim('relief', (hear) => getRelief(fieldsOf(terms), hear), look)
    if (ending.end !== 'granted') throw ending
    const reply = { code: M_ERR_NONE, msg: '', data: ending.data }
    if (player !== quillo.userid) throw reply
    // An answer without data doesn't say how often the player can still claim the relief.
    if (!this.take(reply)) await this.initReliefInfo(...terms)
    return reply
  }

  private take({ code, msg, data }: Reply): boolean {
    if (code !== M_ERR_NONE || !ObjectUtils.isPlainObject(data)) {
      logger.warn('[App-ReliefService] 救济金数据返回为空或失败: ', code, msg)
      return false
    }
    const relief: ReliefData = data
    const before = this.getReliefInfo() ?? NOTHING
    const { daily_relieve_times: daily = before.totalCount } = relief
    const { today_relieve_times: today = daily - before.currentCount } = relief
    this.toldAt = serverNow()
    this.info = {
      adsRewardCount: relief.last_times ?? 0,
      totalCount: daily,
      currentCount: daily - today,
      reliefCount: relief.givepkg?.givepkg_items?.[0]?.give_item_param1 ?? before.reliefCount,
      reliefLimit: relief.assets_relief_cond ?? before.reliefLimit,
    }
    mvc.send(RELIEF_CHANGED)
    return true
  }
}

const fieldsOf = ([schemeId, ruleId, aristocratSchemeId, adId]: Terms) => ({
  relief_scheme_id: schemeId,
  relief_rule_id: ruleId,
  aristocrat_scheme_id: aristocratSchemeId,
  third_ad_id: adId,
})
