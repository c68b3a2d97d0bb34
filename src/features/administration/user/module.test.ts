import { expect, test } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import userModule from './module'

test.each([
  ['their user', 'u1', { state: 'velshare-employee-detail' }],
  ['their account, as the header does', 'a1', { state: 'velshare-employee-detail' }],
  ['somebody else', 'u2', false],
])('an employee who opens the page of %s', (_, userId, result) => {
  page.user = new SessionUser({ _id: 'u1', account: { _id: 'a1' } })
  page.user.isEmployeeUser = () => true
  const [guard] = userModule.guards!
  expect(guard!.entering).toContain('user-detail')
  expect(guard!.beforeResolve!({ state: 'user.main', params: { userId } })).toEqual(result)
})
