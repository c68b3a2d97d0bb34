import { onBeforeMount, onScopeDispose, shallowReactive, watch } from 'vue'
import { deviceDetectorService } from '@/core/deviceDetector'
import { showForbiddenDialog } from '@/core/http/forbiddenDialog'
import { offline } from '@/core/http/hooks'
import { latest } from '@/core/latest'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { otherwise } from '@/core/records/requests'
import type { EntityQuery, QueryAnswer, ReportQuery, TulanRecord } from '@/core/records/types'
import type { ListReport } from '@/framework/charts/reportChart'
import { useRouter, useState } from '@/framework/router/router'
import type { StateValues } from '@/framework/router/stateDef'
import { valuesOf } from '@/framework/router/views'
import type { ListSettings } from '@/framework/lists/listSettings'
import { events } from '@/ui/events'
import { type EmbeddedList, useEmbeddedList } from './embeddedList'
import { buildListQuery, hasFields, layUnder, type ListFilter } from './listQuery'
import { shownReport } from './reports/shownReport'
import { type Comparison, type ReportConfig, type ReportSpec, useComparison } from './reports/useComparison'
import { type FilterOptions, type ListFilters, useListFilters } from './useListFilters'

/** What sets a list apart from the others. The definition of its records' type says what is left out here. */
export interface ListPageOptions<Row extends object = TulanRecord>
  extends FilterOptions, Partial<Omit<ListSettings, keyof FilterOptions | 'showArchivementFilter'>> {
  /** Narrows every query of the list. */
  rootQuery?: EntityQuery
  /** Chooses the companies whose records are listed; those that the address asks for unless given. */
  companyQuery?: EntityQuery
  /** Offers the archived records; a key in place of true says it in other words. */
  showArchivementFilter?: boolean | string
  /** The user filter offers archived users too. */
  includeArchiveds?: boolean
  disableScrollToTop?: boolean
  /** Whether the list has its report while it is narrowed like this; always unless given. */
  reportWhen?(filters: readonly ListFilter[]): boolean
  /** Runs before a saved comparison is shown. The list then offers those also while it has no report. */
  onReportSpec?(spec: ReportSpec): Promise<void>
  /** Runs with the answer to every load before its rows are shown; it may reorder them. */
  afterLoad?(rows: Row[], load: { answer: QueryAnswer<Row>; filterQuery: EntityQuery }): void
}

export interface ListPage<Row extends object = TulanRecord> extends ListFilters {
  /** Whether it lists the records of one company, or of all. */
  readonly context: 'ROOT' | 'COMPANY'
  /** A change counts from the next load on. */
  readonly options: ListPageOptions<Row>
  /** Missing until the first answer is there. */
  readonly list?: readonly Row[]
  readonly isLoading: boolean
  /** The last load gave no answer. */
  readonly hasFailed: boolean
  /** Figures and charts of the listed records, when the list has them. */
  readonly report?: ListReport
  /** The first answer is on its way and should bring them: their room is kept. */
  readonly awaitsReport?: boolean
  /** What every query says of the wanted report. */
  reportConfig: ReportConfig
  /** The filters from before the report was chosen: a saved comparison goes before them. */
  readonly filtersBefore: readonly ListFilter[]
  /** Of companies, in the report. */
  readonly comparison: Comparison
  /** What the next load asks for. */
  getQueryParams(): EntityQuery | ReportQuery
  /** Loads the list again. */
  getList(): Promise<void>
  /** Set inside a `RecordTable`, where the screen is only its table. */
  readonly embedded?: EmbeddedList
}

/** The company that the page is about, or the companies that its address asks for. */
function companiesOfPage(): { companyId?: string; companyQuery?: EntityQuery } {
  const path = useRouter().globals.successfulTransitions.peekTail()?.treeChanges('to') ?? []
  const { company, companyQuery } = valuesOf(path) as Partial<StateValues>
  return useState().includes('company.list') ? { companyId: company?._id } : { companyQuery }
}

/** The same screen inside another page: the host supplies the rows, and there are no filters or reports. */
function embeddedListPage<Row extends object>(
  embedded: EmbeddedList,
  options: ListPageOptions<Row>,
): ListPage<Row> {
  const { reload } = embedded
  const listPage = shallowReactive({
    embedded,
    context: embedded.context,
    options: shallowReactive({ ...options }),
    reportConfig: { comparisonNeeded: false } as ReportConfig,
    filtersBefore: [],
    isLoading: false,
    hasFailed: false,
    getQueryParams: (): EntityQuery => embedded.query,
    getList: reload,
    filters: [],
    addFilter: reload,
    switchFilter: reload,
    filterByDate: reload,
    cancelFilter: reload,
    clearFilters: reload,
  })
  // `afterLoad` may use what the screen defines below its call of `useListPage`.
  onBeforeMount(() =>
    watch(
      () => embedded.rows,
      (rows) => {
        const list = [...rows] as Row[]
        options.afterLoad?.(list, { answer: { list }, filterQuery: {} })
        Object.assign(listPage, { list })
      },
      { immediate: true },
    ),
  )
  watch(
    () => embedded.isLoading,
    (isLoading) => (listPage.isLoading = isLoading),
  )
  return Object.assign(listPage, { comparison: useComparison(listPage) })
}

