import type { EntityReference, TulanRecord } from '@/core/records/types'

export interface PsychotechnicExam extends TulanRecord {
  employeeRef?: EntityReference
  examinedByRef?: EntityReference
  examinationDate?: number | null
  psychologicalExam?: string
  psychotechnicExam?: string
  passedExam?: boolean
  decision?: string
  notes?: string
  nextMandatoryDate?: number | null
  nextMandatoryDateReason?: string
}

const dateOf = ({ _id, examinationDate, creationDate }: PsychotechnicExam): number =>
  _id ? (examinationDate ?? Number(creationDate ?? 0)) : -Infinity

/**
 * Who has to be examined by now, by the newest entry of each. The server adds an entry without an id for
 * everybody who has to be examined and never was.
 */
export function dueEntries<Entry extends PsychotechnicExam>(entries: readonly Entry[], now: number): Entry[] {
  const newest = new Map<unknown, Entry>()
  for (const entry of entries) {
    const employee = entry.employeeRef?._id ?? entry
    const known = newest.get(employee)
    if (!known || dateOf(entry) > dateOf(known)) newest.set(employee, entry)
  }
  return [...newest.values()].filter(
    ({ nextMandatoryDate }) => !!nextMandatoryDate && nextMandatoryDate <= now,
  )
}
