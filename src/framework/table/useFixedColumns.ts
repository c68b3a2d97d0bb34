import { onBeforeUnmount, onMounted, ref, shallowRef } from 'vue'
import type { ValueColumn } from './columns'

/** The browser leaves a link where it is while a little of it looks out from behind a column that stays. */
function showWhole({ target }: FocusEvent): void {
  const link = target as Element
  if (link.matches(':focus-visible')) link.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/**
 * Keeps the fixed columns beside each other at the table's edge while the others move under them, and the one to be
 * kept in sight beside the buttons at the other edge.
 */
export function useFixedColumns<Row extends object>(
  table: () => HTMLElement | undefined,
  columns: () => readonly ValueColumn<Row>[],
) {
  const offsets = shallowRef(new Map<ValueColumn<Row>, number>())
  const buttonsWidth = ref(0)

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
    const widthOf = (name: string) => {
      const cell = table()!.querySelector<HTMLElement>(`td.data-table__${name}`)
      return cell && getComputedStyle(cell).position === 'sticky' ? cell.offsetWidth : 0
    }
    buttonsWidth.value = widthOf('row-buttons')
    const { style } = table()!
    style.setProperty('--kept-start', `${offset || widthOf('title')}px`)
    style.setProperty('--kept-end', `${buttonsWidth.value + widthOf('kept')}px`)
    const behind = 'tr:first-child > .data-table__kept ~ td:not(.data-table__row-buttons)'
    const cellsBehind = [...table()!.querySelectorAll<HTMLElement>(behind)]
    style.setProperty('--behind-kept', `${cellsBehind.reduce((sum, cell) => sum + cell.offsetWidth, 0)}px`)
    style.setProperty('--buttons', `${buttonsWidth.value}px`)
  }

  const observer = new ResizeObserver(measure)
  onMounted(() => {
    observer.observe(table()!.querySelector('table')!)
    table()!.addEventListener('focusin', showWhole)
  })
  onBeforeUnmount(() => observer.disconnect())

  /** What makes a cell of the column stay. */
  return (column?: ValueColumn<Row>) => {
    if (column?.fixed)
      return {
        class: 'data-table__fixed',
        style: { insetInlineStart: `${offsets.value.get(column) ?? 0}px` },
      }
    return column?.keptInSight
      ? { class: 'data-table__kept', style: { insetInlineEnd: `${buttonsWidth.value}px` } }
      : {}
  }
}
