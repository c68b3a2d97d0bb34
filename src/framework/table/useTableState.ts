import { computed, ref, watch } from 'vue'
import { forgetParams, useRouter } from '../router/router'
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

/** How the tables of other pages than lists were left. Those of lists are kept with the list's filters. */
const remembered = new Map<string, TableState>()

const { isStateSavingEnabled: isOfList } = stateStorageService

/** What was searched among one company's records would hide those of the next. */
const { globals } = useRouter()
const ofCompany = (key: string) => `${key} ${globals.params.companyId ?? ''}`

const leftAs = (key: string): TableState | undefined =>
  isOfList() ? stateStorageService.getDatatableState<TableState>(key) : remembered.get(ofCompany(key))

function remember(key: string, state: TableState): void {
  if (isOfList()) stateStorageService.setDatatableState(key, state)
  else remembered.set(ofCompany(key), state)
}

interface Options<Row extends object> {
  columns(): readonly ValueColumn<Row>[]
  keyOf(column: ValueColumn<Row>): string
  rememberAs?: string
  /** The page's own table: a link to the page may say what to search for. */
  main?: boolean
}

/** The page, page size, search and order that the user has chosen. */
export function useTableState<Row extends object>({ columns, keyOf, rememberAs, main }: Options<Row>) {
  const wanted = main ? globals.params.searched : undefined
  if (wanted) forgetParams('searched')
  const left = rememberAs === undefined ? undefined : leftAs(rememberAs)
  const page = ref((!wanted && left?.page) || 1)
  const chosenPageSize = ref(left?.pageSize)
  const searched = ref(wanted ?? left?.searched ?? '')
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
