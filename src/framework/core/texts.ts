import { randomInt } from '../../platform/base/random'
import { laterSingletons } from './later-singletons'
import { logger } from './logger'

interface ShareEntry {
  title?: string[]
  image?: string
}

const UNITS: [divisor: number, unit: string][] = [
  [1e8, '亿'],
  [1e4, '万'],
]

/**
 * Writes an amount in 万 or 亿. Decimals are cut off and not rounded, so that the text never shows more than the player
 * has.
 */
function money(value: number | string, decimalsFor: (whole: string) => number): string {
  const amount = Number(value)
  if (!Number.isFinite(amount)) {
    logger.warn('[Utils] 金额无效:', value)
    return '0'
  }
  const size = Math.abs(amount)
  const [divisor, unit] = UNITS.find(([least]) => size >= least) ?? [1, '']
  if (!unit) return String(amount || 0)

  const sign = amount < 0 ? '-' : ''
  const whole = String(Math.floor(size / divisor))
  const rest = size % divisor
  const decimals = rest < 1e-8 ? 0 : decimalsFor(whole)
  if (decimals === 0) return sign + whole + unit
  // A fraction such as 0.29 may be stored as slightly less and would be cut to 0.28. The 1e-9 prevents that.
  const cut = Math.min(Math.floor((rest / divisor) * 10 ** decimals + 1e-9), 10 ** decimals - 1)
  return `${sign}${whole}.${String(cut).padStart(decimals, '0')}${unit}`
}

/** Writes an amount such as "1.23万": with two decimals, or none for a whole number of 万 or 亿. */
export const formatMoney = (value: number | string): string => money(value, () => 2)

/** Like `formatMoney`, but with fewer decimals where there would be more than four digits: "123.4万". */
export const formatMoneyShort = (value: number | string): string =>
  money(value, (whole) => Math.min(2, Math.max(0, 4 - whole.length)))

/** Fills in a pattern such as "yyyy-mm-dd hh:ii:ss": "m" is the month and "i" the minute. */
export function formatDate(date: Date, pattern: string): string {
  const parts: [letters: RegExp, value: number][] = [
    [/m+/, date.getMonth() + 1],
    [/d+/, date.getDate()],
    [/h+/, date.getHours()],
    [/i+/, date.getMinutes()],
    [/s+/, date.getSeconds()],
    [/q+/, Math.ceil((date.getMonth() + 1) / 3)],
    [/S/, date.getMilliseconds()],
  ]
  const dated = pattern.replace(/y+/, (letters) => String(date.getFullYear()).slice(-letters.length))
  return parts.reduce(
    (text, [letters, value]) =>
      text.replace(letters, (found) => String(value).padStart(Math.min(found.length, 2), '0')),
    dated,
  )
}

export const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** Splits `total` seconds into days, hours, minutes and seconds. `allHours` is the whole duration in hours. */
export function durationOf(total: number) {
  const allHours = Math.floor(total / 3600)
  const [minutes, seconds] = [Math.floor(total / 60) % 60, Math.floor(total) % 60]
  return { days: Math.floor(allHours / 24), hours: allHours % 24, allHours, minutes, seconds }
}

const pick = <T>(list: readonly T[] | undefined): T | undefined => list?.[randomInt(list.length)]

/** A random title and picture for sharing, from the configuration "share". `kind` is the occasion, such as "team". */
export function randomShare(kind: string): { title: string; image: string } {
  const share = pick(laterSingletons.configMgr.getConfig<Record<string, ShareEntry[]>>('share')?.[kind])
  return { title: pick(share?.title) ?? '', image: share?.image ?? '' }
}
