/*
 * Checks what users get from the machine list: ticking rows, the check countdown column, the label
 * button with its limits, and the query a search is narrowed to. The table is mounted with real
 * texts and this module's own renderers, while alerts and downloads are mocked so that calls can
 * be counted. The mocks keep their calls from one step to the next, so the order of the steps in
 * the label test matters.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { downloadService } from '@/framework/downloads/downloadService'
import { rendererService } from '@/framework/renderers/rendererService'
import { textOf } from '@/ui/html'
import { myalert } from '@/ui/messages/myalert'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import { machineryButtons, machineryColumns } from './machineryColumns'
import { limitsOf } from './machinerySearch'
import MachineryTable from './MachineryTable.vue'
import machinery from './module'

vi.mock('@/ui/messages/myalert')
// Vitest moves these mocks above the imports, so the button code already receives the replacement
// when it loads.
vi.mock('@/framework/downloads/downloadService', () => ({ downloadService: { downloadQrCodeList: vi.fn() } }))

beforeAll(async () => {
  sharedConstants.setConstants('en', 'en-GB')
  await useRealTexts('en')
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  // The module has no renderers for companies and departments, so empty ones stand in for them.
  rendererService.register({ ...machinery.renderers, COMPANY: () => '', DEPARTMENT: () => '' })
}, 60_000)

// The saw is chosen but not among the table's rows; ticking and unticking the press must not drop
// it.
test('a row that is ticked twice leaves the chosen references as they were', async () => {
  const saw = { _id: 'm0', name: 'Saw', type: 'MACHINERY' }
  // The listener hands the new selection back as a prop, as `v-model` would; without it the second
  // tick would start from the old selection.
  const table = mount(MachineryTable, {
    props: {
      machineries: [{ _id: 'm1', name: 'Press', make: 'Arvek' }],
      showSelect: true,
      hideButtons: true,
      selectedMachineryRefs: [saw],
      'onUpdate:selectedMachineryRefs': (selectedMachineryRefs) =>
        void table.setProps({ selectedMachineryRefs }),
    },
    global: { plugins: [vuetify, texts] },
  })
  const tick = await vi.waitFor(() => table.get('tbody input[type=checkbox]'))
  await tick.setValue(true)
  // A reference keeps id, name and type only, so `make` is gone.
  expect(table.props('selectedMachineryRefs')).toEqual([saw, { _id: 'm1', name: 'Press', type: 'MACHINERY' }])
  await tick.setValue(false)
  expect(table.props('selectedMachineryRefs')).toEqual([saw])
})

// Zero days is a value and must not be shown as blank; only a missing number is.
test.each([
  [-3, '-3'],
  [0, '0'],
  [undefined, ''],
])('a machine with %s days until its check shows "%s"', (durationInDays, wanted) => {
  const column = machineryColumns().find((one) => 'path' in one && one.path === 'durationInDays')!
  expect('cell' in column && textOf(column.cell({ durationInDays }, 'display'))).toBe(wanted)
})

test('labels are made for 1 to 5000 machines', async () => {
  const labelsFor = (count: number) =>
    machineryButtons({ count: () => count, query: () => ({ companyIds: ['c1'] }) })[0]!
  expect(labelsFor(0).when!()).toBe(false)
  await labelsFor(5001).click()
  expect(myalert).toHaveBeenCalledOnce()
  expect(downloadService.downloadQrCodeList).not.toHaveBeenCalled()
  const listQuery = { companyIds: ['c1'] }
  await labelsFor(5000).click()
  expect(downloadService.downloadQrCodeList).toHaveBeenCalledWith('machinery', { listQuery })
  // Ticked rows lift the limit on the list's count: 5001 were found, but only one label is asked
  // for.
  await labelsFor(5001).click(['m1'])
  expect(downloadService.downloadQrCodeList).toHaveBeenLastCalledWith('machinery', {
    listQuery,
    foundIds: ['m1'],
  })
})

// Company comes before `companyIds`, then `companies`, then the owner; a null company counts as
// not set.
test.each([
  [{ company: { _id: 'a' }, companyIds: ['b'], ownerId: 't' }, { companyIds: ['a'] }],
  [{ companyIds: ['b'], companies: [{ _id: 'c' }] }, { companyIds: ['b'] }],
  [{ companies: [{ _id: 'c' }], ownerId: 't' }, { companyIds: ['c'] }],
  [{ company: null, ownerId: 't' }, { ownerIds: ['t'] }],
  [{}, {}],
])('the narrowest limit of %o counts in a search', (given, query) => {
  expect(limitsOf(given)).toEqual(query)
})
