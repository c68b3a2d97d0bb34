import type { RecordAddress } from '@/catalog'
import { entityService } from '@/core/records/entityService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import { byName } from '@/framework/lists/byName'

/** Records in the order of their names. */
export const readByName = async <Kind extends TulanRecord>(
  address: RecordAddress,
  query: EntityQuery,
): Promise<Kind[]> => byName(await entityService.queryList<Kind>(address, query))
