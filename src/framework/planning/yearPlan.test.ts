/*
 * Checks the year plan from single months up to filtered rows, with the clock fixed at noon on 18
 * March 2026. Dates before that day are late unless completed, later ones planned.
 */
import { expect, test } from 'vitest'
import { clock } from '@/ui/clock'
import { filterRows, groupsOf, monthsOf, yearRows } from './yearPlan'

clock.now = () => new Date(2026, 2, 18, 12).getTime()

/**
 * Takes months from 1, unlike `Date`, and puts the work at ten in the morning.
 */
const due = (day: number, month = 3, year = 2026) => new Date(year, month - 1, day, 10).getTime()
const march = (occurrences: Parameters<typeof monthsOf>[0]) => {
  // Index 2 is March, as months count from 0.
  const { dates, state } = monthsOf(occurrences, '2026')[2]!
  return [state, dates.map(({ date }) => date.date())]
}

// The days come back sorted whatever the order given, and the month takes its worst state:
// completed on the 9th and late on the 2nd make it late. A due date of 0 counts as none.
test.each([
  [
    'one date of several is overdue',
    [{ dueDate: due(9), completed: true }, { dueDate: due(2) }],
    'Late',
    [2, 9],
  ],
  [
    'some are still to come',
    [{ dueDate: due(23) }, { dueDate: due(2), completed: true }],
    'Planned',
    [2, 23],
  ],
  ['the date is a text', [{ dueDate: '30/03/2026', completed: true }], 'Completed', [30]],
  ['it is March of another year', [{ dueDate: due(9, 3, 2027) }], undefined, []],
  ['there is no date', [{}, { dueDate: 0 }], undefined, []],
])('a month when %s', (_, occurrences, state, days) => {
  expect(march(occurrences)).toEqual([state, days])
})

test('work of a late evening stands on its own day', () => {
  const item = { dueDate: new Date(2026, 2, 31, 22).getTime() }
  // With `hasTime` the date is kept as read, not reduced to a day first.
  const [row] = yearRows([item], { year: '2026', hasTime: () => true })
  expect(row!.months[2]!.dates.map(({ date }) => date.date())).toEqual([31])
})

interface Item {
  name: string
  kind?: string
  dueDate?: number
  dates?: { dueDate: number }[]
  ownerRef?: { _id: string; name: string }
}
const namesOf = (rows: { item: Item }[]) => rows.map(({ item }) => item.name)

test('work that is done once stands in its own year, and in every year while it has no date', () => {
  const items: Item[] = [
    { name: 'now', dueDate: due(1) },
    { name: 'later', dueDate: due(1, 1, 2027) },
    { name: 'open' },
  ]
  expect(namesOf(yearRows(items, { year: '2026' }))).toEqual(['now', 'open'])
  expect(namesOf(yearRows(items, { year: '2027' }))).toEqual(['later', 'open'])
  // Recurring work keeps its row in 2027 although all its months there are empty.
  const again = [{ name: 'again', dates: [{ dueDate: due(1) }] }]
  expect(namesOf(yearRows(again, { year: '2027', occurrencesOf: ({ dates }) => dates }))).toEqual(['again'])
})

const checks: Item[] = [
  { name: 'Noise', kind: 'MEASUREMENT' },
  {
    name: 'Measurement of the crane',
    kind: 'MAINTENANCE',
    ownerRef: { _id: 'abc'.repeat(8), name: 'Işıl Ünal' },
  },
  { name: 'Dust', kind: 'MEASUREMENT' },
  { name: 'Odd' },
]

// Fewer than three letters don't filter at all. An empty group is a real choice, that of items
// without a kind, while a missing one lets all through. `abcabc` finds nothing, since texts of 24
// hexadecimal digits are skipped as ids.
test.each([
  [{}, ['Noise', 'Dust', 'Measurement of the crane', 'Odd']],
  [{ group: 'MEASUREMENT' }, ['Noise', 'Dust']],
  [{ group: '' }, ['Odd']],
  [{ searched: 'no' }, ['Noise', 'Dust', 'Measurement of the crane', 'Odd']],
  [{ searched: 'nois' }, ['Noise']],
  [{ searched: 'IŞIL' }, ['Measurement of the crane']],
  [{ searched: 'abcabc' }, []],
  [{ group: 'MEASUREMENT', searched: 'crane' }, []],
])('%j leaves %j', (filter, names) => {
  // Grouping moves Dust up beside Noise, because groups stand in the order of their first item.
  const rows = yearRows(
    groupsOf(checks, ({ kind }) => kind),
    { year: '2026' },
  )
  expect(namesOf(filterRows(rows, filter))).toEqual(names)
})
