/*
 * Supplies the building blocks of the printed documents and turns them into a PDF answer. The
 * small functions give plain pdfmake objects or text and replace missing values with a dash, so
 * callers can pass record fields as they are. `printDocument` puts title, margins and page numbers
 * around such parts, and `answerPdf` waits for the finished bytes and sends them.
 */
import type { Context } from 'hono'
import type { Env, Reference } from '../../context.ts'
import { Refusal } from '../../refusal.ts'
import { makePdf } from '../documents/makePdf.ts'

interface Signer {
  name: string
  title?: string
  signerType?: 'approval'
}

/** Parts of a printed document, as pdfmake takes them. */
export type Content = object | string

/**
 * Fixed, so that a printed date does not depend on the server's own zone. Half past ten in the
 * evening UTC on 31 December prints as 1 January.
 */
const timeZone = 'Europe/Istanbul'
/**
 * Expects milliseconds, as a number or as digits in a text. Any empty value gives a dash, and so
 * does 0.
 */
export const day = (date: unknown): string =>
  date ? new Date(Number(date)).toLocaleDateString('tr', { timeZone }) : '-'
/** With the month's name: readers in English don't agree on which number comes first. */
export const dayInWords = (date: number, locale: string): string =>
  new Date(date).toLocaleDateString(locale, { timeZone, dateStyle: 'medium' })
export const moment = (date: unknown): string =>
  date
    ? new Date(Number(date)).toLocaleString('tr', { timeZone, dateStyle: 'short', timeStyle: 'short' })
    : '-'
/**
 * A missing list and an empty one both end up as a dash, since joining no names gives an empty
 * text.
 */
export const namesOf = (references: unknown): string =>
  ((references ?? []) as Reference[]).map(({ name }) => name).join(', ') || '-'

export const heading = (text: string): Content => ({
  text,
  fontSize: 12,
  bold: true,
  margin: [0, 14, 0, 6],
})

/** A heading with what belongs on the same page. */
export const together = (title: string, content: Content): Content => ({
  stack: [heading(title), content],
  unbreakable: true,
})

/** Labels beside their values. */
export const facts = (values: Record<string, unknown>): Content => ({
  table: {
    widths: [170, '*'],
    body: Object.entries(values).map(([label, value]) => [
      { text: label, color: '#51606e' },
      String(value ?? '') || '-',
    ]),
  },
  layout: 'lightHorizontalLines',
})

/**
 * Without rows it prints a single dash across all columns; the empty cells after it are needed
 * because pdfmake wants a cell for each column that a span covers. For the same reason a row must
 * have as many values as there are columns. Without `widths` the columns share the page evenly.
 */
export const table = (columns: string[], rows: unknown[][], widths?: (string | number)[]): Content => ({
  table: {
    headerRows: 1,
    widths: widths ?? columns.map(() => '*'),
    body: [
      columns.map((text) => ({ text, bold: true, fillColor: '#eef1f4' })),
      ...(rows.length
        ? rows.map((row) => row.map((value) => String(value ?? '')))
        : [[{ text: '-', colSpan: columns.length }, ...columns.slice(1).map(() => '')]]),
    ],
  },
})

/**
 * With no signers it gives nothing at all, so no heading is left standing above an empty space.
 */
const signaturesIn = (title: string, signers: Signer[]): Content[] =>
  signers.length
    ? [
        together(title, {
          columns: signers.map(({ name, title: role = '' }) => ({
            text: `\n\n______________________\n${name}\n${role}`,
            alignment: 'center',
          })),
        }),
      ]
    : []

/** A place for each signature: first those who conducted it, then those who approve. */
export function signatures(signatureFieldsInfo = '{}'): Content[] {
  let signers: Signer[]
  try {
    // A missing parameter is read as an empty object and gives no signatures. Malformed JSON
    // throws, as does a bare null when its property is read, and both end in the refusal below.
    signers = (JSON.parse(signatureFieldsInfo) as { signatures?: Signer[] }).signatures ?? []
  } catch {
    throw new Refusal(400, 'MALFORMED_REQUEST')
  }
  // Whoever has no `signerType` is printed among those who conducted the drill.
  const approves = ({ signerType }: Signer) => signerType === 'approval'
  return [
    ...signaturesIn(
      'Tatbikatı yürütenler',
      signers.filter((one) => !approves(one)),
    ),
    ...signaturesIn('Onaylayanlar', signers.filter(approves)),
  ]
}

export const printDocument = (title: string, subtitle: string, content: Content[]): Promise<Buffer> =>
  makePdf({
    info: { title, subject: subtitle },
    pageSize: 'A4',
    pageMargins: [40, 40, 40, 44],
    defaultStyle: { fontSize: 9.5 },
    content: [
      { text: title, fontSize: 16, bold: true },
      { text: subtitle, color: '#51606e', margin: [0, 2, 0, 10] },
      ...content,
    ],
    // pdfmake calls this for each page once it knows their number. The text sits in the bottom
    // margin of 44, in line with the right edge of the content.
    footer: (page: number, pages: number) => ({
      text: `${page} / ${pages}`,
      alignment: 'right',
      margin: [0, 10, 40, 0],
    }),
  })

/**
 * The document is awaited before the answer is made, so an error while printing is not sent as a
 * broken PDF with status 200.
 */
export async function answerPdf(c: Context<Env>, document: Promise<Buffer>): Promise<Response> {
  return c.body(new Uint8Array(await document), 200, { 'Content-Type': 'application/pdf' })
}
