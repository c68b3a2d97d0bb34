import { page } from '@/core/page'
import { authService } from './authService'

export interface Home {
  stateName: 'admin-dashboard' | 'home.dashboard' | 'home.security' | 'home.velshare' | 'subcontractors'
  stateParams: Record<string, never>
}

/** True when a role contains the word and no other counts; "DEFAULT" roles never do. */
const holdsOnly = (roles: string[], word: string): boolean =>
  roles.some((role) => role.includes(word)) &&
  roles.every((role) => role.includes(word) || role.includes('DEFAULT'))

/** "NCR_CREATION_ROLE" makes an ordinary employee only when it comes before every other role that counts. */
function isSelfService(roles: string[]): boolean {
  const ncr = 'NCR_CREATION_ROLE'
  const leading = roles.find((role) => role.includes(ncr) || !role.includes('DEFAULT'))
  return roles.some((role) => role.includes('VELSHARE_USER')) || !!leading?.includes(ncr)
}

function homeFor(roles: string[]): Home['stateName'] {
  if (holdsOnly(roles, 'SYSTEM_ADMIN')) return 'admin-dashboard'
  if (holdsOnly(roles, 'SUBCONTRACTOR_REPRESENTATIVE')) return 'subcontractors'
  if (isSelfService(roles)) return 'home.velshare'
  return holdsOnly(roles, 'SECURITY') ? 'home.security' : 'home.dashboard'
}

/** The page on which the user's work begins. */
export async function findHome(): Promise<Home> {
  const user = await authService.user
  const roles = user?.account.roleRefs?.map((role) => role._id) ?? []
  if (roles.length) page.onlySecurity = holdsOnly(roles, 'SECURITY')
  return { stateName: homeFor(roles), stateParams: {} }
}
