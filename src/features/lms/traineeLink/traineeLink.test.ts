/*
 * Checks when a link ends and that a failed attempt gives undefined and one message, with the
 * dialog and the request replaced by spies.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { RestFailure } from '@/core/http/myrest'
import * as requests from '@/core/records/requests'
import * as dialogs from '@/ui/dialogs/dialogs'
import { createTraineeLink, endOfLink } from './traineeLink'

const inform = vi.spyOn(dialogs, 'inform').mockResolvedValue()
const post = vi.spyOn(requests, 'post')
// Clears the recorded calls but not the answer of `inform`, which stays silent for each test.
afterEach(() => void vi.clearAllMocks())

const course = { _id: 'c', ownerId: 'us' }

test('a link ends after thirty days at the same time of day', () => {
  // Months count from zero, so this is 1 March, and thirty days later is 31 March.
  const end = new Date(endOfLink(new Date(2026, 2, 1, 10, 15).getTime()))
  expect(end).toEqual(new Date(2026, 2, 31, 10, 15))
})

test('no link is asked for an employee of another tenant', async () => {
  expect(await createTraineeLink(course, { _id: 'e', ownerId: 'others' })).toBeUndefined()
  expect(post).not.toHaveBeenCalled()
  expect(inform).toHaveBeenCalledOnce()
})

test.each([
  ['an answer without a link', () => post.mockResolvedValue({})],
  ['a refusal', () => post.mockRejectedValue(new RestFailure({ msg: 'Archived.' }, 409))],
])('%s is told as a failure', async (_case, answer) => {
  answer()
  // This trainee has no owner, so the tenant check is passed and the request is made.
  expect(await createTraineeLink(course, { _id: 'e' })).toBeUndefined()
  expect(inform).toHaveBeenCalledOnce()
})
