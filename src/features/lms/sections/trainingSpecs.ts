import { computed } from 'vue'
import { get } from '@/core/records/requests'
import { entityService, type EntityReference, type TulanRecord, useRead } from '@/framework/recordScreen'
import type { LmsCourse, LmsCourseSection } from '../course/lmsItemModel'

/** The trainings that a section can cover, and those that the course names although they are no longer offered. */
export function useTrainingSpecs(course: () => LmsCourse) {
  const offered = useRead(async () => (await get<TulanRecord[] | null>('training/training-specs')) ?? [])
  const missingIds = computed(() => {
    const known = new Set(offered.data?.map(({ _id }) => _id))
    const ids = (course().sections ?? []).map((section) => section?.contributingSpecRef?._id)
    return [...new Set(ids)].filter((id): id is string => !!id && !known.has(id)).toSorted()
  })
  const missing = useRead(
    () => !offered.isLoading && missingIds.value.length > 0 && missingIds.value,
    (ids) => entityService.queryList<TulanRecord>('custom-training-spec', { ids, includeArchiveds: true }),
  )
  const all = computed(() => [...(offered.data ?? []), ...(missing.data ?? [])])

  return {
    offered,
    all,
    /** As it is called today; a reference may have an older name, or none. */
    of: ({ contributingSpecRef: reference }: LmsCourseSection): EntityReference | TulanRecord | null =>
      (reference && all.value.find(({ _id }) => _id === reference._id)) ?? reference ?? null,
  }
}

export type TrainingSpecs = ReturnType<typeof useTrainingSpecs>
