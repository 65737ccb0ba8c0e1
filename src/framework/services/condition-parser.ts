/*
 * Builds a tree of conditions from tokens by recursive descent: `parse` calls `conjunction`, which
 * calls `factor`, which calls `parse` again inside parentheses. They share `index`, which only
 * moves forward, so an instance can read its tokens only once.
 */
import { isOperand, type Token } from './condition-tokens'

export type Condition =
  { logic: 'and' | 'or'; left: Condition; right: Condition } | { operator: string; left: Token; right: Token }

/** Reads the first complete condition of an expression, and ignores the rest. "and" binds tighter than "or". */
export class ConditionParser {
  private index = 0

  constructor(private readonly tokens: readonly Token[]) {}

  parse(): Condition {
    let left = this.conjunction()
    while (this.take('Logical', 'or')) left = { logic: 'or', left, right: this.conjunction() }
    return left
  }

  private conjunction(): Condition {
    let left = this.factor()
    while (this.take('Logical', 'and')) left = { logic: 'and', left, right: this.factor() }
    return left
  }

  private factor(): Condition {
    if (this.take('Paren', '(')) {
      const inner = this.parse()
      if (!this.take('Paren', ')')) throw new Error('表达式语法错误：括号不匹配')
      return inner
    }
    const left = this.operand()
    const operator = this.take('Operator')
    // A lone operand is compared with itself. That holds unless its value can't be compared: "x"
    // with the type Number gives NaN on both sides, so the condition is false.
    return operator ? { operator: operator.text, left, right: this.operand() } : { operator: '==', left, right: left }
  }

  private operand(): Token {
    const token = this.tokens[this.index++]
    if (!isOperand(token)) throw new Error('表达式语法错误：缺少操作数')
    return token
  }

  private take(kind: Token['kind'], text?: string): Token | undefined {
    const token = this.tokens[this.index]
    // A token that doesn't match stays in place, so the caller can try something else or end
    // there.
    if (token?.kind !== kind || (text && token.text !== text)) return undefined
    this.index++
    return token
  }
}
