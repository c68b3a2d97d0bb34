/*
 * Mounts the table with Vuetify and the English texts and checks it from outside: by its headings,
 * cells and status line after clicks, searches and new props. `show` does the mounting and returns
 * readers that query the DOM afresh at each call, so one table can be followed through several
 * steps. Tests of what is remembered between visits first navigate with `go` among the states
 * registered here. The user, the window's width and sessionStorage outlive a test, so hooks reset
 * them.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { useRealTexts } from '@/ui/testTexts'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import { go, type GoOptions, registerStates, type StateParams } from '../router/router'
import { lookups } from '../renderers/lookups'
import { createLink } from '../renderers/markup'
import { type Column, column, rowAction } from './columns'
import DataTable from './DataTable.vue'
import ExportMenu from './ExportMenu.vue'
import type { HeaderButton } from './headerButtons'

interface Incident {
  _id: string
  name: string
  place?: string
}

// `company.list.drills` takes `companyId` from its ancestor `company`. `searched` is null unless a
// link passes it, and `inherit: false` keeps it from being carried over from the state before.
registerStates([
  { name: 'home', url: '/' },
  { name: 'company', url: '/company/:companyId' },
  { name: 'company.users', url: '/users' },
  { name: 'company.list', url: '/list' },
  { name: 'company.list.drills', url: '/drills', params: { searched: { value: null, inherit: false } } },
])
const hostile = '<img src=x onerror=alert(1)>'
const columns: Column<Incident>[] = [
  column('Name', '_id', (_id: string, type, { name }) =>
    type === 'display' ? createLink({ address: ['incident', _id], name }) : name,
  ),
  column('Place', 'place', 'STRING'),
]
/**
 * Ids count from 0 and names from 1: `numbered(3)[1]` is `{ _id: 'Incident1', name: 'Incident 2'
 * }`.
 */
const numbered = (count: number, prefix = 'Incident') =>
  Array.from({ length: count }, (_, index) => ({ _id: `${prefix}${index}`, name: `${prefix} ${index + 1}` }))

/**
 * `props` is spread last, so a test can replace the columns or pass `rows: undefined` for a list
 * that is still loading.
 */
function show(props: object, rows: Incident[] = numbered(25), slots = {}) {
  const table = mount(DataTable<Incident>, {
    slots,
    props: { title: 'Incidents', columns, rows, ...props },
    global: { plugins: [vuetify, texts], stubs: { teleport: true } },
  })
  return {
    table,
    names: () => table.findAll('td a').map((link) => link.text()),
    status: () => table.get('[role=status]').text(),
    // Compares the whole text or `aria-label` and takes the first match, so of a button repeated
    // in several rows it presses the topmost. An unknown label fails the test.
    async press(label: string) {
      const button = table
        .findAll('button')
        .find((one) => [one.text(), one.attributes('aria-label')].includes(label))
      await button!.trigger('click')
      await flushPromises()
    },
    async search(text: string) {
      await table.get('input[type=search]').setValue(text)
      await flushPromises()
    },
  }
}

enableAutoUnmount(afterEach)
beforeEach(async () => {
  sessionStorage.clear()
  await useRealTexts('en')
})
afterEach(() => {
  page.user = undefined
  resize(1440)
})

/**
 * Setting `innerWidth` notifies nobody; the event makes listeners take up the new width.
 */
function resize(width: number): void {
  window.innerWidth = width
  window.dispatchEvent(new Event('resize'))
}

it.each([1440, 360])('shows records as text at %i pixels', (width) => {
  resize(width)
  const { table } = show({}, [{ _id: '1', name: hostile, place: hostile }])
  expect(table.find('img').exists()).toBe(false)
  // Two occurrences, the name and the place, split the text into three pieces; fewer would mean
  // that one was taken for markup.
  expect(table.text().split(hostile)).toHaveLength(3)
})

