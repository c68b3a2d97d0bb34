/*
 * Mounts the equipment matrix with a danger group that has no dangers and checks that the later
 * headings and cells stay in their columns. The reference lists come from a stub and the table is
 * read column by column, with spanned cells repeated.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import { entityService } from '@/core/records/entityService'
import PpeDefine from './PpeDefine.vue'

// A plain anchor stands in for the link component, so the test needs no router. Vitest moves this
// call above the imports, and it therefore takes effect before the component is loaded.
vi.mock('@/framework/router/UiSref.vue', () => ({ default: { template: '<a><slot /></a>' } }))

/**
 * Without dangers `children` is an empty array, not undefined.
 */
const group = (name: string, ...dangers: string[]) => ({
  name,
  children: dangers.map((one) => ({ name: one })),
})

// Empty has nothing below it but still needs a column of its own; otherwise Heat and Cold would
// slide one column to the left.
test('a group without dangers leaves the columns after it under their own heading', async () => {
  const lists: Record<string, unknown> = {
    dangers: [{ name: 'Physical', children: [group('Empty'), group('Thermal', 'Heat', 'Cold')] }],
    ppebodyparts: [{ name: 'HAND' }, { name: 'EYE' }],
  }
  vi.spyOn(entityService, 'getReferenceList').mockImplementation(async (name) => lists[name as string])
  const protectiveEquipments = [
    { _id: 'glove', name: 'Glove', relatedParts: [{ name: 'HAND' }], relatedDangers: [{ name: 'Cold' }] },
    { _id: 'bare', name: 'Bare' },
  ]
  const view = mount(PpeDefine, { props: { protectiveEquipments }, global: { plugins: [vuetify, texts] } })
  // The lists arrive asynchronously. `get` throws while there is no table, and `waitFor` tries
  // again until there is one.
  const table = (await vi.waitFor(() => view.get('table'))).element
  // Repeats the text of a cell as often as its `colspan` says, so that an index means the same
  // column in each row. Thermal spans two columns and appears twice.
  const byColumn = (row: number) =>
    [...table.querySelectorAll('tr')[row]!.querySelectorAll('th, td')].flatMap((cell) =>
      Array.from({ length: Number(cell.getAttribute('colspan') ?? 1) }, () => cell.textContent.trim()),
    )

  // Row 0 is skipped, and the last three columns belong to Empty, Heat and Cold. The glove
  // protects the hand against cold, so it stands only in the last column of the third row listed;
  // the row for the eye stays blank, and Bare, without parts or dangers, appears in none of these
  // cells.
  expect([1, 2, 3, 4].map((row) => byColumn(row).slice(-3))).toEqual([
    ['Empty', 'Thermal', 'Thermal'],
    ['', 'Heat', 'Cold'],
    ['', '', 'Glove'],
    ['', '', ''],
  ])
})
