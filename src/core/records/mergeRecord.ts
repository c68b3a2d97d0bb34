import { isRecord } from '@/core/http/calls'
import { isMadeOf } from './madeOf'

type Fields = Record<string, unknown>
/** The same value before the edit, as edited, and as the server has it now. */
type Three<Value> = readonly [before: Value, edited: Value, newest: Value]

export interface MergeOptions {
  /** Fields whose value can't be put together from two edits; a floor plan's drawing unless given. */
  whole?: readonly string[]
}

export interface Merged<Kind> {
  record: Kind
  /** Fields that both have changed and that could not be put together: they are as edited here. */
  conflicts: string[]
}

interface Merge extends MergeOptions {
  conflicts: Set<string>
  /** The field that is being merged. */
  field: string
}

export const isEmpty = (value: unknown): boolean =>
  value == null ||
  value === '' ||
  (Array.isArray(value) && !value.length) ||
  (isRecord(value) && Object.values(value).every(isEmpty))
const namesIn = (...records: object[]) => [...new Set(records.flatMap(Object.keys))]

/** An emptied field counts like one that was never filled; the order of fields doesn't count. */
export function isSameContent(one: unknown, other: unknown): boolean {
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other)
  if (Array.isArray(one))
    return (
      Array.isArray(other) &&
      one.length === other.length &&
      one.every((entry, index) => isSameContent(entry, other[index]))
    )
  if (isRecord(one))
    return isRecord(other) && namesIn(one, other).every((name) => isSameContent(one[name], other[name]))
  return Object.is(one, other)
}

const idFields = ['_id', 'id', 'sectionId', 'compiledVideoLogicalKey', 'code']

/** Whether the server has what it was sent. It gives entries their ids, and fills in what they were sent without. */
export function isStoredAs(sent: unknown, stored: unknown): boolean {
  if (Array.isArray(sent) && Array.isArray(stored))
    return sent.length === stored.length && sent.every((entry, index) => isStoredAs(entry, stored[index]))
  if (!isRecord(sent) || !isRecord(stored)) return isSameContent(sent, stored)
  const names = isEmpty(sent)
    ? Object.keys(stored).filter((name) => !idFields.includes(name))
    : Object.keys(sent)
  return names.every((name) => isStoredAs(sent[name], stored[name]))
}

/** Undefined when both have changed the value, each in another way. */
function changedByOne([before, edited, newest]: Three<unknown>): { value: unknown } | undefined {
  if (isSameContent(before, edited)) return { value: newest }
  if (isSameContent(before, newest) || isSameContent(edited, newest)) return { value: edited }
  return undefined
}

const idOf = (entry: unknown) =>
  isRecord(entry) ? idFields.map((name) => entry[name]).find((id) => id != null) : undefined

/** Somebody in a phone book, for one, has no id there but refers to the employee. */
function referredBy(entry: unknown): unknown {
  if (!isRecord(entry) || idOf(entry)) return undefined
  const { createdByRef: _author, operationRef, operationStepRef, ...fields } = entry
  // A record may name several steps of one operation.
  if (idOf(operationRef)) return [operationRef, operationStepRef].map(idOf).filter(Boolean).join(' ')
  return Object.values(fields).map(idOf).find(Boolean)
}

const contentOf = (entry: unknown): string =>
  JSON.stringify(entry, (_name, inner: unknown) =>
    isRecord(inner) ? Object.fromEntries(Object.entries(inner).toSorted()) : inner,
  ) ?? ''

/** Sections of a checklist have nothing but their names. */
const describe = (entry: unknown) =>
  contentOf(isRecord(entry) && entry.sectionName ? { sectionName: entry.sectionName } : entry)
const isDescription = (key: string) => key.startsWith('{')

/** Counted from the end, because new entries often stand in front. */
function distinct(keys: string[]): string[] {
  const seen = new Map<string, number>()
  const numbered = keys.toReversed().map((key) => {
    const times = seen.get(key) ?? 0
    seen.set(key, times + 1)
    return times ? `${key} ${times}` : key
  })
  return numbered.toReversed()
}

/** What a line of a questionnaire asks for, or how an entry is called. */
const nameOf = (entry: unknown) => (isRecord(entry) ? (entry.key ?? entry.name) : undefined)

function entryKeys(lists: Three<unknown[]>): string[][] {
  const isUnique = (values: unknown[]) => new Set(values).size === values.length
  const tellsApart = (tell: (entry: unknown) => unknown) =>
    lists.every((list) => isUnique(list.map(tell).filter(Boolean)))
  const areReferred = tellsApart(referredBy)
  const names = tellsApart(nameOf) ? lists.map((list) => new Set(list.map(nameOf))) : []
  /** A name that somebody has changed or just given tells nothing. */
  const keptName = (entry: unknown) => {
    const name = nameOf(entry)
    return names.length && names.every((own) => own.has(name)) ? name : undefined
  }
  const keyOf = (entry: unknown) =>
    String(idOf(entry) ?? (areReferred ? referredBy(entry) : undefined) ?? keptName(entry) ?? describe(entry))
  return lists.map((list) => distinct(list.map(keyOf)))
}

