import { isChannelAllowed } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { formatDate, formatMoney, formatMoneyShort, randomShare } from '../../framework/core/texts'
import { ConditionUtils } from '../../framework/services/condition-utils'
import { TOVI } from '../../sdk/core/service'
import { createReward, getRewardIconImg, givepkgToRewards, mGivePkgToRewards, questGiveItemToRewards } from './rewards'

export { ICON_AWDTICKET, ICON_HPBEAN, ICON_WEALTH, ICON_ZB } from './rewards'

const leadingNumber = (text = ''): number => Number(/^\d+/.exec(text)?.[0] ?? 0)

/** Helpers that the shell, the hall and the activities share. */
export const Utils = {
  formatMoney,
  formatMoneyShort,
  formatDate,
  randomShare,

  /** Gives 1 if the first version is higher, -1 if it is lower, 0 if both are equal. */
  compareVersion(first: string, second: string): number {
    const [a, b] = [first.split('.'), second.split('.')]
    for (let index = 0; index < Math.max(a.length, b.length); index++) {
      const difference = leadingNumber(a[index]) - leadingNumber(b[index])
      if (difference !== 0) return Math.sign(difference)
    }
    return 0
  },

  getChannel: (): string => TOVI.Service.instance().channel().toLowerCase(),

  /** `rule` is "all" or a list of channels. Without a rule, or with an empty list, every channel is allowed. */
  isChannelAllowed: (channel: string, rule?: string | readonly string[]): boolean => isChannelAllowed(channel, rule),

  /**
   * Whether the player meets a condition on his labels, which are the operator's facts about him, such as the time of
   * his last payment. A condition that can't be read is false.
   */
  checkActivityLables(condition?: string): boolean {
    try {
      return !condition || ConditionUtils.checkLabelCondition(condition)
    } catch (error) {
      logger.warn('[App-Utils] 标签条件无法解析:', condition, error)
      return false
    }
  },

  getRewardIconImg,
  createReward,
  givepkgToRewards,
  questGiveItemToRewards,
  mGivePkgToRewards,
}
