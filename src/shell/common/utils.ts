import { isChannelAllowed } from '../../framework/core/define'
import { late } from '../../framework/core/late'
import { logger } from '../../framework/core/logger'
import { ConditionUtils } from '../../framework/services/condition-utils'
import { randomInt } from '../../platform/base/random'
import { TOVI } from '../../sdk/core/service'
import { createReward, getRewardIconImg, givepkgToRewards, mGivePkgToRewards, questGiveItemToRewards } from './rewards'

export { type GiftEntry, ICON_AWDTICKET, ICON_HPBEAN, ICON_WEALTH, ICON_ZB, type MallGiveItem } from './rewards'

interface ShareEntry {
  title?: string[]
  image?: string
}

const UNITS: [divisor: number, unit: string][] = [
  [1e8, '亿'],
  [1e4, '万'],
]

/** In 万 or 亿. Decimals are cut off, never rounded: nobody has more than is shown. */
function money(name: string, value: number | string, decimalsFor: (whole: string) => number): string {
  const amount = Number(value)
  if (!Number.isFinite(amount)) {
    logger.warn(`[Utils] ${name} 传入参数异常:`, value)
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
  // A fraction such as 0.29 may lie a hair below itself.
  const cut = Math.min(Math.floor((rest / divisor) * 10 ** decimals + 1e-9), 10 ** decimals - 1)
  return `${sign}${whole}.${String(cut).padStart(decimals, '0')}${unit}`
}

const leadingNumber = (text = ''): number => Number(/^\d+/.exec(text)?.[0] ?? 0)

const pick = <T>(list: readonly T[] | undefined): T | undefined => list?.[randomInt(list.length)]

/** What the hall, the shop, the activities and the shell share. */
export const Utils = {
  /** With two decimals, unless it is a whole number of units. */
  formatMoney: (value: number | string): string => money('formatMoney', value, () => 2),

  /** With four digits at most. */
  formatMoneyShort: (value: number | string): string =>
    money('formatMoneyShort', value, (whole) => Math.min(2, Math.max(0, 4 - whole.length))),

  /** 1 when the first is higher, -1 when it is lower. */
  compareVersion(first: string, second: string): number {
    const [a, b] = [first.split('.'), second.split('.')]
    for (let index = 0; index < Math.max(a.length, b.length); index++) {
      const difference = leadingNumber(a[index]) - leadingNumber(b[index])
      if (difference !== 0) return Math.sign(difference)
    }
    return 0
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

  getChannel: (): string => TOVI.Service.instance().channel().toLowerCase(),

  /** The rule is "all" or a list of channels; no rule and an empty list allow every one. */
  isChannelAllowed: (channel: string, rule?: string | readonly string[]): boolean => isChannelAllowed(channel, rule),

  /** Whether the player has the labels that an operator asks for. What can't be read holds for nobody. */
  checkActivityLables(condition?: string): boolean {
    try {
      return !condition || ConditionUtils.checkLabelCondition(condition)
    } catch (error) {
      logger.warn('[App-Utils] 标签条件无法解析:', condition, error)
      return false
    }
  },

  /** A picture and a text to share with, out of those configured for the occasion. */
  randomShare(kind: string): { title: string; image: string } {
    const share = pick(late.configMgr.getConfig<Record<string, ShareEntry[]>>('share')?.[kind])
    return { title: pick(share?.title) ?? '', image: share?.image ?? '' }
  },

  getRewardIconImg,
  createReward,
  givepkgToRewards,
  questGiveItemToRewards,
  mGivePkgToRewards,
}
