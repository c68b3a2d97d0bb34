/*
 * Mounts the table of findings with real texts and checks which references it emits when its boxes
 * are ticked and unticked.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { registerModules } from '@/framework/declaration/registerModules'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import ncr from './module'
import NcrTable from './NcrTable.vue'

test('ticks add and remove references, and keep those of findings that are not listed', async () => {
  await useRealTexts('en')
  // The scoring renderers are replaced by trivial ones, so the test needs no scoring module.
  registerModules({ ncr, scoring: { renderers: { RISK_BAND: () => '', RISK_SCORE: () => 0 } } })
  // Elsewhere is selected but not among the rows; Guard is a row but not selected.
  const [elsewhere, exit, guard] = ['Elsewhere', 'Exit', 'Guard'].map((name) => ({
    type: 'NCR',
    _id: name,
    name,
  }))
  const select = vi.fn()
  const table = mount(NcrTable, {
    props: {
      rows: [exit!, guard!].map(({ _id, name }) => ({ _id, name, state: 'Open' as const })),
      selectedNcrRefs: [elsewhere!, exit!],
      'onUpdate:selectedNcrRefs': select,
    },
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  const [first, second] = table.findAll('td input')
  await second!.setValue(true)
  // The new reference goes to the end, and Elsewhere stays although no row shows it.
  expect(select).toHaveBeenLastCalledWith([elsewhere, exit, guard])
  await first!.setValue(false)
  // Guard is missing because the spy never passes the first update back: the table still starts
  // from Elsewhere and Exit, and takes Exit out.
  expect(select).toHaveBeenLastCalledWith([elsewhere])
  table.unmount()
})
