/*
 * Makes an .xlsx Blob from the title, headings and typed rows that the page sends. Column widths
 * are estimated from text lengths, the headings become a bold first row that stays while
 * scrolling, and the title, cut to what is allowed, names the sheet.
 */
import writeSheet from 'write-excel-file/universal'
import { answerWith } from './answerWith'
import type { TableContent, TypedCell } from './content'

const widest = 60
/** With more in one cell, spreadsheet programs call the file damaged. */
const mostLetters = 32_767

const lengthOf = (cell: TypedCell): number =>
  typeof cell === 'object'
    ? cell.format.length
    : Math.max(...Array.from(String(cell).split('\n'), ({ length }) => length))

/**
 * The later spread wins: a text's value is replaced by the cut one, while an object keeps its own
 * fields.
 */
const styled = (cell: TypedCell) => ({
  ...(typeof cell === 'object' ? cell : { value: cell }),
  ...(typeof cell === 'string' && { value: cell.slice(0, mostLetters), wrap: true }),
  alignVertical: 'top' as const,
})

function makeSpreadsheet({ title, headings, rows }: TableContent<TypedCell>): Promise<Blob> {
  // Only the first 1000 rows count, which also limits the arguments of Math.max. A longest text of
  // 12 gives 14, one of 70 gives 60.
  const columns = headings.map((heading, index) => ({
    width: Math.min(
      widest,
      Math.max(heading.length, ...rows.slice(0, 1000).map((row) => lengthOf(row[index]!))) + 2,
    ),
  }))
  const cells = [
    headings.map((value) => ({ value, fontWeight: 'bold' as const })),
    ...rows.map((row) => row.map(styled)),
  ]
  // What a sheet may not be named by.
  const sheet =
    title
      .replace(/[[\]:*?/\\]/g, ' ')
      .trim()
      .slice(0, 31) || undefined
  return writeSheet(cells, { sheet, columns, stickyRowsCount: 1 }).toBlob()
}

answerWith(makeSpreadsheet)
