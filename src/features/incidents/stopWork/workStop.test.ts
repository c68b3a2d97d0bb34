/*
 * Checks how an order finds its source among its stemming references, and what changing the job
 * does to those references.
 */
import { expect, test } from 'vitest'
import { changeJob, sourceOf, type WorkStop } from './workStop'

const model = 'com.halvestor.tulan.model'

// Class names come in full, with only a leading dot, or as a short key. NonConformitySet has no
// source because the pattern must match up to the end of the name.
test.each([
  [`${model}.incident.Incident`, 'INCIDENT'],
  ['.Incident', 'INCIDENT'],
  ['NCR', 'NONCONFORMITY'],
  [`${model}.ncr.NonConformity`, 'NONCONFORMITY'],
  [`${model}.nearmiss.NearMiss`, 'NEAR_MISS'],
  [`${model}.ncr.NonConformitySet`, undefined],
  [undefined, undefined],
])('an order made from %s has the source %s', (type, source) => {
  // The job stands first, so the search has to pass over a reference that is no trigger.
  const stemmingEntityRefs = [
    { _id: 'job', type: '.SubcontractorJob' },
    { _id: 'origin', type },
  ]
  expect(sourceOf({ stemmingEntityRefs })).toEqual(
    source && { sourceContext: source, triggeringEntityRef: stemmingEntityRefs[1] },
  )
})

test.each([
  ['the same job', { _id: 'job' }, ['incident', 'job', 'firm']],
  ['another job', { _id: 'other' }, ['incident']],
  ['no job', null, ['incident']],
])('choosing %s', (_name, job, origins) => {
  // The firm is expected to go together with its job, while the incident stays whatever job is
  // chosen.
  const order: WorkStop = {
    relatedSubcontractorJob: { _id: 'job' },
    stemmingEntityRefs: [
      { _id: 'incident', type: '.Incident' },
      { _id: 'job', type: '.SubcontractorJob' },
      { _id: 'firm', type: `${model}.subcontractor.Subcontractor` },
    ],
  }
  changeJob(order, job)
  expect(order.relatedSubcontractorJob).toEqual(job)
  expect(order.stemmingEntityRefs?.map(({ _id }) => _id)).toEqual(origins)
})
