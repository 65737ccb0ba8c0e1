import { cardTime, type MonthCard, startOfToday } from '../../framework/managers/month-card-mgr'

const DAY = 86400
const TERM = 7

export interface WeekCardRecord extends MonthCard {
  today_receive_flag?: boolean
}

export interface WeekCard {
  id: number
  /** The day of the card, from 1 to 7, whose reward is shown today. */
  day: number
  dailyCount: number
  isClaimed: boolean
  /** Whether today's reward can be claimed. */
  isDue: boolean
}

/** The card's state now, according to what the server said at `toldAt`. Times are in seconds. */
export function weekCardOf(record: WeekCardRecord, toldAt: number, now: number): WeekCard {
  const today = startOfToday(now)
  const expire = cardTime(record.expire_time)
  // `today_receive_flag` is about the day on which the server was asked, so it holds only until midnight.
  const isClaimed = !!record.today_receive_flag && toldAt >= today
  const passed = expire > now ? TERM - Math.floor((expire - today) / DAY) : 1
  const [reward] = record.givepkg?.givepkg_items ?? []
  return {
    id: record.month_card_id,
    day: Math.min(Math.max(passed + (isClaimed ? 0 : 1), 1), TERM),
    dailyCount: reward?.give_item_param1 ?? reward?.give_item_count ?? reward?.give_count ?? 0,
    isClaimed,
    isDue: expire > now && cardTime(record.last_return_time) <= today && !isClaimed,
  }
}
