/*
 * Turns the text of an expression into a closure and runs it over a scope. `parse` splits the text
 * into tokens and descends from `choice` through `operation` to `value`; these inner functions
 * consume one shared token array and return `Read` closures that do their work once they get a
 * scope. Parsed closures are kept by text, so a repeated expression skips the parsing. Failures in
 * parsing or reading end as undefined in `evaluate`.
 */
import { isRecord } from './http/calls'

/** Works out a value from the names that a scope offers. */
type Read = (scope: object) => unknown
/**
 * The right side comes as a function so that `&&` and `||` can leave it unread.
 */
type Operator = (left: unknown, right: () => unknown) => unknown

/**
 * The order matters: `\S` comes last and takes any other single character. `a!==b` gives `a`,
 * `!==` and `b`, while a lone `=` becomes a token that no rule accepts. White space matches
 * nothing and drops out. An unclosed quote becomes a token of its own, which is neither a literal
 * nor a name.
 */
const token =
  /'(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*"|\d+(?:\.\d+)?|[\p{L}_$][\p{L}\p{N}_$]*|&&|\|\||[=!]==?|\S/gsu
const isName = /^[\p{L}_$]/u

/**
 * Compares without conversion, so `1 == '1'` is false, but null and undefined count as the same,
 * for `===` too.
 */
const isSame: Operator = (left, right) => {
  const other = right()
  return left === other || (left == null && other == null)
}
const isOther: Operator = (left, right) => !isSame(left, right)
/**
 * Null and undefined add as empty text. The casts change nothing at run time: 1 + 2 still gives 3.
 */
const sum: Operator = (left, right) => ((left ?? '') as string) + ((right() ?? '') as string)

/** From the loosest to the tightest. */
const operators: Record<string, Operator>[] = [
  { '||': (left, right) => left || right() },
  { '&&': (left, right) => left && right() },
  { '==': isSame, '===': isSame, '!=': isOther, '!==': isOther },
  { '+': sum },
]

const constant =
  (value: unknown): Read =>
  () =>
    value
const literals: Record<string, unknown> = { true: true, false: false, null: null, undefined }

/**
 * Drops each escaping backslash and keeps the character after it, so `\n` becomes the letter n,
 * not a line break.
 */
const unquoted = (text: string): string => text.slice(1, -1).replace(/\\(.)/gs, '$1')

/** Own members only: what every object inherits is no business of an expression. */
function member(owner: unknown, key: unknown): unknown {
  if (owner == null) return undefined
  // Wraps primitives so that they can be asked for members: the `length` of a string is its own,
  // its `trim` is inherited and gives undefined.
  const target = Object(owner) as Record<PropertyKey, unknown>
  // Read before it is looked for, so that a view notices when it comes.
  const value = target[key as PropertyKey]
  return Object.hasOwn(target, key as PropertyKey) ? value : undefined
}

/**
 * Tokens are consumed only while parsing. The returned closure no longer touches them, so it can
 * run any number of times.
 */
