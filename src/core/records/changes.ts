/** By field: what it was before an edit, and what it was made. */
export type Changes = Record<string, { before?: unknown; now?: unknown }>

const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

export function changesOf(before: object, now: object): Changes {
  const [then, record] = [before, now] as Record<string, unknown>[]
  const names = Object.keys({ ...then, ...record }).filter((name) => !isSame(then![name], record![name]))
  return Object.fromEntries(names.map((name) => [name, { before: then![name], now: record![name] }]))
}

/** Makes the changes in a record read later; true when somebody else has changed one of the fields since. */
export function makeAgain(changes: Changes, record: object): boolean {
  const fields = record as Record<string, unknown>
  let replaces = false
  for (const [name, { before, now }] of Object.entries(changes)) {
    replaces ||= !isSame(fields[name], before) && !isSame(fields[name], now)
    fields[name] = now
  }
  return replaces
}
