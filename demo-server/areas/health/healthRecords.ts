/*
 * Settles who may treat a health record as their own, checks assessments through the defaults, and
 * lets prescriptions be sought by examination. The table completionRights serves twice: its values
 * name the right that completes a record, and its keys are the paths for which treatsAsOwn gets an
 * isInCharge check.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** The right that completes a record of each kind. */
const completionRights: Record<string, string | ((record: StoredRecord) => string)> = {
  // One path holds several kinds of examination, so the right depends on the class of the record.
  examination: ({ _class }) =>
    String(_class).includes('AdHoc') ? 'EXAMINATION_POLICLINIC_COMPLETE' : 'MANDATORY_EXAMINATION_COMPLETE',
  prescription: 'EXAMINATION_POLICLINIC_COMPLETE',
  examinationReport: 'EXAMINATION_REPORT_COMPLETE',
  'healthcare/examination-referral': 'EXAMINATION_REFERRAL_COMPLETE',
  'healthcare/examination-test-item': 'MANDATORY_EXAMINATION_COMPLETE',
  'jobtransfer-examination': 'MANDATORY_EXAMINATION_COMPLETE',
  'returntowork-assessment': 'MANDATORY_EXAMINATION_COMPLETE',
}

/** Whoever answers for a record changes it, and what waits to be completed is open to those who complete it. */
const isInCharge = (path: string) => (record: StoredRecord, records: Records) => {
  // Can't be missing, as isInCharge is made just for the keys of that table. An assignee passes in
  // whatever state the record is; others need the right and a record awaiting completion.
  const right = completionRights[path]!
  const assignees = (record.assigneeRefs ?? []) as Reference[]
  return (
    assignees.some((assignee) => idOf(assignee) === records.user._id) ||
    (record.state === 'AWAITING_COMPLETION' &&
      records.holds(typeof right === 'string' ? right : right(record)))
  )
}

const results: unknown[] = ['MAYWORK', 'RESTRICTED', 'CHANGE_OF_DUTY', 'CANNOTWORK']

/** An assessment has a result, and doesn't end before it starts. */
function demandAssessment({ startTime, endTime, result }: Record<string, unknown>): Record<string, unknown> {
  // Equal times pass; a time of 0 counts as missing.
  if (!startTime || !endTime || Number(endTime) < Number(startTime) || !results.includes(result))
    throw new Refusal(400, 'MALFORMED_REQUEST')
  // Runs as a defaults function, so it returns the fields to add, here none.
  return {}
}

export default defineArea({
  defaults: { 'jobtransfer-examination': demandAssessment, 'returntowork-assessment': demandAssessment },
  treatsAsOwn: Object.fromEntries(Object.keys(completionRights).map((path) => [path, isInCharge(path)])),
  changedByPost: [
    'prescription',
    'examinationReport',
    'healthcare/examination-referral',
    'healthcare/examination-test-item',
  ],
  filters: {
    prescription: {
      // One id or a list of them may be asked for; flat makes a list of both.
      examIds: (wanted, { examinationRef }) => [wanted].flat().includes(idOf(examinationRef)),
    },
  },
})
