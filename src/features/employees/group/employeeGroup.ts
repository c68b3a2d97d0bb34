import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

export const employeeGroupClass =
  'com.halvestor.tulan.model.employee.group.CustomEmployeeQueryBasedDynamicEmployeeGroup'

/** The criteria of a group, with what its form keeps beside them. */
export interface GroupQuery extends Omit<EmployeeQuery, 'entityQuery' | 'companyQuery'> {
  registrationTypesWithNames?: ReferenceItem[]
  occupationCodeList?: string[]
  departments?: string[]
}

/** A named set of employees; the server works out who belongs to it. */
export interface EmployeeGroup extends TulanRecord {
  type?: string
  description?: string
  category?: 'USER_CREATED_GENERAL' | 'USER_CREATED_TRAININGCLASS'
  query?: GroupQuery
  /** Employees who belong to it whatever the criteria say. */
  additionalEmployeeIds?: string[]
  /** Of a group that was made from a template, and is not edited. */
  fromTemplateRef?: Pick<EntityReference, '_id'>
  /** The chosen main group of chronic illnesses. */
  chronicDiseaseMainGroup?: string
}

export const newEmployeeGroup = (ownerId?: string, companyIds?: string[]): EmployeeGroup => ({
  _class: '.CustomEmployeeQueryBasedDynamicEmployeeGroup',
  category: 'USER_CREATED_GENERAL',
  ownerId,
  additionalEmployeeIds: [],
  query: {
    ids: [],
    departments: [],
    skillExactList: [],
    titleExactList: [],
    ...(companyIds?.length && { companyIds }),
  },
})

/** An employee entered a group or left it. */
export interface EmployeeGroupEmployeeContentTransitionLog extends TulanRecord {
  employeeRef?: EntityReference
  employeeGroupRef?: EntityReference
  transitionType?: 'ADD' | 'REMOVE'
}

/** What a record applies to: the employees of some groups. */
export interface CustomEmployeeGroupBasedRequirementStrategy {
  _class: string
  dynamicGroupRefs?: EntityReference[]
}
