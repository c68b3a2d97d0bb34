/*
 * Checks originsOf and showCauses with references whose types come both in the short form, such as
 * .Incident, and as full class names.
 */
import { expect, test } from 'vitest'
import { originsOf, type ReturnToWorkAssessment, showCauses } from './returnToWork'

const incident = { _id: 'i1', type: '.Incident', name: 'Cut' }
const otherIncident = { _id: 'i2', type: 'com.halvestor.tulan.model.incident.Incident', name: 'Fall' }
const report = { _id: 'r1', type: 'com.halvestor.tulan.model.health.examination.report.ExaminationReport' }
const disease = { _id: 'd1', type: 'com.halvestor.tulan.model.health.disease.OccupationalDisease' }
/**
 * Its type contains none of the words incident, report or occupational, so it belongs to no cause
 * field.
 */
const examination = { _id: 'e1', type: '.AdHocExamination' }

test('the origins name each cause, and what that came from, once', () => {
  const record: ReturnToWorkAssessment = {
    relatedIncident: { _id: 'i1', _class: '.Incident', name: 'Cut' },
    relatedReport: { ...report, stemmingEntityRefs: [examination, incident] },
    relatedIllness: null,
  }
  // The report comes first, then its own origins e1 and i1. The related incident is i1 again and
  // is dropped as a repeat.
  expect(originsOf(record).map(({ _id }) => _id)).toEqual(['r1', 'e1', 'i1'])
  expect(originsOf({})).toEqual([])
})

// With two incidents and none chosen the last one wins, so i1 is expected. A chosen i2 stays
// because it is among the origins, while a chosen one that is no longer among them is cleared.
test.each<[string, ReturnToWorkAssessment, (string | undefined)[]]>([
  ['no origins', {}, [undefined, undefined, undefined]],
  ['one of each', { stemmingEntityRefs: [report, disease, examination, incident] }, ['i1', 'r1', 'd1']],
  ['two of a kind', { stemmingEntityRefs: [otherIncident, incident] }, ['i1', undefined, undefined]],
  [
    'a chosen one that brought another',
    { relatedIncident: otherIncident, stemmingEntityRefs: [otherIncident, incident] },
    ['i2', undefined, undefined],
  ],
  [
    'one that was given up',
    { relatedIncident: incident, stemmingEntityRefs: [] },
    [undefined, undefined, undefined],
  ],
])('causes of a stored assessment with %s', (_, record, ids) => {
  // The record is changed in place and nothing is returned, so the fields are read only after this
  // call.
  showCauses(record)
  const { relatedIncident, relatedReport, relatedIllness } = record
  expect([relatedIncident, relatedReport, relatedIllness].map((cause) => cause?._id)).toEqual(ids)
})
