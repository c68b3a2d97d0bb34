import { shallowReactive } from 'vue'
import type { RightId } from '@/catalog'
import { knownUser } from '@/core/page'
import { approvals } from '@/core/records/approvals'
import { createReference } from '@/core/records/references'
import { get } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { uniqueById } from '@/core/tenants/managingEntity'
import type { SessionUser } from '@/core/session/sessionUser'
import type { Authorization, DetailRecord, RecordActions, RecordRights } from '../entityDetail'

/** What everybody needs for an action, whoever the record belongs to. */
export const generalRights = {
  create: 'UI_GENERAL_CREATE',
  modify: 'UI_GENERAL_MODIFY',
  delete: 'UI_GENERAL_DELETE',
} as const

const defaultRights = {
  modify: generalRights.modify,
  delete: generalRights.delete,
  modifyOthers: 'OTHERUSER_RELATED_DATA_MODIFY',
  deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE',
} as const

/** Limited users, employee users and those without the right can neither act nor request approval. */
export const mayAct = (user: SessionUser, rightId: RightId): boolean =>
  !user.isLimitedUser() && !user.isEmployeeUser() && user.hasPermission(rightId)

const fromEmployees = ['EMPLOYEE', 'EMPLOYEE_USER']

/** Who can allow what a user may not do: whoever made the record or looks after it, and those with the right. */
export async function approversOf(record: DetailRecord, rightId: RightId): Promise<EntityReference[]> {
  const user = await knownUser()
  const entitled = await user.getManagingEntity(record.ownerId ?? '')?.getUsersWithRight(rightId)
  const { createdByRef, supervisingUserRef } = record
  return uniqueById([
    ...[createdByRef, supervisingUserRef].filter((reference) => !!reference),
    ...(entitled ?? []).map((one) => createReference(one, 'MANAGING_USER')),
  ])
}

/** The answer for a user who neither made the record nor may change those of others. */
async function askServer({ _id, _class }: DetailRecord, user: SessionUser): Promise<Authorization> {
  if (!user.isModuleEnabled('AUTHORIZATION_DELEGATION')) return 'NOT_AUTHORIZED'
  const { canModify } = await get<{ canModify?: boolean }>(['auth-delegation/can-modify-entity', _id], {
    params: { entityClass: _class },
    showError: false,
  })
  return canModify ? 'AUTHORIZED' : 'MAY_REQUEST'
}

type Actions = Pick<
  RecordActions<DetailRecord>,
  | 'calculateModificationRight'
  | 'offerDeletion'
  | 'requestDeletionAuthorization'
  | 'requestModificationAuthorization'
>

/** What the user may do with a record, and whom to ask for the rest. */
export function rightsOver<Kind extends DetailRecord>(
  record: () => Kind,
  given: RecordRights<Kind> = {},
): Actions & { deletionAuthorization(user: SessionUser): Authorization } {
  const rights = { ...defaultRights, ...given }
  /** The ids of the records that are known to be delegated to the user. */
  const delegated = shallowReactive(new Set<string | undefined>())
  return {
    offerDeletion: () => void delegated.add(record()._id),
    async calculateModificationRight(permission = rights.modify) {
      const user = await knownUser()
      const own = record()
      if (!mayAct(user, permission)) return 'NOT_AUTHORIZED'
      const isFree =
        rights.canNonOwnerModifyEntity?.(own) ||
        own.createdByRef?._id === user._id ||
        fromEmployees.includes(own.origin ?? '') ||
        user.hasPermission(rights.modifyOthers)
      if (isFree) return 'AUTHORIZED'
      if (rights.canRequestModification === false) return 'NOT_AUTHORIZED'
      const answer = await askServer(own, user)
      // The answer doesn't say whether the delegation covers deleting. If not, trying leads to a request.
      if (answer === 'AUTHORIZED') delegated.add(own._id)
      return answer
    },
    deletionAuthorization(user) {
      if (!mayAct(user, rights.delete)) return 'NOT_AUTHORIZED'
      if (delegated.has(record()._id)) return 'AUTHORIZED'
      return user.ownedByOrAuthorizedTo(record(), rights.deleteOthers) ? 'AUTHORIZED' : 'MAY_REQUEST'
    },
    requestDeletionAuthorization: async () =>
      approvals.askForDeletionAuthorization(record(), await approversOf(record(), rights.deleteOthers)),
    requestModificationAuthorization: async () =>
      approvals.askForModificationAuthorization(record(), await approversOf(record(), rights.modifyOthers)),
  }
}
