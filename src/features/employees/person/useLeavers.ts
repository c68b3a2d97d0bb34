/*
 * Watches the ids of a record's companies, asks the server which chosen employees belong to those
 * taken out, and hands the ids found to `remove`. The read is registered with the surrounding
 * screen, if there is one.
 */
import { shallowRef, watch } from 'vue'
import { useRead } from '@/core/read/useRead'
import type { EntityReference } from '@/core/records/types'
import { queryByName } from '@/framework/fields/picker/nameSearch'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { useHostRecord } from '@/framework/records/hostRecord'
import { employeeType } from './personTypes'

interface Leaving {
  ids: string[]
  companyIds: string[]
}

const idsOf = (records: readonly { _id?: string }[] | null | undefined) =>
  (records ?? []).flatMap(({ _id }) => _id ?? [])

/**
 * Chosen employees go with their company when it is taken out of a record's companies. A save waits for that. Whose
 * company can't be read stays.
 */
export function useLeavers(
  companies: () => readonly { _id?: string }[] | null | undefined,
  chosen: () => readonly EntityReference[],
  remove: (ids: readonly string[]) => void,
  screen: Pick<EntityDetail, 'needs'> | undefined = useHostRecord(),
): void {
  const leaving = shallowRef<Leaving>()
  watch(
    () => idsOf(companies()),
    (now, before) => {
      // Companies whose leavers are still being asked for stay in the question: after `port` and
      // then `mill` are taken out, both are asked about. One that is put back drops out again.
      const known = new Set([...(leaving.value?.companyIds ?? []), ...before])
      const companyIds = [...known].filter((id) => !now.includes(id))
      const ids = idsOf(chosen().filter(({ type }) => type === employeeType))
      // Undefined when no company has gone or no employee is chosen, so there is nothing to ask.
      leaving.value = companyIds.length && ids.length ? { ids, companyIds } : undefined
    },
  )
  const leavers = useRead(
    () => leaving.value,
    ({ ids, companyIds }) =>
      queryByName('employee/query', '', {
        ids,
        companyIds,
        fields: ['name'],
        includeArchiveds: true,
        currentPage: -1,
        pageSize: -1,
      }).catch(() => []),
  )
  screen?.needs(leavers)
  // An empty or failed answer removes nobody.
  watch(
    () => leavers.data,
    (found) => found?.length && remove(idsOf(found)),
  )
}
