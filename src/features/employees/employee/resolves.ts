/*
 * Loads what the employee pages need before they open. The functions take the pending values of
 * one another and await them, so the company and the sensitive data wait for the employee, and a
 * blank employee waits for the company. If an awaited value fails, whatever depends on it fails
 * too.
 */
import { reactive } from 'vue'
import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import { ifRefused, NoRecord } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { knownUser } from '@/core/page'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import type { Employee, SensitiveEmployeeData } from './employee'
import { completeEmployee, newEmployee, newSensitiveData } from './employeeRecords'

const examinationLength = 600_000

/**
 * A missing id and an id without a record are different errors. The found record is completed
 * first and made reactive after that, so those who receive this value share one object and see
 * each other's changes.
 */
export async function employee({ params }: PendingValues): Promise<Employee> {
  if (!params.employeeId) throw new EntityNotSpecified('employee')
  const found = await entityService.findById<Employee>('employee', params.employeeId)
  if (!found) throw new NoRecord()
  return reactive(completeEmployee(found))
}

/** Without a stored record it is an empty one, so that all pages of the employee share what is saved first. */
export async function sensitiveEmployeeData(
  values: PendingValues,
): Promise<SensitiveEmployeeData | undefined> {
  // Both are awaited before the blank record is made, though only the employee is used directly.
  const [person] = await Promise.all([values.employee, knownUser()])
  const empty = newSensitiveData(person)
  if (!empty) return undefined
  // A person without an id cannot have stored data, so the server is not asked.
  if (!person._id) return reactive(empty)
  const found = await entityService
    .queryList<SensitiveEmployeeData>('sensitive-info', { employeeIds: [person._id] })
    .catch(ifRefused(undefined))
  // An empty one would be saved over what the user may not see.
  return found && reactive(found[0] ?? empty)
}

/**
 * An employee without a company passes undefined on to the service.
 */
export const company = async (values: PendingValues) =>
  companyService.getCompany((await values.employee).companyRef?._id)

export const emptyEmployee = async (values: PendingValues): Promise<Employee> =>
  newEmployee(createReference(await values.company, 'COMPANY'))

export const riskGroups = () => referenceService.getRiskGroups()

/** Old addresses name the kind of a new examination in place of an id. */
const kindCodes = ['ADHOC', 'PERIODIC', 'ADMIT']

/**
 * An id such as PERIODIC, or none at all, gives an unsaved examination for the employee; any other
 * value is looked up as a stored one.
 */
export async function examination(values: PendingValues): Promise<TulanRecord> {
  const { examinationId } = values.params
  if (examinationId && !kindCodes.includes(examinationId))
    return entityService.queryById('examination', examinationId)
  const employeeRef = createReference(await values.employee)
  const now = clock.now()
  // One reading of the clock serves all three times, so creation and start are equal: a `now` of
  // 1_000_000 gives an `endTime` of 1_600_000.
  const times = { creationDate: now, startTime: now, endTime: now + examinationLength }
  return Object.assign(times, { employeeRef, tests: [], diagnosisList: [] })
}