it('sorts, turns pages and searches', async () => {
  const { table, names, status, press, search } = show({})
  const sorted = () => table.findAll('th').map((heading) => heading.attributes('aria-sort'))
  expect(status()).toBe('1–10 of 25')

  await press('Name')
  expect(sorted()).toEqual(['ascending', undefined])
  await press('Name')
  expect(sorted()).toEqual(['descending', undefined])
  // Plain text order would put Incident 9 first: the digits within names have to be compared as
  // numbers.
  expect(names()[0]).toBe('Incident 25')

  await press('Next page')
  await press('Next page')
  expect([status(), ...names()]).toEqual(['21–25 of 25', ...[5, 4, 3, 2, 1].map((n) => `Incident ${n}`)])

  await search('incident 2')
  // The words are sought separately: the eight are 2, 12 and 20 to 25, while the whole phrase
  // would miss Incident 12. Searching also leads from page three back to the first.
  expect([status(), names()[0]]).toEqual(['1–8 of 8', 'Incident 25'])
  await search('fire')
  expect(table.text()).toContain('No row contains “fire”.')
  await press('Clear the search')
  expect(status()).toBe('1–10 of 25')
})

it('tells what exports the list which rows a search has left', async () => {
  const click = vi.fn()
  const { table, search } = show({ buttons: [{ label: 'Labels', click, exports: true }] })
  // Calls the handler that the table gives its export menu, without opening the menu; the props
  // are read anew because a search may change them.
  const choose = () => {
    const { others } = table.getComponent(ExportMenu).props() as { others: HeaderButton[] }
    return others[0]!.click()
  }
  await choose()
  expect(click).toHaveBeenLastCalledWith(undefined)
  await search('incident 25')
  await choose()
  // The host gets ids, not rows: `Incident24` belongs to Incident 25.
  expect(click).toHaveBeenLastCalledWith(['Incident24'])
})

it('stays on the page when a row goes, begins anew with another list, and follows a list that grows', async () => {
  const { table, names, press, status } = show({})
  await press('Next page')
  // Index 10 is Incident 11, the first row of page two, so Incident 12 moves up into its place.
  await table.setProps({ rows: numbered(25).toSpliced(10, 1) })
  expect(names()[0]).toBe('Incident 12')
  // Changed `filters` mean another list, which begins on page one; on page two Incident 16 would
  // come first.
  await table.setProps({ filters: ['Place'], rows: numbered(25).slice(5) })
  await flushPromises()
  expect(names()[0]).toBe('Incident 6')
  const other = reactive(numbered(2, 'Drill'))
  await table.setProps({ rows: other })
  expect(names()).toEqual(['Drill 1', 'Drill 2'])
  other.push({ _id: 'new', name: 'Drill 3' })
  await flushPromises()
  expect(names()).toEqual(['Drill 1', 'Drill 2', 'Drill 3'])
  await table.setProps({ rows: undefined })
  await flushPromises()
  expect([status(), ...names()]).toEqual(['Loading the list'])
})

// After the props come the state, parameters and options of the second visit; the first is to the
// same state with company A. With `main`, a plain visit restores `company.list.drills`, but
// `company.users` only with `returns`.
it.each<[string, props: object, state: string, StateParams, GoOptions, isFound: boolean]>([
  ['a list', { main: true }, 'company.list.drills', { companyId: 'A' }, {}, true],
  ['that of another company', { main: true }, 'company.list.drills', { companyId: 'B' }, {}, false],
  ['another page’s own', { main: true }, 'company.users', { companyId: 'A' }, {}, false],
  ['one that is gone back to', { main: true }, 'company.users', { companyId: 'A' }, { returns: true }, true],
  ['one among others', {}, 'company.users', { companyId: 'A' }, { returns: true }, true],
])('is found again as it was left, or begins anew: %s', async (_, props, state, params, options, isFound) => {
  await go(state, { companyId: 'A' })
  const first = show(props)
  await first.press('Name')
  await first.press('Name')
  await first.press('Next page')
  first.table.unmount()
  // Two presses on Name sort descending, so page two runs from Incident 15 down to 6.
  const expected = isFound ? ['11–20 of 25', 'Incident 15'] : ['1–10 of 25', 'Incident 1']
  // Whoever goes back then finds it as it was this time.
  for (const way of [options, { returns: true }]) {
    await go('home')
    await go(state, params, way)
    // Mounted without rows, as while they load: the remembered page must survive the empty start
    // and not fall back to the first.
    const again = show({ ...props, rows: undefined })
    await again.table.setProps({ rows: numbered(25) })
    await flushPromises()
    expect([again.status(), again.names()[0]]).toEqual(expected)
    again.table.unmount()
  }
})

