import { logger } from '../core/logger'
import type { RemoteParameter } from './app-content-types'
import { ConditionUtils } from './condition-utils'

const isGiven = (value: unknown): boolean => value != null && value !== ''

/**
 * The value of a remote parameter: the value of the first condition that is true, or else the default value. Null if
 * both are empty.
 */
export function remoteValue({ parameter_name: name, condition_values, default_value }: RemoteParameter): unknown {
  const cases = Array.isArray(condition_values) ? condition_values : []
  const chosen = cases.find((each) => each?.condition_expr && holds(each.condition_expr, name))?.value
  if (isGiven(chosen)) return converted(chosen)
  return isGiven(default_value) ? converted(default_value) : null
}

function holds(expression: string, name: string): boolean {
  try {
    return ConditionUtils.checkComplexCondition(expression)
  } catch (error) {
    logger.error('[App-AppContent] 远程配置条件无法解析: ', name, expression, error)
    return false
  }
}

/** Operators write every value as a text. Gives the number or the JSON value in it, or else the text itself. */
function converted(value: unknown): unknown {
  if (typeof value !== 'string') return value
  if (value.trim() !== '' && Number.isFinite(Number(value))) return Number(value)
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}