/**
 * Loads the records of a list screen, and again whenever the user changes its filters.
 *
 * @example
 * const list = useListPage<Zone>({ since: { months: 3 } })
 * // <list-page :list :columns :buttons />
 */
export function useListPage<Row extends object = TulanRecord>(
  given: ListPageOptions<Row> = {},
): ListPage<Row> {
  const embedded = useEmbeddedList()
  if (embedded) return embeddedListPage(embedded, given)

  const { companyId, companyQuery } = companiesOfPage()
  const options: ListPageOptions<Row> = shallowReactive({ companyQuery, ...useState().data.list, ...given })
  const narrowing = useListFilters(options, getList)
  const { filters } = narrowing

  /** Employees who only serve themselves see what they made. */
  const own = () => page.user?.isEmployeeUser() && { createdByActorIds: [page.user._id] }
  const getQueryParams = () => ({ ...buildListQuery({ ...options, filters, companyId }), ...own() })
  /** A saved comparison brings the query that it was saved with. */
  function queryToSend(): EntityQuery | ReportQuery {
    const { comparisonNeeded, companyContainers, reportsToFilter, listHidden, ...saved } =
      listPage.reportConfig
    const config = { comparisonNeeded, companyContainers, reportsToFilter, listHidden }
    const added = filters
      .filter((filter) => !listPage.filtersBefore.includes(filter))
      .map(({ query }) => query)
    return { ...layUnder(getQueryParams(), saved, Object.assign({}, ...added)), ...config, ...own() }
  }
  const wantsReport = () =>
    !options.hideReport && (options.reportWhen?.(filters) ?? true) && !deviceDetectorService.isPhoneApp

  const isNarrowed = () => filters.length > 0 || hasFields(options.companyQuery)

  const unread: QueryAnswer<Row> = { list: [] }
  const load = latest(async () => {
    const { entityPath } = options
    if (!entityPath) throw new Error('A list needs an entityPath')
    const query = queryToSend()
    const hasCompanyQuery = hasFields(query.companyQuery as EntityQuery | undefined)
    return entityService
      .query<Row>(entityPath, query, {
        report: wantsReport(),
        companyQuery: hasCompanyQuery,
      })
      .catch((failure: unknown) => {
        // The list is what the user came for.
        if (Object(failure).status === 403) void showForbiddenDialog()
        return otherwise(unread)(failure)
      })
  })

  let hasEnded = false
  /** True once the list is there with its report. */
  async function readList(): Promise<boolean> {
    const awaitsReport = !(listPage as Partial<ListPage>).list && wantsReport() && !offline.isOffline()
    Object.assign(listPage, { isLoading: true, awaitsReport })
    const answer = await load()
    if (!answer || hasEnded) return false
    const filterQuery: EntityQuery = Object.assign({}, ...filters.map(({ query }) => query))
    options.afterLoad?.(answer.list, { answer, filterQuery })
    const hasReport = wantsReport() && !offline.isOffline()
    const report = hasReport && answer.report ? shownReport(answer.report, isNarrowed()) : undefined
    Object.assign(listPage, {
      list: answer.list,
      report,
      awaitsReport: false,
      isLoading: false,
      hasFailed: answer === unread,
    })
    return hasReport
  }
  async function getList(): Promise<void> {
    const hasReport = await readList()
    if (hasReport && !options.disableScrollToTop) window.scrollTo({ top: 0, behavior: 'smooth' })
  }

  const listPage = shallowReactive({
    context: companyId === undefined ? ('ROOT' as const) : ('COMPANY' as const),
    options,
    reportConfig: { comparisonNeeded: false } as ReportConfig,
    filtersBefore: [] as readonly ListFilter[],
    isLoading: false,
    hasFailed: false,
    getQueryParams,
    getList,
    ...narrowing,
  })
  watch(
    () => listPage.reportConfig,
    () => (listPage.filtersBefore = [...filters]),
    { flush: 'sync' },
  )
  const changes = ['tulan-network-status', 'tulan-sync-complete'] as const
  // What the user hasn't asked for leaves the page where it is.
  const stopListening = changes.map((name) => events.on(name, () => void readList()))
  onScopeDispose(() => {
    hasEnded = true
    for (const stop of stopListening) stop()
  })
  void readList()
  return Object.assign(listPage, { comparison: useComparison(listPage) })
}
