const user = 'SEARCH.GROUP.USER'
const employee = 'SEARCH.GROUP.EMPLOYEE'

/** Orders in which the groups of a search for people are listed. */
export const getUserFirstEmployeeSecondOrder = (): string[] => [user, employee]
/** @public */
export const getEmployeeFirstUserSecondOrder = (): string[] => [employee, user]
