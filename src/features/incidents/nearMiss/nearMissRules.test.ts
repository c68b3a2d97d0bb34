/*
 * Checks the near miss rules on small records: when approval needs a score, which kind of person
 * is shown, and which subcontractor job survives opening, choosing and saving. The form cases go
 * through a helper that sets the page's user before it prepares the record, since the outcome
 * depends on the enabled modules.
 */
import { expect, test } from 'vitest'
import { page } from '@/core/page'
import type { NearMiss } from './nearMiss'
import { chooseJob, completeForSave, needsScoreFor, prepareNearMiss } from './nearMissRules'

/**
 * Changes the record in place and returns the same object. An undefined modules argument takes the
 * default pair, whereas an empty array means that no module is enabled.
 */
function opened(record: NearMiss, modules = ['EMPLOYEE', 'SUBCONTRACTOR']): NearMiss {
  page.user = { isModuleEnabled: (id: string) => modules.includes(id) } as never
  prepareNearMiss(record)
  return record
}

// A score counts only with both its class and a value above zero: 6 without a class still needs
// scoring. Refusing or reopening needs none.
test.each([
  ['AwaitingApproval', 'Open', { _class: '.MatrixRiskScoring', riskScore: 0 }, true],
  ['AwaitingApproval', 'Open', { riskScore: 6 }, true],
  ['AwaitingApproval', 'Open', { _class: '.MatrixRiskScoring', riskScore: 6 }, false],
  ['AwaitingApproval', 'Refused', undefined, false],
  ['Completed', 'Open', undefined, false],
])('%s to %s with %j needs a score: %s', (state, target, riskScoring, isNeeded) => {
  expect(needsScoreFor({ state, riskScoring }, target)).toBe(isNeeded)
})

// The last row shows the tenant's preset winning: without modules even an EMPLOYEE becomes
// THIRD_PARTY.
test.each([
  ['com.halvestor.tulan.model.OutsourceAssignee', undefined, 'THIRD_PARTY'],
  ['THIRD_PARTY_PERSON', undefined, 'THIRD_PARTY'],
  ['com.halvestor.tulan.model.employee.SubcontractorEmployee', undefined, 'SUBCONTRACTOR'],
  ['EMPLOYEE', undefined, 'EMPLOYEE'],
  ['EMPLOYEE', [], 'THIRD_PARTY'],
])('a person of type %s, with the modules %j, is shown as %s', (type, modules, shown) => {
  expect(opened({ _id: 'n', predefinedPerson: { _id: 'p', type } }, modules).affectedPersonType).toBe(shown)
})

// A stored job counts only while it is among the origins; otherwise the first job there is shown,
// as for "gone".
test.each([
  [undefined, 'first'],
  ['second', 'second'],
  ['gone', 'first'],
])('with the stored job %s the form shows %s', (_id, shown) => {
  const stemmingEntityRefs = [
    { _id: 'firm', type: '.Subcontractor' },
    { _id: 'first', type: '.SubcontractorJob' },
    { _id: 'second', type: '.SubcontractorJob' },
  ]
  const record = opened({ _id: 'n', stemmingEntityRefs, relatedSubcontractorJob: { _id } })
  expect(record.relatedSubcontractorJob?._id).toBe(shown)
})

// Taking the job away removes both jobs and the firm. Choosing "third" does the same, then saving
// adds it and its firm "other". Choosing "second" again changes nothing, so even "first" stays.
test.each([
  [null, undefined, ['incident']],
  [
    { _id: 'third', _class: '.SubcontractorJob', subcontractorRef: { _id: 'other' } },
    'third',
    ['incident', 'third', 'other'],
  ],
  [{ _id: 'second' }, 'second', ['incident', 'firm', 'first', 'second']],
])('after the job %j was chosen and stored the form shows %s', (job, shown, origins) => {
  const record = opened({
    _id: 'n',
    stemmingEntityRefs: [
      { _id: 'incident', type: '.Incident' },
      { _id: 'firm', type: '.Subcontractor' },
      { _id: 'first', type: '.SubcontractorJob' },
      { _id: 'second', type: '.SubcontractorJob' },
    ],
    relatedSubcontractorJob: { _id: 'second' },
  })
  chooseJob(record, job)
  completeForSave(record)
  // Prepares the record again as a reopened form would, which shows whether the origins alone
  // bring back the right job.
  prepareNearMiss(record)
  expect(record.relatedSubcontractorJob?._id).toBe(shown)
  expect(record.stemmingEntityRefs?.map(({ _id }) => _id)).toEqual(origins)
})
