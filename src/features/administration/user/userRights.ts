import type { SessionUser } from '@/core/session/sessionUser'
import type { ManagingUser } from './user'

export const isOwnRecord = (session: SessionUser, { _id }: ManagingUser): boolean =>
  _id === session.account._id

/** The right to update oneself counts for nobody else's record. */
export const maySave = (session: SessionUser, user: ManagingUser): boolean =>
  session.hasPermission('USER_MODIFY_CREATEDBY_SELF') ||
  ((!user._id || isOwnRecord(session, user)) && session.hasPermission('USER_UPDATE_SELF'))
