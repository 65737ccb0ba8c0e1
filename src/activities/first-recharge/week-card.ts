import { cardTime, type MonthCard, startOfToday } from '../../framework/managers/month-card-mgr'

const DAY = 86400
const TERM = 7

export interface WeekCardRecord extends MonthCard {
  today_receive_flag?: boolean
}

export interface WeekCard {
  id: number
  /** Which of its days it pays today. */
  day: number
  dailyCount: number
  isClaimed: boolean
  /** Today's payment waits. */
  isDue: boolean
}

/** The card as it stands now, by what the server told then. Times are seconds. */
export function weekCardOf(record: WeekCardRecord, toldAt: number, now: number): WeekCard {
  const today = startOfToday(now)
  const expire = cardTime(record.expire_time)
  // The server's "today" ends at midnight.
  const isClaimed = !!record.today_receive_flag && toldAt >= today
  const passed = expire > now ? TERM - Math.floor((expire - today) / DAY) : 1
  const [payment] = record.givepkg?.givepkg_items ?? []
  return {
    id: record.month_card_id,
    day: Math.min(Math.max(passed + (isClaimed ? 0 : 1), 1), TERM),
    dailyCount: payment?.give_item_param1 ?? payment?.give_item_count ?? payment?.give_count ?? 0,
    isClaimed,
    isDue: expire > now && cardTime(record.last_return_time) <= today && !isClaimed,
  }
}
