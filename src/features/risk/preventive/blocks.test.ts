import { mount } from '@vue/test-utils'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { registerModules } from '@/framework/declaration/registerModules'
import { downloadService } from '@/framework/downloads/downloadService'
import { registerRecordDialog } from '@/framework/fields/picker/recordForms'
import DataTable from '@/framework/table/DataTable.vue'
import type { HeaderButton } from '@/framework/table/headerButtons'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import scoring from '../scoring/module'
import preventive from './module'
import { preventiveClass } from './preventive'
import PreventivesOfRecord from './PreventivesOfRecord.vue'
import PreventiveTable from './PreventiveTable.vue'

const guard = { _id: 'a'.repeat(24), name: 'Fit a guard', state: 'Open' }
const finding = { _id: 'n1', name: 'Guard missing', companyRef: { _id: 'c1' } }
let isRemovable = false
const server = testServer(({ method }) =>
  method === 'DELETE'
    ? { status: isRemovable ? 200 : 500, body: { removed: isRemovable } }
    : { body: { list: [guard] } },
)

beforeAll(async () => {
  page.releaseVersion = '5.1'
  sharedConstants.setConstants('en', 'en-GB')
  await useRealTexts('en')
  registerModules({ preventive, scoring })
}, 60_000)

beforeEach(() => {
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  Object.assign(page.user, {
    hasPermission: () => true,
    hasPermissions: () => true,
    isModuleEnabled: () => true,
  })
  server.seen.length = 0
  clearCache()
})

const show = (component: Component, props: Record<string, unknown>) =>
  mount(component, { props, global: { plugins: [vuetify, texts] } })
const buttonOf = (view: ReturnType<typeof show>, text: string) =>
  vi.waitUntil(() => view.findAll('button').find((button) => button.text() === text))

test("a planned action stems from the record and the host's other origins", async () => {
  const open = vi.fn(async () => guard)
  registerRecordDialog(preventiveClass, open)
  const defaults = () => ({ description: 'At the press', stemmingEntityRefs: [{ _id: 's1' }] })
  const view = show(PreventivesOfRecord, { record: finding, type: 'NCR', defaults })
  await (await buttonOf(view, 'Add a corrective action')).trigger('click')

  await vi.waitFor(() => expect(view.emitted('planned')).toEqual([[guard]]))
  expect(open.mock.calls[0]).toMatchObject([
    {
      companyRef: { _id: 'c1' },
      description: 'At the press',
      stemmingEntityRefs: [{ _id: 's1' }, { _id: 'n1', type: 'NCR' }],
    },
    {},
  ])
  expect(server.seen.at(-1)!.body).toEqual({ stemmingEntityRefIds: ['n1'] })
})

test('an action leaves its record only when the server has removed it', async () => {
  const view = show(PreventivesOfRecord, { record: finding })
  const deletions = () => server.seen.filter(({ method }) => method === 'DELETE')
  for (const attempt of [1, 2]) {
    isRemovable = attempt === 2
    await (await buttonOf(view, 'Delete')).trigger('click')
    ;(await vi.waitUntil(() => openDialogs.at(-1), { timeout: 10_000 })).close(true)
    await vi.waitFor(() => expect(deletions()).toHaveLength(attempt))
  }
  await vi.waitFor(() => expect(view.text()).toContain('No corrective action has been planned'))
  expect(view.emitted('removed')).toHaveLength(1)
})

test.each([
  [{}, { ids: [guard._id] }],
  [{ employee: { _id: 'e1' } }, { responsibleEmployeeId: 'e1' }],
])('the spreadsheet of a table with %j covers %j', async (props, listQuery) => {
  const download = vi.spyOn(downloadService, 'downloadExcelReport').mockResolvedValue()
  const table = show(PreventiveTable, { rows: [guard], ...props }).getComponent(DataTable as Component)
  const { buttons } = table.props() as { buttons: HeaderButton[] }
  await buttons.find(({ testId }) => testId === 'detailed-excel-with-photo-button')!.click()
  expect(download).toHaveBeenLastCalledWith({ path: 'preventive', withPhoto: true, listQuery })
})
