/*
 * Decides whether a condition written as text holds. `evaluate` cuts the text into tokens, writes
 * out chained comparisons, parses the result into a tree and passes it to `holds`, which finds the
 * values and compares them. The resolvers are static, so all callers share them and setting one
 * replaces the previous one. Until they are set, `resolveVar` finds nothing.
 */
import { compareTyped } from './condition-compare'
import { type Condition, ConditionParser } from './condition-parser'
import { type Token, tokenize, writeOutChains } from './condition-tokens'
import { type ConditionContext, ConditionType, type ResolvedValue, type Resolver } from './condition-type'

export * from './condition-type'

/** The operator gives players labels, whose names begin with "PT_". */
const LABEL = /^PT_\w+$/

/**
 * Tries the spellings in order. The result object decides, not its value, so a value of 0 or an
 * empty text counts as found.
 */
const firstOf = (resolver: Resolver, names: string[]): ResolvedValue | undefined => {
  for (const name of names) {
    const found = resolver(name)
    if (found) return found
  }
  return undefined
}

/**
 * Evaluates the operator's conditions, such as "channel!=release and PT_MAXPAY > 30". The two resolvers give the values
 * of the names. An expression that can't be read throws an error: callers with texts from outside must catch it and
 * treat the condition as false.
 */
export class ConditionUtils {
  private static variables: Resolver = () => undefined
  private static labels: Resolver = () => undefined

  static setVarResolver(resolver: Resolver): void {
    ConditionUtils.variables = resolver
  }

  static setLabelResolver(resolver: Resolver): void {
    ConditionUtils.labels = resolver
  }

  static resolveVar(name: string): ResolvedValue | undefined {
    // "PT_MaxPay" is tried as written, then as "PT_MAXPAY", then as "pt_maxpay". A label that
    // isn't found is looked up among the variables.
    const label = LABEL.test(name)
      ? firstOf(ConditionUtils.labels, [name, name.toUpperCase(), name.toLowerCase()])
      : undefined
    return label ?? firstOf(ConditionUtils.variables, [name, name.toLowerCase()])
  }

  static evaluate(expression: string, context: ConditionContext = {}): boolean {
    // Decides which words become names. This also matters for chains, because `writeOutChains` can
    // only repeat a name. Words of the form "PT_..." are names even if they have no value.
    const isName = (text: string) =>
      (context.value != null && /^value$/i.test(text)) || LABEL.test(text) || !!ConditionUtils.resolveVar(text)
    return holds(new ConditionParser(writeOutChains(tokenize(expression, isName))).parse(), context)
  }

  static checkComplexCondition(expression: string): boolean {
    return ConditionUtils.evaluate(expression)
  }

  static checkLabelCondition(expression: string): boolean {
    return ConditionUtils.evaluate(expression)
  }

  static checkVersionCondition(expression: string, value: number | string): boolean {
    return ConditionUtils.evaluate(expression, { type: ConditionType.Version, value })
  }

  /** In `expression`, the word "value" stands for the number `value`, as in "value>=0 and value<=6". */
  static checkNumberCondition(expression: string, value: number): boolean {
    return ConditionUtils.evaluate(expression, { type: ConditionType.Number, value })
  }

  static checkTimeCondition(expression: string, value: number | string): boolean {
    return ConditionUtils.evaluate(expression, { type: ConditionType.Time, value })
  }

  static checkCondition(type: ConditionType, expression: string, value: number | string): boolean {
    // Any other type gives false without reading the expression, so even a malformed one doesn't
    // throw here.
    const isChecked = [ConditionType.Version, ConditionType.Number, ConditionType.Time].includes(type)
    return isChecked && ConditionUtils.evaluate(expression, { type, value })
  }
}

function holds(condition: Condition, context: ConditionContext): boolean {
  if ('logic' in condition) {
    const { logic, left, right } = condition
    // The right side is skipped once the left side decides the result, so its names aren't
    // resolved here.
    return logic === 'and'
      ? holds(left, context) && holds(right, context)
      : holds(left, context) || holds(right, context)
  }
  const { operator } = condition
  const [left, right] = [resolveOperand(condition.left, context), resolveOperand(condition.right, context)]
  const areNumbers = condition.left.kind === 'Number' && condition.right.kind === 'Number'
  // The left value's own type comes first, then the right one's, then the context's. With none of
  // them, 10 and 9 are compared as numbers if both are number tokens, otherwise as texts.
  const type = left.type ?? right.type ?? context.type ?? (areNumbers ? ConditionType.Number : ConditionType.String)
  return compareTyped(type, left.value, operator, right.value)
}

function resolveOperand(
  { kind, text }: Token,
  context: ConditionContext,
): { value: number | string; type?: ConditionType } {
  if (kind === 'Number') return { value: Number(text) }
  if (kind === 'Literal') return { value: text }
  if (text === 'value') return { value: context.value ?? text, type: context.type }
  // An unknown name stands for its own text. It has no type, so the other operand or the context
  // decides how it is compared.
  return ConditionUtils.resolveVar(text) ?? { value: text }
}
