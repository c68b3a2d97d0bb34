import { lazyPart } from '@/core/lazyPart'

export type { Employee, SensitiveEmployeeData } from './employee/employee'
export { specialConsiderations } from './employee/employeeRecords'
export { editEmployee } from './employee/form/editEmployee'
export { outSourceClass, subcontractorEmployeeClass, thirdPartyType } from './person/personTypes'
export { useLeavers } from './person/useLeavers'

/** Employees that the host has read, in the columns that the user may see. */
export const EmployeeTable = lazyPart(() => import('./employee/list/EmployeeTable.vue'))

/** The health data of a person, stored before the record around it; `employee` is that record unless given. */
export const EmployeeMedicalInfo = lazyPart(() => import('./employee/form/SensitiveFields.vue'))

/** The teams and committees of some companies. */
export const EmployeeGroups = lazyPart(() => import('./group/teams/EmployeeGroups.vue'))

/** Cards of the other records that apply to the same employee groups. */
export const CustomEmployeeGroupInfo = lazyPart(
  () => import('./group/relationships/CustomEmployeeGroupInfo.vue'),
)

export {
  type Coverage,
  coverageOf,
  type CoverageRow,
  type CoverageTile,
  useCoverage,
} from './coverage/useCoverage'
export { coverageTiles } from './coverage/coverageTiles'

export {
  byCompanies,
  byCompanyScale,
  byDepartment,
  byGroups,
  type Places,
  type RequirementStrategy,
  scopeOf,
  strategyKind,
} from './coverage/strategy'

/** Who must meet a requirement, who does and who doesn't; shows what `useCoverage` has read. */
export const CoverageSection = lazyPart(() => import('./coverage/CoverageSection.vue'))
