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
import DataTable from '@/framework/table/DataTable.vue'
import type { HeaderButton } from '@/framework/table/headerButtons'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import scoring from '../scoring/module'
import preventive from './module'
import { removePreventive } from './preventiveService'
import PreventiveTable from './PreventiveTable.vue'

const guard = { _id: 'a'.repeat(24), name: 'Fit a guard', state: 'Open' as const }
/**
 * Read by the server's answer at the time of the request, so a test sets it before it starts the
 * removal.
 */
let isRemovable = false
const server = testServer(() => ({ body: { removed: isRemovable } }))

// Registering the modules and loading the texts once is enough for all tests here; the longer time
// limit leaves room for it.
beforeAll(async () => {
  page.releaseVersion = '5.1'
  sharedConstants.setConstants('en', 'en-GB')
  await useRealTexts('en')
  registerModules({ preventive, scoring })
}, 60_000)

// The user, the recorded requests and the cache are shared state, so each test starts with them
// renewed.
beforeEach(() => {
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  Object.assign(page.user, {
    hasPermission: () => true,
    hasPermissions: () => true,
    isModuleEnabled: () => true,
  })
  // Empties the same array instead of replacing it, because `server` keeps hold of it.
  server.seen.length = 0
  clearCache()
})

const show = (component: Component, props: Record<string, unknown>) =>
  mount(component, { props, global: { plugins: [vuetify, texts] } })

test.each([false, true])('an action counts as removed only when the server says so: %s', async (answer) => {
  isRemovable = answer
  // Not awaited yet: the removal waits for the dialog, which is confirmed on the next line.
  const removing = removePreventive(guard)
  ;(await vi.waitUntil(() => openDialogs.at(-1))).close(true)
  expect(await removing).toBe(answer)
  // Exactly one request may have been sent, whatever the answer was.
  expect(server.seen.map(({ method }) => method)).toEqual(['DELETE'])
})

test.each([
  [{}, { ids: [guard._id] }],
  [{ employee: { _id: 'e1' } }, { responsibleEmployeeId: 'e1' }],
])('the spreadsheet of a table with %j covers %j', async (props, listQuery) => {
  // Replaces the download, so that nothing is fetched and its arguments can be read.
  const download = vi.spyOn(downloadService, 'downloadExcelReport').mockResolvedValue()
  const table = show(PreventiveTable, { rows: [guard], ...props }).getComponent(DataTable as Component)
  const { buttons } = table.props() as { buttons: HeaderButton[] }
  await buttons.find(({ testId }) => testId === 'detailed-excel-with-photo-button')!.click()
  // With an employee the query names that employee instead of the ids of the rows shown.
  expect(download).toHaveBeenLastCalledWith({ path: 'preventive', withPhoto: true, listQuery })
})
