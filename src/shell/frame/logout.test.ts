import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { ask } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { logout } from './logout'

vi.mock('@/ui/dialogs/dialogs')
const answer = vi.mocked(ask)

const steps: string[] = []
const note = (step: string) => steps.push(`${step}${localStorage.getItem('loginData') ? ', remembered' : ''}`)
vi.spyOn(location, 'assign').mockImplementation((address) => void note(`leave for ${address}`))
events.on('saveEntityToLocalStorageAfterLogout', () => note('keep drafts'))

beforeEach(() => {
  steps.length = 0
  answer.mockReset()
  localStorage.setItem('loginData', '{"accountName":"ayse"}')
  localStorage.setItem('userProfile', '{"_id":"u1"}')
})

const left = ['keep drafts, remembered', 'logout', 'leave for /login']

test('keeps drafts, forgets the user, ends the session and leaves, in this order', async () => {
  testServer(({ path }) => (note(path), { body: { value: true } }))
  await logout()
  expect(steps).toEqual(left)
  expect(localStorage.getItem('userProfile')).toBeNull()
})

test('tells when the session may go on, and tries again until the user has enough', async () => {
  const failures = [{ status: 500 }, null, { body: { value: false } }]
  testServer(({ path }) => (note(path), failures.shift()!))
  answer.mockResolvedValueOnce(true).mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  await logout()
  expect(answer).toHaveBeenCalledTimes(3)
  expect(steps).toEqual([left[0], 'logout', 'logout', 'logout', left[2]])
})

test('a session that is over already needs no question', async () => {
  testServer(() => ({ status: 401 }))
  await logout()
  expect(answer).not.toHaveBeenCalled()
})
