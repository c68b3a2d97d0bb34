import { knownUser, page, type SessionUserLike } from '@/core/page'

const selfServiceRoles = ['NCR_CREATION_ROLE', 'VELSHARE_USER']

/** An ordinary employee, who sees the self-service screens only. */
export const holdsSelfServiceRole = (user?: Pick<SessionUserLike, 'account'>): boolean =>
  user?.account?.roleRefs?.some((role) => selfServiceRoles.includes(role._id)) ?? false

export const isUserEmployeeUser = (): boolean => holdsSelfServiceRole(page.user)

/** The same for those who can't be sure that the user is known yet. */
export const isEmployeeUser = async (): Promise<boolean> => holdsSelfServiceRole(await knownUser())
