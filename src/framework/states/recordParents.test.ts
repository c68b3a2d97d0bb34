/*
 * Checks with a running router that a record opened below another's address is moved below its own
 * parent. The states and the redirecting hook are registered before the router starts, and the
 * cases compare the final address.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { go, registerStates, startRouter } from '@/framework/router/router'
import type { PendingValues } from '@/framework/router/stateDef'
import UiView from '@/framework/router/UiView.vue'
import { keepRecordsBelowTheirParents } from './recordParents'

const records: Record<string, object> = {
  ofAda: { _id: 'ofAda', employeeRef: { _id: 'ada' } },
  ofNobody: { _id: 'ofNobody' },
  ofMill: { _id: 'ofMill', companyRef: { _id: 'mill' }, employeeRef: { _id: 'ada' } },
}
const record = ({ params }: PendingValues) => records[params.recordId ?? '']

registerStates([
  { name: 'home', url: '/home' },
  { name: 'employee', abstract: true, url: '/employee/:employeeId' },
  { name: 'employee.report', url: '/report/:recordId?edit', resolve: { report: record } },
  { name: 'employee.visit', abstract: true, url: '/visit/:recordId', resolve: { visit: record } },
  { name: 'employee.visit.first', url: '/first' },
  // What a new record is made from may be somebody else's.
  { name: 'employee.new', url: '/new', resolve: { template: () => records.ofAda } },
  { name: 'company', abstract: true, url: '/company/:companyId' },
  { name: 'company.check', url: '/check/:recordId', resolve: { check: record } },
])
keepRecordsBelowTheirParents()
mount(UiView)
startRouter()

// In the second case `ofAda` belongs to `ada`, so `can` is replaced while `edit` is kept. A record
// without a parent stays where it is, and so does the new one, whose template has an id that is
// not in the address.
test.each([
  ['employee.report', { employeeId: 'ada', recordId: 'ofAda' }, '/employee/ada/report/ofAda'],
  [
    'employee.report',
    { employeeId: 'can', recordId: 'ofAda', edit: '1' },
    '/employee/ada/report/ofAda?edit=1',
  ],
  ['employee.visit.first', { employeeId: 'can', recordId: 'ofAda' }, '/employee/ada/visit/ofAda/first'],
  ['employee.report', { employeeId: 'can', recordId: 'ofNobody' }, '/employee/can/report/ofNobody'],
  ['employee.new', { employeeId: 'can' }, '/employee/can/new'],
  ['company.check', { companyId: 'yard', recordId: 'ofMill' }, '/company/mill/check/ofMill'],
])('%s with %j opens %s', async (state, params, address) => {
  // Leaves the states of the case before, so that the next one enters its states again; the hook
  // runs on entering.
  await go('home')
  expect(await go(state, params)).toBe(true)
  expect(location.hash).toBe(`#${address}`)
})
