import { isOver } from '@/core/days'
import type { EntityReference, ResourceCategory } from '@/core/records/types'
import type { SubcontractorJobState } from '../../job/subcontractorJob'
import type {
  RequiredDocumentItem,
  RequiredDocumentScope,
  SubcontractorDocument,
  SubcontractorDocumentState,
} from '../requiredDocuments'

export const everything = 'ALL'
type All = typeof everything

export interface DocumentFilter {
  documentScopeType?: RequiredDocumentScope | All
  documentStateScopeType?: SubcontractorDocumentState | All
  documentCategory: Partial<ResourceCategory>
  relatedEntity: Partial<EntityReference>
}

export const noFilter = (): DocumentFilter => ({
  documentScopeType: everything,
  documentStateScopeType: everything,
  documentCategory: { _id: everything },
  relatedEntity: { _id: everything },
})

/** What the filters offer: only what the job has, or had while the page was open. */
export interface FilterOptions {
  scopes: (RequiredDocumentScope | All)[]
  states: (SubcontractorDocumentState | All)[]
  categories: ResourceCategory[]
}

const isOpen = (choice: string | undefined, value: string | undefined) =>
  !choice || choice === everything || choice === value

/** A date only counts while people work on the job, or may begin any day. */
const isExpired = ({ validUntil }: SubcontractorDocument, jobState?: SubcontractorJobState): boolean =>
  (jobState === 'APPROVED' || jobState === 'IN_PROGRESS') && !!validUntil && isOver(validUntil)

/** Under how many names a document can be found. */
function statesOf(
  { documents }: RequiredDocumentItem,
  jobState?: SubcontractorJobState,
): SubcontractorDocumentState[] {
  if (!documents.length) return ['UNDEFINED']
  return documents.flatMap((document) => [
    ...(isExpired(document, jobState) ? (['EXPIRED'] as const) : []),
    ...(document.documentState ? [document.documentState] : []),
  ])
}

export interface DocumentGroup {
  /** "PER_JOB", or the id of an employee or a machine. */
  key: string
  /** Missing for the job itself. */
  entity?: EntityReference
  items: RequiredDocumentItem[]
}

export function filterDocuments(
  items: readonly RequiredDocumentItem[],
  filter: DocumentFilter,
  jobState?: SubcontractorJobState,
): RequiredDocumentItem[] {
  const { documentScopeType, documentStateScopeType: state, documentCategory } = filter
  return items.filter(
    (item) =>
      isOpen(documentScopeType, item.requiredDocumentScope) &&
      isOpen(documentCategory._id, item.category._id) &&
      (isOpen(state, undefined) || statesOf(item, jobState).includes(state as SubcontractorDocumentState)),
  )
}

const addNew = <Value>(list: Value[], values: readonly Value[]) => {
  for (const value of values) if (!list.includes(value)) list.push(value)
}

/** Options stay once they were offered: what is filtered by must not vanish with the last of its documents. */
export function collectOptions(
  options: FilterOptions,
  items: readonly RequiredDocumentItem[],
  jobState?: SubcontractorJobState,
): void {
  for (const item of items) {
    addNew(options.scopes, [item.requiredDocumentScope])
    addNew(options.states, statesOf(item, jobState))
    if (!options.categories.some(({ _id }) => _id === item.category._id))
      options.categories.push(item.category)
  }
}

export const entityLabel = ({ name = '', uniqueName }: EntityReference): string =>
  uniqueName ? `${name} (${uniqueName})` : name

const scopeOrder: readonly string[] = [
  'PER_JOB',
  'PER_EMPLOYEE',
  'PER_MACHINERY',
] satisfies RequiredDocumentScope[]

/** The job's own documents first, then those of each employee and each machine by their names. */
export function groupDocuments(
  items: readonly RequiredDocumentItem[],
  { relatedEntity }: Pick<DocumentFilter, 'relatedEntity'>,
  locale?: string,
): DocumentGroup[] {
  const groups = new Map<string, DocumentGroup>()
  for (const item of items) {
    const entity = item.requiredDocumentScope === 'PER_JOB' ? undefined : item.relatedEntityRef
    const key = item.requiredDocumentScope === 'PER_JOB' ? 'PER_JOB' : entity?._id
    if (!key || !isOpen(relatedEntity._id, entity?._id)) continue
    const group = groups.get(key) ?? { key, entity, items: [] }
    groups.set(key, group)
    group.items.push(item)
  }
  const { compare } = new Intl.Collator(locale)
  const placeOf = ({ items: [first] }: DocumentGroup) => scopeOrder.indexOf(first!.requiredDocumentScope)
  return [...groups.values()].toSorted(
    (one, other) =>
      placeOf(one) - placeOf(other) ||
      compare(entityLabel(one.entity ?? { _id: '' }), entityLabel(other.entity ?? { _id: '' })),
  )
}

export const groupsPerPage = 10

/** At most five pages, around the current one where there are more. */
export function pageNumbers(current: number, total: number): number[] {
  const last = Math.min(total, Math.max(1, current - 2) + 4)
  const first = Math.max(1, last - 4)
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => first + index)
}

/** How a user left the table of a job. */
export interface TableView {
  collapseStates: Record<string, boolean>
  filterConfig: DocumentFilter
  currentPage: number
}

/** The stored filter, without what can no longer be chosen. */
export function restoredFilter(
  stored: Partial<DocumentFilter> = {},
  { scopes, states, categories }: FilterOptions,
  entities: readonly EntityReference[],
): DocumentFilter {
  const has = (_id: string | undefined) => (option: { _id: string }) => option._id === _id
  const { documentScopeType: scope, documentStateScopeType: state, documentCategory, relatedEntity } = stored
  const none = noFilter()
  return {
    documentScopeType: scope && scopes.includes(scope) ? scope : none.documentScopeType,
    documentStateScopeType: state && states.includes(state) ? state : none.documentStateScopeType,
    documentCategory: categories.find(has(documentCategory?._id)) ?? none.documentCategory,
    relatedEntity: entities.find(has(relatedEntity?._id)) ?? none.relatedEntity,
  }
}

const viewKey = (jobId: string) => `userPreferences_${jobId}`

/** Nothing when there is none, or when it can't be read. */
export function loadView(jobId: string): Partial<TableView> | undefined {
  try {
    const view: unknown = JSON.parse(sessionStorage.getItem(viewKey(jobId)) ?? 'null')
    return view && typeof view === 'object' ? view : undefined
  } catch {
    return undefined
  }
}

export function saveView(jobId: string, view: TableView): void {
  try {
    sessionStorage.setItem(viewKey(jobId), JSON.stringify(view))
  } catch {
    // Without room to keep it, the table opens as it does for the first time.
  }
}
