/*
 * Reads the records that stem from one measurement, a list for each kind, and joins the reads into
 * one reactive object with a common loading, failure and reload state. Each kind in the table
 * pairs a record class with its address, module, right and heading. The module decides whether a
 * kind is read at all, and the right, together with the id, decides what its read is given.
 */
import { computed, reactive } from 'vue'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { viewer } from '@/core/session/viewer'
import { ncrClass } from '@/features/incidents'
import { preventiveClass } from '@/features/risk'

/**
 * `as const` keeps the strings as literal types, so that addresses, rights and titles stay exact
 * where they are passed on.
 */
const kinds = [
  {
    recordClass: ncrClass,
    address: 'non-conformity',
    module: 'NCR',
    right: 'NCR_LIST',
    title: 'MEASUREMENT.RELATED_NCRS',
  },
  {
    recordClass: preventiveClass,
    address: 'preventive',
    module: 'PREVENTIVE',
    right: 'PREVENTIVE_LIST',
    title: 'PREVENTIVE.RELATED',
  },
] as const

/** The findings and corrective actions that were raised from a stored measurement. */
export function useFollowUps(id: () => string | false | undefined) {
  // Evaluated once per call and not inside a getter: a module that is switched on later shows up
  // only after the next call. The permission below is asked inside the getter instead.
  const enabled = kinds.filter(({ module }) => viewer()?.isModuleEnabled(module))
  // There is one `useRead` per enabled kind. Its first function yields false without the right,
  // and otherwise whatever `id` gives; its second asks for the records whose stemming references
  // contain that id.
  const lists = enabled.map((kind) => ({
    ...kind,
    read: useRead(
      () => !!viewer()?.hasPermission(kind.right) && id(),
      (stemmer) => entityService.queryList(kind.address, { stemmingEntityRefIds: [stemmer] }),
    ),
  }))
  // `reactive` unwraps the computed values, so callers read `lists` or `isLoading` without
  // `.value`. Kinds without rows are left out of `lists`, and with no enabled kind `areNone` is
  // true, since `every` holds for an empty array.
  return reactive({
    lists: computed(() =>
      lists.flatMap(({ recordClass, title, read: { data } }) =>
        data?.length ? [{ recordClass, title, rows: data }] : [],
      ),
    ),
    /** A list that is on its way, failed or forbidden may well have some. */
    areNone: computed(() => lists.every(({ read }) => read.data?.length === 0)),
    data: undefined,
    isLoading: computed(() => lists.some(({ read }) => read.isLoading)),
    hasFailed: computed(() => lists.some(({ read }) => read.hasFailed)),
    // Reloads the lists side by side and resolves with nothing once all are done; a rejected
    // reload rejects the whole.
    reload: async () => void (await Promise.all(lists.map(({ read }) => read.reload()))),
  })
}

/**
 * Covers both kinds, whatever modules the viewer has enabled.
 */
export const followUpClasses = kinds.map(({ recordClass }) => recordClass)
