import { referenceService } from '@/core/records/referenceService'
import type { PendingValues } from '@/framework/router/stateDef'
import type { SustainabilityCategory } from './sustainabilityCategory'

/** Nothing for an id that the catalogue doesn't have. */
export async function categoryOfAddress({
  params,
}: PendingValues): Promise<SustainabilityCategory | undefined> {
  const categories = await referenceService.getSustainabilityCategories()
  return categories.find(({ _id }) => _id === params.sustainabilityCategoryId)
}

/** Reads what the field of many forms offers, so that the device has it without a connection. */
export const preCacheCategories = (): Promise<unknown> => referenceService.getSustainabilityCategoriesMap()
