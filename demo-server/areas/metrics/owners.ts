import type { Records } from '../../records/records.ts'
import { type RecordType, typeCodes } from '../../records/recordTypes.ts'
import type { StoredRecord } from '../../records/store.ts'

/** The records with some label by their types; a type without any is left out unless it is always named. */
export const ownersByType = (
  records: Records,
  types: Iterable<RecordType>,
  hasLabel: (record: StoredRecord) => boolean,
  isAlwaysNamed: (type: RecordType) => boolean | undefined,
): Record<string, StoredRecord[]> =>
  Object.fromEntries(
    [...types]
      .filter(({ rights }) => !rights.list || records.holds(rights.list))
      .flatMap((type) => {
        const { path, className } = type
        const found = records.query(path).filter(hasLabel)
        if (!found.length && !isAlwaysNamed(type)) return []
        return [[typeCodes[path] ?? className, found.map((record) => ({ ...record, actualType: className }))]]
      }),
  )
