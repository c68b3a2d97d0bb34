import type { Transition } from '@uirouter/core'
import { entityService } from '@/core/records/entityService'
import { NoRecord } from '@/core/records/requests'
import type { StateParams } from '@/framework/router/router'
import type { PendingValues } from '@/framework/router/stateDef'
import type { SubcontractorEmployee } from './subcontractorEmployee'

/** A dialog names the record by the id of its type. */
export async function readEmployee({ params }: PendingValues): Promise<SubcontractorEmployee> {
  const id = params.employeeId ?? params.subcontractorEmployeeId
  const employee = await entityService.findById<SubcontractorEmployee>('subcontractor-employee', id)
  if (!employee) throw new NoRecord()
  return employee
}

/** Somebody's page is below that of their firm, which a link to them doesn't name. */
export async function findEmployeePage(
  transition: Transition,
): Promise<{ state: string; params: StateParams }> {
  const employeeId: string = transition.params().subcontractorEmployeeId
  const employee = await entityService
    .findById<SubcontractorEmployee>('subcontractor-employee', employeeId)
    .catch(() => undefined)
  const subcontractorId = employee?.subcontractorRef?._id
  return subcontractorId
    ? { state: 'subcontractor.employee', params: { subcontractorId, employeeId } }
    : { state: 'subcontractor-employees', params: {} }
}
