import { logger } from '../../framework/core/logger'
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
