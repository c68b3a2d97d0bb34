/*
 * Reads the firm whose id stands in the parameters of a page that is being opened.
 */
import { entityService } from '@/core/records/entityService'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { PendingValues } from '@/framework/router/stateDef'
import type { Subcontractor } from './subcontractor'

export async function readSubcontractor({ params }: PendingValues): Promise<Subcontractor> {
  // An empty id counts as missing too.
  if (!params.subcontractorId) throw new EntityNotSpecified('subcontractor')
  return entityService.queryById('subcontractor', params.subcontractorId)
}
