import { h, type FunctionalComponent, type Slots } from 'vue'
import { isHtml, textOf } from '@/ui/html'
import type { ValueColumn } from './columns'

interface Props {
  tag: string
  column: ValueColumn<never>
  row: object
  /** What the table's host draws itself. */
  slots: Slots
}

/** Breaking "INC-2026-0142" or a name in two would make neither the column nor the table easier to read. */
const longestWithoutBreak = 24

/** What a column shows of a row: markup of a renderer as it is, everything else as text. */
export const TableCell: FunctionalComponent<Props> = ({ tag, column, row, slots }) => {
  if (column.slot)
    return h(
      tag,
      { class: column.wraps && column.width && 'data-table__wraps' },
      slots[column.slot]?.({ row }),
    )
  const cell = column.cell(row as never, 'display')
  return h(tag, {
    class: column.wraps
      ? 'data-table__wraps'
      : textOf(cell).length <= longestWithoutBreak && 'data-table__short',
    [isHtml(cell) ? 'innerHTML' : 'textContent']: String(cell ?? ''),
  })
}
TableCell.props = ['tag', 'column', 'row', 'slots']
