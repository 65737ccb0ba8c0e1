import { poll } from '../../framework/core/in-time'
import { logger } from '../../framework/core/logger'
import { serverTime } from '../../framework/core/server-time'
import { type CardState, cardState, monthCardMgr } from '../../framework/managers/month-card-mgr'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { createRedTip } from '../../shell/common/red-tip'
import { Trace } from '../../shell/report/trace'
import { dailyRewardsOf } from '../shared/daily-rewards'
import { type Card, newCards, oldCards } from './cards'

export const NEW_CARDS = 'MonthCard'
export const OLD_CARDS = 'LimitTimeAristocrat'

const CARD_READY_MAX_RETRY = 5
const CARD_READY_INTERVAL_MS = 600

export const recordOf = (card: Card) => monthCardMgr.getUserMonthCardInfo(card.monthCardId)
export const stateOf = (card: Card): CardState => cardState(recordOf(card), serverTime)
export const daysLeft = (card: Card): number => monthCardMgr.getMonthCardLeftDays(card.monthCardId)
export const isHeld = (card: Card): boolean => stateOf(card) !== 'none'
export const isClaimable = (card: Card): boolean => monthCardMgr.isCanGetMonthCardReward(card.monthCardId)

/** The player's old and new month cards. Their buttons in the hall share one red dot. */
export const MonthCardModule = {
  redTip: createRedTip(),

  refreshRedTip(): void {
    this.redTip.showRedPointIf([...newCards(), ...oldCards()].some(isClaimable))
  },

  /** Asks the server for the player's cards. If that fails, the last list stays. */
  async requestMonthCardList(): Promise<void> {
    await monthCardMgr.requestUserMonthCards().catch((reason) => logger.warn('[MonthCard] 刷新持卡数据失败', reason))
  },

  /** Waits until the server lists a card that was just bought. False if that takes too long. */
  async waitCardReady(card: Card): Promise<boolean> {
    const isReady = async () => {
      await this.requestMonthCardList()
      return daysLeft(card) > 0
    }
    return poll(isReady, CARD_READY_MAX_RETRY, CARD_READY_INTERVAL_MS)
  },

  /** Claims today's reward of a card. Rejects with the server's message. */
  async requestMonthCardReward({ monthCardId }: Card): Promise<RewardRecord[]> {
    const records = await monthCardMgr.requestMonthCardReward(monthCardId)
    const record = records.find((each) => each.month_card_id === monthCardId) ?? null
    Trace.logReceiveMonthlycardReward(record?.returned_times ?? 0, monthCardId)
    return dailyRewardsOf(record)
  },
}
