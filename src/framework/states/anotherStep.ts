import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { StateParams } from '@/framework/router/router'
import { recordModuleOf } from '../records/recordModules'
import type { NextStep } from './callToAction'

/** What the record was made under. Where it names none, the user is asked. */
function parentOf(record: TulanRecord, newState: string): StateParams {
  const [parent = ''] = newState.split('.')
  if (parent === 'managing-entity') return { managingEntityId: record.ownerId }
  if (parent === 'company') return { companyId: (record.companyRef ?? record.companyRefs?.[0])?._id }
  const references = record as Record<string, EntityReference | undefined>
  return { [`${parent}Id`]: references[`${parent}Ref`]?._id }
}

/**
 * The next step that makes another record of the type, for the same company, employee or tenant.
 *
 * @example
 * const steps = [anotherStep(zoneModule, record), { name: 'ZONE.LIST', sref: 'zones' }]
 */
export function anotherStep(module: object, record: TulanRecord, overrides?: Partial<NextStep>): NextStep {
  const sref = recordModuleOf(module).states.new!
  return { name: 'CALL_TO_ACTION.CREATE_ANOTHER', sref, srefOpts: parentOf(record, sref), ...overrides }
}
