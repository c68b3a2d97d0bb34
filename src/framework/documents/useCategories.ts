import { computed, shallowRef } from 'vue'
import { referenceService } from '@/core/records/referenceService'
import type { ResourceCategory } from '@/core/records/types'

export interface CategoryChoice {
  /** "PERSON" or "EQUIPMENT". */
  restrictCategoryScopeTo?: string
  /** Ids of those that are offered. */
  categoryIds?: readonly string[]
}

/** The categories that a new document may have. */
export function useCategories(choice: () => CategoryChoice) {
  const all = shallowRef<ResourceCategory[]>([])
  const loaded = referenceService.getResourceCategories().then((list) => (all.value = list))
  const offered = computed(() => {
    const { restrictCategoryScopeTo: scope, categoryIds } = choice()
    return all.value.filter(
      ({ _id, categoryScope }) =>
        (!scope || categoryScope === scope) && (!categoryIds?.length || categoryIds.includes(_id)),
    )
  })
  return {
    offered,
    loaded,
    /** Whether or not it could be read. */
    get: (_id: string) => all.value.find((category) => category._id === _id) ?? { _id, name: '' },
  }
}
