/**
 * Dates and times in the operator's time zone, which is China's (UTC+8). The operator's servers write times without a
 * zone, and each day begins at midnight in China, whatever the time zone of the player's device. All times are
 * milliseconds.
 */
export const HOUR = 3600000
export const DAY = 24 * HOUR

/** Milliseconds by which the operator's clocks are ahead of UTC, all year round. */
const OFFSET = 8 * HOUR

/** Gives a `Date` that is shifted by `OFFSET`. Its UTC methods then return the time in the operator's zone. */
const operatorDate = (time: number) => new Date(time + OFFSET)

/**
 * The time at which the day of `time` begins. With `later`, the beginning of the day that is `later` days after that
 * day.
 */
export const dayStart = (time: number, later = 0): number => (Math.floor((time + OFFSET) / DAY) + later) * DAY - OFFSET

export const daysBetween = (from: number, to: number): number => (dayStart(to) - dayStart(from)) / DAY

export const hourOf = (time: number): number => operatorDate(time).getUTCHours()

/** Monday 1 to Sunday 7. */
export const weekday = (time: number): number => operatorDate(time).getUTCDay() || 7

export const weekStart = (time: number): number => dayStart(time, 1 - weekday(time))

export const dayOfMonth = (time: number): number => operatorDate(time).getUTCDate()

export const monthStart = (time: number): number => dayStart(time, 1 - dayOfMonth(time))

/** The date and time, as in "2026-01-31 08:05:00". */
export const dateText = (time: number): string => operatorDate(time).toISOString().slice(0, 19).replace('T', ' ')

/** The date, as in "2026-01-05". */
export const dayText = (time: number): string => dateText(time).slice(0, 10)

/** The date without leading zeros, as in "2026-1-5". */
export const shortDate = (time: number): string => dayText(time).replaceAll('-0', '-')

const WITHOUT_ZONE = /^(\d{4})[-/](\d+)[-/](\d+)(?:[ T](\d+):(\d+)(?::([\d.]+))?)?$/

/**
 * Converts a date and time that a server has written to milliseconds. A text without a time zone is in the operator's
 * zone (UTC+8). Gives NaN if the text is no time.
 */
export function timeOf(text: string): number {
  const [, year, month, day, hour = 0, minute = 0, second = 0] = WITHOUT_ZONE.exec(text) ?? []
  if (!year) return Date.parse(text)
  return (
    Date.UTC(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute)) +
    Number(second) * 1000 -
    OFFSET
  )
}
