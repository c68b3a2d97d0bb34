export type NameKind = 'state' | 'menu' | 'link' | 'label' | 'renderer'

/** A place that relies on a name. */
export interface Mention {
  kind: NameKind
  name: string
  where: string
  /** The parameters that a state is given there. */
  params?: string[]
  /** The coded values that a field offers with a label. */
  codes?: string[]
  /** Said in place of the usual message when the name is unknown. */
  message?: string
}

/** The names that exist, most alike first. */
export function nearest(name: string, known: Iterable<string>, count = 3): string[] {
  const pairs = (text: string) => Array.from(text, (_, index) => text.slice(index, index + 2).toLowerCase())
  const own = new Set(pairs(name))
  const likeness = (other: string) =>
    pairs(other).filter((pair) => own.has(pair)).length / (name.length + other.length)
  return [...known].toSorted((a, b) => likeness(b) - likeness(a)).slice(0, count)
}

/** What is named and doesn't exist, one problem a line. */
export function checkMentions(mentions: Mention[], known: Record<NameKind, Set<string>>): string[] {
  const unknown = mentions
    .filter(({ kind, name }) => !known[kind].has(name))
    .map(({ kind, name, where, message }) => {
      const usual = `Unknown ${kind} '${name}'. Nearest: ${nearest(name, known[kind]).join(', ')}`
      return `${where}: ${message ?? usual}`
    })
  return [...new Set(unknown)]
}
