import { i18nService } from '@/core/i18n/i18nService'
import { entityService } from '@/core/records/entityService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'

/** As the user's language orders names. */
export const byName = (one: TulanRecord, other: TulanRecord): number =>
  (one.name ?? '').localeCompare(other.name ?? '', i18nService.locale)

/** Records in the order of their names; none when they can't be read. */
export async function readByName<Kind extends TulanRecord>(
  address: string,
  query: EntityQuery,
): Promise<Kind[]> {
  const records = await entityService.queryList<Kind>(address, query)
  return records.toSorted(byName)
}
