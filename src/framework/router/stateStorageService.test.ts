/*
 * Exercises the service against a small tree of registered states and a session storage emptied
 * before each test. The service builds its keys from the router's current state, so a test first
 * enters one with `go` or else passes a state name itself. Covered are which states keep their
 * lists, how exactly clearing works, and how companies and users are kept apart. The router's
 * state and `page.user` are shared across the tests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { go, registerStates } from '@/framework/router/router'
import { stateStorageService as service } from './stateStorageService'

// `drills` and `drillsOld` lack "list" in their own names and are kept through their parent's.
// `summaries` has the same parent, but its explicit false wins, just as true does for `tasks`.
registerStates([
  { name: 'company', url: '/c/:companyId' },
  { name: 'company.list', url: '/l' },
  { name: 'company.list.drills', url: '/d' },
  { name: 'list', url: '/list' },
  { name: 'drills', parent: 'list', url: '/d' },
  { name: 'drillsOld', parent: 'list', url: '/o' },
  { name: 'summaries', parent: 'list', url: '/s', data: { saveState: false } },
  { name: 'home', url: '/home' },
  { name: 'tasks', url: '/tasks', data: { saveState: true } },
])

const filters = [{ chart: 'a', name: 'b', query: { c: 1 } }]

beforeEach(() => sessionStorage.clear())

test.each([
  ['company.list.drills', true],
  ['drills', true],
  ['summaries', false],
  ['home', false],
  ['tasks', true],
])('keeps the lists of "%s": %s', async (state, isKept) => {
  await go(state)
  service.setFilters(filters)
  service.setDatatableState('one', { page: 2 })
  // Nobody is signed in, so no `qzt_user` entry joins these two keys.
  expect(Object.keys({ ...sessionStorage }).toSorted()).toEqual(
    isKept ? [`qzt_datatable_${state}_one`, `qzt_filters_${state}`] : [],
  )
  expect(service.getFilters()).toEqual(isKept ? filters : undefined)
  expect(service.getDatatableState('one')).toEqual(isKept ? { page: 2 } : undefined)
})

test('forgets one state, not those whose names begin like it', async () => {
  // `drills` comes last, so it is the current state when the clearing starts.
  for (const state of ['drillsOld', 'drills']) {
    await go(state)
    service.setFilters(filters)
    service.setDatatableState('one', 1)
  }
  // The prefix `qzt_datatable_drills_` ends in an underscore, so `qzt_datatable_drillsOld_one`
  // doesn't match it; filters go by their exact key.
  service.clearCurrentState()
  expect(service.getFilters()).toBeUndefined()
  expect(service.getDatatableState('one')).toBeUndefined()
  await go('drillsOld')
  expect(service.getFilters()).toEqual(filters)
  expect(service.getDatatableState('one')).toBe(1)
})

test('every company has lists of its own', async () => {
  await go('company.list.drills', { companyId: 'A' })
  service.setFilters(filters)
  await go('company.list.drills', { companyId: 'B' })
  expect(service.getFilters()).toBeUndefined()
  await go('company.list.drills', { companyId: 'A' })
  expect(service.getFilters()).toEqual(filters)
})

test('shows nobody how another user has left a list', () => {
  const signIn = (_id: string) => (page.user = new SessionUser({ _id, account: { _id } }))
  signIn('u1')
  service.setFilters(filters, 'drills')
  expect(service.getFilters('drills')).toEqual(filters)
  signIn('u2')
  // Reading is enough: the stored owner is still u1, so the `qzt_` entries are dropped before the
  // lookup.
  expect(service.getFilters('drills')).toBeUndefined()
  page.user = undefined
})

test('goes on without what can not be stored or read', () => {
  sessionStorage.setItem('qzt_filters_x', '{')
  expect(service.getFilters('x')).toBeUndefined()
  vi.stubGlobal('sessionStorage', undefined)
  // Using the undefined storage throws a TypeError, which `attempt` swallows.
  service.setFilters(filters, 'x')
  service.clearState('x')
  expect(service.getFilters('x')).toBeUndefined()
})
