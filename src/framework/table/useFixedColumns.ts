import { onBeforeUnmount, onMounted, shallowRef } from 'vue'
import type { ValueColumn } from './columns'

/** Keeps the fixed columns beside each other at the table's edge while the others move under them. */
export function useFixedColumns<Row extends object>(
  table: () => HTMLElement | undefined,
  columns: () => readonly ValueColumn<Row>[],
) {
  const offsets = shallowRef(new Map<ValueColumn<Row>, number>())

  function measure(): void {
    let offset = 0
    const measured = new Map<ValueColumn<Row>, number>()
    const cells = table()!.querySelectorAll<HTMLElement>('tr:first-child > td:not(.data-table__tick)')
    for (const [index, column] of columns().entries()) {
      if (!column.fixed) continue
      measured.set(column, offset)
      offset += cells[index]?.offsetWidth ?? 0
    }
    offsets.value = measured
  }

  const observer = new ResizeObserver(measure)
  onMounted(() => {
    if (columns().some(({ fixed }) => fixed)) observer.observe(table()!.querySelector('table')!)
  })
  onBeforeUnmount(() => observer.disconnect())

  /** What makes a cell of the column stay. */
  return (column?: ValueColumn<Row>) =>
    column?.fixed
      ? { class: 'data-table__fixed', style: { insetInlineStart: `${offsets.value.get(column) ?? 0}px` } }
      : { class: column?.keptInSight && 'data-table__kept' }
}
