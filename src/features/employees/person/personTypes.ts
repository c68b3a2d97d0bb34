/** What references to people have as their type. */
export const employeeType = 'EMPLOYEE'
/** Users of subcontractors have it too. */
export const userType = 'MANAGING_USER'
export const thirdPartyType = 'THIRD_PARTY_PERSON'
export const outSourceClass = 'com.halvestor.tulan.model.OutsourceAssignee'
export const subcontractorEmployeeClass = 'com.halvestor.tulan.model.employee.SubcontractorEmployee'

/** Under this name the pickers open the form for somebody who is in no list. */
export const newPersonForm = 'PERSON'