/** One has edited an entry beyond recognition that the other has changed too: both would stay. */
function isUnclear(lists: Three<unknown[]>, keys: string[][]): boolean {
  const [before = [], ...others] = keys
  const find = (which: number, key: string) => lists[which]![keys[which]!.indexOf(key)]
  return others.some((own, index) => {
    const hasNew = own.some((key) => isDescription(key) && !before.includes(key))
    const isChanged = (key: string) => !isSameContent(find(0, key), find(2 - index, key))
    return hasNew && before.some((key) => isDescription(key) && !own.includes(key) && isChanged(key))
  })
}

/** An entry that only its content tells was changed where another one stands in its place: it keeps its key. */
function followPlaces([before = [], ...others]: string[][]): string[][] {
  const follow = (own: string[]) => {
    let place = -1
    return own.map((key) => {
      const former = before[place + 1]
      const isChanged = former && isDescription(former) && !own.includes(former)
      const known = !before.includes(key) && isDescription(key) && isChanged ? former : key
      if (before.includes(known)) place = before.indexOf(known)
      return known
    })
  }
  return [before, ...others.map(follow)]
}

const idsIn = (entry: unknown): Fields =>
  Object.fromEntries(Object.entries(entry as Fields).filter(([name]) => idFields.includes(name)))

/** The server has given ids to entries that were sent without one. They may have been edited since. */
function withGivenIds(lists: Three<unknown[]>): Three<unknown[]> {
  const [before, edited, newest] = lists
  const [known, stored] = [before, newest].map((list) => new Set(list.map(idOf))) as [
    Set<unknown>,
    Set<unknown>,
  ]
  const given = newest.filter((entry) => idOf(entry) && !known.has(idOf(entry)))
  if (!given.length) return lists
  const [then, now] = followPlaces(entryKeys([before, edited, before]))
  const ids = new Map<string, Fields>()
  const isSame = (entry: unknown, one: unknown) =>
    isRecord(entry) && isSameContent({ ...idsIn(one), ...entry }, one)
  const isCompleted = (entry: unknown, one: unknown) => !isEmpty(entry) && isMadeOf(one, entry)
  for (const isStored of [isSame, isCompleted])
    for (const [index, entry] of before.entries()) {
      const key = then![index]!
      if (ids.has(key) || (idOf(entry) && stored.has(idOf(entry)))) continue
      const place = given.findIndex((one) => isStored(entry, one))
      if (place >= 0) ids.set(key, idsIn(given.splice(place, 1)[0]))
    }
  const identify = (list: unknown[], keys: string[]) =>
    list.map((entry, index) => (isRecord(entry) ? { ...entry, ...ids.get(keys[index]!) } : entry))
  return ids.size ? [identify(before, then!), identify(edited, now!), newest] : lists
}

/** The newest order, with what was added here; the order given here if it was changed. */
function orderOf(before: string[], edited: string[], newest: string[]): string[] {
  const [then, now] = [new Set(before), new Set(edited)]
  const kept = before.filter((key) => now.has(key))
  const isReordered = edited.filter((key) => then.has(key)).some((key, index) => key !== kept[index])
  const [first, second] = isReordered ? [edited, newest] : [newest, edited]
  const order = [...first]
  const present = new Set(first)
  for (const [index, key] of [...second.entries()].toReversed()) {
    if (present.has(key)) continue
    const next = second[index + 1]
    order.splice(next === undefined ? order.length : order.indexOf(next), 0, key)
  }
  return order
}

/** Of a reference only the id counts: the rest is copied from its record. */
const isReference = (entry: unknown) =>
  isRecord(entry) &&
  !!entry._id &&
  Object.keys(entry).every((name) =>
    /^(_id|_class|type|(alias|unique|internalUnique)?name|parentId|ownerId|chooseWithListDescription)$/i.test(
      name,
    ),
  )

type MergeValue = (merge: Merge, values: Three<unknown>) => unknown

function mergeEntries(
  merge: Merge,
  lists: Three<unknown[]>,
  keys: string[][],
  mergeEntry: MergeValue,
): { key: string; value: unknown }[] {
  const [before, edited, newest] = lists.map(
    (list, which) => new Map(list.map((entry, index) => [keys[which]![index]!, entry])),
  ) as [Map<string, unknown>, Map<string, unknown>, Map<string, unknown>]
  return orderOf(keys[0]!, keys[1]!, keys[2]!).flatMap((key) => {
    const values = [before.get(key), edited.get(key), newest.get(key)] as const
    if (edited.has(key) && newest.has(key)) return { key, value: mergeEntry(merge, values) }
    if (!before.has(key)) return { key, value: edited.has(key) ? values[1] : values[2] }
    // One has removed what the other has changed. It stays if it was changed here, and a form's row in any case.
    const left = edited.has(key) ? values[1] : mergeEntry === mergeRow && values[2]
    return left && !isReference(left) && !isSameContent(values[0], left) ? { key, value: left } : []
  })
}

