import type { EntityQuery } from '@/core/records/types'

type Place = { _id?: string; name?: string }

/** Where machines are looked for; the first limit that is set counts. */
export interface MachinerySearch {
  company?: Place | null
  companyIds?: readonly string[]
  companies?: readonly Place[]
  ownerId?: string
}

export interface MachinerySelectSettings extends MachinerySearch {
  /** Offers the machines before anything is typed. */
  loadListOnView?: boolean
  /** Offers to make a machine that is missing. */
  showDefineButtonForEntity?: boolean
}

export function limitsOf({ company, companyIds, companies, ownerId }: MachinerySearch): EntityQuery {
  if (company?._id) return { companyIds: [company._id] }
  if (companyIds) return { companyIds: [...companyIds] }
  if (companies) return { companyIds: companies.flatMap(({ _id }) => _id ?? []) }
  return ownerId ? { ownerIds: [ownerId] } : {}
}
