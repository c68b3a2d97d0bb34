import writeSheet from 'write-excel-file/universal'
import { answerWith } from './answerWith'
import type { TableContent, TypedCell } from './content'

const widest = 60

const lengthOf = (cell: TypedCell): number =>
  typeof cell === 'object' ? cell.format.length : String(cell).length

function makeSpreadsheet({ title, headings, rows }: TableContent<TypedCell>): Promise<Blob> {
  const columns = headings.map((heading, index) => ({
    width: Math.min(
      widest,
      Math.max(heading.length, ...rows.slice(0, 1000).map((row) => lengthOf(row[index]!))) + 2,
    ),
  }))
  const cells = [headings.map((value) => ({ value, fontWeight: 'bold' as const })), ...rows]
  // What a sheet may not be named by.
  const sheet =
    title
      .replace(/[[\]:*?/\\]/g, ' ')
      .trim()
      .slice(0, 31) || undefined
  return writeSheet(cells, { sheet, columns, stickyRowsCount: 1 }).toBlob()
}

answerWith(makeSpreadsheet)
