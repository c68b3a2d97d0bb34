/*
 * Decides whether a user may change or delete somebody else's record because it was delegated to
 * them. `isDelegated` narrows the stored delegations to those with the record's `ownerId` that
 * allow the action, then needs a single one that is in force, names the user and covers the
 * record. It goes by the fields that are filled in, not by the `_class`.
 */
import { isOver } from '../../src/core/days.ts'
import type { Reference, User } from '../context.ts'
import { recordTypes } from '../records/recordTypes.ts'
import type { Store, StoredRecord } from '../records/store.ts'

export interface Delegation extends StoredRecord {
  allowedActions?: string[]
  sourceCreatorRef?: Reference
  targetEntityClass?: string
  relatedEntityRef?: Reference
  requestingActorRef?: Reference
  requestingRoleRef?: Reference
  untilDate?: number
}

export const delegationClass = (kind: 'Creator' | 'Class' | 'Entity') =>
  `com.halvestor.tulan.model.auth.${kind}AuthorizationDelegation`

/**
 * Without an end date, or with 0, a delegation isn't in force.
 */
export const isInForce = ({ untilDate }: StoredRecord): boolean => !!untilDate && !isOver(Number(untilDate))

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** Whether a delegation lets the user do this with a record of somebody else. */
export function isDelegated(
  store: Store,
  user: User,
  action: 'MODIFY' | 'DELETE',
  path: string,
  record: StoredRecord,
): boolean {
  // A named person rules the role out, and may be given as the user or as the user's employee
  // record.
  const isGrantee = ({ requestingActorRef: person, requestingRoleRef: role }: Delegation) =>
    person
      ? [user._id, idOf(user.employeeRef)].includes(person._id)
      : user.managingRoles.includes(role?._id ?? '')
  const covers = ({ sourceCreatorRef: creator, targetEntityClass, relatedEntityRef }: Delegation) =>
    (creator && creator._id === idOf(record.createdByRef)) ||
    (targetEntityClass && [record._class, recordTypes.get(path)?.className].includes(targetEntityClass)) ||
    relatedEntityRef?._id === record._id
  return store
    .all<Delegation>('auth-delegation')
    .filter((one) => one.ownerId === record.ownerId && one.allowedActions?.includes(action))
    .some((one) => isInForce(one) && isGrantee(one) && covers(one))
}
