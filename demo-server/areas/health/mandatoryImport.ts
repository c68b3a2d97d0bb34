/*
 * Counts examinations for a report and turns imported rows of past mandatory examinations into
 * completed records.
 */
import { defineArea } from '../../areas.ts'
import { minute } from '../../seed/random.ts'
import { namedRecord } from '../incidents/importedRows.ts'

export default defineArea({
  reports: {
    EXAMINATION: ({ list }) => ({
      statValues: [{ name: 'EXAMINATION_MANDATORY.MULTIPLE_NAME', value: list.length }],
    }),
  },
  // Past examinations come without their answers.
  imports: {
    examination: {
      readers: (records) => ({ doctorName: (text) => namedRecord(records, ['user'], text) }),
      // The type from the row becomes the end of the class name, so it must be spelled as the
      // class is. Types other than PeriodicExamination get the name of the admittance examination.
      // The end is set ten minutes after the start.
      finish({ doctorName, examinationType, examinationDate, ...row }) {
        return {
          ...row,
          _class: `com.halvestor.tulan.model.health.examination.${String(examinationType)}`,
          type: examinationType,
          name: examinationType === 'PeriodicExamination' ? 'Periyodik Muayene' : 'İşe Giriş Muayenesi',
          startTime: examinationDate,
          endTime: Number(examinationDate) + 10 * minute,
          assigneeRefs: [doctorName],
          diagnosisList: [],
          state: 'COMPLETED',
          ministerySendState: 'NOT_SENT',
        }
      },
    },
  },
})
