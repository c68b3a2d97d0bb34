/*
 * Checks which job a plan belongs to and which preparation date its printed address carries, with
 * the clock fixed in May 2026.
 */
import { expect, test } from 'vitest'
import type { Job } from '@/core/companies/job'
import { clock } from '@/ui/clock'
import { jobOfPlan } from './planChoice'
import { usePlanPrint } from './usePlanPrint'

const now = new Date(2026, 4, 5, 9).getTime()
clock.now = () => now

const job = (_id: string, userId: string): Job => ({
  _id,
  jobAssignments: [{ userRef: { _id: userId } }],
  properties: { processInstanceId: `process ${_id}` },
})
const jobs = [job('1', 'ann'), job('2', 'bob')]

// An id that matches no job gives nothing; only without an id does the choice fall back to the
// user's job, then to the first.
test.each([
  [{ userId: 'bob' }, '2'],
  [{ userId: 'cy' }, '1'],
  [{ userId: 'bob', jobId: '1' }, '1'],
  [{ userId: 'ann', jobId: 'process 2' }, '2'],
  [{ userId: 'ann', jobId: '3' }, undefined],
])('for %j the plan is that of job %s', (wanted, id) => {
  expect(jobOfPlan(jobs, wanted)?._id).toBe(id)
})

test('another year is printed as of its first day, until another date is entered', () => {
  const print = usePlanPrint((year) => `plan/${year}`)
  expect(print.location).toBe(`plan/2026?dateOfPreparation=${now}`)
  print.year = '2025'
  // Readable at once, without waiting for a tick, because the watchers run synchronously.
  expect(print.location).toBe(`plan/2025?dateOfPreparation=${new Date(2025, 0, 1).getTime()}`)
  print.dateOfPreparation = 7
  // Emptying the date keeps the last one, 7.
  print.dateOfPreparation = null
  expect(print.location).toBe('plan/2025?dateOfPreparation=7')
})