/** Each has put another entry in place of the only one, as where a single company is chosen. */
const isOtherChoice = (lists: Three<unknown[]>, keys: string[][]) =>
  lists.every(({ length }) => length === 1) && new Set(keys.flat()).size === 3

/** Coordinates and the like, where each number has its place. */
const hasPlaces = (lists: Three<unknown[]>) =>
  lists.flat().some((entry) => typeof entry === 'number' || Array.isArray(entry))

function mergeList(merge: Merge, lists: Three<unknown[]>): unknown[] {
  const keys = entryKeys(lists)
  if (hasPlaces(lists) || isOtherChoice(lists, keys) || isUnclear(lists, keys)) {
    merge.conflicts.add(merge.field)
    return lists[1]
  }
  return mergeEntries(merge, lists, followPlaces(keys), mergeEntry).map(({ value }) => value)
}

function mergeEntry(merge: Merge, entries: Three<unknown>): unknown {
  const one = changedByOne(entries)
  if (one) return one.value
  return entries.every(isRecord) ? mergeFields(merge, entries as Three<Fields>, mergeValue) : entries[1]
}

function mergeFields(merge: Merge, values: Three<Fields>, mergeField: MergeValue): Fields {
  const [before, edited, newest] = values
  const merged = { ...newest }
  for (const name of namesIn(before, edited)) {
    if (!isSameContent(before[name], edited[name]))
      merged[name] = mergeField({ ...merge, field: name }, [before[name], edited[name], newest[name]])
  }
  return merged
}

/** What says of which kind an object is: the other fields of two kinds don't belong together. */
const kindFields = ['_id', '_class', 'type']

function isOneValue(merge: Merge, [before, edited, newest]: Three<Fields>): boolean {
  if (/scoring/i.test(merge.field)) return true
  if (kindFields.some((name) => !isSameContent(edited[name], newest[name]))) return true
  const isPlain = (value: unknown) => !isRecord(value) && !Array.isArray(value)
  return (
    !before._id &&
    namesIn(edited, newest).some(
      (name) => isPlain(edited[name]) && !changedByOne([before[name], edited[name], newest[name]]),
    )
  )
}

/** Somebody else's changes of other fields would go with the one that both have changed. */
const losesOthers = ([before, edited, newest]: Three<Fields>): boolean =>
  !edited._id &&
  namesIn(before, newest).some(
    (name) => isSameContent(before[name], edited[name]) && !isSameContent(before[name], newest[name]),
  )

const listOf = (value: unknown) => (Array.isArray(value) || !isEmpty(value) ? value : [])

function mergeValue(merge: Merge, values: Three<unknown>): unknown {
  const one = changedByOne(values)
  if (one) return one.value
  const lists = values.map(listOf)
  if (lists.every(Array.isArray)) return mergeList(merge, withGivenIds(lists as unknown as Three<unknown[]>))
  const [, edited] = values
  if (!values.every(isRecord)) return edited
  const records = values as Three<Fields>
  if (!isOneValue(merge, records)) return mergeFields(merge, records, mergeValue)
  if (!/scoring/i.test(merge.field) && losesOthers(records)) merge.conflicts.add(merge.field)
  return edited
}

/*
 * The answers of a filled form: objects by the codes of its headers and items. Rows stand in lists, or by their
 * places among the others.
 */

const isRemovedRow = (value: unknown) => value === '__DISABLED'
const isPlacedRow = ([place, value]: [string, unknown]) =>
  /^\d+$/.test(place) && (isRemovedRow(value) || (isRecord(value) && 'completed' in value))
const isRowList = (value: unknown): value is unknown[] =>
  Array.isArray(value) && value.every((row) => !row || isRemovedRow(row) || (isRecord(row) && !row._id))
const isScore = (code: string) => /score|severity|probability|frequency|taxonomy/i.test(code)

/** A removed row is stored without its code. New rows come in front, so its place from the end tells it. */
function rowKeys(lists: Three<unknown[]>): string[][] {
  const [before] = lists
  return lists.map((rows, which) => {
    const keys = rows.map((row, index) => {
      const place = rows.length - index
      const isNew = place > before.length
      return String(idOf(row) ?? (isNew ? `${which}#${place}` : (idOf(before.at(-place)) ?? `#${place}`)))
    })
    return distinct(keys)
  })
}

