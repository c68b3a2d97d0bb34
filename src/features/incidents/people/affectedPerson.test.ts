/*
 * Checks which kinds of people a tenant's modules allow, and how a chosen job joins a record's
 * origins. Neither test needs a session: the first passes its own module check, the second works
 * on a plain record.
 */
import { expect, test } from 'vitest'
import { addSubcontractorJob, personTypeChoice } from './affectedPerson'

test.each([
  ['EMPLOYEE SUBCONTRACTOR', 'EMPLOYEE SUBCONTRACTOR THIRD_PARTY', undefined],
  ['EMPLOYEE INCIDENT_OSHA', 'EMPLOYEE THIRD_PARTY', undefined],
  ['SUBCONTRACTOR INCIDENT_OSHA', 'SUBCONTRACTOR THIRD_PARTY', undefined],
  ['SUBCONTRACTOR', 'SUBCONTRACTOR', 'SUBCONTRACTOR'],
  ['INCIDENT_OSHA', '', 'THIRD_PARTY'],
])('with the modules %s the kinds are "%s"', (modules, kinds, preset) => {
  const choice = personTypeChoice((module) => modules.split(' ').includes(module))
  expect([choice.buttons.join(' '), choice.preset]).toEqual([kinds, preset])
})

// The job is looked up first: if it is there, its firm isn't added either. A firm already listed
// isn't repeated, so only the job follows it.
test.each([
  [undefined, ['job', 'firm']],
  [['finding'], ['finding', 'job', 'firm']],
  [['job'], ['job']],
  [['firm'], ['firm', 'job']],
])('origins %j become %j with a chosen job', (before, after) => {
  const record = { stemmingEntityRefs: before?.map((_id) => ({ _id })) }
  addSubcontractorJob(record, { _id: 'job', subcontractorRef: { _id: 'firm' } })
  expect(record.stemmingEntityRefs?.map(({ _id }) => _id)).toEqual(after)
})
