/*
 * Sends the router through a sample page below the examination state and checks what the resolves
 * hand to it. The test server answers the reads, and the sample's onEnter captures the values of
 * each visit.
 */
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { go, registerStates, startRouter } from '@/framework/router/router'
import { employeeStates } from './employeeStates'
// Compiled here, so that the test's time is not spent on it.
import './resolves'

// These mocks replace the header component, the asset files and the reference queries, which the
// test isn't about.
vi.mock('./page/EmployeeHeader.vue', () => ({ default: { template: '<i />' } }))
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))
vi.mock('@/core/http/referenceQuery', () => ({ referenceQuery: async () => '' }))

test('pages of an examination get a fresh one, or the stored one', async () => {
  const company = { _id: 'c1', name: 'Metal' }
  const records: Record<string, object> = {
    'tulan/employee/e1': { _id: 'e1', name: 'Ela Su', companyRef: company },
    'tulan/company/c1': company,
    'tulan/examination/x1': { _id: 'x1' },
  }
  // A GET of an unknown path gets an empty list; any other method gets its own body back, wrapped
  // in a list.
  const server = testServer(({ method, path, body }) => ({
    body: method === 'GET' ? (records[path] ?? []) : { list: [body] },
  }))
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const entered = vi.fn()
  const name = 'employee.examination.sample'
  // The pattern keeps "employee" and the states below it, but neither "employees" nor
  // "company.employee-new". Their parent "root" has to be registered too.
  registerStates([
    { name: 'root', abstract: true },
    { name: 'home', parent: 'root', url: '/' },
    ...employeeStates.filter((state) => /^employee($|\.)/.test(state.name)),
    { name, url: '/sample', onEnter: (values) => void entered({ ...values }) },
  ])
  startRouter()

  await go(name, { employeeId: 'e1', examinationId: '' })
  const [fresh] = entered.mock.lastCall!
  // An empty id begins a new examination, which ends 600,000 ms, or ten minutes, after its start.
  expect(fresh).toMatchObject({
    examination: { employeeRef: { _id: 'e1' }, endTime: fresh.examination.startTime + 600_000 },
    justSaved: false,
  })
  expect(breadcrumbService.crumbs.map(({ label }) => label)).toContain('Ela Su')

  // A word such as PERIODIC in place of the id also gives an examination that isn't stored yet.
  await go(name, { employeeId: 'e1', examinationId: 'PERIODIC' })
  expect(entered.mock.lastCall![0].examination._id).toBeUndefined()

  await go(name, { employeeId: 'e1', examinationId: 'x1', justSaved: 'true' })
  expect(entered.mock.lastCall![0]).toMatchObject({
    examination: { _id: 'x1' },
    justSaved: true,
  })
  // Three visits with the same employeeId read the employee once, so the parent's value has to
  // survive the moves between examinations.
  expect(server.seen.filter(({ path }) => path === 'tulan/employee/e1')).toHaveLength(1)
})
