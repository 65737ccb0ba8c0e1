import { clock } from '../../platform/base/clock'
import { DAY, dayText, timeOf, weekday } from '../../sdk/http/calendar'
import { dataStorage } from '../core/service-center'
import { twoDigits } from '../core/texts'
import type { PopupCondition } from './popup-tree-evaluator'

interface Showings {
  count: number
  popupHistory: { popupName: string; timestamp: number }[]
}

/** How often and when a popup was shown to the player. Kept on the device. */
interface PopupRecord {
  currentDaily: Showings & { date: string }
  currentWeekly: Showings & { week: string }
  lastPopupTimestamp: number
  total: number
}

const NONE: Showings = { count: 0, popupHistory: [] }

/** The name of the week that contains `now`, such as "2026-W05". Weeks begin on Saturdays and on 1 January. */
export function weekKey(now: number): string {
  const year = dayText(now).slice(0, 4)
  const newYear = timeOf(`${year}-01-01`)
  const week = Math.ceil(((now - newYear) / DAY + (weekday(newYear) % 7) + 1) / 7)
  return `${year}-W${twoDigits(week)}`
}

const recordKey = (scene: string, popup: string): string => `PopService_${scene}_${popup}_records`

const read = (scene: string, popup: string): PopupRecord | null =>
  dataStorage()?.get<PopupRecord>(recordKey(scene, popup)) ?? null

/** Whether `limits` allow that the popup is shown once more. A popup that was never shown is always allowed. */
export function isWithinLimits(scene: string, popup: string, limits: PopupCondition): boolean {
  const record = read(scene, popup.toLowerCase()) ?? read(scene, popup)
  if (!record) return true
  const now = clock.date()
  const { currentDaily: day, currentWeekly: week, lastPopupTimestamp: last } = record
  const { dailyTimes = Infinity, weeklyTimes = Infinity, intervalTime = 0 } = limits
  return (
    !(day.date === dayText(now) && day.count >= dailyTimes) &&
    !(week.week === weekKey(now) && week.count >= weeklyTimes) &&
    !(last > 0 && now - last < intervalTime * 1000)
  )
}

export function recordShowing(scene: string, popup: string): void {
  const now = clock.date()
  const [date, week] = [dayText(now), weekKey(now)]
  const record = read(scene, popup)
  const oneMore = ({ count, popupHistory }: Showings): Showings => ({
    count: count + 1,
    popupHistory: [...popupHistory, { popupName: popup, timestamp: now }],
  })
  const next: PopupRecord = {
    currentDaily: { date, ...oneMore(record?.currentDaily.date === date ? record.currentDaily : NONE) },
    currentWeekly: { week, ...oneMore(record?.currentWeekly.week === week ? record.currentWeekly : NONE) },
    lastPopupTimestamp: now,
    total: (record?.total ?? 0) + 1,
  }
  dataStorage()?.set(recordKey(scene, popup), next)
}
