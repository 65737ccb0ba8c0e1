import { dayOfMonth, daysBetween, monthStart, weekday, weekStart } from '../../sdk/http/calendar'

/**
 * When the record of the player's daily check-ins starts over. `DAY` and `CIRCULATE_DAY` need a number of days, which
 * the operator sets.
 */
export enum SignPeriodType {
  NONE = 0,
  /** The record starts over every Monday. */
  WEEK = 1,
  MONTH = 2,
  /** The record starts over when the player has checked in on as many days as the operator has set. */
  DAY = 3,
  /** The record starts over after as many days as the operator has set, with or without check-ins. */
  CIRCULATE_DAY = 4,
}

export interface SignRecord {
  /** On how many days the player has checked in. */
  total: number
  /** One flag for each day of the record: 0 for a day without a check-in. */
  flags: number[]
  /** When the player last checked in, in milliseconds; 0 for never. */
  last: number
}

const endings: Record<number, (record: SignRecord, now: number, length: number) => boolean> = {
  [SignPeriodType.WEEK]: ({ last }, now) => last < weekStart(now),
  [SignPeriodType.MONTH]: ({ last }, now) => last < monthStart(now),
  [SignPeriodType.DAY]: ({ total, last }, now, length) => total >= length && daysBetween(last, now) > 0,
  [SignPeriodType.CIRCULATE_DAY]: ({ flags, last }, now, length) => {
    const lastSigned = flags.findLastIndex((flag) => flag !== 0)
    return lastSigned >= 0 && lastSigned + daysBetween(last, now) >= length
  },
}

const NEEDS_LENGTH: SignPeriodType[] = [SignPeriodType.DAY, SignPeriodType.CIRCULATE_DAY]

/** Whether the period in which the player checked in last is over. */
export function isPeriodOver(type: SignPeriodType, length: number, record: SignRecord, now: number): boolean {
  if (record.last <= 0 || (length <= 0 && NEEDS_LENGTH.includes(type))) return false
  return endings[type]?.(record, now, length) ?? false
}

export const isSignedToday = ({ last }: SignRecord, now: number): boolean => last > 0 && daysBetween(last, now) === 0

/** The number of today's check-in in the record: 1 for the first one. */
export const nextSignDay = (record: SignRecord, now: number): number =>
  record.total + (isSignedToday(record, now) ? 0 : 1)

const dayNumbers: Record<number, (record: SignRecord, now: number) => number> = {
  [SignPeriodType.WEEK]: (_, now) => weekday(now),
  [SignPeriodType.MONTH]: (_, now) => dayOfMonth(now),
  [SignPeriodType.DAY]: nextSignDay,
  [SignPeriodType.CIRCULATE_DAY]: ({ flags }) => flags.length || 1,
}

/** Which day of the period today is: 1 for the first day. Without a period, the days are counted from `begin`. */
export const dayOfPeriod = (type: SignPeriodType, begin: number, record: SignRecord, now: number): number =>
  dayNumbers[type]?.(record, now) ?? daysBetween(begin, now) + 1
