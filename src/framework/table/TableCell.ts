import { h, type FunctionalComponent, type Slots } from 'vue'
import { isHtml } from '@/ui/html'
import { cellText } from '../renderers/markup'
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
  const text = cellText(cell)
  return h(tag, {
    class: column.wraps ? 'data-table__wraps' : text.length <= longestWithoutBreak && 'data-table__short',
    ...(isHtml(cell) ? { innerHTML: String(cell) } : { textContent: text }),
  })
}
TableCell.props = ['tag', 'column', 'row', 'slots']
