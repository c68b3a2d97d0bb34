import { reactive, ref, shallowRef, watch } from 'vue'
import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import { entityService } from '@/core/records/entityService'
import { useListPage } from '@/framework/lists/useListPage'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import type { Employee } from '../employee'
import { employeeListOptions } from './listOptions'

const typingPause = 300

/** A list that the server searches by name and hands out page by page. */
export function usePagedEmployees(firstPage: EmployeeQuery) {
  const nameLike = ref('')
  const employees = shallowRef<readonly Employee[]>()
  const hasMore = ref(false)
  const isLoadingMore = ref(false)
  let lastPage = 1

  const isFull = ({ length }: readonly Employee[]) => length === firstPage.pageSize
  const list = useListPage<Employee>({
    ...employeeListOptions,
    rootQuery: firstPage,
    hideCompanyFilter: true,
    disableScrollToTop: true,
    afterLoad(rows) {
      lastPage = 1
      employees.value = rows
      hasMore.value = isFull(rows)
    },
  })

  watch(nameLike, (typed, _before, onCleanup) =>
    onCleanup(
      clock.after(typingPause, () => {
        list.options.rootQuery = { ...firstPage, nameLike: typed.trim() }
        void list.getList()
      }),
    ),
  )

  async function loadMore({ all = false } = {}): Promise<void> {
    if (isLoadingMore.value || list.isLoading) return
    const before = employees.value ?? []
    const paging = all ? { notPaged: true, pageSize: -1, currentPage: -1 } : { currentPage: lastPage + 1 }
    isLoadingMore.value = true
    await attempt(async () => {
      const query = { ...list.getQueryParams(), ...paging }
      const { list: rows } = await entityService.query<Employee>('employee', query, { report: true })
      // Another search has answered meanwhile.
      if (employees.value !== before) return
      // Somebody who was added since then shifts the pages.
      const known = new Set(before.map(({ _id }) => _id))
      employees.value = [...before, ...rows.filter(({ _id }) => !known.has(_id))]
      hasMore.value = !all && isFull(rows)
      lastPage++
    })
    isLoadingMore.value = false
  }

  return { list, paging: reactive({ nameLike, hasMore, isLoadingMore, loadMore }), employees }
}
