/*
 * Builds the company that a wizard starts from, owned by the tenant in the address or else by the
 * user's first one.
 */
import { type Company, instrumentCompany } from '@/core/companies/company'
import { knownUser } from '@/core/page'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { PendingValues } from '@/framework/router/stateDef'

/** Whoever works for several tenants chooses whose company it is. */
export async function newPharmaCompany({ params }: PendingValues): Promise<Company> {
  const [only, ...others] = (await knownUser()).managingEntities
  // Two tenants without an id end here; with no tenant at all, `ownerId` stays undefined.
  if (others.length && !params.managingEntityId) throw new EntityNotSpecified('managing-entity')
  return instrumentCompany({
    _class: 'com.halvestor.tulan.model.company.PharmaCompany',
    ownerId: params.managingEntityId || only?._id,
    contact: {},
  })
}
