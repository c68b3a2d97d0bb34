import { i18nService } from '@/core/i18n/i18nService'
import { entityService } from '@/core/records/entityService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'

/** Records in the order of their names; none when they can't be read. */
export async function readByName<Kind extends TulanRecord>(
  address: string,
  query: EntityQuery,
): Promise<Kind[]> {
  const { compare } = new Intl.Collator(i18nService.locale)
  const records = await entityService.queryList<Kind>(address, query)
  return records.toSorted((one, other) => compare(one.name ?? '', other.name ?? ''))
}
