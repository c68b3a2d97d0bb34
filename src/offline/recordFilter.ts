/*
 * Turns the query of a list into one test per record, so that a list can be chosen without asking
 * the server. `recordFilter` walks through the query's words and gives each to the first that
 * claims it: a filter of the caller, the `excluded` words, the options that choose nothing, or
 * `matchWord`. That one knows special words, date bounds and negations, and leaves the rest to
 * `queryMatcher`. A record must pass all the tests, including the one for archived records.
 */
import { fold } from '../ui/fold.ts'
import { queryMatcher, type EntityQuery } from './queryMatcher.ts'

type Fields = Record<string, unknown>
type Test = (record: Fields) => boolean
/** What a word of a query means for one record type, where it is more than a field's name. */
export type Filter<Kind = Fields> = (wanted: unknown, record: Kind) => boolean

/** Words that choose no records: paging, what is sent along, and how a report is drawn. */
const options =
  /^(sort|disableSort|fields|pageSize|currentPage|notPaged|notpaged|comparisonNeeded|listHidden|reportsToFilter|companyContainers|companyIdsToCompare|companyContainerClassToUseForComparison|reportConfig|hideRelations|withPhoto|(include|exclude|only)[A-Z]\w*)$/

export const fieldsOf = (value: unknown) => (value ?? {}) as Record<string, unknown>
/**
 * Brings one reference, a list or nothing to a plain list of ids: `{ _id: 'a' }` gives `['a']`,
 * null gives `[]`, and bare ids stay as they are.
 */
const idsOf = (value: unknown): unknown[] => [value ?? []].flat().map((one) => fieldsOf(one)._id ?? one)
const lowerFirst = (text: string) => text.charAt(0).toLowerCase() + text.slice(1)
/**
 * `companies` becomes `company`, `states` becomes `state`; a name without a final s is unchanged.
 */
const singular = (name: string) => (name.endsWith('ies') ? `${name.slice(0, -3)}y` : name.replace(/s$/, ''))

export const companyIdsOf = (record: Fields): unknown[] => [
  ...idsOf(record.companyRef),
  ...idsOf(record.companyRefs),
]

/**
 * Takes milliseconds, also as text, or a date text. Unreadable text gives `NaN`, which fails both
 * comparisons with a limit.
 */
function time(value: unknown): number {
  const number = Number(value)
  return Number.isNaN(number) ? Date.parse(String(value)) : number
}

/** `creationDateFrom`, `creationDateTo`, `dueDateStartDate` ... as the field, and whether its start is meant. */
function readBound(name: string): { field: string; start: boolean } | undefined {
  // `dueDateStartDate` gives the field `dueDate` with `start` true. The ending needs at least one
  // character before it.
  const [, field, end] = /^(\w+?)(From|To|StartDate|EndDate)$/.exec(name) ?? []
  if (!field || !end) return undefined
  return { field, start: end === 'From' || end === 'StartDate' }
}

/**
 * Words whose meaning cannot be read from a field's name. Undefined tells `matchWord` to go on
 * with its general rules.
 */
function matchOwnWords(name: string, wanted: unknown): Test | undefined {
  if (name === 'companyIds' || name === 'companyId') {
    const ids = new Set(idsOf(wanted))
    return (record) => companyIdsOf(record).some((id) => ids.has(id))
  }
  if (name === 'createdByActorIds' || name === 'createdByIds') {
    const ids = new Set(idsOf(wanted))
    return (record) => idsOf(record.createdByRef).some((id) => ids.has(id))
  }
  if (name === 'ownerIds') {
    const ids = new Set(idsOf(wanted))
    return (record) => idsOf(record.ownerIds ?? record.ownerId).some((id) => ids.has(id))
  }
  if (name === 'classes') {
    const classes = idsOf(wanted).map(String)
    // A class may be given by its last part: `Task` also fits a `_class` that ends in `.Task`.
    return (record) => classes.some((one) => one === record._class || String(record._class).endsWith(one))
  }
  // A record without an `originalEntityId` counts as its own original.
  if (name === 'withOriginalId') return (record) => (record.originalEntityId ?? record._id) === wanted
  if (name === 'nameLike') {
    const text = fold(String(wanted))
    return (record) => fold(String(record.name ?? '')).includes(text)
  }
  return undefined
}