it('is found again with what a link has searched for', async () => {
  await go('company.list.drills', { companyId: 'A', searched: 'incident 25' })
  const first = show({ main: true })
  await flushPromises()
  expect(first.names()).toEqual(['Incident 25'])
  first.table.unmount()
  await go('home')
  // No search is passed here, so Incident 25 alone can only come from what was remembered of the
  // first visit.
  await go('company.list.drills', { companyId: 'A' })
  const again = show({ main: true })
  await flushPromises()
  expect(again.names()).toEqual(['Incident 25'])
})

it('gathers the buttons of a phone page in a menu, but for the one that makes a row', async () => {
  const buttons = ['First', 'Second', 'New'].map((label) => ({
    label,
    click: vi.fn(),
    creates: label === 'New',
  }))
  const { table } = show({ main: true, buttons, hideSpreadsheet: true, hidePdf: true })
  const labels = () => table.findAll('.data-table__buttons button').map((button) => button.text())
  expect(labels()).toEqual(['First', 'Second', 'New'])
  resize(360)
  await flushPromises()
  expect(labels()).toEqual(['New', 'More'])
})

it('has only what is meant for the user', async () => {
  const isOpen = ref(false)
  const button = { label: 'New', click: vi.fn(), permission: 'INCIDENT_CREATE' as const, creates: true }
  const shown = [
    ...columns,
    column<Incident>('Cost', 'place', 'STRING', { permission: 'EXPENDITURE_READ' }),
    column<Incident>('State', 'place', 'STRING', { when: () => isOpen.value }),
  ]
  const { table, press } = show({ columns: shown, buttons: [button] }, [])
  const headings = () => table.findAll('th').map((heading) => heading.text())
  // No user is set, so the Cost column and the button, which need rights, are missing; State is
  // missing because its `when` returns false.
  expect([headings(), table.text().includes('New')]).toEqual([['Name', 'Place'], false])

  isOpen.value = true
  const permissionsMap = { INCIDENT_CREATE: true, EXPENDITURE_READ: true }
  const user = new SessionUser({ _id: 'u', account: { _id: 'u', permissionsMap } })
  page.user = user
  await flushPromises()
  expect(headings()).toEqual(['Name', 'Place', 'Cost', 'State'])
  await press('New')
  expect(button.click).toHaveBeenCalledOnce()

  vi.spyOn(user, 'isEmployeeUser').mockReturnValue(true)
  // Mocking a method triggers no reactive update; a new array with a copy of the button makes the
  // table decide again.
  await table.setProps({ buttons: [{ ...button }] })
  expect(table.text()).not.toContain('New')
  await table.setProps({ buttonsForEmployees: true })
  expect(table.text()).toContain('New')
})

it('searches cells that its host draws by their texts', async () => {
  // An input's value is no text of the cell, so the search has to use what the column's STRING
  // renderer returns.
  const drawn = column<Incident>('Name', 'name', 'STRING', { slot: 'name' })
  const slots = { name: '<template #name="{ row }"><input :value="row.name" /></template>' }
  const { table, search } = show({ columns: [drawn] }, numbered(3), slots)
  await search('2')
  expect(table.findAll('td input').map((input) => (input.element as HTMLInputElement).value)).toEqual([
    'Incident 2',
  ])
})

it('leaves a row that is edited where it is until the next order or search', async () => {
  const rows = reactive(numbered(3))
  const { table, names, press, search } = show({}, rows)
  await press('Name')
  // Ascending order would move Zone to the end at once, away from whoever is editing it. The next
  // press sorts again, now descending.
  rows[0]!.name = 'Zone'
  ;(table.vm as unknown as { noteEdit(): void }).noteEdit()
  // Names that were still being read.
  lookups.vaccines = {}
  await flushPromises()
  expect(names()).toEqual(['Zone', 'Incident 2', 'Incident 3'])
  await press('Name')
  expect(names()).toEqual(['Zone', 'Incident 3', 'Incident 2'])
  await search('zone')
  expect(names()).toEqual(['Zone'])
})

