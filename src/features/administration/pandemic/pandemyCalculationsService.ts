import type { Employee } from '@/features/employees'

const suspicious = ['TESTING', 'QUARANTINED']
const patient = ['TESTED_POSITIVE', 'INPATIENT', 'ISOLATED', 'DECEASED']
const onLeave = ['PAID_VACATION', 'SICKLEAVE', 'UNPAID_VACATION']

const workLists = {
  remoteEmployees: ['REMOTE_WORK'],
  remoteAndVacationEmployees: ['REMOTE_WORK', 'TERMINATED_WORK', 'PARTTIME', ...onLeave],
  normalWorkingEmployees: ['WORKING', 'SHIFT', 'PARTTIME'],
  vacationEmployees: onLeave,
}
const healthLists = {
  suspiciousEmployees: suspicious,
  patientEmployees: patient,
  suspiciousAndPatientEmployees: [...suspicious, ...patient],
  healedEmployees: ['HEALED'],
  testedEmployees: ['TESTED_NEGATIVE', 'ANTICOR', 'TESTED_POSITIVE'],
  negativeEmployees: ['TESTED_NEGATIVE'],
  positiveEmployees: ['TESTED_POSITIVE'],
  anticoredEmployees: ['ANTICOR'],
}

export type EmployeesMap = Record<
  keyof typeof workLists | keyof typeof healthLists | 'healthyEmployees',
  Employee[]
>

type Groups = [state: string, employees: Employee[]][]

/** In the order in which the states first occur; who has none is in no group. */
function groupBy(
  employees: readonly Employee[],
  stateOf: (employee: Employee) => string | undefined,
): Groups {
  const groups = new Map<string, Employee[]>()
  for (const employee of employees) {
    const state = stateOf(employee)
    if (!state) continue
    const group = groups.get(state)
    if (group) group.push(employee)
    else groups.set(state, [employee])
  }
  return [...groups]
}

const membersOf = (groups: Groups, isWanted: (state: string) => boolean): Employee[] =>
  groups.flatMap(([state, employees]) => (isWanted(state) ? employees : []))

const fill = <Lists extends Record<string, string[]>>(groups: Groups, lists: Lists) =>
  Object.fromEntries(
    Object.entries(lists).map(([name, states]) => [
      name,
      membersOf(groups, (state) => states.includes(state)),
    ]),
  ) as Record<keyof Lists, Employee[]>

export const pandemyCalculationsService = {
  /** Who works where and how they are; somebody can be in several of the lists. */
  createEmployeesMap(employees: readonly Employee[]): EmployeesMap {
    const byHealth = groupBy(employees, ({ medicalInfo }) => medicalInfo?.pandemicState)
    return {
      ...fill(
        groupBy(employees, ({ workState }) => workState),
        workLists,
      ),
      ...fill(byHealth, healthLists),
      healthyEmployees: membersOf(
        byHealth,
        (state) => !healthLists.suspiciousAndPatientEmployees.includes(state),
      ),
    }
  },
}
