import { logger } from '../../framework/core/logger'
import { ConditionUtils } from '../../framework/services/condition-utils'

export type Switches = Record<string, unknown>

export interface SwitchEntry {
  default?: unknown
  conditions?: { condition?: unknown; value?: unknown }[]
}

/** Whether an operator's condition holds. A condition that can't be read counts as false. */
export function passes(condition: unknown): boolean {
  try {
    return typeof condition === 'string' && ConditionUtils.checkComplexCondition(condition)
  } catch (error) {
    logger.warn('[App-AppConfigMgr] 条件无法解析: ', condition, error)
    return false
  }
}

const choose = ({ default: usual, conditions = [] }: SwitchEntry): unknown => {
  const match = conditions.find(({ condition }) => passes(condition))
  return match ? match.value : usual
}

const camelCase = (name: string) => name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase())

/** Decides which features of the app are on. Each of these features has a switch with a name. */
export class AppSwitchTool {
  static buildAppSwitch(config?: Record<string, SwitchEntry | null>): Switches {
    return Object.fromEntries(
      Object.entries(config ?? {}).flatMap(([name, entry]) => (entry ? [[name, choose(entry)]] : [])),
    )
  }

  /** Changes existing switches. The operator writes their names in snake case; unknown names are ignored. */
  static overrideAppSwitch(switches: Switches, overrides: Record<string, unknown>): void {
    for (const [name, value] of Object.entries(overrides)) {
      const own = camelCase(name)
      if (Object.hasOwn(switches, own)) switches[own] = value
    }
  }
}
