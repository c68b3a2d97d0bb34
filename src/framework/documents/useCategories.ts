import { computed, reactive, shallowRef } from 'vue'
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
  const hasFailed = shallowRef(false)
  async function load(): Promise<void> {
    all.value = await referenceService.getResourceCategories()
    // Every tenant has some.
    hasFailed.value = !all.value.length
  }
  const loaded = load()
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
    read: reactive({ hasFailed, reload: load }),
    /** Whether or not it could be read. */
    get: (_id: string) => all.value.find((category) => category._id === _id) ?? { _id, name: '' },
  }
}
