/*
 * Turns a job's documents into groups of rows, shown one page at a time. Items first pass a check
 * of the user's roles, then the filter, whose hits are kept as a set of row keys; groups are built
 * from the kept rows and cut into pages. Filter, page and collapse states live in one reactive
 * view, which is loaded for the job at the start and saved whenever it changes. The options must
 * be collected before the view is made, because restoring the filter takes them as input.
 */
import { computed, reactive, ref, watch } from 'vue'
import { i18nService } from '@/core/i18n/i18nService'
import { page } from '@/core/page'
import type { EntityReference } from '@/core/records/types'
import type { JobPage } from '../../job/jobPage'
import { keyOfItem } from '../documentIdentity'
import type { JobDocuments } from '../jobDocuments'
import {
  collectOptions,
  entityLabel,
  everything,
  filterDocuments,
  type FilterOptions,
  groupDocuments,
  groupsPerPage,
  loadView,
  noFilter,
  restoredFilter,
  saveView,
  type TableView,
} from './documentTable'

const otherRoles = ['SAFETY_SPECIALIST', 'SUBCONTRACTING_MANAGER', 'SECURITY', 'COORDINATOR']

/** What the table shows of the job's documents. Whoever comes back to a job finds it as they left it. */
export function useDocumentTable(jobPage: JobPage, documents: JobDocuments) {
  const user = page.user!
  // One of the other roles is enough to lift the limit: DOCTOR with COORDINATOR sees all, DOCTOR
  // alone just the items whose category has the scope PERSON or none.
  const isOnlyDoctor = user.hasRole('DOCTOR') && !otherRoles.some((role) => user.hasRole(role))

  const items = computed(() =>
    documents.documentsList.filter(
      ({ category }) => !isOnlyDoctor || !category.categoryScope || category.categoryScope === 'PERSON',
    ),
  )
  const options = reactive<FilterOptions>({ scopes: [everything], states: [everything], categories: [] })
  watch(items, (now) => collectOptions(options, now, jobPage.job.jobState), { immediate: true })

  const entities = computed<EntityReference[]>(() => {
    const { relatedEmployeeRefs = [], relatedMachineryRefs = [] } = jobPage.job
    return [
      ...(user.isModuleEnabled('SUBCONTRACTOR_EMPLOYEE') ? relatedEmployeeRefs : []),
      ...(user.isModuleEnabled('SUBCONTRACTOR_MACHINERY') ? relatedMachineryRefs : []),
    ].map((entity) => ({ ...entity, name: entityLabel(entity) }))
  })

  const jobId = jobPage.job._id!
  const stored = loadView(jobId)
  // A stored page that is missing, zero or not a number becomes 1, and 2.7 becomes 2. One past the
  // end is kept here and limited when `currentPage` is read.
  const view = reactive<TableView>({
    collapseStates: { ...stored?.collapseStates },
    filterConfig: restoredFilter(stored?.filterConfig, options, entities.value),
    currentPage: Math.trunc(Number(stored?.currentPage)) || 1,
  })
  watch(view, () => saveView(jobId, view), { deep: true })

  const fitting = () => filterDocuments(items.value, view.filterConfig, jobPage.job.jobState).map(keyOfItem)
  /** What was found stays until the filter is used again: a decision would bring another row under the pointer. */
  const found = ref(new Set<string>())
  watch(items, () => (found.value = new Set([...found.value, ...fitting()])))
  // Only here can the set shrink. The watcher follows changes inside this one object, which the
  // caller holds as `filter` too, so a reset has to assign into it and not replace it.
  watch(view.filterConfig, () => (found.value = new Set(fitting())), { immediate: true })

  const groups = computed(() =>
    groupDocuments(
      items.value.filter((item) => found.value.has(keyOfItem(item))),
      view.filterConfig,
      i18nService.locale,
    ),
  )
  const pageCount = computed(() => Math.ceil(groups.value.length / groupsPerPage))
  const currentPage = computed({
    // With 3 pages a stored 5 reads as 3. Without groups the page count is 0 and the page is still
    // 1.
    get: () => Math.max(1, Math.min(view.currentPage, pageCount.value)),
    set: (number) => void (view.currentPage = number),
  })

  return {
    options,
    entities,
    filter: view.filterConfig,
    /** A choice that was let go of stands for all. */
    onFiltered(): void {
      view.filterConfig.documentScopeType ??= everything
      view.filterConfig.documentStateScopeType ??= everything
      view.currentPage = 1
    },
    showAll(): void {
      Object.assign(view.filterConfig, noFilter())
      view.currentPage = 1
    },
    shownGroups: computed(() =>
      groups.value.slice((currentPage.value - 1) * groupsPerPage, currentPage.value * groupsPerPage),
    ),
    currentPage,
    pageCount,
    /** Groups begin collapsed. */
    isCollapsed: (key: string) => view.collapseStates[`isCollapse_${key}`] ?? true,
    toggleCollapse(key: string): void {
      // A key not stored yet counts as collapsed, so its first toggle stores false and opens the
      // group.
      view.collapseStates[`isCollapse_${key}`] = !(view.collapseStates[`isCollapse_${key}`] ?? true)
    },
  }
}
