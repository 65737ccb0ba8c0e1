import { ask } from '../../framework/core/ask'
import { logger } from '../../framework/core/logger'
import { serverTime } from '../../framework/core/server-time'
import { mySelf } from '../../framework/managers/my-self'
import { claim } from '../../framework/services/claim'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import type { Ending } from '../../sdk/http/ending'
import { getMonthCardAward, getUserMonthCards } from '../../sdk/http/endpoints'
import type { RawCallback } from '../../sdk/http/request'
import { dailyRewardsOf } from '../shared/daily-rewards'
import { serverDate } from '../shared/days'
import { firstRechargeSettings } from './settings'
import { type WeekCard, type WeekCardRecord, weekCardOf } from './week-card'

/** The week card that the first-recharge pack gives on its last day. For the server it is a month card. */
class WeekCards {
  /**
   * The server's last answer, and when the app asked for it. "Today" in the answer means the day on which the app
   * asked.
   */
  private told: { record?: WeekCardRecord; at: number; player: number } | null = null

  get card(): WeekCard | null {
    const { told } = this
    return told?.record && told.player === mySelf.UID ? weekCardOf(told.record, told.at, serverTime) : null
  }

  /** Asks the server for the player's card. Without `force`, an earlier answer is enough. False if no answer comes. */
  async requestMonthCardList(force = false): Promise<boolean> {
    const player = mySelf.UID
    const at = serverTime
    if (!force && this.told?.player === player) return true
    try {
      const records = await ask<WeekCardRecord[] | null>(getUserMonthCards)
      if (mySelf.UID !== player) return false
      const { weekCardId } = firstRechargeSettings()
      this.told = { record: records?.find((each) => each.month_card_id === weekCardId), at, player }
      return true
    } catch (reason) {
      logger.warn('[NewFirstRechargeWeekCard] 查询用户月卡列表失败', reason)
      return false
    }
  }

  /** Claims the card's reward for today. */
  async requestMonthCardReward(monthCardId: number): Promise<Ending<RewardRecord[]>> {
    const { told } = this
    const at = serverTime
    const send = (hear: RawCallback) => getMonthCardAward({ monthCardId }, hear)
    const look = async () => {
      await this.requestMonthCardList(true)
      return (this.card?.isClaimed && this.told?.record) || null
    }
    const ending = await claim(`month card ${monthCardId} ${serverDate()}`, send, look)
    if (ending.end !== 'granted') {
      logger.warn('[NewFirstRechargeWeekCard] 领取月卡奖励失败', ending)
      return ending
    }
    const paid = ending.data as Partial<WeekCardRecord> | null
    if (told?.record && told.player === mySelf.UID)
      this.told = { ...told, record: { ...told.record, ...paid, today_receive_flag: true }, at }
    return { end: 'granted', data: dailyRewardsOf(paid) }
  }
}

export const NewFirstRechargeWeekCardModule = new WeekCards()
