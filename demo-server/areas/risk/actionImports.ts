import type { ImportRules } from '../../areas.ts'
import type { Records } from '../../records/records.ts'
import { namedRecord, scoredImport } from '../incidents/importedRows.ts'

const scored = scoredImport('findingDate')

function readers(records: Records) {
  const person = (text: string) => namedRecord(records, ['user', 'employee'], text)
  return {
    ...scored.readers(records),
    assignee: person,
    supervisor: person,
    parentUniqueName: (text: string) => namedRecord(records, ['preventive'], text),
  }
}

/** Of actions and of their items. */
export const actionImport: ImportRules = {
  readers,
  finish: ({ assignee, supervisor, parentUniqueName, ...row }, settings) => ({
    ...scored.finish(row, settings),
    assigneeRefs: assignee ? [assignee] : [],
    supervisingUserRef: supervisor,
    parentRef: parentUniqueName,
  }),
}
