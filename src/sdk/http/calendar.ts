/**
 * The operator's calendar. His servers write times without a zone and begin each day at midnight in China, wherever
 * the player's device is. All times are milliseconds.
 */
export const HOUR = 3600000
export const DAY = 24 * HOUR

/** There is no summer time. */
const OFFSET = 8 * HOUR

/** Its fields for UTC are what the operator's clocks show. */
const onTheWall = (time: number) => new Date(time + OFFSET)

/** Midnight of the day, so many days later. */
export const dayStart = (time: number, later = 0): number => (Math.floor((time + OFFSET) / DAY) + later) * DAY - OFFSET

export const daysBetween = (from: number, to: number): number => (dayStart(to) - dayStart(from)) / DAY

export const hourOf = (time: number): number => onTheWall(time).getUTCHours()

/** Monday 1 to Sunday 7. */
export const weekday = (time: number): number => onTheWall(time).getUTCDay() || 7

export const weekStart = (time: number): number => dayStart(time, 1 - weekday(time))

export const dayOfMonth = (time: number): number => onTheWall(time).getUTCDate()

export const monthStart = (time: number): number => dayStart(time, 1 - dayOfMonth(time))

/** As in "2026-01-31 08:05:00". */
export const dateText = (time: number): string => onTheWall(time).toISOString().slice(0, 19).replace('T', ' ')

/** As in "2026-01-05". */
export const dayText = (time: number): string => dateText(time).slice(0, 10)

/** As in "2026-1-5". */
export const shortDate = (time: number): string => dayText(time).replaceAll('-0', '-')

const WITHOUT_ZONE = /^(\d{4})[-/](\d+)[-/](\d+)(?:[ T](\d+):(\d+)(?::([\d.]+))?)?$/

/** Reads a time of the servers; one that names a zone keeps it. NaN for a text that is no time. */
export function timeOf(text: string): number {
  const [, year, month, day, hour = 0, minute = 0, second = 0] = WITHOUT_ZONE.exec(text) ?? []
  if (!year) return Date.parse(text)
  return (
    Date.UTC(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute)) +
    Number(second) * 1000 -
    OFFSET
  )
}
