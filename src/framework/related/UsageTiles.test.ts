/*
 * Mounts the tiles below a component that provides the host record, and checks both the request
 * made for that record and the tiles made from the answer.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { testServer } from '@/core/http/testServer'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { provideHostRecord } from '@/framework/records/hostRecord'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import UsageTiles from './UsageTiles.vue'

test('counts the records of each type that has a name', async () => {
  // The two employees give a tile with 2 and the empty task list still gives one with 0, while the
  // type without a known name gets none.
  const found = { EMPLOYEE: [{}, {}], 'com.halvestor.tulan.model.Unheard': [{}], TASK: [] }
  const server = testServer(() => ({ body: found }))
  const screen = { address: 'zone', record: { _id: 'z1' }, isViewed: true }
  const page = defineComponent(() => {
    provideHostRecord(screen as EntityDetail)
    return () => h(UsageTiles)
  })
  const view = mount(page, {
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  expect(server.seen.map(({ path }) => path)).toEqual(['tulan/zone/zone-owners/z1'])
  expect(view.findAll('.stat-tile').map((tile) => tile.text())).toEqual([
    'LIST.GENERAL.EMPLOYEES 2',
    'BREADCRUMB.TASKS 0',
  ])
})
