/*
 * Checks that one self-service role among others is enough, and that the immediate and the awaited
 * question both go by the user on `page`.
 */
import { expect, it } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '../sessionUser'
import { isEmployeeUser, isUserEmployeeUser } from './userNcrRoleControl'

const user = (...roles: string[]) =>
  new SessionUser({ _id: 'u1', account: { _id: 'u1', roleRefs: roles.map((_id) => ({ _id })) } })

it('knows a self-service user by the roles of the account', async () => {
  // Without a user the answer is no.
  expect(isUserEmployeeUser()).toBe(false)
  page.user = user('MANAGER', 'VELSHARE_USER')
  expect(isUserEmployeeUser()).toBe(true)
  page.user = user('MANAGER')
  expect(await isEmployeeUser()).toBe(false)
})
