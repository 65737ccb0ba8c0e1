import { late } from '../../framework/core/late'
import { logger } from '../../framework/core/logger'
import { randomInt } from '../../platform/base/random'
import { PlayMode } from './global-def'

interface Share {
  image: string
  title: string[]
}

const UNITS: [divisor: number, unit: string][] = [
  [1e8, '亿'],
  [1e4, '万'],
]

const pick = <T>(list: readonly T[] | undefined): T | undefined => list?.[randomInt(list.length)]

/** An amount in 万 or 亿. Decimals are cut off, never rounded: nobody has more than is shown. */
function money(value: number | string, decimalsFor: (whole: string) => number): string {
  const amount = Number(value)
  if (!Number.isFinite(amount)) {
    logger.warn('[Utils] 金额无效: ', value)
    return '0'
  }
  const size = Math.abs(amount)
  const [divisor, unit] = UNITS.find(([divisor]) => size >= divisor) ?? [1, '']
  if (!unit) return String(amount || 0)

  const whole = String(Math.floor(size / divisor))
  const rest = size % divisor
  const decimals = rest < 1e-8 ? 0 : decimalsFor(whole)
  // A fraction such as 0.29 may lie a hair below itself.
  const cut = Math.floor((rest / divisor) * 10 ** decimals + 1e-9)
  const fraction = decimals > 0 ? `.${String(cut).padStart(decimals, '0')}` : ''
  return (amount < 0 ? '-' : '') + whole + fraction + unit
}

export const Utils = {
  /** With two decimals, unless it is an exact number of units. */
  formatMoney: (value: number | string): string => money(value, () => 2),

  /** With four digits at most. */
  formatMoneyShort: (value: number | string): string =>
    money(value, (whole) => Math.min(2, Math.max(0, 4 - whole.length))),

  playModeName(mode: PlayMode): string {
    if (mode === PlayMode.TuantuanZhuan) return '团团转'
    return mode === PlayMode.BuXiPai ? '不洗牌' : '经典'
  },

  /** Fills in a pattern such as "yyyy-mm-dd hh:ii:ss": "m" is the month and "i" the minute. */
  formatDate(date: Date, pattern: string): string {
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
  },

  /** A picture and a text to share with, out of those configured for the occasion. */
  randomShare(kind: string): { title: string; image: string } {
    const share = pick(late.configMgr.getConfig<Record<string, Share[]>>('share')?.[kind])
    return { title: pick(share?.title) ?? '', image: share?.image ?? '' }
  },
}
