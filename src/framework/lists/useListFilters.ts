import { shallowReactive, watch } from 'vue'
import { inform } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { codeText, t, valueText } from '@/ui/translate'
import { dateFilter, type DateRange, type DateSettings, type Since, startOf } from './dateFilters'
import { getDateFilterLabelKey, isDayField } from './listDateFilterFields'
import type { FilterChoice, ListFilter } from './listQuery'
import { filtersOfLink } from './filtersOfLink'
import { stateStorageService } from '../router/stateStorageService'

export interface FilterOptions extends DateSettings {
  /** The list opens with what is newer, by the date that it is filtered by or by another one. */
  since?: Since
  sinceField?: string
  /** Further filters that the list opens with. */
  filters?: readonly ListFilter[]
  /** So many filters have to stay. */
  minNumberOfFilters?: number
}

interface Replacing {
  replaceSameLabel?: boolean
  replaces?(other: ListFilter): boolean
}

export interface ListFilters {
  readonly filters: readonly ListFilter[]
  /** Adds a filter, optionally in place of those with the same label, or of others. */
  addFilter(filter: ListFilter, how?: Replacing): Promise<void>
  /** Puts another of its values in a filter's place. */
  switchFilter(filter: ListFilter, choice: FilterChoice): Promise<void>
  /** By the list's own date unless another one is given. */
  filterByDate(range: DateRange, field?: string): Promise<void>
  /** Takes away a filter unless it has to stay. */
  cancelFilter(filter: ListFilter): Promise<void>
  /** Takes away all that don't have to stay. */
  clearFilters(): Promise<void>
}

const isSame = (one: ListFilter) => (other: ListFilter) =>
  one.chart === other.chart && one.name === other.name

let told = ''
/** Each takes the place of the one before: together they would cover the list's buttons. */
function tell(message: string): void {
  myalert('pop-info', message, { replaces: told })
  told = message
}

/** The filters of a list, found again as this tab left them; `reload` follows every change. */
export function useListFilters(options: FilterOptions, reload: () => Promise<void>): ListFilters {
  const dated = (field: string | undefined = options.dateQueryField) => ({
    field,
    chart: getDateFilterLabelKey(field, options.availableDateFields, options.dateFilterLabelKey),
    isDay: isDayField(field, options.availableDateFields),
  })
  function firstFilters(): readonly ListFilter[] {
    const { since, sinceField, filters = [] } = options
    return since ? [dateFilter({ begin: startOf(since) }, dated(sinceField)), ...filters] : filters
  }

  const state = stateStorageService.getCurrentStateId()
  // Some lists would be too long without theirs.
  const wanted = options.minNumberOfFilters ? undefined : filtersOfLink(firstFilters)
  if (wanted) {
    stateStorageService.clearState(state)
    stateStorageService.setFilters(wanted, state)
  }
  const filters = shallowReactive([
    ...(wanted ?? stateStorageService.getFilters<ListFilter>(state) ?? firstFilters()),
  ])
  watch(filters, () => state && stateStorageService.setFilters(filters, state))

  const change = (changed: ListFilter[]): Promise<void> => {
    filters.splice(0, filters.length, ...changed)
    return reload()
  }

  async function narrow(changed: ListFilter[], { chart, name }: ListFilter): Promise<void> {
    await change(changed)
    tell(t('POPUP.FILTER_ADDED', { chartName: codeText(chart), valueName: valueText(name) }))
  }

  async function addFilter(
    filter: ListFilter,
    { replaceSameLabel, replaces }: Replacing = {},
  ): Promise<void> {
    const isSameLabel = ({ chart }: ListFilter) => !!replaceSameLabel && chart === filter.chart
    const others = filters.filter((other) => !isSameLabel(other) && !replaces?.(other))
    if (others.some(isSame(filter))) return myalert('pop-error', t('BOOTBOX.ALERTS.FILTER_ALREADY_EXIST'))
    await narrow([...others, filter], filter)
  }

  async function switchFilter(filter: ListFilter, choice: FilterChoice): Promise<void> {
    const switched = { ...filter, ...choice }
    await narrow(
      filters.map((one) => (one === filter ? switched : one)),
      switched,
    )
  }

  async function cancelFilter(filter: ListFilter): Promise<void> {
    if (filter.postCancelFunction && !filter.postCancelFunction()) return
    const { minNumberOfFilters = 0 } = options
    if (minNumberOfFilters && filters.length <= minNumberOfFilters)
      return inform({
        title: t('BOOTBOX.FILTER.TOO_FEW_FILTERS_HEADER'),
        message: t('BOOTBOX.FILTER.TOO_FEW_FILTERS_CONTENT'),
      })
    tell(t('POPUP.FILTER_CANCELED'))
    await change(filters.filter((other) => other !== filter))
  }

  const clearFilters = (): Promise<void> =>
    change(
      filters.filter(
        ({ postCancelFunction }, place) =>
          place < (options.minNumberOfFilters ?? 0) || postCancelFunction?.() === false,
      ),
    )

  return {
    filters,
    addFilter,
    switchFilter,
    filterByDate: (range, field) => addFilter(dateFilter(range, dated(field)), { replaceSameLabel: true }),
    cancelFilter,
    clearFilters,
  }
}
