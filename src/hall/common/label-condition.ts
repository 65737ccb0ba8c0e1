import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { ConditionUtils } from '../../framework/services/condition-utils'

/** Whether the player's labels meet an operator's condition. One that is missing or can't be read isn't met. */
export function labelsHold(expression: string | undefined): boolean {
  try {
    return !!expression && ConditionUtils.checkLabelCondition(expression)
  } catch (error) {
    logger.warn('[App-Condition] 标签条件无法解析', expression, error)
    return false
  }
}

/** The most that the player has paid at once, in yuan. */
export const MAX_PAY_LABEL = 'PT_USER_MAXPAY_YT_O'

/** A label of the player as a number; null when he doesn't have it. */
export const labelValue = (name: string): number | null =>
  mySelf.tag[name] == null ? null : Number(mySelf.tag[name]) || 0