function mergeRow(merge: Merge, rows: Three<unknown>): unknown {
  const merged = mergeEntry(merge, rows)
  if (!isRecord(merged) || !rows.every(isRecord)) return merged
  const [before, edited, newest] = rows as Three<Fields>
  const scores = namesIn(before, edited, newest).filter(isScore)
  const isScored = (row: Fields) => scores.some((code) => !isSameContent(before[code], row[code]))
  // Half of one score and half of another would be a score that nobody gave.
  const score = scores.map((code) => [code, edited[code]])
  return isScored(edited) && isScored(newest) ? { ...merged, ...Object.fromEntries(score) } : merged
}

function splitAnswers(answers: unknown) {
  const members = Object.entries(answers ?? {})
  const placed = members.filter(isPlacedRow)
  return {
    rows: placed.map(([, row]) => row),
    /** How many headers and items stand before each row. */
    ahead: placed.map(([place], index) => Number(place) - index),
    others: Object.fromEntries(members.filter((member) => !isPlacedRow(member))),
  }
}

function mergeAnswers(merge: Merge, values: Three<unknown>): unknown {
  const one = changedByOne(values)
  if (one) return one.value
  const lists = values.map(listOf)
  if (lists.every(isRowList)) {
    const rows = lists as unknown as Three<unknown[]>
    return mergeEntries(merge, rows, rowKeys(rows), mergeRow).map(({ value }) => value)
  }
  if (!values.every((value) => !value || isRecord(value) || isRowList(value)))
    return mergeValue(merge, values)

  const [before, edited, newest] = values.map(splitAnswers) as unknown as Three<
    ReturnType<typeof splitAnswers>
  >
  const rows = [before.rows, edited.rows, newest.rows] as const
  const keys = rowKeys(rows)
  const merged = mergeFields(merge, [before.others, edited.others, newest.others], mergeAnswers)
  let ahead = 0
  for (const [index, { key, value }] of mergeEntries(merge, rows, keys, mergeRow).entries()) {
    ahead = Math.max(ahead, (newest.ahead[keys[2]!.indexOf(key)] ?? edited.ahead[keys[1]!.indexOf(key)])!)
    merged[index + ahead] = value
  }
  return merged
}

const isOfCompany = (name: string) => /Refs?$/.test(name) && !/^companyRef|ByRef$/.test(name)

/**
 * One has given the record to another company while the other chose people or places of the old one. What is
 * missing was not chosen: some records come back without fields that the server doesn't keep.
 */
function mixesCompanies([before, edited, newest]: Three<Fields>): boolean {
  const isChosen = (record: Fields, name: string) =>
    !isEmpty(record[name]) && !isSameContent(before[name], record[name])
  const isMoved = (record: Fields) => isChosen(record, 'companyRef')
  const hasOthers = (record: Fields) =>
    Object.keys(record).some((name) => isOfCompany(name) && isChosen(record, name))
  return isMoved(edited) ? hasOthers(newest) : isMoved(newest) && hasOthers(edited)
}

/**
 * Lays what was changed here over the newest record, where others may have changed the rest. Of two edits of the
 * same field the one made here counts. Entries of lists are told apart by their ids, or by a `key` or `name` that nobody
 * has changed. The result shares its parts with the records that are given.
 *
 * @example const { record, conflicts } = mergeRecord(before, edited, newest)
 */
export function mergeRecord<Kind extends object>(
  before: Kind,
  edited: Kind,
  newest: Kind,
  options: MergeOptions = {},
): Merged<Kind> {
  const { whole = ['json'] } = options
  const conflicts = new Set<string>()
  const records = [before, edited, newest] as unknown as Three<Fields>
  const merged = { ...records[2] }
  for (const field of namesIn(before, edited)) {
    const values = records.map((record) => record[field]) as unknown as Three<unknown>
    if (isSameContent(values[0], values[1])) continue
    if (whole.includes(field)) {
      if (!changedByOne(values)) conflicts.add(field)
      merged[field] = values[1]
      continue
    }
    const merge = { ...options, conflicts, field }
    merged[field] = field === 'data' ? mergeAnswers(merge, values) : mergeValue(merge, values)
  }
  if (mixesCompanies(records)) conflicts.add('companyRef')
  return { record: merged as Kind, conflicts: [...conflicts] }
}

/** Whether what was changed here has taken the place of something that others have changed. */
export const replacesOther = (
  before: object,
  edited: object,
  newest: object,
  { record, conflicts }: Merged<object>,
): boolean =>
  conflicts.length > 0 ||
  namesIn(before, edited).some((name) => {
    const values = [before, edited, newest].map((one) => (one as Fields)[name])
    return (record as Fields)[name] === values[1] && !changedByOne(values as unknown as Three<unknown>)
  })
