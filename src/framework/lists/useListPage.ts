import { onScopeDispose, ref, shallowReactive, shallowRef, watch } from 'vue'
import { deviceDetectorService } from '@/core/deviceDetector'
import { offline } from '@/core/http/neighbours'
import { latest } from '@/core/latest'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { EntityQuery, QueryAnswer, ReportQuery, TulanRecord } from '@/core/records/types'
import { useRouter, useState } from '@/framework/router/router'
import type { StateValues } from '@/framework/router/stateDef'
import { valuesOf } from '@/framework/router/views'
import type { ListSettings } from '@/framework/states/listSettings'
import { inform } from '@/ui/dialogs'
import { events } from '@/ui/events'
import { myalert } from '@/ui/myalert'
import { t } from '@/ui/translate'
import { type DateRange, filterBetween, filterFrom, type Since, startOf } from './dateFilters'
import { getDateFilterLabelKey } from './listDateFilterFields'
import { buildListQuery, hasFields, type ListFilter } from './listQuery'
import { stateStorageService } from './stateStorageService'

declare module '@/ui/events' {
  interface AppEvents {
    'tulan-network-status': { online: boolean }
  }
}

/** What sets a list apart from the others. The definition of its records' type says what is left out here. */
export interface ListPageOptions<Row extends object = TulanRecord> extends Partial<
  Omit<ListSettings, 'since' | 'showArchivementFilter'>
> {
  /** Narrows every query of the list. */
  rootQuery?: EntityQuery
  /** Chooses the companies whose records are listed; those that the address asks for unless given. */
  companyQuery?: EntityQuery
  /** The list opens with what is newer, by the date that it is filtered by or by another one. */
  since?: Since
  sinceField?: string
  /** Further filters that the list opens with. */
  filters?: readonly ListFilter[]
  /** So many filters have to stay. */
  minNumberOfFilters?: number
  /** Offers the archived records; a key in place of true says it in other words. */
  showArchivementFilter?: boolean | string
  /** The user filter offers archived users too. */
  includeArchiveds?: boolean
  disableScrollToTop?: boolean
  /** Runs with the answer to every load before its rows are shown; it may reorder them. */
  afterLoad?(rows: Row[], load: { answer: QueryAnswer<Row>; filterQuery: EntityQuery }): void
}

export interface ReportConfig {
  /** Per group of companies. */
  comparisonNeeded: boolean
}

export interface ListPage<Row extends object = TulanRecord> {
  /** Whether it lists the records of one company, or of all. */
  readonly context: 'ROOT' | 'COMPANY'
  /** A change counts from the next load on. */
  readonly options: ListPageOptions<Row>
  /** Missing until the first answer is there. */
  readonly list: readonly Row[] | undefined
  readonly isLoading: boolean
  readonly filters: readonly ListFilter[]
  /** Figures and charts of the listed records, when the list has them. */
  readonly report: unknown
  /** What every query says of the wanted report. */
  readonly reportConfig: ReportConfig
  /** What the next load asks for. */
  getQueryParams(): EntityQuery | ReportQuery
  /** Loads the list again. */
  getList(): Promise<void>
  /** Narrows the list; with `instead`, other filters about the same thing go. */
  addFilter(filter: ListFilter, how?: { instead?: boolean }): Promise<void>
  /** By the list's own date unless another one is given. */
  filterByDate(range: DateRange, field?: string): Promise<void>
  /** Takes away a filter unless it has to stay. */
  cancelFilter(filter: ListFilter): Promise<void>
}

const isSame = (one: ListFilter) => (other: ListFilter) =>
  one.chart === other.chart && one.name === other.name

/** The company that the page is about, or the companies that its address asks for. */
function companiesOfPage(): { companyId?: string; companyQuery?: EntityQuery } {
  const path = useRouter().globals.successfulTransitions.peekTail()?.treeChanges('to') ?? []
  const { company, companyQuery } = valuesOf(path) as Partial<StateValues>
  return useState().includes('company.list') ? { companyId: company?._id } : { companyQuery }
}

