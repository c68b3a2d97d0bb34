import type { TulanRecord } from '@/core/records/types'
import type { Entry, NamedEntry } from '@/framework/fields/picker/entries'

export interface WorkplacePolicy extends TulanRecord {
  description?: string
  domainContext?: string | null
  /** Sustainability categories. */
  relatedStandardRefs?: NamedEntry[]
  /** To whom it applies. */
  requirementStrategy?: { _class?: string; dynamicGroupRefs?: Entry[] }
}

export const workplacePolicyClass = 'com.halvestor.tulan.model.policy.WorkplacePolicy'

/** The one kind of policy that can be made here. */
export const hrPolicyClass = 'com.halvestor.tulan.model.policy.hr.EmployeeGroupHRPolicy'
