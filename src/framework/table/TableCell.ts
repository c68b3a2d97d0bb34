import { h, type FunctionalComponent, type Slots } from 'vue'
import { isHtml } from '@/ui/html'
import { cellText } from '../renderers/markup'
import type { ValueColumn } from './columns'
import { widthInTwoLines } from './twoLines'

interface Props {
  tag: string
  column: ValueColumn<never>
  row: object
  /** What the table's host draws itself. */
  slots: Slots
  /** Shows two lines of a text at most, which are no longer than this many letters where room is scarce. */
  letters?: number
}

/** Breaking "INC-2026-0142" or a name in two would make neither the column nor the table easier to read. */
const longestWithoutBreak = 24
const singleWordOrTime = /^\S*$|\d \d/

/** Letters as wide as the dot before a state. */
const dot = 'oo'

/** What a column shows of a row: markup of a renderer as it is, everything else as text. */
export const TableCell: FunctionalComponent<Props> = ({ tag, column, row, slots, letters }) => {
  if (column.slot)
    return h(
      tag,
      { class: column.wraps && column.width && 'data-table__wraps' },
      slots[column.slot]?.({ row }),
    )
  const cell = column.cell(row as never, 'display')
  const text = cellText(cell)
  const content = isHtml(cell) ? { innerHTML: String(cell) } : { textContent: text }
  const isShort = !column.wraps && text.length <= longestWithoutBreak
  const staysOnOneLine = isShort && (column.card === 'title' || singleWordOrTime.test(text))
  if (!letters || staysOnOneLine || column.whole)
    return h(tag, {
      class: [
        column.wraps ? 'data-table__wraps' : isShort && 'data-table__short',
        column.whole && 'data-table__whole',
      ],
      ...content,
    })
  const drawn = String(cell).includes('cell-dot') ? dot + text : text
  const style = { minWidth: widthInTwoLines(drawn, letters) }
  return h(tag, { class: 'data-table__wraps' }, h('div', { class: 'data-table__brief', style, ...content }))
}
TableCell.props = ['tag', 'column', 'row', 'slots', 'letters']
