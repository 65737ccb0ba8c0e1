import { DAY, timeOf } from '../../sdk/http/calendar'
import { serverNow } from '../core/server-time'
import { ConditionType } from './condition-type'

type Value = number | string

/**
 * Gives -1, 0 or 1 if `left` is smaller than, equal to or greater than `right`; NaN if the values can't be compared.
 */
const order = <T extends Value>(left: T, right: T): number =>
  left < right ? -1 : left > right ? 1 : left === right ? 0 : Number.NaN

const toNumber = (value: Value): number => (typeof value === 'number' ? value : Number.parseFloat(value))

function compareVersions(left: Value, right: Value): number {
  const [a, b] = [left, right].map((version) =>
    String(version)
      .split('.')
      .map((piece) => Number.parseInt(piece, 10) || 0),
  )
  for (let index = 0; index < Math.max(a!.length, b!.length); index++) {
    const sign = order(a![index] ?? 0, b![index] ?? 0)
    if (sign) return sign
  }
  return 0
}

/**
 * Turns a date into milliseconds. A number below 3e10 is taken for seconds and multiplied by 1000, even if it is a
 * number of days. `compareTimes` corrects this.
 */
export function toTimeMillis(value: Value): number {
  if (typeof value === 'number') return value < 3e10 ? value * 1000 : value
  const text = value.trim()
  if (/^\d+$/.test(text)) return Number(text) * (text.length <= 10 ? 1000 : 1)
  // A date without a time is midnight in UTC. A date with a time is in the operator's zone.
  return /^\d{4}-\d\d-\d\d$/.test(text) ? Date.parse(text) : timeOf(text.replace(/\s+/, ' '))
}

const isDate = (ms: number) => Math.abs(ms) >= 1e11

/**
 * Compares two dates or two numbers. If only one value is a date, the other value is a number of days: a date counts as
 * greater than 7 if it is more than 7 days ago.
 */
function compareTimes(left: Value, right: Value): number {
  const [a, b] = [toTimeMillis(left), toTimeMillis(right)]
  if (isDate(a) === isDate(b)) return order(a, b)
  const days = (ms: number) => (isDate(ms) ? (serverNow() - ms) / DAY : ms / 1000)
  return order(days(a), days(b))
}

const comparers: Record<ConditionType, (left: Value, right: Value) => number> = {
  [ConditionType.Version]: compareVersions,
  [ConditionType.Number]: (left, right) => order(toNumber(left), toNumber(right)),
  [ConditionType.Time]: compareTimes,
  [ConditionType.String]: (left, right) => order(String(left), String(right)),
}

const operators: Record<string, (sign: number) => boolean> = {
  '==': (sign) => sign === 0,
  '!=': (sign) => sign !== 0,
  '<': (sign) => sign < 0,
  '<=': (sign) => sign <= 0,
  '>': (sign) => sign > 0,
  '>=': (sign) => sign >= 0,
}

/** Values that can't be compared fulfil no comparison, not even "!=". */
export function compareTyped(type: ConditionType, left: Value, operator: string, right: Value): boolean {
  const sign = comparers[type](left, right)
  return !Number.isNaN(sign) && operators[operator]!(sign)
}
