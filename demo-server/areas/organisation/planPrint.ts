/*
 * Prints a year's plan as a landscape PDF with a row for each piece of work, a column for each
 * month, a legend and places for signatures. `printPlan` keeps the dates of the year, `cellOf`
 * gathers those of one month, and `stateOf` and `markOf` choose the drawing above the days. The
 * language comes from the user, while the date of preparation and the signatures come from the
 * query.
 */
import type { Context } from 'hono'
import { isOver } from '../../../src/core/days.ts'
import type { Env, Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { makePdf } from '../documents/makePdf.ts'
import { printedDay } from '../documents/printedDay.ts'

/**
 * Without a `dueDate` an entry is not printed, whatever its other fields say.
 */
export interface PlannedDate {
  dueDate?: number
  completed?: boolean
  /** Due at this moment; else on this day. */
  hasTime?: boolean
}

/**
 * `year` is text because it is compared with the text of each date's year. Rows of the same
 * `group` have to stand together, or its heading is printed again.
 */
interface PlanTable {
  title: Record<'tr' | 'en', string>
  year: string
  company: StoredRecord
  /** Missing for a plan that is the company's own. */
  job?: StoredRecord
  /** A change of `group` prints a heading. */
  rows: { group: string; name: string; assigneeRefs?: Reference[]; dates: PlannedDate[] }[]
}

const words = {
  tr: {
    locale: 'tr',
    work: 'Planlanan çalışma',
    responsible: 'Sorumlu',
    prepared: 'Hazırlanma tarihi',
    done: 'Tamamlandı',
    late: 'Gecikti',
    planned: 'Planlandı',
  },
  en: {
    locale: 'en-GB',
    work: 'Planned work',
    responsible: 'Person responsible',
    prepared: 'Date of preparation',
    done: 'Completed',
    late: 'Overdue',
    planned: 'Planned',
  },
}

/**
 * These names are also keys of `shapes` and of the texts in `words`, so a new state needs an entry
 * in each, and a place in `states`.
 */
type State = 'done' | 'late' | 'planned'

/** Told apart by shape too: plans are printed in black and white. */
const shapes: Record<State, string> = {
  done: '<circle cx="5" cy="5" r="5" fill="#23784a"/><path d="M2.6 5.2l1.7 1.7 3.2-3.6" fill="none" stroke="#fff" stroke-width="1.3"/>',
  late: '<path d="M5 0.3L10 9.7H0z" fill="#b3261e"/><path d="M5 3.4v3.2M5 7.5v1.1" stroke="#fff" stroke-width="1.2"/>',
  planned:
    '<circle cx="5" cy="5" r="4.4" fill="none" stroke="#a86400" stroke-width="1.1"/><path d="M5 2.4V5l1.8 1.2" fill="none" stroke="#a86400"/>',
}
const markOf = (state: State) => ({
  svg: `<svg width="8" height="8" viewBox="0 0 10 10">${shapes[state]}</svg>`,
  width: 8,
})

/**
 * Completion comes first: work done after its date is still "done". With `hasTime` the moment
 * itself counts, so a date at 10:00 is late at 10:01; otherwise `isOver` decides.
 */
function stateOf({ dueDate = 0, completed, hasTime }: PlannedDate): State {
  if (completed) return 'done'
  return (hasTime ? dueDate < Date.now() : isOver(dueDate)) ? 'late' : 'planned'
}
/**
 * The order is a ranking, worst first. `cellOf` takes the first state that occurs, so one late
 * date among completed ones marks the whole month as late.
 */
const states: State[] = ['late', 'planned', 'done']

/** The year's plan as a sheet to be signed; work without a date in the year is left out. */
export async function printPlan(c: Context<Env>, table: PlanTable): Promise<Response> {
  const { title, year, company, job, rows } = table
  // Users of any language other than Turkish get the English sheet.
  const language = c.var.user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en'
  const texts = words[language]
  // Only the month's name is printed, so the year is of no account; the middle of the month keeps
  // clear of its edges.
  const months = Array.from({ length: 12 }, (_, month) =>
    new Date(2024, month, 15).toLocaleDateString(texts.locale, { month: 'short' }),
  )
  // Dates of a month share one cell under one mark: the 20th and the 5th print as "5, 20". The `!`
  // marks rely on `shown` having dropped entries without a date.
  const cellOf = (dates: PlannedDate[], month: number) => {
    const due = dates
      .filter(({ dueDate }) => new Date(dueDate!).getMonth() === month)
      .toSorted((one, other) => one.dueDate! - other.dueDate!)
    if (!due.length) return ''
    const worst = states.find((state) => due.some((date) => stateOf(date) === state))!
    const days = due.map(({ dueDate }) => new Date(dueDate!).getDate()).join(', ')
    return {
      stack: [
        { ...markOf(worst), alignment: 'center' },
        { text: days, alignment: 'center' },
      ],
    }
  }
  // Years are taken in local time, and a `dueDate` of 0 counts as missing.
  const shown = rows
    .map((row) => ({
      ...row,
      dates: row.dates.filter(({ dueDate }) => dueDate && String(new Date(dueDate).getFullYear()) === year),
    }))
    .filter(({ dates }) => dates.length)
  // The table has 14 columns: work, person and twelve months. The text spans them all, and 13
  // empty cells fill the row to its full length.
  const heading = (text: string) => [
    { text, bold: true, fillColor: '#eef1f4', colSpan: 14 },
    ...Array.from({ length: 13 }, () => ''),
  ]
  // Expects milliseconds; a missing, zero or non-numeric value falls back to the present moment.
  const prepared = new Date(Number(c.req.query('dateOfPreparation')) || Date.now())
  // Without the parameter there are no signature places; if given, it has to be valid JSON.
  const { signatures = [] } = JSON.parse(c.req.query('signatureFieldsInfo') ?? '{}') as {
    signatures?: { name: string; title?: string }[]
  }
  // A heading is printed when a row's group differs from that of the row printed before it. Since
  // only `shown` is compared, a group with no dates in the year leaves no heading behind.
  const pdf = await makePdf({
    info: { title: `${title[language]} ${year}` },
    pageSize: 'A4',
    pageOrientation: 'landscape',
    pageMargins: [28, 28, 28, 36],
    defaultStyle: { fontSize: 8 },
    content: [
      { text: `${title[language]} ${year}`, fontSize: 14, bold: true },
      {
        text: [
          company.name,
          ...(job ? [job.name] : []),
          `${texts.prepared}: ${printedDay(prepared, texts.locale)}`,
        ].join(' · '),
        fontSize: 9,
        margin: [0, 2, 0, 10],
      },
      {
        table: {
          headerRows: 1,
          dontBreakRows: true,
          widths: [170, 78, ...months.map(() => '*')],
          body: [
            [texts.work, texts.responsible, ...months].map((text, index) => ({
              text,
              bold: true,
              alignment: index > 1 ? 'center' : 'left',
            })),
            ...shown.flatMap((row, index) => [
              ...(row.group && row.group !== shown[index - 1]?.group ? [heading(row.group)] : []),
              [
                row.name,
                (row.assigneeRefs ?? []).map(({ name }) => name).join(', '),
                ...months.map((_, month) => cellOf(row.dates, month)),
              ],
            ]),
          ],
        },
        layout: { hLineColor: () => '#c9d0d6', vLineColor: () => '#c9d0d6' },
      },
      {
        columns: (['done', 'late', 'planned'] as const).flatMap((state) => [
          { ...markOf(state), width: 8 },
          { text: texts[state], width: 70 },
        ]),
        columnGap: 4,
        margin: [0, 8, 0, 0],
      },
      {
        columns: signatures.map(({ name, title: role = '' }) => `______________________\n${name}\n${role}`),
        alignment: 'center',
        margin: [0, 28, 0, 0],
        unbreakable: true,
      },
    ],
    footer: (page: number, pages: number) => ({
      text: `${page} / ${pages}`,
      alignment: 'right',
      margin: [0, 8, 28, 0],
    }),
  })
  return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
}
