import type { RightId } from '../rights'

export const holds = (name: RightId) => ({ name, condition: true })
export const lacks = (name: RightId) => ({ name, condition: false })

export const ownStaff = { registrationTypesNotIn: ['STUDENT', 'EMPLOYEE_RELATIVE'] }
export const students = { registrationTypes: ['STUDENT'] }
export const relatives = { registrationTypes: ['EMPLOYEE_RELATIVE'] }
