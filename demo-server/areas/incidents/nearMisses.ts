/*
 * Completes newly created near misses and gives imports a reader for the person involved. An
 * import reuses the scored row readers, while creation fills defaults, stores the record and only
 * then hands it to createImportedAction.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { createImportedAction, namedRecord, scoredImport } from './importedRows.ts'

const rows = scoredImport('date')

export default defineArea({
  imports: {
    'near-miss': {
      ...rows,
      readers: (records) => ({
        ...rows.readers(records),
        predefinedPerson: (text) => namedRecord(records, ['employee', 'subcontractor-employee'], text),
      }),
    },
  },
  afterCreate: {
    'near-miss'(created, records, { store }) {
      const isReport = records.user.managingRoles.includes('VELSHARE_USER')
      // The order of the spreads matters: defaults yield to sent values, and both yield to the
      // forced state and origin of a report.
      const nearMiss = store.put('near-miss', {
        name: created.description,
        state: 'Open',
        channel: 'WEB',
        origin: 'MANAGING_USER',
        ...created,
        ...(isReport && { state: 'AwaitingApproval', origin: 'EMPLOYEE_USER' }),
      })
      createImportedAction('near-miss', nearMiss, records, store)
    },
  },
  printLines: {
    'near-miss': ({ date, description, predefinedPerson }) => [
      new Date(Number(date)).toLocaleString('tr'),
      String(description ?? ''),
      (predefinedPerson as Reference | undefined)?.name ?? '',
    ],
  },
})
