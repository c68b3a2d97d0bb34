import { get, NoRecord, post } from '@/core/records/requests'
import type { EntityQuery, TulanRecord } from '@/core/records/types'

const onlyNames = { params: { onlyNameAndId: true } }

export async function readCompany(id: string | undefined): Promise<TulanRecord> {
  const company = await get<TulanRecord | null>(['company', id])
  if (!company) throw new NoRecord()
  return company
}

/** The companies that the user may see, with name and id; none when they can't be read. */
export const authorizedCompanies = (query?: EntityQuery): Promise<TulanRecord[]> =>
  (query
    ? post<TulanRecord[]>('company/authorized', { ...onlyNames, data: query })
    : get<TulanRecord[]>('company/authorized', onlyNames)
  ).catch(() => [])
