/*
 * Runs `useComparison` against a hand-made list whose `getList` records the current `reportConfig`
 * in `sent` instead of loading anything. The naming dialog is replaced by a mock that enters a
 * name and saves at once. `beforeEach` renews `list` and `sent`, so a test may change the list and
 * counts its own loads alone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import type { FormOptions } from '@/ui/dialogs/dialogs'
import { type ComparedList, useComparison } from './useComparison'

/** Names whatever is asked for a name. */
vi.mock('@/ui/dialogs/dialogs', () => ({
  // The name has to be in `entry` before `onSave` runs, since `askName` reads it at that moment. A
  // callback that returns nothing counts as saved; only `false` doesn't.
  async openForm({ props, onSave }: FormOptions) {
    Object.assign(props!.entry as object, { name: 'North' })
    return (await onSave()) !== false
  },
}))

const chart = (name: string, comparable: boolean) => ({ name, comparable, value: [] })
const report = { aggregates: [chart('A', true), chart('B', false), chart('C', true)] }
const usual = { comparisonNeeded: false }

let list: ComparedList
let sent: object[]
beforeEach(() => {
  sent = []
  list = {
    options: { entityPath: 'drill' },
    report,
    reportConfig: usual,
    getQueryParams: () => ({ filter: 'Open' }),
    async getList() {
      // `show` sets the config before it calls `list.getList()`, so `this.reportConfig` is the new
      // one.
      sent.push(this.reportConfig)
    },
  }
  page.user = { _id: 'me', hasPermission: () => true } as never
})

const container = (name: string, ...containedEntityIds: string[]) => ({
  _class: 'com.halvestor.tulan.company.container.LocatedCountryCompaniesCompanyContainer',
  name,
  containedEntityIds,
})
const countries = [
  { _id: '40', name: 'Austria' },
  { _id: '56', name: 'Belgium' },
]

test('selected countries are compared with each other, or as a group with a name', async () => {
  testServer()
  const comparison = useComparison(list)
  comparison.selections.COUNTRY = countries
  await comparison.performComparison()
  // Stands for an answer without charts: the second comparison still has to send A and C,
  // remembered from the first.
  Object.assign(list, { report: undefined })
  await comparison.createGroup()
  expect(comparison.selections.COUNTRY).toEqual([])
  await comparison.performComparison()
  const compared = { comparisonNeeded: true, listHidden: true, reportsToFilter: ['A', 'C'] }
  // `createGroup` empties the selection; otherwise Austria and Belgium would be sent again beside
  // North.
  expect(sent).toEqual([
    { ...compared, companyContainers: [container('Austria', '40'), container('Belgium', '56')] },
    { ...compared, companyContainers: [container('North', '40', '56')] },
  ])
})

test('a saved comparison narrows the list for as long as it is shown', async () => {
  const saved: unknown[] = []
  testServer(({ path, body }) => {
    if (path.endsWith('query')) return { body: saved }
    saved.push(body)
    return { body }
  })
  const comparison = useComparison(list)
  comparison.selections.COUNTRY = countries
  await comparison.saveAsReportSpec()
  const [spec] = comparison.specs
  expect(spec).toMatchObject({ name: 'North', reportPathId: 'drill' })

  // The spec was saved with A and C, but `loadSpec` takes the names from the report at hand, hence
  // `['D']` below.
  Object.assign(list, { report: { aggregates: [chart('D', true)] } })
  await comparison.loadSpec(spec!)
  await comparison.hideComparison()
  // Saving loads nothing, so the two entries come from `loadSpec` and `hideComparison`; the latter
  // drops the saved `filter`, too.
  expect(sent).toEqual([
    expect.objectContaining({ filter: 'Open', comparisonNeeded: true, reportsToFilter: ['D'] }),
    { comparisonNeeded: false, listHidden: false },
  ])
})
