/** Says whether an id holds, such as a right that the user has or a module that is active. */
type Meaning = (id: string) => boolean
type Test = (holds: Meaning, lacks: Meaning) => boolean

export interface Expression {
  readonly ids: readonly string[]
  /** `lacks` answers for an id right behind "!"; the opposite of `holds` unless given. */
  test(holds: Meaning, lacks?: Meaning): boolean
}

const token = /[\p{L}\p{N}_-]+|\|\|?|&&?|\S/gu
const isId = /^[\p{L}\p{N}_-]/u

function parse(text: string): Expression {
  const tokens = text.match(token) ?? []
  const ids: string[] = []
  const take = (expected: string) => !!tokens[0]?.startsWith(expected) && !!tokens.shift()

  function id(): string | undefined {
    if (!isId.test(tokens[0] ?? '')) return undefined
    ids.push(tokens[0]!)
    return tokens.shift()
  }

  function group(): Test {
    if (!take('(')) throw new SyntaxError(text)
    const test = either()
    if (!take(')')) throw new SyntaxError(text)
    return test
  }

  function single(): Test {
    const isNegated = take('!')
    const name = id()
    if (name) return (holds, lacks) => (isNegated ? lacks(name) : holds(name))
    const test = group()
    return isNegated ? (holds, lacks) => !test(holds, lacks) : test
  }

  function both(): Test {
    const tests = [single()]
    while (take('&')) tests.push(single())
    return (holds, lacks) => tests.every((test) => test(holds, lacks))
  }

  function either(): Test {
    const tests = [both()]
    while (take('|')) tests.push(both())
    return (holds, lacks) => tests.some((test) => test(holds, lacks))
  }

  const test = either()
  if (tokens.length) throw new SyntaxError(text)
  return { ids, test: (holds, lacks = (id) => !holds(id)) => test(holds, lacks) }
}

const known = new Map<string, Expression | undefined>()

/**
 * Reads ids joined by "|" or "||", "&" or "&&", "!" and parentheses, as in "safety || !(pharma & lms)".
 * Undefined for a text that is none.
 */
export function readExpression(text: string): Expression | undefined {
  if (!known.has(text)) {
    try {
      known.set(text, parse(text))
    } catch {
      known.set(text, undefined)
    }
  }
  return known.get(text)
}
