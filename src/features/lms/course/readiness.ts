import type { EntityReference } from '@/core/records/types'
import type { RequirementStrategy } from '@/features/employees'

type Audience = RequirementStrategy & {
  stdGroupSpecRef?: Partial<EntityReference>
  companyContainerRefs?: EntityReference[]
}

/** Whether it is still open who has to take the course. */
export function isAudienceIncomplete(strategy: Audience | null | undefined): boolean {
  // The server writes a class in full or as its alias.
  switch (strategy?._class?.replace(/^.*\./, '')) {
    case undefined:
    case '':
      return true
    case 'CustomEmployeeGroupBasedRequirementStrategy':
      return !strategy?.dynamicGroupRefs?.length
    case 'EmployeeGroupBasedRequirementStrategy':
      return !strategy?.stdGroupSpecRef?._id
    case 'CompanyContainerBasedRequirementStrategy':
      return !strategy?.companyContainerRefs?.length
    default:
      return false
  }
}
