/*
 * Checks the documents table's logic without rendering it: filtering, grouping, filter options,
 * page numbers and the view kept in session storage. One fixture list serves most tests, and
 * filters run through `filterDocuments` and then `groupDocuments`, since each applies a part of
 * the filter. Options are collected into a clone, because collecting changes the object it is
 * given. The saved view goes the whole way from storage back to a filter that can still be chosen.
 */
import { beforeEach, expect, test } from 'vitest'
import { dayOf } from '@/core/days'
import { clock } from '@/ui/clock'
import type { SubcontractorJobState } from '../../job/subcontractorJob'
import type { RequiredDocumentItem, RequiredDocumentScope, SubcontractorDocument } from '../requiredDocuments'
import {
  collectOptions,
  type DocumentFilter,
  filterDocuments,
  type FilterOptions,
  groupDocuments,
  loadView,
  noFilter,
  pageNumbers,
  restoredFilter,
  saveView,
} from './documentTable'

const today = dayOf(clock.now())
const ended = today - 1
const item = (
  scope: RequiredDocumentScope,
  categoryId: string,
  documents: SubcontractorDocument[],
  owner?: string,
): RequiredDocumentItem => ({
  requiredDocumentScope: scope,
  category: { _id: categoryId, name: categoryId },
  relatedEntityRef: owner ? { _id: owner, name: owner } : undefined,
  documents,
})

/**
 * The items stand in exactly the reverse of the expected group order, so an unsorted result would
 * show. The crane's date is today, which doesn't count as ended yet.
 */
const items = [
  item('PER_MACHINERY', 'report', [{ documentState: 'DENIED', validUntil: today }], 'crane'),
  item('PER_EMPLOYEE', 'fitness', [{ documentState: 'APPROVED', validUntil: ended }], 'Çağla'),
  item('PER_EMPLOYEE', 'fitness', [], 'Ada'),
  item('PER_JOB', 'insurance', [{ documentState: 'APPROVED' }, { documentState: 'AWAITING_APPROVAL' }]),
]
const all: FilterOptions = { scopes: ['ALL'], states: ['ALL'], categories: [] }
/**
 * The filter goes to both functions: the chosen employee or machine is only looked at while
 * grouping, the rest only while filtering.
 */
const found = (filter: Partial<DocumentFilter>, jobState?: SubcontractorJobState) =>
  groupDocuments(
    filterDocuments(items, { ...noFilter(), ...filter }, jobState),
    { ...noFilter(), ...filter },
    'tr',
  ).map(({ key }) => key)

// "EXPIRED" comes from the date here, not from a stored state: Çağla's document is stored as
// APPROVED and is found under both while the job is in progress. Before approval the same date is
// ignored, so nothing is found.
test.each<[string, Partial<DocumentFilter>, SubcontractorJobState | undefined, string[]]>([
  [
    'nothing: the job first, then people and machines by name',
    {},
    undefined,
    ['PER_JOB', 'Ada', 'Çağla', 'crane'],
  ],
  ['a scope', { documentScopeType: 'PER_EMPLOYEE' }, undefined, ['Ada', 'Çağla']],
  [
    'a state that one of several documents has',
    { documentStateScopeType: 'AWAITING_APPROVAL' },
    undefined,
    ['PER_JOB'],
  ],
  ['what is missing', { documentStateScopeType: 'UNDEFINED' }, undefined, ['Ada']],
  ['what has ended, while people work', { documentStateScopeType: 'EXPIRED' }, 'IN_PROGRESS', ['Çağla']],
  ['what has ended, before anybody may work', { documentStateScopeType: 'EXPIRED' }, 'AWAITING_APPROVAL', []],
  ['a category', { documentCategory: { _id: 'report' } }, undefined, ['crane']],
  ['one employee, whose documents alone are left', { relatedEntity: { _id: 'Ada' } }, undefined, ['Ada']],
])('filters by %s', (_what, filter, jobState, expected) => {
  expect(found(filter, jobState)).toEqual(expected)
})

test('namesakes keep groups of their own', () => {
  const twins = ['1', '2'].map((_id) => ({
    ...item('PER_EMPLOYEE', 'fitness', [], _id),
    relatedEntityRef: { _id, name: 'Ada' },
  }))
  // Groups are keyed by id; the shared name only affects sorting.
  expect(groupDocuments(twins, noFilter())).toHaveLength(2)
})

test('a filter stays offered when its last document has gone', () => {
  const options = structuredClone(all)
  collectOptions(options, items, 'IN_PROGRESS')
  collectOptions(options, [], 'IN_PROGRESS')
  // "ALL" is there from the start, and the others follow in the order met. Çağla's item adds
  // EXPIRED before APPROVED, and the second call with no items takes nothing away.
  expect(options.states).toEqual(['ALL', 'DENIED', 'EXPIRED', 'APPROVED', 'UNDEFINED', 'AWAITING_APPROVAL'])
  expect(options.categories.map(({ _id }) => _id)).toEqual(['report', 'fitness', 'insurance'])
})

// Page 20 of 20 would reach to 22; the end is cut to 20 and the start moves back to 16, which
// keeps five pages. With no pages the end lies before the start, and the list is empty.
test.each([
  [1, 20, [1, 2, 3, 4, 5]],
  [10, 20, [8, 9, 10, 11, 12]],
  [20, 20, [16, 17, 18, 19, 20]],
  [2, 3, [1, 2, 3]],
  [1, 0, []],
])('page %i of %i offers %j', (current, total, expected) => {
  expect(pageNumbers(current, total)).toEqual(expected)
})

// Views outlive a test in session storage, so each test starts with it empty.
beforeEach(() => sessionStorage.clear())

test('a view comes back for its own job, without what is no longer there', () => {
  const filterConfig: DocumentFilter = {
    documentScopeType: 'PER_EMPLOYEE',
    documentStateScopeType: 'REJECTED',
    documentCategory: { _id: 'gone', name: 'gone' },
    relatedEntity: { _id: 'Ada' },
  }
  saveView('job', { collapseStates: { isCollapse_Ada: false }, filterConfig, currentPage: 3 })
  expect(loadView('other')).toBeUndefined()
  const view = loadView('job')
  expect(view).toMatchObject({ collapseStates: { isCollapse_Ada: false }, currentPage: 3 })

  const options = structuredClone(all)
  collectOptions(options, items)
  // No item is REJECTED and no category is "gone", so both fall back to "ALL". Ada is still there,
  // and her name comes from the list passed in, as the stored entity held only an id.
  expect(restoredFilter(view?.filterConfig, options, [{ _id: 'Ada', name: 'Ada' }])).toEqual({
    ...noFilter(),
    documentScopeType: 'PER_EMPLOYEE',
    relatedEntity: { _id: 'Ada', name: 'Ada' },
  })

  // The key must match the one `saveView` writes; unreadable JSON then counts as no view instead
  // of throwing.
  sessionStorage.setItem('userPreferences_job', '{broken')
  expect(loadView('job')).toBeUndefined()
})
