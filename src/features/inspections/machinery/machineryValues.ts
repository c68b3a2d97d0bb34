/*
 * Supplies the values that the machine pages wait for before they open: the machine named in the
 * address, its company, and the first fields of a new machine. Values that depend on others
 * receive them as promises and await them.
 */
import { companyService } from '@/core/companies/companyService'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { NoRecord } from '@/core/records/requests'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { PendingValues } from '@/framework/router/stateDef'
import type { Machinery } from './machinery'

/**
 * A missing id fails before anything is requested; an id without a record fails afterwards with a
 * different error.
 */
export async function readMachinery({ params }: PendingValues): Promise<Machinery> {
  if (!params.machineryId) throw new EntityNotSpecified('machinery')
  const found = await entityService.findById<Machinery>('machinery', params.machineryId)
  if (!found) throw new NoRecord()
  return found
}

/**
 * Waits for the machine, so a machine that can't be read fails this too.
 */
export const readCompany = async ({ machinery }: PendingValues) =>
  companyService.getCompany((await machinery).companyRef?._id)

/**
 * Without a zone, `zoneRef` stays undefined.
 */
export async function newMachineryFields({ zone }: PendingValues): Promise<Machinery> {
  const { account } = await knownUser()
  return {
    type: 'MACHINERY',
    zoneRef: createReference(await zone) ?? undefined,
    reportedBy: { _id: account._id, name: account.name ?? '', type: 'MANAGING_USER' },
    employeeRefs: [],
    operable: true,
    state: 'GOOD',
  }
}
