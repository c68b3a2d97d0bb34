/*
 * Checks the colour of an entry at the gate and the reason given for a refusal, which are worked
 * out separately.
 */
import { expect, it } from 'vitest'
import { levelOf, refusalOf, type SubcontractorSecurityEntry } from './gateEntry'

/**
 * Passes on documents, training and job, so a row shows the effect of the fields that it
 * overrides.
 */
const base = { finalState: 'APPROVED', subcontractorJobState: 'IN_PROGRESS' } as SubcontractorSecurityEntry

// A training without `completed` counts as unfinished, and bad documents outweigh a job that has
// not begun.
it.each<[Partial<SubcontractorSecurityEntry>, string]>([
  [{}, 'success'],
  [{ finalState: 'UNDEFINED' }, 'error'],
  [{ training: { completed: false } }, 'error'],
  [{ training: {} }, 'error'],
  [{ training: { completed: true } }, 'success'],
  [{ subcontractorJobState: 'AWAITING_FOR_JOB_DEFINITION' }, 'error'],
  [{ subcontractorJobState: 'APPROVED' }, 'info'],
  [{ subcontractorJobState: 'APPROVED', finalState: 'EXPIRED' }, 'error'],
  [{ subcontractorJobState: 'SUSPENDED' }, 'success'],
])('%o stands out as "%s"', (fields, level) => expect(levelOf({ ...base, ...fields })).toBe(level))

// The second row fails on documents and training, and documents are named first. The start lies an
// hour ahead, so it is still to come when the row runs.
it.each<[Partial<SubcontractorSecurityEntry>, string | undefined, string]>([
  [{}, 'PROHIBITED', 'STATES.PROHIBITED'],
  [{ finalState: 'DENIED', training: {} }, undefined, 'STATES.DENIED'],
  [{ training: { completed: false } }, undefined, 'STATUS.MISSING'],
  [{ subcontractorJobState: 'SUSPENDED' }, undefined, 'JOB_STATES.SUSPENDED'],
  [{ subcontractorJobStartDate: Date.now() + 3_600_000 }, undefined, 'UPCOMING_JOB'],
])('%o of somebody %s is kept out for %s', (fields, state, reason) =>
  expect(refusalOf({ ...base, ...fields }, { state }).at(-1)).toMatch(new RegExp(`${reason}$`)),
)

it('says whose ban it is', () => {
  const banned = { state: 'PROHIBITED' }
  expect(refusalOf(base, {}, banned)).toEqual(['SUBCONTRACTOR.NAME', ...refusalOf(base, banned, banned)])
})

it('names no reason that the gate does not know', () => expect(refusalOf(base, {})).toEqual([]))
