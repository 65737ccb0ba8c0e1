import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { ConditionUtils } from '../../framework/services/condition-utils'

/**
 * Whether the player's labels meet the operator's condition. Labels are facts that the back end knows about him, such
 * as his highest payment. A missing or unreadable condition isn't met.
 */
export function labelsHold(expression: string | undefined): boolean {
  try {
    return !!expression && ConditionUtils.checkLabelCondition(expression)
  } catch (error) {
    logger.warn('[App-Condition] 标签条件无法解析', expression, error)
    return false
  }
}

/** The label with the player's highest payment, in yuan. */
export const MAX_PAY_LABEL = 'PT_USER_MAXPAY_YT_O'

/** A label of the player as a number; null when he doesn't have the label. */
export const labelValue = (name: string): number | null =>
  mySelf.tag[name] == null ? null : Number(mySelf.tag[name]) || 0
