import { pageContext } from '@/core/context'
import type { TulanRecord } from '@/core/records/types'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { StateDef } from '@/framework/router/stateDef'
import { authorizedCompanies, readCompany } from '@/framework/states/companies'

declare module '@/core/context' {
  interface PageContext {
    company: TulanRecord
  }
}

/** Without an id the user's only company is meant, if there is just one. */
async function findCompany(id?: string): Promise<TulanRecord> {
  if (id) return readCompany(id)
  const [only, ...others] = await authorizedCompanies()
  if (!only || others.length) throw new EntityNotSpecified('company')
  return readCompany(only._id)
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
