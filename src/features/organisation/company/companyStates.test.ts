/*
 * Runs the real company states and approval guards in the router against a test server, with a
 * bare component in place of the pages. A test moves to a state, then looks at where the router
 * ended, what pageContext holds or which requests were made. The server answers from variables
 * that beforeEach resets and a test may change before it moves. The router is started once and
 * shared, so the tests depend on beforeEach bringing it back to the home state.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it } from 'vitest'
import { pageContext } from '@/core/context'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { rejectionReasons } from '@/core/constants'
import { registerGuard } from '@/framework/router/guards'
import { go, registerStates, startRouter, useState } from '@/framework/router/router'
import UiView from '@/framework/router/UiView.vue'
import { events } from '@/ui/events'
import { approvalGuards } from './approvalRule'
import { companyStates, readReference } from './companyStates'

const room = { components: { UiView }, template: '<ui-view />' }
// The company states keep their loaders, redirects and onEnter; just the component and the views
// are replaced, so no real page or header is loaded.
registerStates([
  { name: 'root', abstract: true, component: room },
  { name: 'home', parent: 'root', url: '/home' },
  { name: 'managing-entity', parent: 'root', url: '/tenant' },
  ...companyStates.map((state) => ({ ...state, component: room, views: {} })),
  { name: 'company.list.zones', url: '/zones' },
])
approvalGuards.forEach(registerGuard)

let company: object
let jobs: object[]
let authorized: object[]
let logos: object[]
const server = testServer(({ path }) => {
  const answers: Record<string, unknown> = {
    'job/query': { list: jobs },
    'company/authorized': authorized,
    'resource/managed-resource/query': { list: logos },
    'audit/query': { list: [{ _id: 'audit' }] },
  }
  // A path with company/c in it is a read of one company, so the ids in these tests begin with c.
  // Other paths are looked up without their prefix, and unknown ones answer with an empty list.
  return { body: path.includes('company/c') ? company : (answers[path.replace('tulan/', '')] ?? []) }
})

page.releaseVersion = '5.1'
sharedConstants.setConstants('tr', 'tr-TR')
const state = useState()
/**
 * The assignment names the user u, whom beforeEach signs in, so it is that user's to accept.
 */
const open = { _id: 'j', jobAssignments: [{ userRef: { _id: 'u' } }] }

beforeEach(async () => {
  const user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  // With all modules on, the approval rule, the audit and the default for the personnel system
  // take part unless a test replaces this.
  user.isModuleEnabled = () => true
  page.user = user
  company = { _id: 'c1', name: 'Mill' }
  jobs = []
  logos = []
  authorized = [{ _id: 'c1' }]
  // The state has no name before the first start, so mounting and starting happen just once.
  if (!state.name) {
    mount(UiView)
    startRouter()
  }
  // Leaves the company of the test before, so that the next visit loads anew. The cache and the
  // seen requests are cleared after the move, so that its own requests do not count.
  await go('home')
  clearCache()
  server.seen.length = 0
})

it('stays with one company for all its pages, and begins anew with the next visit', async () => {
  // The latest documentDate wins wherever it stands in the list: of 1, 5, 3 and 0 it is l5.
  logos = [1, 5, 3, 0].map((documentDate) => ({ _id: `l${documentDate}`, documentDate }))
  await go('company.list.zones', { companyId: 'c1' })
  await go('company.main', { companyId: 'c1' })
  const reads = () => server.seen.filter(({ path }) => path === 'tulan/company/c1')
  // Both pages lie below the same parent state with the same id, so the second move does not read
  // the company again.
  expect(reads()).toHaveLength(1)
  expect(pageContext.company).toMatchObject({ name: 'Mill', logo: { _id: 'l5' } })
  // The logo can be read from the company but stays out of its JSON.
  expect(JSON.stringify(pageContext.company)).not.toContain('logo')
  await go('home')
  await go('company.main', { companyId: 'c1' })
  expect(reads()).toHaveLength(2)
})

it('leaves a part of one company behind on the way to the pages of all of it, or of another company', async () => {
  const part = { zoneId: 'z', locationId: 'l', jobOwningEntityRef: '{"_id":"z"}' }
  for (const companyId of ['c1', 'c2']) {
    await go('company.main', { companyId: 'c1', ...part })
    expect(state.params).toEqual({ companyId: 'c1', ...part })
    await go('company.list.zones', { companyId })
    expect(state.params).toEqual({ companyId })
  }
})

// A single authorized company stands in for the missing id; with two or none the move fails and
// the user stays at home.
it.each([
  [[{ _id: 'c1' }], 'company.list.zones', undefined],
  [[{ _id: 'c1' }, { _id: 'c2' }], 'home', rejectionReasons.ENTITY_NOT_SPECIFIED],
  [[], 'home', rejectionReasons.ENTITY_NOT_SPECIFIED],
])('without an id, of the companies %j', async (companies, expected, expectedReason) => {
  authorized = companies
  let reason: unknown
  const stop = events.on('state-change-error', (error) => {
    reason = (error.reason as Error).message
    error.handled = true
  })
  await go('company.list.zones', { companyId: null })
  stop()
  expect([state.name, reason]).toEqual([expected, expectedReason])
})

// Only a missing value gets the default true; a stored false is a decision and stays.
it.each([
  ['company.main', false, false],
  ['company.main', undefined, true],
  ['company-detail', undefined, true],
])('%s: a company that the personnel system may delete: %s stays %s', async (name, stored, expected) => {
  company = { _id: 'c1', persistedEvenIfDeleteIsTriggeredByIntegrator: stored }
  await go(name, { companyId: 'c1' })
  expect(pageContext.company?.persistedEvenIfDeleteIsTriggeredByIntegrator).toBe(expected)
})

it.each([
  ['company.list.zones', {}, true, 'company.approve'],
  ['company.main', { jobApprovalForJobId: 'j' }, true, 'company.main'],
  ['company.list.zones', {}, false, 'company.list.zones'],
])('with an assignment to accept %s %j leads (%s) to %s', async (name, params, hasModule, expected) => {
  jobs = [open]
  page.user!.isModuleEnabled = () => hasModule
  await go(name, { companyId: 'c1', ...params })
  expect(state.name).toBe(expected)
  // Being led to the page must not accept anything by itself.
  expect(server.seen.filter(({ path }) => path.includes('approve'))).toHaveLength(0)
})

it('has nothing to accept without an open assignment', async () => {
  await go('company.approve', { companyId: 'c1' })
  expect(state.name).toBe('company.main')
})

/**
 * The percent sign in the name matters: decoding the bare JSON as an address would throw at it.
 */
const zone = { type: '.Zone', _id: 'z', name: 'Yard, 50% full' }
// The broken ones fail at different steps: the third decodes but is no complete JSON, the fourth
// cannot be decoded, and the fifth is valid JSON but no record.
it.each([
  [JSON.stringify(zone), zone],
  [encodeURIComponent(JSON.stringify(zone)), zone],
  ['%7B"_id"', null],
  ['%', null],
  ['[1]', null],
  [undefined, null],
])('%s refers to %j', (text, expected) => expect(readReference(text)).toEqual(expected))
