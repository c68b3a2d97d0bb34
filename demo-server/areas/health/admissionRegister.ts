/*
 * Builds the health unit's admission register as a record type that stores nothing itself. Its
 * gather function collects examinations, interventions, assessments and vaccinations on demand,
 * gives them a common date and sorts them. A filter narrows the result by record class, and a
 * report counts it.
 */
import { defineArea } from '../../areas.ts'
import type { Records } from '../../records/records.ts'
import { typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'

const path = 'healthcare/admission-register'
/** What the health unit enters in its register. */
const entered = [
  'examination',
  'healthcare/intervention',
  'jobtransfer-examination',
  'returntowork-assessment',
  'vaccination',
]

/**
 * The types keep their date in different fields; the first one present wins, with the creation
 * date as a last resort.
 */
const timeOf = ({ occuranceDate, startTime, vaccinationDate, creationDate }: StoredRecord) =>
  Number(occuranceDate ?? startTime ?? vaccinationDate ?? creationDate)

/**
 * Kinds of entries that the user may not list are left out, and the rest of the register still
 * appears.
 */
const mayList = (records: Records) => (path: string) => {
  const { list } = typeOf(path).rights
  return !list || records.holds(list)
}

const reported = /(Periodic|Admittance|JobTransfer)Examination$|ReturnToWorkAssessment$/

export default defineArea({
  filters: {
    [path]: { onlyIbysRelatedEntities: (wanted, { _class }) => !wanted || reported.test(String(_class)) },
  },
  reports: {
    ADMISSION_REGISTER: ({ list }) => ({
      statValues: [{ name: 'ADMISSION_REGISTER.NAME', value: list.length }],
    }),
  },
  recordTypes: [
    {
      path,
      className: 'com.halvestor.tulan.model.health.AdmissionRegisterItem',
      name: 'ADMISSION_REGISTER',
      rights: {},
      // The order of the spread matters: a record's own send state replaces the default, while the
      // common date replaces the record's. The newest entry comes first.
      gather: (records) =>
        entered
          .filter(mayList(records))
          .flatMap((path) => records.query(path, { includeArchiveds: true }))
          .map((record): StoredRecord => ({
            ministerySendState: 'NOT_APPLICABLE',
            ...record,
            occuranceDate: timeOf(record),
          }))
          .toSorted((one, other) => timeOf(other) - timeOf(one)),
    },
  ],
})
