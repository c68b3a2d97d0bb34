/*
 * Mounts the component within a host that opens a record screen, and hands it a ready analysis.
 * The rows must then come out numbered and in tree order, while the requests that the test server
 * has seen show that no analysis was read. Reference lists go through a spy instead, so they are
 * checked apart from the server's requests.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { referenceService } from '@/core/records/referenceService'
import { SessionUser } from '@/core/session/sessionUser'
import { useEntityDetail } from '@/framework/recordScreen'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import RootCauseAnalysis from './RootCauseAnalysis.vue'

vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

test('an analysis that is handed in is numbered, and neither it nor the methods are read', async () => {
  await useRealTexts('en')
  const server = testServer(() => ({ body: { list: [] } }))
  const getList = vi.spyOn(referenceService, 'getList').mockResolvedValue([])
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', name: 'Me', permissionsMap: {} } })
  page.user.isModuleEnabled = page.user.hasPermission = () => true
  // The child stands before its parent, so the rows match only if the causes are reordered as well
  // as numbered.
  const items = [
    { _id: 'leak', name: 'Leak', parentLeafId: 'floor' },
    { _id: 'floor', name: 'Wet floor' },
  ]
  const owner = { _id: 'owner', rootCauseIsRequired: true }
  const analysis = { _id: 'analysis', content: { items } }
  const view = mount(
    {
      // The host opens the owner's screen in its own setup, so it exists before the analysis is
      // set up as a child.
      setup() {
        useEntityDetail({ address: 'near-miss', record: () => owner })
        return () => h(RootCauseAnalysis, { analysis })
      },
    },
    { global: { plugins: [vuetify, texts] } },
  )
  const rows = () => view.findAll('tbody tr').map((row) => row.text())
  await expect.poll(rows).toEqual(['1Wet floor', '1.1Leak'])
  await expect.poll(() => server.seen.map(({ path }) => path)).toEqual(['tulan/preventive/query'])
  // The mocked getList never reaches the test server; a read of the methods would show here as a
  // second call.
  expect(getList.mock.calls).toEqual([['root-cause-categories']])
  view.unmount()
})
