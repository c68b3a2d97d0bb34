export type NameKind = 'state' | 'menu' | 'link' | 'label' | 'renderer'

/** A place that relies on a name. */
export interface Mention {
  kind: NameKind
  name: string
  where: string
  /** The parameters that a state is given there. */
  params?: string[]
  /** Said in place of the usual message when the name is unknown. */
  message?: string
}

export const notBuiltFile = 'src/catalog/notBuilt.txt'

/** The names that exist, most alike first. */
export function nearest(name: string, known: Iterable<string>, count = 3): string[] {
  const pairs = (text: string) => Array.from(text, (_, index) => text.slice(index, index + 2).toLowerCase())
  const own = new Set(pairs(name))
  const likeness = (other: string) =>
    pairs(other).filter((pair) => own.has(pair)).length / (name.length + other.length)
  return [...known].toSorted((a, b) => likeness(b) - likeness(a)).slice(0, count)
}

/**
 * Compares what is named with what exists and with the list of what isn't built, one problem a line.
 *
 * @example
 * checkMentions([{ kind: 'state', name: 'zoens', where: 'a.ts:3' }], known, 'state incidents\n')
 */
export function checkMentions(
  mentions: Mention[],
  known: Record<NameKind, Set<string>>,
  notBuiltText: string,
): string[] {
  const lines = notBuiltText.split(/\r?\n/).filter((line) => line && !line.startsWith('#'))
  const notBuilt = new Set(lines)
  const named = new Set(mentions.map(({ kind, name }) => `${kind} ${name}`))

  const unknown = mentions
    .filter(({ kind, name }) => !known[kind].has(name) && !notBuilt.has(`${kind} ${name}`))
    .map(({ kind, name, where, message }) => {
      const usual = `Unknown ${kind} '${name}'. Nearest: ${nearest(name, known[kind]).join(', ')}`
      return `${where}: ${message ?? usual}`
    })
  const stale = lines.flatMap((line, index) => {
    const [kind, name = ''] = line.split(' ') as [NameKind, string?]
    if (known[kind]?.has(name)) return `${notBuiltFile}: '${line}' exists now; remove the line`
    if (!named.has(line)) return `${notBuiltFile}: nothing names '${line}'; remove the line`
    return index && line <= lines[index - 1]! ? `${notBuiltFile}: '${line}' is out of order or doubled` : []
  })
  return [...new Set(unknown), ...stale]
}
