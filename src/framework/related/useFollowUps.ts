import { computed, reactive } from 'vue'
import type { ModuleId, RecordAddress, RecordClass, RightId } from '@/catalog'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { viewer } from '@/core/session/viewer'

/** Records of one type that are made from others. */
export interface FollowUpKind {
  recordClass: RecordClass
  address: RecordAddress
  module: ModuleId
  right: RightId
  /** Key of what they are called on the page. */
  title: string
}

/**
 * Reads what was made from a stored record, for tables of their own on its page.
 *
 * @example const followUps = useFollowUps([ncrs, actions], () => !screen.isNew && record._id)
 */
export function useFollowUps(kinds: readonly FollowUpKind[], id: () => string | false | undefined) {
  const enabled = kinds.filter(({ module }) => viewer()?.isModuleEnabled(module))
  const lists = enabled.map((kind) => ({
    ...kind,
    read: useRead(
      () => !!viewer()?.hasPermission(kind.right) && id(),
      (stemmer) => entityService.queryList(kind.address, { stemmingEntityRefIds: [stemmer] }),
    ),
  }))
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
    reload: async () => void (await Promise.all(lists.map(({ read }) => read.reload()))),
  })
}
