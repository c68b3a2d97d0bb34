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

const left = ['keep drafts, remembered', 'logout', 'keep drafts', 'leave for /login']

test('whoever has something to lose is asked before the session ends', async () => {
  const { seen } = testServer(() => ({ body: { value: true } }))
  const object = (event: Event) => event.preventDefault()
  window.addEventListener('beforeunload', object)
  answer.mockResolvedValue(false)
  await logout()
  window.removeEventListener('beforeunload', object)
  expect(answer).toHaveBeenCalledOnce()
  expect(seen).toEqual([])
  expect(localStorage.getItem('loginData')).not.toBeNull()
})

test('keeps drafts, forgets the user, ends the session and leaves, in this order', async () => {
  testServer(({ path }) => (note(path), { body: { value: true } }))
  await logout()
  await vi.waitFor(() => expect(steps).toEqual(left))
  expect(localStorage.getItem('userProfile')).toBeNull()
})

test('tells when the session may go on, and tries again until the user has enough', async () => {
  const failures = [{ status: 500 }, null, { body: { value: false } }]
  testServer(({ path }) => (note(path), failures.shift()!))
  answer.mockResolvedValueOnce(true).mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  await logout()
  expect(answer).toHaveBeenCalledTimes(3)
  await vi.waitFor(() => expect(steps).toEqual([left[0], 'logout', 'logout', ...left.slice(1)]))
})

test('a session that is over already needs no question', async () => {
  testServer(() => ({ status: 401 }))
  await logout()
  expect(answer).not.toHaveBeenCalled()
})
