import { computed, inject, ref, watch } from 'vue'
import { dialogLayerKey } from '@/ui/dialogs/dialogLayer'
import { forgetParams, href, useRouter, useState } from '../router/router'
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

const { globals } = useRouter()
const state = useState()

/** Where the tables of this page are kept: those of lists with their filters, and those of a form nowhere. */
function keptAt(): string {
  const { saveState, createPermission } = state.data
  if (saveState === false || createPermission) return ''
  return stateStorageService.getCurrentStateId() ?? href(state.name, state.params)?.split('?')[0] ?? ''
}

interface Options<Row extends object> {
  columns(): readonly ValueColumn<Row>[]
  keyOf(column: ValueColumn<Row>): string
  title: string
  /** The page's own table: a link to the page may say what to search for. */
  main?: boolean
}

/**
 * The page, page size, search and order that the user has chosen. A list is always found again as it was left, any
 * other table by whoever goes back to its page.
 */
export function useTableState<Row extends object>({ columns, keyOf, title, main }: Options<Row>) {
  const place = inject(dialogLayerKey, undefined) === undefined ? keptAt() : ''
  const id = main ? 'main' : title
  const isFound = state.returned || (main && stateStorageService.isStateSavingEnabled())
  const left = isFound ? stateStorageService.getDatatableState<TableState>(id, place) : undefined
  const wanted = main ? globals.params.searched : undefined
  if (wanted) forgetParams('searched')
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
  watch(
    [page, searched, sortBy, chosenPageSize],
    ([page, searched, sortBy, pageSize]) =>
      stateStorageService.setDatatableState(id, { page, searched, sortBy, pageSize }, place),
    // One that began anew, or with a link's search, replaces how it was left before.
    { immediate: true },
  )
  return { page, chosenPageSize, searched, sortBy, order }
}
