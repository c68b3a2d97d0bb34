import type { Company } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { pageContext } from '@/core/context'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { StateDef } from '@/framework/router/stateDef'

/** Without an id the user's only company is meant, if there is just one. */
async function findCompany(id?: string): Promise<Company> {
  if (id) return companyService.getCompany(id)
  const [only, ...others] = await companyService.getAuthorizedCompanies({ onlyNameAndId: true })
  if (!only || others.length) throw new EntityNotSpecified('company')
  return companyService.getCompany(only._id)
}

/** Around every page that is about one company. */
export const companyStates: StateDef[] = [
  {
    name: 'company',
    parent: 'root',
    abstract: true,
    url: '/company/:companyId',
    resolve: { company: ({ params }) => findCompany(params.companyId) },
    onEnter: ({ company }) => void (pageContext.company = company),
  },
  { name: 'company.list', abstract: true, url: '/list' },
]