function parse(text: string): Read {
  const tokens = text.match(token) ?? []

  function next(): string {
    const found = tokens.shift()
    if (found === undefined) throw new SyntaxError(text)
    return found
  }
  const take = (expected: string) => tokens[0] === expected && !!tokens.shift()
  function need(expected: string): void {
    if (next() !== expected) throw new SyntaxError(text)
  }
  function name(): string {
    const found = next()
    if (!isName.test(found)) throw new SyntaxError(text)
    return found
  }

  // Also consumes `end`. A comma just before `end` is accepted, so `[1,]` has one item. If the
  // text runs out, `item` or `need` throws, which ends the loop.
  function listUntil<Item>(end: string, item: () => Item): Item[] {
    const items: Item[] = []
    while (!take(end)) {
      items.push(item())
      if (tokens[0] !== end) need(',')
    }
    return items
  }

  // One step of a path with the call that may follow it. The owner is read once and passed on as
  // `this`. When the member is no function, the result is undefined and the arguments aren't read.
  // A second call right after the first, as in `f()()`, doesn't parse.
  function access(owner: Read, key: Read): Read {
    const values = take('(') ? listUntil(')', choice) : undefined
    return (scope) => {
      const target = owner(scope)
      const value = member(target, key(scope))
      if (!values) return value
      return typeof value === 'function'
        ? (value.apply(
            target,
            values.map((read) => read(scope)),
          ) as unknown)
        : undefined
    }
  }

  function index(): Read {
    const key = choice()
    need(']')
    return key
  }
  function path(): Read {
    let read = access((scope) => scope, constant(name()))
    for (;;) {
      if (take('.')) read = access(read, constant(name()))
      else if (take('[')) read = access(read, index())
      else return read
    }
  }

  function field(): [string, Read] {
    const key = /^['"]/.test(tokens[0] ?? '') ? unquoted(next()) : name()
    need(':')
    return [key, choice()]
  }

  // Returns undefined without consuming a token when no literal starts here, so that `value` can
  // go on to `path`.
  function literal(): Read | undefined {
    const [first = ''] = tokens
    if (/^['"]./.test(first)) return constant(unquoted(next()))
    if (/^\d/.test(first)) return constant(Number(next()))
    return Object.hasOwn(literals, first) ? constant(literals[next()]) : undefined
  }

  // Takes a single value, so `!a == b` means `(!a) == b`.
  function not(): Read {
    const read = value()
    return (scope) => !read(scope)
  }
  function group(): Read {
    const read = choice()
    need(')')
    return read
  }
  function list(): Read {
    const items = listUntil(']', choice)
    return (scope) => items.map((read) => read(scope))
  }
  function record(): Read {
    const fields = listUntil('}', field)
    return (scope) => Object.fromEntries(fields.map(([key, read]) => [key, read(scope)]))
  }

  function value(): Read {
    if (take('!')) return not()
    if (take('(')) return group()
    if (take('[')) return list()
    if (take('{')) return record()
    return literal() ?? path()
  }

  // Each level reads its operands from the next tighter one; past the last level stands a single
  // value. In `false && false || true`, level 0 gets `false && false` as its left side and then
  // yields true.
  function operation(level = 0): Read {
    const known = operators[level]
    if (!known) return value()
    let read = operation(level + 1)
    while (Object.hasOwn(known, tokens[0] ?? '')) {
      const operator = known[next()]!
      // The closure needs this constant of its own: `read` is reassigned below, and using it there
      // would make the closure call itself endlessly. Wrapping the left side each time groups from
      // the left, so `'a' + 1 + 2` gives `a12`.
      const left = read
      const right = operation(level + 1)
      read = (scope) => operator(left(scope), () => right(scope))
    }
    return read
  }

  // Only the chosen branch is read. Both branches are choices again, so `a ? b : c ? d : e` groups
  // to the right.
  function choice(): Read {
    const test = operation()
    if (!take('?')) return test
    const then = choice()
    need(':')
    const otherwise = choice()
    return (scope) => (test(scope) ? then(scope) : otherwise(scope))
  }

  const read = choice()
  // Leftover tokens mean that only the beginning made sense, as in `user.menuStyle user`.
  if (tokens.length) throw new SyntaxError(text)
  return read
}

/**
 * The text alone is enough as a key, because a `Read` holds nothing of the scope it ran over.
 */
const known = new Map<string, Read>()

/**
 * The value of an expression over a scope's names, such as "export.company.hasJobs() && !user.archived".
 * It can read own members and call the functions among them. Undefined when it can't be worked out.
 */
export function evaluate(text: string, scope: object): unknown {
  try {
    const read = known.get(text) ?? parse(text)
    // Reached only after a successful parse; a faulty text is parsed again at each call.
    known.set(text, read)
    return read(scope)
  } catch {
    return undefined
  }
}

/** `evaluate` for parameters, such as "{companyId: export.company._id}"; empty when there are none. */
export function evaluateObject(text: string, scope: object): Record<string, unknown> {
  const value = evaluate(text, scope)
  return isRecord(value) ? value : {}
}
