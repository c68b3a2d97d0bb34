import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/vuetify'
import UsageTiles from './UsageTiles.vue'

test('counts the records of each type that has a name', async () => {
  const found = { EMPLOYEE: [{}, {}], 'com.halvestor.tulan.model.Unheard': [{}], TASK: null }
  const server = testServer(() => ({ body: found }))
  const view = mount(UsageTiles, {
    props: { address: 'zone', recordId: 'z1' },
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  expect(server.seen.map(({ path }) => path)).toEqual(['tulan/zone/zone-owners/z1'])
  expect(view.findAll('.stat-tile').map((tile) => tile.text())).toEqual([
    'LIST.GENERAL.EMPLOYEES 2',
    'BREADCRUMB.TASKS 0',
  ])
})