/** The filters of a list, found again as this tab left them. */
function useFilters(options: ListPageOptions<never>) {
  const state = stateStorageService.getCurrentStateId()
  const chartOf = (field?: string) =>
    getDateFilterLabelKey(field, options.availableDateFields, options.dateFilterLabelKey)

  function firstFilters(): readonly ListFilter[] {
    const { since, sinceField: field = options.dateQueryField, filters = [] } = options
    return since ? [filterFrom(startOf(since), { field, chart: chartOf(field) }), ...filters] : filters
  }

  const filters = shallowRef(stateStorageService.getFilters(state) ?? firstFilters())
  watch(filters, (changed) => state && stateStorageService.setFilters(changed, state))
  return { filters, chartOf }
}

/** Loads the records of a list screen, and again whenever the user narrows them differently. */
export function useListPage<Row extends object = TulanRecord>(
  given: ListPageOptions<Row> = {},
): ListPage<Row> {
  const { companyId, companyQuery } = companiesOfPage()
  const options: ListPageOptions<Row> = shallowReactive({ companyQuery, ...useState().data.list, ...given })
  const { filters, chartOf } = useFilters(options)
  const list = shallowRef<readonly Row[]>()
  const isLoading = ref(false)
  const report = shallowRef<unknown>()
  const reportConfig: ReportConfig = shallowReactive({ comparisonNeeded: false })

  const getQueryParams = () => buildListQuery({ ...options, filters: filters.value, companyId })
  const wantsReport = () => !options.hideReport && !deviceDetectorService.isPhoneApp

  const load = latest(async () => {
    const { entityPath, companyQuery } = options
    if (!entityPath) throw new Error('A list needs an entityPath')
    const own = page.user?.isEmployeeUser() && { createdByActorIds: [page.user._id] }
    return entityService.query<Row>(
      entityPath,
      { ...getQueryParams(), ...reportConfig, ...own },
      { report: wantsReport(), companyQuery: hasFields(companyQuery) },
    )
  })

  let hasEnded = false
  async function getList(): Promise<void> {
    isLoading.value = true
    const answer = await load()
    if (!answer || hasEnded) return
    const filterQuery: EntityQuery = Object.assign({}, ...filters.value.map(({ query }) => query))
    options.afterLoad?.(answer.list, { answer, filterQuery })
    list.value = answer.list
    isLoading.value = false
    const hasReport = wantsReport() && !offline.isOffline()
    report.value = hasReport ? answer.report : undefined
    if (hasReport && !options.disableScrollToTop) window.scrollTo({ top: 0, behavior: 'smooth' })
  }

  async function addFilter(filter: ListFilter, { instead = false } = {}): Promise<void> {
    const others = filters.value.filter(({ chart }) => !instead || chart !== filter.chart)
    if (others.some(isSame(filter))) return myalert('pop-error', t('BOOTBOX.ALERTS.FILTER_ALREADY_EXIST'))
    filters.value = [...others, filter]
    await getList()
    myalert('pop-info', t('POPUP.FILTER_ADDED', { chartName: t(filter.chart), valueName: t(filter.name) }))
  }

  async function cancelFilter(filter: ListFilter): Promise<void> {
    if (filter.postCancelFunction && !filter.postCancelFunction()) return
    const { minNumberOfFilters = 0 } = options
    if (minNumberOfFilters && filters.value.length <= minNumberOfFilters)
      return inform({
        title: t('BOOTBOX.FILTER.TOO_FEW_FILTERS_HEADER'),
        message: t('BOOTBOX.FILTER.TOO_FEW_FILTERS_CONTENT'),
      })
    filters.value = filters.value.filter((other) => other !== filter)
    myalert('pop-info', t('POPUP.FILTER_CANCELED'))
    await getList()
  }

  const stopListening = events.on('tulan-network-status', () => void getList())
  onScopeDispose(() => {
    hasEnded = true
    stopListening()
  })
  void getList()

  return {
    context: companyId === undefined ? 'ROOT' : 'COMPANY',
    options,
    reportConfig,
    get list() {
      return list.value
    },
    get isLoading() {
      return isLoading.value
    },
    get filters() {
      return filters.value
    },
    get report() {
      return report.value
    },
    getQueryParams,
    getList,
    addFilter,
    filterByDate(range, field = options.dateQueryField) {
      return addFilter(filterBetween(range, { field, chart: chartOf(field) }), { instead: true })
    },
    cancelFilter,
  }
}
