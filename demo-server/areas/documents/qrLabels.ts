/*
 * Prints sheets of QR labels for zones and machinery. The route reads the label size from the
 * address and the choice of records from the body, and `labelSheet` writes the drawing commands of
 * each page, which `pdfOf` makes into a file. Sizes arrive in millimetres and are turned into
 * points at once. Positions count from the lower left corner of the page, as is usual in a PDF, so
 * rows further down have smaller heights.
 */
import { encodeQR } from 'qr'
import {
  type LabelLayout,
  labelMargin,
  readLabelChoice,
} from '../../../src/framework/downloads/qrLabelSheetLayout.ts'
import { defineArea } from '../../areas.ts'
import { typeOf } from '../../records/records.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { pdfOf, pdfText } from '../../seed/drawings.ts'

/** A scanned code opens the record's page. */
export const codeOf = (origin: string, { _id }: StoredRecord): string => `${origin}/main#/qr-code/${_id}`

/**
 * An inch is 25.4 mm or 72 points, so a page 210 mm wide has about 595 points.
 */
const points = (mm: number) => (mm * 72) / 25.4
const [pageWidth, pageHeight] = [points(210), points(297)]
/** Of an average letter, in font sizes. */
const letterWidth = 0.6

/** One label a record, with its code and its name. */
function labelSheet(records: StoredRecord[], layout: LabelLayout, origin: string): Buffer {
  const { columns, rows, cellsPerPage, captionBeside } = layout
  const [width, height] = [points(layout.labelWidthMm), points(layout.labelHeightMm)]
  const [side, margin] = [points(layout.qrSideMm), points(labelMargin)]

  function caption(name: string, left: number, top: number): string {
    // Beside the code each word gets a line of its own; below it the name stays on one line.
    const lines = captionBeside ? name.split(' ') : [name]
    const room = width - 2 * margin - (captionBeside ? side + points(1) : 0)
    const longest = Math.max(...lines.map(({ length }) => length))
    // The widest line has to fit the room, and lines beside the code also its height. With 36
    // points of room and 10 letters, 36 / 10 / 0.6 gives size 6. An empty name divides by zero,
    // and the infinite result falls back to 12.
    const size = Math.min(12, room / longest / letterWidth, captionBeside ? side / lines.length / 1.2 : 12)
    const [x, y] = captionBeside ? [left + side + points(1), top] : [left, top - side]
    const text = lines.map((line) => `(${pdfText(line)}) Tj T*`).join(' ')
    // `TL` sets the line height and `T*` moves down by it. `Td` places the baseline, hence one
    // font size below the top.
    return `BT /F1 ${size} Tf ${size * 1.2} TL ${x} ${y - size} Td ${text} ET`
  }

  function label(record: StoredRecord, place: number): string {
    // The labels lie in the middle of their sheet.
    const left = (pageWidth - columns * width) / 2 + (place % columns) * width + margin
    // `place` counts from 0 on each page. With 3 columns, place 4 is the second label of the
    // second row.
    const top = (pageHeight + rows * height) / 2 - Math.floor(place / columns) * height - margin
    const code = encodeQR(codeOf(origin, record), 'raw', { border: 1 })
    // The light border is part of `code`, so it takes its share of the side.
    const dot = side / code.length
    // Dark dots become rectangles given by their lower left corner, hence `y + 1`. The single `f`
    // after them fills them all.
    const dots = code.flatMap((row, y) =>
      row.flatMap((isDark, x) =>
        isDark ? [`${left + x * dot} ${top - (y + 1) * dot} ${dot} ${dot} re`] : [],
      ),
    )
    return `${dots.join('\n')}\nf\n${caption(String(record.name ?? ''), left, top)}`
  }

  const sheets = Array.from({ length: Math.ceil(records.length / cellsPerPage) }, (_, sheet) =>
    records
      .slice(sheet * cellsPerPage, (sheet + 1) * cellsPerPage)
      .map(label)
      .join('\n'),
  )
  return pdfOf(sheets)
}

/** They say how the records are printed, and not which ones. */
const sheetKeys = { labelPresetCode: () => true, labelWidthMm: () => true, labelHeightMm: () => true }

export default defineArea({
  filters: { zone: sheetKeys, machinery: sheetKeys },
  routes(app) {
    for (const path of ['zone', 'machinery'])
      app.post(`/tulan/${path}/pdf/qr-code-list`, async (c) => {
        const { records } = c.var
        records.demand(typeOf(path).rights.list)
        const { labelPresetCode: presetCode, labelWidthMm: widthMm, labelHeightMm: heightMm } = c.req.query()
        const choice = readLabelChoice({
          mode: presetCode ? 'tanex' : 'custom',
          presetCode,
          widthMm,
          heightMm,
        })
        // A label size that can't be used is refused before records are looked up.
        if ('errorKey' in choice) throw new Refusal(400, 'UNKNOWN_LABEL_SHEET')
        const { whole, companyQuery } = readQuery(await c.req.json<object>())
        const found = records.query(path, whole, companyQuery)
        const sheet = labelSheet(found, choice.layout, new URL(c.req.url).origin)
        return c.body(new Uint8Array(sheet), 200, { 'Content-Type': 'application/pdf' })
      })
  },
})
