/*
 * Turns the rows of an imported sheet into completed training sessions. Each row names one
 * employee; the readers replace cells with references and numbers, sessionOf shapes the row into a
 * session with a single attendee, and united joins rows that describe the same session. Once such
 * a session is created, it is passed to certify.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import { refTo } from '../../seed/samples.ts'
import { Fault } from '../general/imports.ts'
import { namedRecord } from '../incidents/importedRows.ts'
import { identityOf } from '../organisation/sheetRows.ts'
import { certify } from './certificates.ts'

type Fields = Record<string, unknown>

const minute = 60_000
const trainerColumns = [
  ['assigneeTckimlik', 'assigneeName'],
  ['assignee2Tckimlik', 'assigneeName2'],
  ['assignee3Tckimlik', 'assigneeName3'],
  ['assignee4Tckimlik', 'assigneeName4'],
  ['assignee5Tckimlik', 'assigneeName5'],
] as const

/** A user of the tenant, or somebody from outside. */
function trainerOf(records: Records, id: string): Reference {
  const user = records.all<User>('user').find((one) => identityOf(one) === id)
  return user ? referenceTo(user) : { type: 'com.halvestor.tulan.model.OutsourceAssignee', _id: id }
}

/**
 * The number may be either of the two on the employee. A company in the row must match as well, so
 * companyRef has to be a reference by the time this runs; without one, the first match in any
 * company is taken.
 */
function employeeOf(records: Records, text: string, companyRef: unknown): Reference {
  const employee = records
    .all('employee')
    .find(
      (one) =>
        [one.uniqueName, one.internalUniqueName].includes(text) &&
        (!companyRef || (one.companyRef as Reference)._id === (companyRef as Reference)._id),
    )
  if (employee) return refTo('employee', employee)
  throw new Fault([`“${text}” numaralı bir çalışan yok.`, `No employee has the number “${text}”.`])
}

function readMinutes(text: string): number {
  // Text that Number can't read becomes NaN, which fails the comparison just as zero and negative
  // durations do.
  const minutes = Number(text)
  if (minutes > 0) return minutes
  throw new Fault([`“${text}” bir süre değil.`, `“${text}” is no duration.`])
}

/** One row: an employee who attended. */
function sessionOf(row: Fields): Fields {
  const { companyRef, employeeUniqueName, trainingName, trainingDuration, dueDate, endDate, _class } = row
  // A trainer counts only if the id column is filled. The name in the sheet is a fallback: a name
  // in the reference overwrites it, while an outsider's reference has none.
  const trainers = trainerColumns.flatMap(([id, name]) =>
    row[id] ? [{ name: row[name], ...(row[id] as Reference) }] : [],
  )
  return {
    _class,
    companyRefs: companyRef ? [companyRef] : [],
    specRefs: trainingName,
    assigneeRefs: trainers,
    attendeeRefs: [employeeUniqueName],
    dueDate,
    endDate,
    durationInMinutes: trainingDuration,
    durationInMilliseconds: Number(trainingDuration) * minute,
    remoteTrainingInfo: row.remote ? { remoteTraining: true } : {},
    forceRenewal: row.forceRenewal,
    ministerySendState: row.submittedToIbys ? 'SENT_SUCCESSFUL' : 'NOT_SENT',
    completed: true,
  }
}

/** Rows that say the same of a session are about that one. Everybody in them has passed. */
function united(rows: Fields[]): Fields[] {
  const sessions = new Map<string, Fields>()
  for (const { attendeeRefs, ...session } of rows) {
    // All fields but the attendee make up the key, so rows that differ in a single trainer or
    // minute stay separate sessions. Rows for A, B and A again give one session with A and B.
    const key = JSON.stringify(session)
    const known = (sessions.get(key)?.attendeeRefs ?? []) as Reference[]
    const [attendee] = attendeeRefs as [Reference]
    const all = known.some(({ _id }) => _id === attendee._id) ? known : [...known, attendee]
    sessions.set(key, { ...session, attendeeRefs: all, result: { successfulEmployeeRefs: all } })
  }
  return [...sessions.values()]
}

export default defineArea({
  imports: {
    training: {
      mayBeEmpty: ['dueDate', 'endDate'],
      readers: (records) => ({
        employeeUniqueName: (text, row) => employeeOf(records, text, row.companyRef),
        // Several trainings may stand in one cell, parted by semicolons; blank pieces are dropped,
        // so “A; ;B” gives two.
        trainingName: (text) =>
          text
            .split(';')
            .flatMap((name) => name.trim() || [])
            .map((name) => namedRecord(records, ['custom-training-spec'], name)),
        trainingDuration: readMinutes,
        ...Object.fromEntries(trainerColumns.map(([id]) => [id, (text: string) => trainerOf(records, text)])),
      }),
      finish: sessionOf,
      merge: united,
    },
  },
  // Only imported sessions are completed when they are made.
  afterCreate: {
    training: (session, records) => void (session.completed && certify(records, session)),
  },
})
