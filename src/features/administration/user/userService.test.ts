/*
 * Checks whom a form suggests for a job and how the users of several jobs are merged, with jobs
 * built from short strings.
 */
import { expect, it } from 'vitest'
import type { Job } from '@/core/companies/job'
import { userService } from './userService'

/** A "*" marks a default assignment. */
const jobOf = (...users: string[]): Job => ({
  jobAssignments: users.map((user) => ({
    userRef: { _id: user.replace('*', '') },
    defaultAssignment: user.endsWith('*'),
  })),
})

// In the second row both x and y are defaults, and the last one marked wins.
it.each([
  [['x*', 'me'], 'me'],
  [['x*', 'y*', 'z'], 'y'],
  [['x', 'y'], 'x'],
  [[], 'me'],
])('of the assignees %j a form suggests %s', (users, id) => {
  expect(userService.getJobRelatedDefaultUser(jobOf(...users), { _id: 'me' })).toMatchObject({ id, _id: id })
})

it('lists the users of several jobs once, where they first appear', () => {
  // The empty job has no assignments at all and must add nothing.
  const users = userService.getRelatedUsersFromJobs([jobOf('b', 'a'), {}, jobOf('c', 'b')])
  expect(users.map(({ _id }) => _id)).toEqual(['b', 'a', 'c'])
})
