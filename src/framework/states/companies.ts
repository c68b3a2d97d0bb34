/*
 * Fetches the companies the user is authorized for, with name and id only, narrowed by an optional
 * query.
 */
import { companyService } from '@/core/companies/companyService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'

export const authorizedCompanies = (query?: EntityQuery): Promise<TulanRecord[]> =>
  query
    ? companyService.getAuthorizedCompaniesByQuery(query, { onlyNameAndId: true })
    : companyService.getAuthorizedCompanies({ onlyNameAndId: true })
