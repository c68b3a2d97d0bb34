/*
 * Reads users for lists and forms, and archives or reactivates them. Reading one user goes through
 * readUserById, which fills in missing preferences so that forms can rely on them. Archiving and
 * reactivating ask the server first and then change the session's own lists, so those stay
 * untouched when the request fails.
 */
import { knownUser } from '@/core/page'
import { get, NoRecord, remove } from '@/core/records/requests'
import { checkUserClass } from '@/core/session/access/limitedUserFilter'
import type { SessionUser } from '@/core/session/sessionUser'
import type { PendingValues } from '@/framework/router/stateDef'
import type { ManagingUser, StoredUser } from './user'
import { newUser } from './userForm'

/** The server knows the signed-in user's own record as "self". */
export const pathIdOf = (id: string | undefined, { account }: SessionUser) =>
  id === account._id ? 'self' : id

export const readUsers = async (): Promise<StoredUser[]> => checkUserClass(await get<StoredUser[]>('user'))

export const readUser = ({ params }: PendingValues): Promise<StoredUser> => readUserById(params.userId)

export async function readUserById(
  id: string | undefined,
  options?: { cacheable: false; showError: false },
): Promise<StoredUser> {
  // With "u1" signed in, the id "u1" gives the path user/self and "u2" gives user/u2.
  const path = ['user', pathIdOf(id, await knownUser())] as const
  const user = await get<(StoredUser & { users?: unknown }) | null>(path, options)
  if (!user) throw new NoRecord()
  delete user.users
  // Older records hold the text "null".
  if (!user.preferences || typeof user.preferences === 'string')
    user.preferences = {
      uiPreferences: { sidebarClosed: false },
      notificationPreferences: { EMAIL: { AUDIT: false, DAILYSCHEDULEABLE: true } },
    }
  return user
}

/**
 * Without a userId among the parameters a new record is begun, built from the signed-in user.
 */
export const readOrStartUser = async (values: PendingValues): Promise<ManagingUser> =>
  values.params.userId ? readUser(values) : newUser(await knownUser())

/** Moves the user between the active and the archived ones that pickers offer. */
async function markActive({ _id, ownerIds = [] }: StoredUser, active: boolean): Promise<void> {
  // Works on the session's copy of the user, not on the record passed in, which supplies just the
  // id and the owners. A user in neither session list is left alone. The changed copy goes to each
  // tenant that owns the user or already lists them, replacing the old entry so that none appears
  // twice. Both session lists drop the user before populateActiveUsers is called.
  const session = await knownUser()
  const known = [...session.allActiveUsers, ...session.allUsers].find((user) => user._id === _id)
  if (!known) return
  const changed = { ...known, archived: !active, account: { ...known.account, active } }
  const isOther = (user: { _id: string }) => user._id !== _id
  for (const tenant of session.managingEntities)
    if (ownerIds.includes(tenant._id) || !tenant.allUsers.every(isOther))
      tenant.allUsers = [...tenant.allUsers.filter(isOther), changed]
  session.allActiveUsers = session.allActiveUsers.filter(isOther)
  session.allUsers = session.allUsers.filter(isOther)
  session.populateActiveUsers(session)
}

/** Whoever calls this has asked the user. */
export async function deactivateUser(user: StoredUser): Promise<void> {
  await remove(['user', user._id], { confirmation: '' })
  await markActive(user, false)
}

export async function reactivateUser(user: StoredUser): Promise<void> {
  // This GET changes the record, so a cached answer must not take the place of the request.
  await get(['user/reactivate', user._id], { cacheable: false })
  await markActive(user, true)
}
