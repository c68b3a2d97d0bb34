/*
 * Gathers what is shown about the use of one group. Three reads form a chain, each held back until
 * the one before has settled; policies are read beside the chain and only with the grant to list
 * them.
 */
import { type Read, useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { isGranted } from '@/framework/table/columns'
import type { EmployeeGroup } from '../employeeGroup'
import { employeeGroups } from '../employeeGroups'

/** A viewed group's member count, the records that use it and its history, read one after the other. */
export function useGroupUsage(screen: EntityDetail<EmployeeGroup>) {
  const groupId = () => screen.isViewed && screen.record._id
  // A failed read opens the way as well, so one error does not block the later reads.
  const after = (read: Read<unknown>) => () => (read.data !== undefined || read.hasFailed) && groupId()

  const count = useRead(groupId, employeeGroups.countMembers)
  const related = useRead(after(count), employeeGroups.getRelationships)
  const transitions = useRead(after(related), employeeGroups.getTransitions)
  const policies = useRead(
    () => isGranted({ module: 'WORKPLACE_POLICY', permission: 'WORKPLACE_POLICY_LIST' }) && groupId(),
    (id) => entityService.queryList('workplace-policy', { employeeGroupIds: [id] }),
  )
  return { count, related, transitions, policies }
}

export type GroupUsage = ReturnType<typeof useGroupUsage>
