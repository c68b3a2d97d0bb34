/** An `EntityQuery`: names of record fields, or of what they refer to, with the wanted values. */
export type EntityQuery = Record<string, unknown>
type Matches = (record: object) => boolean
type Fields = Record<string, unknown>

/** Companies are chosen before a record gets here; order and task states are no filter of records. */
const skipped = new Set([
  'companyRef',
  'companyRefs',
  'companyId',
  'companyIds',
  'excludedTaskStates',
  'sort',
])
/**
 * The first ending that fits is taken, so longer ones come first: `assigneeRefIds` must lose
 * `RefIds` and give `assignee`, not lose `Ids` and give `assigneeRef`.
 */
const referenceEndings = ['RefIds', 'Ids', 'RefId', 'Id']

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const idOf = (value: unknown): unknown => (isFields(value) && value._id ? value._id : value)
/**
 * An absent value matches nothing, not even the text `null`.
 */
const sameText = (value: unknown, text: string) => value != null && String(value) === text

/**
 * Follows a dotted path and gives undefined as soon as a step is empty, which then matches
 * nothing.
 */
function valueAt(record: Fields, path: string[]): unknown {
  let value: unknown = record
  for (const part of path) {
    if (!value) return undefined
    value = (value as Fields)[part]
  }
  return value
}

/** The record's fields that a name such as `assigneeIds` may speak of. */
function referenceFields(name: string): string[] {
  // A name that is nothing but an ending has an empty base and yields no candidates.
  const ending = referenceEndings.find((ending) => name.endsWith(ending))
  const base = ending && name.slice(0, -ending.length)
  return base ? [`${base}Ref`, base, `${base}s`, `${base}Refs`] : []
}

/**
 * A list is compared strictly through a `Set`, a single value by its text: 5 finds `'5'`, but
 * `[5]` does not. A record field that holds a list matches if one of its entries does.
 */
function matchReference(wanted: unknown): (value: unknown) => boolean {
  const ids = Array.isArray(wanted) ? new Set<unknown>(wanted) : undefined
  const matches = ids
    ? (value: unknown) => ids.has(idOf(value))
    : (value: unknown) => sameText(idOf(value), String(wanted))
  return (value) => (Array.isArray(value) ? value.some(matches) : matches(value))
}

/**
 * For a name compared with the field itself. The wanted value's shape decides: a list asks for one
 * of its values, a plain value is compared as text, and an object is compared by its `_id`.
 */
function matchPlain(wanted: unknown): (value: unknown) => boolean {
  if (Array.isArray(wanted)) {
    const values = new Set<unknown>(wanted)
    return (value) =>
      Array.isArray(value)
        ? value.some((one) => values.has(one) || values.has(idOf(one)))
        : values.has(idOf(value))
  }
  if (!isFields(wanted)) return (value) => sameText(idOf(value), String(wanted))
  // An object without an id cannot be compared, so it accepts whatever the field holds;
  // `matchField` has already ruled out an absent field.
  if (!wanted._id) return () => true
  const id = String(wanted._id)
  return (value) =>
    Array.isArray(value)
      ? value.some((one) => isFields(one) && sameText(one._id, id))
      : sameText(idOf(value), id)
}

/**
 * Does the work that depends only on the query now, and returns a function that just reads the
 * record.
 */
function matchField(name: string, wanted: unknown): Matches {
  if (name === 'ids') {
    const ids = Array.isArray(wanted) ? new Set<unknown>(wanted) : undefined
    return (record) => {
      const { _id } = record as Fields
      return ids ? ids.has(_id) : sameText(_id, String(wanted))
    }
  }
  if (name.includes('.')) {
    const path = name.split('.')
    return (record) => sameText(valueAt(record as Fields, path), String(wanted))
  }
  const candidates = referenceFields(name)
  const refersTo = matchReference(wanted)
  const plain = matchPlain(wanted)
  return (record) => {
    const fields = record as Fields
    // Reference fields go first. For `zoneId` the candidates are `zoneRef`, `zone`, `zones` and
    // `zoneRefs`; a record with `zone: 'z1'` is judged by that field alone. Only if none is
    // present does the field called `zoneId` count, and without that one the record fails.
    const present = candidates.filter((field) => fields[field] != null)
    if (present.length) return present.some((field) => refersTo(fields[field]))
    return fields[name] != null && plain(fields[name])
  }
}

/** The test of one query, made once for many records. */
export function queryMatcher(query?: EntityQuery | null): Matches {
  const tests = Object.entries(query ?? {})
    .filter(([name, wanted]) => wanted != null && !skipped.has(name))
    .map(([name, wanted]) => matchField(name, wanted))
  // With no tests left, `every` is true, so an empty query accepts every record.
  return (record) => tests.every((matches) => matches(record))
}

/**
 * Builds the tests anew on each call; for many records, make one `queryMatcher` and reuse it.
 */
export const matchesQuery = (record: object, query?: EntityQuery | null): boolean =>
  queryMatcher(query)(record)