it('cuts long texts only in rows that lead to the whole of them', () => {
  const rows = [{ _id: 'i1', name: 'Fall', place: 'On the stairs between the press shop and the store' }]
  const cut = (columns: Column<Incident>[]) =>
    show({ columns }, rows)
      .table.findAll('.data-table__brief')
      .map((text) => text.text())
  const [, place] = columns as [unknown, Column<Incident>]
  // The place has 50 letters, more than the 24 that count as short, and the Name column links to
  // the record.
  expect(cut(columns)).toEqual([rows[0]!.place])
  expect(cut([columns[0]!, { ...place, whole: true }])).toEqual([])
  // With neither a link nor a button nothing leads to the full text, so it stays uncut; a detail
  // button is enough to cut it again.
  expect(cut([column('Name', 'name', 'STRING'), place])).toEqual([])
  expect(cut([column('Name', 'name', 'STRING'), place, rowAction('ACTIONS.DETAIL', vi.fn())])).toHaveLength(1)
})

it('calls back with the row once while that runs, and lets its host refuse a selection', async () => {
  const remove = vi.fn(() => new Promise(() => {}))
  const action = rowAction<Incident>('Remove', remove, { when: ({ name }) => name.endsWith('2') })
  const select = vi.fn()
  const { table, press, status } = show(
    {
      columns: [...columns, action, rowAction<Incident>('Keep', vi.fn())],
      selected: [],
      'onUpdate:selected': select,
    },
    numbered(3),
  )
  await press('Remove')
  await press('Remove')
  expect(remove).toHaveBeenCalledExactlyOnceWith({ _id: 'Incident1', name: 'Incident 2' })
  // Nothing else happens to that row meanwhile, and the others have their buttons.
  const others = table.findAll('button').filter((button) => button.text() === 'Keep')
  expect(others.map((button) => button.element.disabled)).toEqual([false, true, false])

  const ticks = () => table.findAll('td input').map((tick) => (tick.element as HTMLInputElement).checked)
  await table.findAll('td input')[1]!.setValue(true)
  await flushPromises()
  expect(select).toHaveBeenCalledExactlyOnceWith([{ _id: 'Incident1', name: 'Incident 2' }])
  // The host has not changed `selected`, so the box has to return to unticked although it was
  // clicked.
  expect(ticks()).toEqual([false, false, false])
  // A fresh object equal to the row: chosen rows can't be matched by object identity.
  await table.setProps({ selected: [numbered(3)[1]!] })
  expect(ticks()).toEqual([false, true, false])
  expect(status()).toBe('1–3 of 3 · 1 chosen')
})

it.each([1280, 360])("leaves a removed row's button to that row at %d pixels", async (width) => {
  resize(width)
  const action = rowAction<Incident>('Remove', () => new Promise(() => {}))
  // Without `_id` both rows have the id `undefined`; a busy state kept by id would pass from the
  // removed row to Incident 2.
  const rows = numbered(2).map(({ name }) => ({ name }) as Incident)
  const { table, press } = show({ columns: [...columns, action] }, rows)
  await press('Remove')
  const busy = () => table.findAll('.v-btn--loading').length
  expect(busy()).toBe(1)
  await table.setProps({ rows: rows.slice(1) })
  await flushPromises()
  expect([busy(), table.text().includes('Incident 2')]).toEqual([0, true])
})

it('aligns numbers and their headings to the right, but not digits that are a text', () => {
  const length = (name: string) => name.length
  const { table } = show(
    {
      columns: [
        column<Incident>('Code', 'place', 'STRING'),
        column<Incident>('Days', 'place', 'INTEGER'),
        column<Incident, string>('Length', 'name', length),
        column<Incident, string>('Year', 'name', length, { numeric: false }),
      ],
    },
    [{ _id: 'i1', name: 'Fall', place: '0412' }],
  )
  // Days is right-aligned by its kind and Length because its first cell is a number. Code stays
  // left as a STRING despite its digits, and Year because of `numeric: false`.
  for (const cells of ['th', 'td'])
    expect(table.findAll(cells).map((cell) => cell.classes('data-table__number'))).toEqual([
      false,
      true,
      true,
      false,
    ])
})
