import { AllCommunityModule, createGrid, type GridApi, ModuleRegistry } from 'ag-grid-community'
import { dateFormat } from '@/framework/formats'
import { type MeasuredTable, root } from './page.ts'
import type { Incident } from './rows.ts'

ModuleRegistry.registerModules([AllCommunityModule])

const date = ({ value }: { value: number }) => dateFormat(value)

let grid: GridApi<Incident>

/** Set up for speed: nothing moves or waits for a frame, and searched texts are kept. */
export const table: MeasuredTable = {
  open(rowData) {
    grid = createGrid<Incident>(root, {
      rowData,
      pagination: true,
      paginationPageSize: 10,
      paginationPageSizeSelector: false,
      animateRows: false,
      suppressAnimationFrame: true,
      cacheQuickFilter: true,
      columnDefs: [
        { field: 'uniqueName' },
        { field: 'name' },
        { field: 'place' },
        { field: 'companyRef.name' },
        { field: 'state' },
        // What is shown can be searched, as in the other table.
        { field: 'creationDate', valueFormatter: date, getQuickFilterText: date },
        { field: 'createdByRef.name' },
      ],
    })
  },
  sort: (sort) => void grid.applyColumnState({ state: [{ colId: 'uniqueName', sort }] }),
  search: (text) => grid.setGridOption('quickFilterText', text),
}
