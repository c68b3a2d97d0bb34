/*
 * Looks machines up for the router: `readMachinery` supplies a page or dialog with its record, and
 * `pageOfMachinery` turns a link that has only the machine's id into a target state.
 */
import type { Transition } from '@uirouter/core'
import { entityService } from '@/core/records/entityService'
import { NoRecord } from '@/core/records/requests'
import type { StateParams } from '@/framework/router/router'
import type { PendingValues } from '@/framework/router/stateDef'
import type { SubcontractorMachinery } from './subcontractorMachinery'

const find = (id?: string) => entityService.findById<SubcontractorMachinery>('subcontractor-machinery', id)

/** A dialog names the machine by its type. */
export async function readMachinery({ params }: PendingValues): Promise<SubcontractorMachinery> {
  // `machineryId` goes first; the other name counts only when it is null or undefined.
  const machinery = await find(params.machineryId ?? params.subcontractorMachineryId)
  // Throwing here means that callers never receive an empty value.
  if (!machinery) throw new NoRecord()
  return machinery
}

/** The machine's page below its firm; the list when either is missing. */
export async function pageOfMachinery(
  transition: Transition,
): Promise<{ state: string; params: StateParams }> {
  const machineryId = String(transition.params().subcontractorMachineryId)
  // No machine and a machine without a firm both end as undefined.
  const subcontractorId = (await find(machineryId))?.subcontractorRef?._id
  return subcontractorId
    ? { state: 'subcontractor.machinery', params: { subcontractorId, machineryId } }
    : { state: 'subcontractor-machineries', params: {} }
}
