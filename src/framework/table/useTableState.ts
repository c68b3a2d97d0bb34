import { computed, ref, watch } from 'vue'
import { stateStorageService } from '../router/stateStorageService'
import type { ValueColumn } from './columns'
import type { Order } from './rowIndex'

export interface SortItem {
  /** The column's place among all of the table. */
  key: string
  order: 'asc' | 'desc'
}

interface TableState {
  page: number
  searched: string
  sortBy: SortItem[]
  /** Missing until the user chooses one. */
  pageSize?: number
}

/** How tables were left; those of lists are found again after the page was loaded anew too. */
const remembered = new Map<string, TableState>()

function remember(key: string, state: TableState): void {
  remembered.set(key, state)
  stateStorageService.setDatatableState(key, state)
}

interface Options<Row extends object> {
  columns(): readonly ValueColumn<Row>[]
  keyOf(column: ValueColumn<Row>): string
  rememberAs?: string
}

/** The page, page size, search and order that the user has chosen. */
export function useTableState<Row extends object>({ columns, keyOf, rememberAs }: Options<Row>) {
  const left =
    rememberAs === undefined
      ? undefined
      : (remembered.get(rememberAs) ?? stateStorageService.getDatatableState<TableState>(rememberAs))
  const page = ref(left?.page ?? 1)
  const chosenPageSize = ref(left?.pageSize)
  const searched = ref(left?.searched ?? '')
  const sortBy = ref<SortItem[]>(left?.sortBy ?? firstOrder())

  function firstOrder(): SortItem[] {
    const column = columns().find(({ order }) => order)
    return column ? [{ key: keyOf(column), order: column.order! }] : []
  }

  const order = computed((): Order<Row> | undefined => {
    const [sorted] = sortBy.value
    const column = columns().find((column) => keyOf(column) === sorted?.key)
    return column && { column, descending: sorted?.order === 'desc' }
  })

  watch([searched, sortBy], () => (page.value = 1))
  watch([page, searched, sortBy, chosenPageSize], ([page, searched, sortBy, pageSize]) => {
    if (rememberAs !== undefined) remember(rememberAs, { page, searched, sortBy, pageSize })
  })
  return { page, chosenPageSize, searched, sortBy, order }
}
