export interface Token {
  kind: 'Number' | 'Identifier' | 'Literal' | 'Operator' | 'Logical' | 'Paren'
  text: string
}

const DATE = String.raw`\d{4}[-/]\d\d[-/]\d\d`
const TIME = String.raw`\d\d:\d\d(?::\d\d)?`
const WORD = String.raw`[\w.:/-]`

/**
 * Finds the tokens of an expression. Skips spaces, and characters that mean nothing outside quotes, such as a lone "!".
 */
const PIECES = new RegExp(
  [
    '(?<paren>[()])',
    `(?<quote>["'])(?<quoted>.*?)(?:\\k<quote>|$)`,
    '(?<operator>[=!<>]=|[=<>])',
    '(?<logical>&&|\\|\\|)',
    `(?<dateTime>${DATE}[ \\t]+${TIME})(?!${WORD})`,
    `(?<word>${WORD}+)`,
  ].join('|'),
  'gs',
)

const connectives = new Map([
  ['&&', 'and'],
  ['||', 'or'],
  ['and', 'and'],
  ['or', 'or'],
])

/** Cuts an expression into its tokens. Words for which `isName` is true are names of values, all others are texts. */
export function tokenize(expression: string, isName: (text: string) => boolean): Token[] {
  const nameOrText = (text: string): Token => ({ kind: isName(text) ? 'Identifier' : 'Literal', text })
  return [...expression.matchAll(PIECES)].map(({ groups = {} }): Token => {
    const { paren, quoted, operator, logical, dateTime, word = '' } = groups
    if (paren) return { kind: 'Paren', text: paren }
    if (quoted !== undefined) return nameOrText(quoted)
    if (operator) return { kind: 'Operator', text: operator === '=' ? '==' : operator }
    if (dateTime) return { kind: 'Literal', text: dateTime.replace(/\s+/, ' ') }
    const connective = connectives.get(logical ?? word.toLowerCase())
    if (connective) return { kind: 'Logical', text: connective }
    return /^\d+(\.\d+)?$/.test(word) ? { kind: 'Number', text: word } : nameOrText(word)
  })
}

export const isOperand = (token?: Token): token is Token =>
  token?.kind === 'Number' || token?.kind === 'Identifier' || token?.kind === 'Literal'

const isRelation = (token?: Token): token is Token => token?.kind === 'Operator' && /[<>]/.test(token.text)

/**
 * Turns "6 < value <= 30" into "6 < value and value <= 30". A chain without a name, as in "1 < 2 < 3", stays as it is.
 */
export function writeOutChains(tokens: readonly Token[]): Token[] {
  const result: Token[] = []
  for (let index = 0; index < tokens.length; ) {
    const [first, less, middle, lessToo, last] = tokens.slice(index, index + 5)
    const isChain = isOperand(first) && isRelation(less) && isOperand(middle) && isRelation(lessToo) && isOperand(last)
    const repeated = isChain && [middle, first].find((token) => token.kind === 'Identifier')
    if (repeated) {
      result.push(first, less, middle, { kind: 'Logical', text: 'and' }, repeated, lessToo, last)
      index += 5
    } else result.push(tokens[index++]!)
  }
  return result
}
