/*
 * Turns a table's columns and rows into an .xlsx file, a PDF or a printed page. The cells are
 * first read on the page; for the two files a worker then builds a Blob from them, which is saved
 * under the given name, while printing puts them into the document itself.
 */
import boxes from '@fortawesome/fontawesome-free/webfonts/fa-regular-400.woff2?url'
import signs from '@fortawesome/fontawesome-free/webfonts/fa-solid-900.woff2?url'
import bold from 'pdfmake/build/fonts/Roboto/Roboto-Medium.ttf?url'
import normal from 'pdfmake/build/fonts/Roboto/Roboto-Regular.ttf?url'
import { askWorker } from '@/core/askWorker'
import { saveFile } from '@/ui/files/saveFile'
import type { ValueColumn } from '../columns'
import { readContent, textCell, typedCell } from './content'
import type { PdfTask } from './pdf.worker'
import { printContent } from './print'

export type ExportKind = 'spreadsheet' | 'pdf' | 'print'

export interface ExportTask<Row extends object> {
  title: string
  /** Without its extension. */
  fileName: string
  columns: readonly ValueColumn<Row>[]
  rows: readonly Row[]
}

/**
 * The PDF worker would resolve a relative address against its own script, so addresses are made
 * absolute here, and it allows only addresses equal to these strings. A font with a single file,
 * as for signs and boxes, uses it for bold too.
 */
const fontAt = (normal: string, bold = normal) => ({
  normal: new URL(normal, document.baseURI).href,
  bold: new URL(bold, document.baseURI).href,
})

export async function exportTable<Row extends object>(
  kind: ExportKind,
  { title, fileName, columns, rows }: ExportTask<Row>,
): Promise<void> {
  if (kind === 'spreadsheet') {
    const content = await readContent(title, columns, rows, typedCell)
    const worker = new Worker(new URL('./spreadsheet.worker.ts', import.meta.url), { type: 'module' })
    const file = await askWorker<Blob>(worker, content)
    return saveFile(new File([file], `${fileName}.xlsx`, { type: file.type }))
  }
  const content = await readContent(title, columns, rows, textCell)
  // Printing needs the document, which a worker doesn't have, so it leaves before one is started.
  if (kind === 'print') return printContent(content)
  const worker = new Worker(new URL('./pdf.worker.ts', import.meta.url), { type: 'module' })
  const fonts = { letters: fontAt(normal, bold), signs: fontAt(signs), boxes: fontAt(boxes) }
  const file = await askWorker<Blob>(worker, { ...content, fonts } satisfies PdfTask)
  saveFile(new File([file], `${fileName}.pdf`, { type: file.type }))
}