/**
 * The order matters: own words come before the patterns, and date bounds and `NotIn` before the
 * general comparison, which would look for a field of that full name.
 */
function matchWord(name: string, wanted: unknown): Test {
  const own = matchOwnWords(name, wanted)
  if (own) return own

  const bound = readBound(name)
  if (bound) {
    const limit = time(wanted)
    return (record) => {
      // A record may really have a field with such a name; then it is compared as a value and not
      // as a bound.
      if (record[name] !== undefined) return queryMatcher({ [name]: wanted })(record)
      const value = record[bound.field]
      // Both ends are inclusive, and a record without the date fails.
      return value != null && (bound.start ? time(value) >= limit : time(value) <= limit)
    }
  }
  // `statesNotIn` becomes `state`, and the match is turned round. A record that lacks the field
  // therefore passes.
  const [, excluded] = /^(\w+?)NotIn$/.exec(name) ?? []
  const field = excluded && singular(excluded)
  if (field) {
    const without = queryMatcher({ [field]: wanted })
    return (record) => !without(record)
  }
  // "undefined" among ids asks for records that refer to nothing.
  const empty = Array.isArray(wanted) && wanted.includes('undefined')
  // `assigneeIds` gives `assigneeRef`; below, `assigneeRefs` is tried too, and both must be empty.
  const refersTo = name.replace(/Ids$/, 'Ref')
  // A list is often named in the plural of its field: `registrationTypes`, `stateIn`.
  const tests = [name, Array.isArray(wanted) ? singular(name.replace(/In$/, '')) : name].map((name) =>
    queryMatcher({ [name]: wanted }),
  )
  // One of three is enough: a match under either name, a wanted false where the field is
  // undefined, or the wish for records without a reference.
  return (record) =>
    tests.some((matches) => matches(record)) ||
    (wanted === false && record[name] === undefined) ||
    (empty && !idsOf(record[refersTo]).length && !idsOf(record[`${refersTo}s`]).length)
}

/**
 * Archived records are hidden unless the query asks for them or names `ids`. `onlyArchiveds` wins
 * over `includeArchiveds`.
 */
function matchArchived(query: EntityQuery): Test {
  if (query.onlyArchiveds) return (record) => !!record.archived
  return query.includeArchiveds || query.ids ? () => true : (record) => !record.archived
}

function matchExcluded(name: string, wanted: unknown): Test {
  // `excludedTaskStates` loses its prefix and becomes `taskState`. A record without that field is
  // judged by its `state`.
  const field = singular(lowerFirst(name.slice('excluded'.length)))
  const values = new Set(idsOf(wanted))
  return (record) => !values.has(record[field] ?? (field === 'taskState' ? record.state : undefined))
}

/** Whether a list's query asks for a record: `queryMatcher`, with companies, date ranges and without paging. */
export function recordFilter<Kind extends Fields>(
  query: EntityQuery,
  filters: Record<string, Filter<Kind>> = {},
): (record: Kind) => boolean {
  const tests: ((record: Kind) => boolean)[] = [matchArchived(query)]
  for (const [name, wanted] of Object.entries(query)) {
    const filter = filters[name]
    // An empty list sets no condition; it does not mean that nothing may match.
    const without = wanted == null || (Array.isArray(wanted) && !wanted.length)
    if (without) continue
    // The caller's filter replaces the built-in meaning of the word, even for one listed in
    // `options`.
    if (filter) tests.push((record) => filter(wanted, record))
    else if (name.startsWith('excluded')) tests.push(matchExcluded(name, wanted))
    else if (!options.test(name)) tests.push(matchWord(name, wanted))
  }
  return (record) => tests.every((matches) => matches(record))
}
