/*
 * Follows the redirect states through the router with a mounted view, and checks which state each
 * one ends in and with which parameters. A case of the table sets the records that the server
 * returns, enters the redirect, presses the listed choices in turn and compares the final state.
 * The last test covers a user who has no company to choose.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { go, registerStates, type StateParams, useState } from '@/framework/router/router'
import UiView from '@/framework/router/UiView.vue'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import { chooserStates } from './chooserStates'
import './RecordChooser.vue'

// Missing in the test's DOM.
vi.stubGlobal('visualViewport', new EventTarget())
// The view is attached to the document, and `buttons` searches all of it, so a dialog left by one
// test would be found by the next.
enableAutoUnmount(afterEach)
const state = useState()
const newCompany = 'managing-entity.new-company-wizard-hse'
const targets = [
  'tasks',
  'company.zone-import',
  'zone-import',
  'norm-import',
  'managing-entity.modules',
  newCompany,
]
// All targets accept the same query parameters, so a case can show which of them the redirect
// passes on.
registerStates([
  { name: 'root', abstract: true },
  ...chooserStates,
  { name: 'company', abstract: true, url: '/company/:companyId' },
  { name: 'managing-entity', abstract: true, url: '/managing-entity/:managingEntityId' },
  ...targets.map((name) => ({ name, url: `/${name}?year&companyId&subcontractorId` })),
])

let found: Record<string, object[]>
// Reads `found` at each request, so a test can set its records after this line has run. A path
// without records gets an empty list.
testServer(({ path }) => ({ body: found[path] ?? [] }))
const records = (...ids: string[]) => ids.map((_id) => ({ _id, name: `Name of ${_id}` }))

const buttons = () => [...document.querySelectorAll<HTMLElement>('.modal-dialog__body .v-btn, [role=option]')]
const press = async (text: string) => {
  // The dialog and its options appear some time after the redirect or the former press, so the
  // search is repeated until the text turns up. The error lists the texts that were there instead.
  const button = await vi.waitFor(() => {
    const button = buttons().find(({ textContent }) => textContent?.includes(text))
    if (!button) throw new Error(`No "${text}" among ${buttons().map((one) => one.textContent)}`)
    return button
  })
  button.click()
  await flushPromises()
}

beforeEach(async () => {
  // The user has the single managing entity t1, which is why that redirect needs neither records
  // nor a choice.
  const user = new SessionUser({ _id: 'u1', account: { _id: 'a1' }, ownerIds: ['t1'] })
  user.setManagingEntities([{ _id: 't1', name: 'Only' }], {})
  page.user = user
  mount(UiView, { global: { plugins: [vuetify, texts] }, attachTo: document.body })
})

/**
 * The old company must give way to the chosen one while the year stays: choosing c2 leads to
 * `2024` and `c2`.
 */
const given = JSON.stringify({ year: '2024', companyId: 'old' })
// A single record is taken without a press, and `stateParams` that can't be parsed don't stop the
// redirect. With two companies, the zone import first asks for one or several: `SINGLE` goes on to
// the choice of a company, and `MULTIPLE` leads to the state without one. The norm import asks
// nothing.
test.each<[string, StateParams, string[], string[], string, object]>([
  [
    'company',
    { state: 'tasks', stateParams: given },
    ['c1', 'c2'],
    ['Name of c2'],
    'tasks',
    { year: '2024', companyId: 'c2' },
  ],
  ['company', { state: 'tasks', stateParams: '{"year":' }, ['c1'], [], 'tasks', { companyId: 'c1' }],
  ['import', { redirectEntityPath: 'zone' }, ['c1'], [], 'company.zone-import', { companyId: 'c1' }],
  [
    'import',
    { redirectEntityPath: 'zone', stateParams: '{"year":"2024"}' },
    ['c1', 'c2'],
    ['MULTIPLE'],
    'zone-import',
    { year: '2024' },
  ],
  [
    'import',
    { redirectEntityPath: 'zone' },
    ['c1', 'c2'],
    ['SINGLE', 'Name of c2'],
    'company.zone-import',
    { companyId: 'c2' },
  ],
  ['import', { redirectEntityPath: 'norm' }, ['c1', 'c2'], [], 'norm-import', {}],
  [
    'managing-entity',
    { redirectPath: 'modules' },
    [],
    [],
    'managing-entity.modules',
    { managingEntityId: 't1' },
  ],
  ['subcontractor', { state: 'tasks' }, ['s1'], [], 'tasks', { subcontractorId: 's1' }],
])(
  '%s with %j among %j after %j leads to %s with %j',
  async (name, params, ids, choices, target, expected) => {
    // Both paths return the same records, so one column of ids serves companies and
    // subcontractors.
    found = { 'tulan/company/authorized': records(...ids), 'tulan/subcontractor/query': records(...ids) }
    await go(`redirect.${name}`, params)
    for (const text of choices) await press(text)
    await vi.waitFor(() => expect(state.name).toBe(target))
    // Parameters that are undefined don't count for `toEqual`, so only those with a value are
    // listed.
    expect(state.params).toEqual(expected)
    expect(document.querySelector('.modal-dialog__body')).toBeNull()
  },
)

test('where there is no company yet, whoever may makes the first one', async () => {
  found = {}
  // Changes only this test's user, as `beforeEach` makes a new one each time.
  page.user!.hasPermissions = () => true
  await go('redirect.import', { redirectEntityPath: 'zone' })
  // `expect.fail` throws while the button is missing, which makes `waitFor` try again.
  const button = await vi.waitFor(() => {
    const all = [...document.querySelectorAll<HTMLElement>('.modal-dialog .v-btn')]
    return all.find(({ textContent }) => textContent?.includes('COMPANY.NEW')) ?? expect.fail('No button')
  })
  button.click()
  await vi.waitFor(() => expect(state.name).toBe(newCompany))
})
