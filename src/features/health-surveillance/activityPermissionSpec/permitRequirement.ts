import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { ActivityCode } from '../activityPermission/activityPermission'

export const permitRequirementClass = 'com.halvestor.tulan.model.permission.ActivityPermissionRequirementSpec'

/** Kinds of work for which the members of some employee groups need a permit. */
export interface ActivityPermissionRequirementSpec extends TulanRecord {
  description?: string
  /** The server leaves an empty list out. */
  requiredPermissionCodes?: ActivityCode[]
  requirementStrategy?: { _class?: string; dynamicGroupRefs?: EntityReference[] }
}

/** A stored one may have lost its groups. */
export function completeStrategy(requirement: ActivityPermissionRequirementSpec): void {
  const { _class, dynamicGroupRefs } = requirement.requirementStrategy ?? {}
  requirement.requirementStrategy = {
    ...requirement.requirementStrategy,
    _class: _class ?? '.CustomEmployeeGroupBasedRequirementStrategy',
    dynamicGroupRefs: dynamicGroupRefs ?? [],
  }
}
