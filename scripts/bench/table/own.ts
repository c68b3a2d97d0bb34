/*
 * Puts the project's `DataTable` behind the `MeasuredTable` interface and works it through its
 * elements, as a person would. `sort` ignores the order asked for, so the steps must ask for
 * ascending first and descending next. Both `sort` and `search` need `open` to have run.
 */
import { h } from 'vue'
import { i18nService } from '@/core/i18n/i18nService'
import { createLink } from '@/framework/renderers/markup'
import { column, type Column } from '@/framework/table/columns'
import DataTable from '@/framework/table/DataTable.vue'
import { createPage } from '@/ui/createPage'
import { type MeasuredTable, root } from './page.ts'
import type { Incident } from './rows.ts'

// The import of this module waits for this line, which keeps it out of the measured time.
await i18nService.start('main')

const columns: Column<Incident>[] = [
  column('Number', 'uniqueName', 'STRING'),
  column('Incident', '_id', (_id: string, type, { name }) =>
    type === 'display' ? createLink({ address: ['incident', _id], name }) : name,
  ),
  column('Place', 'place', 'STRING'),
  column('Company', 'companyRef.name', 'STRING'),
  column('State', 'state', 'STRING'),
  column('Date', 'creationDate', 'DATE'),
  column('Reported by', 'createdByRef.name', 'STRING'),
]

export const table: MeasuredTable = {
  open: (rows) =>
    void createPage(() => h(DataTable<Incident>, { title: 'Incidents', columns, rows })).mount(root),
  /** The heading turns the order round with every click. */
  sort: () => root.querySelector<HTMLElement>('th button')!.click(),
  search(text) {
    const input = root.querySelector('input')!
    // Setting `value` from a script fires no event, so one has to be sent.
    input.value = text
    input.dispatchEvent(new Event('input'))
  },
}
