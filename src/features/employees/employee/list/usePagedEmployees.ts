/*
 * Keeps a list of employees that shows its first page at once and then replaces it with the
 * complete result. Typing a name changes the root query after a pause and reads a first page
 * again; each loaded page sets `hasMore` and starts `loadAll`. The identity of the `employees`
 * array tells whether a full answer still belongs to the current search.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import { offline } from '@/core/http/hooks'
import { entityService } from '@/core/records/entityService'
import { useListPage } from '@/framework/lists/useListPage'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import type { Employee } from '../employee'
import { employeeListOptions } from './listOptions'

const typingPause = 300

/** A list that the server searches by name. Its first page is shown while the rest is on its way. */
export function usePagedEmployees(firstPage: EmployeeQuery) {
  const nameLike = ref('')
  const employees = shallowRef<readonly Employee[]>()
  const hasMore = ref(false)
  const reading = shallowRef<Promise<void>>()

  const list = useListPage<Employee>({
    ...employeeListOptions,
    rootQuery: firstPage,
    hideCompanyFilter: true,
    disableScrollToTop: true,
    afterLoad(rows) {
      employees.value = rows
      // A full page suggests that there is more: with a page size of 75, 40 rows end the reading,
      // while exactly 75 cause one more read even if there are no others.
      hasMore.value = rows.length === firstPage.pageSize
      void attempt(loadAll)
    },
  })

  // The next change runs the cleanup, which cancels the waiting timer, so only the last text
  // within a pause is searched for.
  watch(nameLike, (typed, _before, onCleanup) =>
    onCleanup(
      clock.after(typingPause, () => {
        list.options.rootQuery = { ...firstPage, nameLike: typed.trim() }
        void list.getList()
      }),
    ),
  )

  async function readAll(): Promise<void> {
    const before = employees.value
    const query = { ...list.getQueryParams(), notPaged: true, pageSize: -1, currentPage: -1 }
    const { list: rows } = await entityService.query<Employee>('employee', query, { report: true })
    // Another search has answered meanwhile.
    if (employees.value !== before) return
    employees.value = rows
    hasMore.value = false
  }

  async function loadAll(): Promise<void> {
    // Callers share the read that is under way instead of starting a second one. If its answer was
    // dropped as outdated, `hasMore` is still true and the loop reads again with the current
    // query. A failed read leaves the loop by its error, and `finally` clears `reading` so that a
    // later call can try again.
    while (hasMore.value && !offline.isOffline())
      await (reading.value ??= readAll().finally(() => (reading.value = undefined)))
  }

  const isLoadingMore = computed(() => !!reading.value)
  return { list, paging: reactive({ nameLike, hasMore, isLoadingMore, loadAll }), employees }
}
