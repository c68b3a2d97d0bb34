import { type Company, instrumentCompany } from '@/core/companies/company'
import { knownUser } from '@/core/page'

export async function newPharmaCompany(): Promise<Company> {
  const { managingEntities } = await knownUser()
  return instrumentCompany({
    _class: 'com.halvestor.tulan.model.company.PharmaCompany',
    ownerId: managingEntities[0]?._id,
    contact: {},
  })
}
