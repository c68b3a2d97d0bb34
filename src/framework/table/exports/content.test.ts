/*
 * Checks what leaves a table for a spreadsheet or for paper. Each case reads one cell twice:
 * `textCell` must give the whole text that a reader sees, and `typedCell` a number or date to
 * calculate with, or else the same text. The last test takes rows through `readContent` and
 * `printContent` and examines the markup at the moment of printing.
 */
import { expect, it, vi } from 'vitest'
import { createLink } from '@/framework/renderers/markup'
import { html } from '@/ui/html'
import { column } from '../columns'
import { readContent, textCell, typedCell } from './content'
import { printContent } from './print'

const hostile = '<img src=x onerror=alert(1)>'
const zones = Array.from({ length: 25 }, (_, index) => ({ _id: `z${index}`, name: `Alan ${index}` }))
const zoneNames = zones.map(({ name }) => name).join('\n')
/**
 * Local time, and month 11 is December. In a zone behind UTC, such as five hours, this is already
 * 19 December in UTC, so the expected dates hold only if `typedCell` shifts the time to the local
 * clock's.
 */
const evening = new Date(2026, 11, 18, 23, 30).getTime()

/**
 * Name, column, value, expected text and expected typed cell. For 22.857 the text is "22,86";
 * rounding the value to two decimals gives the same figure, so the unrounded value is exported.
 * "00123" is a text in the record itself and stays one even in a numeric column.
 */
const cells: [string, ReturnType<typeof column<{ value: unknown }>>, unknown, string, unknown?][] = [
  ['text', column('', 'value', 'STRING'), hostile, hostile],
  ['a code', column('', 'value', 'STRING'), '00123', '00123'],
  ['a number', column('', 'value', 'INTEGER'), 12, '12', 12],
  ['a figure with two decimals', column('', 'value', 'BMI_SCORE'), 28, '28,00', 28],
  ['a rounded figure', column('', 'value', 'BMI_SCORE'), 22.857, '22,86', 22.857],
  ['a missing value', column('', 'value', 'INTEGER_NULLABLE'), undefined, ''],
  ['a missing value that counts as none', column('', 'value', 'INTEGER'), undefined, '0', 0],
  ['a code in a column of numbers', column('', 'value', 'INTEGER'), '00123', '00123'],
  ['minutes', column('', 'value', 'DURATION'), 240 * 60_000, '240', 240],
  [
    'a figure of the whole row',
    column('', 'value', () => '12.345,5', { numeric: true }),
    'r1',
    '12.345,5',
    12345.5,
  ],
  ['a figure with its unit', column('', 'value', 'DATEDIFF_WORKINGHOURS'), 8 * 3_600_000, '1 DAY', '1 DAY'],
  [
    'a date',
    column('', 'value', 'DATE'),
    evening,
    '18.12.2026',
    { value: new Date('2026-12-18T00:00Z'), format: 'DD.MM.YYYY' },
  ],
  [
    'a time',
    column('', 'value', 'DATETIME'),
    evening,
    '18.12.2026 23:30',
    { value: new Date('2026-12-18T23:30Z'), format: 'DD.MM.YYYY HH:mm' },
  ],
  ['the text of markup', column('', 'value', (value: string) => html`<b>${value}</b>`), hostile, hostile],
  [
    'the whole of a name that the screen cuts short',
    column('', 'value', (name: string) => createLink({ name, maxLength: 10 })),
    hostile,
    hostile,
  ],
  ['all of a long list', column('', 'value', 'ENTITY_RELATION'), zones, zoneNames],
  [
    'entries on lines of their own',
    column('', 'value', (names: string[]) => html`${names.map((name) => html`<div>${name}</div>`)}`),
    ['Rampa', hostile],
    `Rampa\n${hostile}`,
  ],
  [
    'what an icon stands for',
    column('', 'value', (_, type) => (type === 'display' ? html`<i class="fas fa-lock"></i>` : 'Gizli')),
    true,
    'Gizli',
  ],
]

// A case without a fifth entry expects the typed cell to be the plain text.
it.each(cells)('exports %s', (_, column, value, text, typed = text) => {
  expect(textCell(column, { value })).toBe(text)
  expect(typedCell(column, { value })).toEqual(typed)
})

it('prints every row, and texts as texts', async () => {
  let printed = ''
  // Takes the markup while `print` runs, because the element is removed again on `afterprint`.
  vi.stubGlobal('print', () => (printed = document.querySelector('.table-on-paper')!.innerHTML))
  const rows = Array.from({ length: 300 }, () => ({ value: hostile }))
  printContent(await readContent(hostile, [column('', 'value', 'STRING')], rows, textCell))
  const paper = new DOMParser().parseFromString(printed, 'text/html')
  expect(paper.querySelectorAll('img')).toHaveLength(0)
  expect(paper.querySelector('h1')!.textContent).toBe(hostile)
  expect([...paper.querySelectorAll('td')].map((cell) => cell.textContent)).toEqual(rows.map(() => hostile))
  window.dispatchEvent(new Event('afterprint'))
  expect(document.querySelector('.table-on-paper')).toBeNull()
})
