/*
 * Checks how RecordTable lists zones outside their own screen: read by a query from a test server,
 * handed in as rows, or withheld when the user lacks the right. The zone module is registered once
 * for all tests. They share one server whose answer follows the variable status, so status, the
 * user, the recorded requests and the cache are set back before each test. Two more tests cover a
 * class without a list screen and the zone field.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { registerModules } from '@/framework/declaration/registerModules'
import { testField } from '@/framework/fields/testField'
import RecordTable from '@/framework/lists/RecordTable.vue'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import zone from './module'
import { zoneClass } from './zone'

const yard = { _id: 'z1', _class: zoneClass, name: 'Yard', zoneType: 'AREA' }
let status = 200
/**
 * Status is read when a request comes in, so a test can turn a failing server into a working one
 * midway.
 */
const server = testServer(() => ({ status, body: status === 200 ? { list: [yard] } : {} }))

beforeAll(async () => {
  page.releaseVersion = '5.1'
  sharedConstants.setConstants('en', 'en-GB')
  await useRealTexts('en')
  registerModules({ zone })
  // Loaded here, where the hook may take 60 seconds, so that the first test does not spend its own
  // waiting time on it.
  await import('./ZoneList.vue')
}, 60_000)

beforeEach(() => {
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  page.user.hasPermission = () => true
  status = 200
  server.seen.length = 0
  clearCache()
})

const show = (props: InstanceType<typeof RecordTable>['$props']) =>
  mount(RecordTable, { props, global: { plugins: [vuetify, texts] } })
const query = { companyIds: ['c1'] }

test("another page shows zones in the list's columns, and a failed read can be tried again", async () => {
  status = 500
  const table = show({ recordClass: zoneClass, query, withinCompany: true })
  const retry = await vi.waitFor(() => table.get('[role=alert] button'))
  // After a failed read the alert stands in place of the table, not above an empty one.
  expect(table.find('table').exists()).toBe(false)

  status = 200
  await retry.trigger('click')
  await vi.waitFor(() => expect(table.get('a[href="#/zone/z1"]').text()).toBe('Yard'))
  expect(table.text()).toContain('Area')
  expect(table.text()).not.toMatch(/company|filter|new zone/i)
  // One entry for the read answered with 500 and one for the retry.
  expect(server.seen.map(({ path }) => path)).toEqual(['tulan/zone/query', 'tulan/zone/query'])
})

test('given rows are followed without a request', async () => {
  const table = show({ recordClass: zoneClass, rows: [yard] })
  await vi.waitFor(() => expect(table.text()).toContain('Yard'))
  // Same _id, new name: the table must follow the changed row, not keep what it showed first.
  await table.setProps({ rows: [{ ...yard, name: 'Dock' }] })
  await vi.waitFor(() => expect(table.text()).toContain('Dock'))
  expect(server.seen).toEqual([])
})

test('without the right to list zones nothing is asked or shown', () => {
  page.user!.hasPermission = () => false
  expect(show({ recordClass: zoneClass, query }).text()).toBe('')
  // An unknown class that is given the address of zones is refused in the same way.
  expect(show({ recordClass: 'Unknown', address: 'zone', query }).text()).toBe('')
  expect(server.seen).toEqual([])
})

test('a type without a list screen shows as links', async () => {
  const table = show({
    recordClass: 'com.halvestor.tulan.model.employee.Employee',
    rows: [{ _id: 'e1', name: 'Deniz' }],
  })
  // Only zones are registered above, so the link has to be made without a module for employees.
  await vi.waitFor(() => expect(table.get('a[href="#/employee/e1"]').text()).toBe('Deniz'))
})

test('the zone field shows its zones by name', () => {
  const { view } = testField('zone', [{ _id: 'z1', name: 'Hall 2' }], { label: 'Zone', beingEdited: false })
  expect(view.get('.form-field__value').element.textContent).toBe('Hall 2')
})
