import { ObjectUtils } from '../core/define'
import { logger } from '../core/logger'
import { serverNow } from '../core/server-time'
import { toTimeMillis } from './condition-compare'
import { ConditionUtils } from './condition-utils'

type Value = number | string

const UNITS = new Map([
  ['s', 1000],
  ['m', 60000],
  ['H', 3600000],
  ['d', 86400000],
  ['w', 604800000],
  // A twelfth of a year of 365.25 days, rounded to a hundredth of a day.
  ['M', 2630016000],
  ['y', 31557600000],
])

/**
 * In a condition's `field`, these variables are written without braces, as in "zb_count_range". All other variables are
 * written in braces.
 */
const NAMED_FIELDS = ['zb_count_range', 'hb_count_range', 'app_channel_white', 'app_channel_black']

const DECIMAL = /^-?\d+(\.\d+)?$/

interface Relation {
  /** The sign of the comparison, such as ">=", in the condition language (`ConditionUtils`). */
  sign: string
  holds(a: Value, b: Value): boolean
}

const relations = new Map<unknown, Relation>([
  ['eq', { sign: '==', holds: (a, b) => a === b }],
  ['ne', { sign: '!=', holds: (a, b) => a !== b }],
  ['gt', { sign: '>', holds: (a, b) => a > b }],
  ['gte', { sign: '>=', holds: (a, b) => a >= b }],
  ['lt', { sign: '<', holds: (a, b) => a < b }],
  ['lte', { sign: '<=', holds: (a, b) => a <= b }],
])

/** Turns numbers, booleans and texts such as "5" into a number, and all other values into a text. */
function comparable(value: unknown): Value {
  if (typeof value === 'number') return value
  if (typeof value === 'boolean') return Number(value)
  const text = String(value)
  return DECIMAL.test(text.trim()) ? Number(text) : text
}

/** Turns all values into numbers if that is possible for each of them. Otherwise turns all values into texts. */
function alike(...values: unknown[]): Value[] {
  const list = values.map(comparable)
  return list.every((value) => typeof value === 'number') ? list : list.map(String)
}

const isRange = (value: unknown): value is [unknown, unknown] => Array.isArray(value) && value.length >= 2

/** Whether the comparison holds. A comparison with an unknown value, which is undefined, never holds. */
function compare(actual: Value | undefined, operator: unknown, expected: unknown): boolean {
  if (actual === undefined || operator === 'is_null') return false
  if (operator === 'is_not_null') return true
  if (operator === 'in') return Array.isArray(expected) && expected.some((each) => compare(actual, 'eq', each))
  if (operator === 'between') {
    if (!isRange(expected)) return false
    const [value, low, high] = alike(actual, expected[0], expected[1]) as [Value, Value, Value]
    return low <= value && value <= high
  }
  const [a, b] = alike(actual, expected) as [Value, Value]
  return relations.get(operator)?.holds(a, b) ?? false
}

/** How much time has passed since the date that `name` stands for, in units of `unit` milliseconds. */
function timeSince(unit: number, name: string): number | undefined {
  const found = ConditionUtils.resolveVar(name) ?? ConditionUtils.resolveVar(name.replace(/^G\d+_/, ''))
  const time = found ? toTimeMillis(found.value) : Number.NaN
  return Number.isNaN(time) ? undefined : (serverNow() - time) / unit
}

/** Writes a value in the condition language (`ConditionUtils`). Gives '' if the language has no form for the value. */
function literal(value: unknown): string {
  if (typeof value === 'number') return Number.isFinite(value) ? String(value) : ''
  if (typeof value === 'boolean') return value ? '1' : '0'
  const text = typeof value === 'string' ? value.trim() : ''
  return !text || DECIMAL.test(text) ? text : `'${text.replaceAll("'", "\\'")}'`
}

function holds(expression: string): boolean {
  try {
    return ConditionUtils.checkComplexCondition(expression)
  } catch (error) {
    logger.warn('[App-PopupTree] 条件无法判断: ', expression, error)
    return false
  }
}

function checkLabel(label: string, operator: unknown, value: unknown): boolean {
  if (operator === 'is_null') return !ConditionUtils.resolveVar(label)
  if (operator === 'is_not_null') return !!ConditionUtils.resolveVar(label)
  if (operator === 'between') return isRange(value) && holds(`${value[0]}<=${label}<=${value[1]}`)
  if (operator === 'in') return Array.isArray(value) && value.some((each) => checkLabel(label, 'eq', each))
  const relation = relations.get(operator)
  const text = literal(value)
  return !!relation && text !== '' && holds(label + relation.sign + text)
}

const NESTED = ['and', 'or', 'always_true']

const matches = (item: unknown): boolean =>
  ObjectUtils.isPlainObject(item) && 'conditions' in item && NESTED.includes(String(item.type))
    ? PopupTreeMatcher.evaluateMatcher(item)
    : PopupTreeMatcher.evaluateCondition(item)

/**
 * Decides whether a popup, or a branch of a popup tree, is meant for this player now. A matcher that can't be read
 * matches nobody.
 */
export class PopupTreeMatcher {
  static evaluateMatcher(matcher: unknown): boolean {
    if (!ObjectUtils.isPlainObject(matcher)) return false
    const { type, conditions = [] } = matcher
    if (type === 'always_true') return true
    if (Array.isArray(conditions)) {
      if (type === 'and') return conditions.every(matches)
      if (type === 'or') return conditions.some(matches)
    }
    logger.warn('[App-PopupTree] 匹配器无法识别: ', matcher)
    return false
  }

  /**
   * `field` names the value that is compared. "d#{NAME}": the days since the date NAME. "{name}": a variable. "PT_NAME"
   * or "#{PT_NAME}": a label of the player.
   */
  static evaluateCondition(condition: unknown): boolean {
    const { field, operator, value } = ObjectUtils.isPlainObject(condition) ? condition : {}
    if (typeof field !== 'string') {
      logger.warn('[App-PopupTree] 条件无法识别: ', condition)
      return false
    }
    const [, unit = '', since = ''] = /^(\w)#\{(.+)\}$/.exec(field) ?? []
    const unitLength = UNITS.get(unit)
    if (unitLength) return compare(timeSince(unitLength, since), operator, value)

    const variable = NAMED_FIELDS.includes(field) ? field : /^\{(.+)\}$/.exec(field)?.[1]
    if (variable) return compare(ConditionUtils.resolveVar(variable)?.value, operator, value)

    const label = field.startsWith('PT_') ? field : /^#\{(.+?)\}/.exec(field)?.[1]
    if (label) return checkLabel(label, operator, value)
    logger.warn('[App-PopupTree] 条件字段无法识别: ', field)
    return false
  }
}
