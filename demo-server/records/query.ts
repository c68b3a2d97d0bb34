/*
 * Finds the records that match a query, then sorts the matches, then cuts out the page, so pages
 * are counted over the sorted result. Dropping fields is a separate step for the caller to take
 * last, since filter and sort may read fields that the answer leaves out. Sorting, paging and
 * picking leave the records and lists they are given unchanged.
 */
import type { EntityQuery } from '../../src/offline/queryMatcher.ts'
import { fieldsOf, type Filter, recordFilter } from '../../src/offline/recordFilter.ts'
import type { StoredRecord } from './store.ts'

export { companyIdsOf } from '../../src/offline/recordFilter.ts'

/** The records that a query asks for, in its order and on its page. */
export function selectRecords<Kind extends StoredRecord>(
  records: Kind[],
  query: EntityQuery,
  filters: Record<string, Filter<StoredRecord>> = {},
): Kind[] {
  const found = records.filter(recordFilter(query, filters))
  return pageOf(sorted(found, query.sort), query)
}

function sorted<Kind extends StoredRecord>(records: Kind[], sort: unknown): Kind[] {
  const { field, inverse } = fieldsOf(sort)
  if (typeof field !== 'string') return records
  const collator = new Intl.Collator('tr', { numeric: true })
  const turn = inverse ? -1 : 1
  return records.toSorted((a, b) => {
    const [left, right] = [a[field], b[field]]
    // Only a pair of numbers is subtracted; any other pair is compared as text, with a missing
    // value as the empty string. The numeric collator puts "a2" before "a10".
    if (typeof left === 'number' && typeof right === 'number') return turn * (left - right)
    return turn * collator.compare(String(left ?? ''), String(right ?? ''))
  })
}

export function pageOf<Kind>(records: Kind[], { pageSize, currentPage, notPaged }: EntityQuery): Kind[] {
  const size = Number(pageSize)
  if (notPaged || !(size > 0)) return records
  // Pages count from 1, and a missing or lower one means the first: size 2 and page 2 give
  // slice(2, 4).
  const start = (Math.max(Number(currentPage) || 1, 1) - 1) * size
  return records.slice(start, start + size)
}

/** Only the fields that a query names, with what every record carries, or all but the excluded ones. */
export function pickFields(records: StoredRecord[], { fields, excludedFields }: EntityQuery): StoredRecord[] {
  if (Array.isArray(excludedFields)) {
    const isKept = ([name]: [string, unknown]) => !excludedFields.includes(name)
    return records.map((record) => Object.fromEntries(Object.entries(record).filter(isKept)) as StoredRecord)
  }
  if (!Array.isArray(fields) || !fields.length) return records
  const names = [...new Set(['_id', '_class', 'name', 'ownerId', ...(fields as string[])])]
  return records.map((record) => {
    const picked: Record<string, unknown> = {}
    for (const name of names) if (record[name] !== undefined) picked[name] = record[name]
    return picked as StoredRecord
  })
}
