/*
 * Turns the text cells of imported sheets into preventive actions and their items. The readers
 * look up names as records, and finish then moves the results from the sheet's columns to the
 * reference fields. Items take over both steps from actions and add checks that need a parent
 * action and compare due dates with it.
 */
import type { ImportRules } from '../../areas.ts'
import type { Records } from '../../records/records.ts'
import type { Reference } from '../../context.ts'
import { Fault } from '../general/imports.ts'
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

export const actionImport: ImportRules = {
  readers,
  finish: ({ assignee, supervisor, parentUniqueName, ...row }, settings) => ({
    ...scored.finish(row, settings),
    assigneeRefs: assignee ? [assignee] : [],
    supervisingUserRef: supervisor,
    parentRef: parentUniqueName,
  }),
}

/**
 * The action's date is stretched to the last millisecond of its day in the server's time zone.
 * With an action due at 09:00, an item due at 17:00 that day passes, but one due at midnight the
 * next day doesn't. A missing date on either side gives false.
 */
export const isDueAfter = (dueDate: unknown, action: Record<string, unknown>): boolean =>
  !!dueDate &&
  !!action.dueDate &&
  Number(dueDate) > new Date(Number(action.dueDate)).setHours(23, 59, 59, 999)

export const itemImport: ImportRules = {
  ...actionImport,
  checks: {
    parentUniqueName({ parentUniqueName }) {
      if (!parentUniqueName)
        throw new Fault(['Aksiyonun bir DÖF’ü olmalı.', 'An item needs its corrective action.'])
    },
    dueDate({ dueDate, parentUniqueName }, records) {
      // The reader has already turned the cell into a reference, so its _id can be looked up.
      // Without a parent there is nothing to compare.
      const action = parentUniqueName && records.get('preventive', (parentUniqueName as Reference)._id)
      if (action && isDueAfter(dueDate, action as Record<string, unknown>))
        throw new Fault([
          'Termin, DÖF’ün termininden sonra olamaz.',
          "It can't be due after its corrective action.",
        ])
    },
  },
}
