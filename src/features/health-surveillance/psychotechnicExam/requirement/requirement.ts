import type { EntityReference, TulanRecord } from '@/core/records/types'

export const requirementClass = 'com.halvestor.tulan.model.health.psychology.PsychologicalExaminationSpec'

/** Names the groups whose members have to be examined; a tenant has one. */
export interface PsychotechnicRequirement extends TulanRecord {
  requirementStrategy?: { _class: string; dynamicGroupRefs?: EntityReference[] }
}

/** A stored one may have lost its groups; it keeps all else. */
export function prepareRequirement(requirement: PsychotechnicRequirement): void {
  if (!requirement.requirementStrategy?.dynamicGroupRefs)
    requirement.requirementStrategy = {
      _class: '.CustomEmployeeGroupBasedRequirementStrategy',
      dynamicGroupRefs: [],
    }
}
