import { companyService } from '@/core/companies/companyService'
import type { Company } from '@/core/companies/company'
import { entityService } from '@/core/records/entityService'
import { ifRefused, NoRecord } from '@/core/records/requests'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { PendingValues } from '@/framework/router/stateDef'
import type { Drug } from './drug'

/** Without an id the only drug is meant, if there is just one. */
async function onlyDrug(): Promise<Drug> {
  const [only, ...others] = await entityService.queryList<Drug>('pharma/drug', {})
  if (!only || others.length) throw new EntityNotSpecified('drug')
  return only
}

export async function readDrug({ params }: PendingValues): Promise<Drug> {
  if (!params.drugId) return onlyDrug()
  const drug = await entityService.findById<Drug>('pharma/drug', params.drugId)
  if (!drug) throw new NoRecord()
  return drug
}

/** A drug can be read without its company, of which no more than the name is known then. */
export async function readCompany({ drug }: PendingValues): Promise<Company> {
  const { companyRef } = await drug
  const named = companyService.instrumentCompany({ _id: companyRef?._id, name: companyRef?.name })
  return companyRef ? companyService.getCompany(companyRef._id).catch(ifRefused(named)) : named
}
