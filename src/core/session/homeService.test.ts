/*
 * Runs `findHome` over a table of role lists, with the user supplied by a spy on the
 * `authService.user` getter. Each row checks two effects of the same call: the state that is
 * returned and the flag that is left in `page.onlySecurity`.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { page } from '@/core/page'
import { authService } from './authService'
import { findHome } from './homeService'
import { SessionUser } from './sessionUser'

// `findHome` doesn't touch the flag for a user without roles, so a value left by another case
// would show through.
beforeEach(() => {
  page.onlySecurity = undefined
})

it.each([
  [undefined, 'home.dashboard', undefined],
  [['DEFAULT_USER_MANAGED_MANENT'], 'home.dashboard', false],
  [['SECURITY', 'DEFAULT_USER_MANAGED_MANENT'], 'home.security', true],
  [['SECURITY', 'MANAGER'], 'home.dashboard', false],
  [['MANAGER', 'SECURITY'], 'home.dashboard', false],
  [['DEFAULT_USER', 'NCR_CREATION_ROLE', 'MANAGER'], 'home.velshare', false],
  [['MANAGER', 'NCR_CREATION_ROLE'], 'home.dashboard', false],
  [['SECURITY', 'VELSHARE_USER'], 'home.velshare', false],
  [['SUBCONTRACTOR_REPRESENTATIVE', 'VELSHARE_USER'], 'home.velshare', false],
  [['SUBCONTRACTOR_REPRESENTATIVE'], 'subcontractors', false],
])('the roles %j begin at %s', async (roles, stateName, onlySecurity) => {
  const roleRefs = roles?.map((_id) => ({ _id }))
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1', roleRefs } })
  vi.spyOn(authService, 'user', 'get').mockResolvedValue(user)
  expect(await findHome()).toEqual({ stateName, stateParams: {} })
  expect(page.onlySecurity).toBe(onlySecurity)
})
