/*
 * Checks how records are drawn as links and by what text they are searched and ordered. Setup adds
 * an 'INCIDENT' kind and a name for 'METRIC' references to the shared registries; the tests then
 * go through `rendererService`, as a column would. `render` gives the text of a cell and `link`
 * its anchor, so one table of cases can cover both wording and address.
 */
import { beforeAll, expect, it } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { typeInfo } from '@/framework/typeInfo/typeInfo'
import { isHtml, textOf } from '@/ui/html'
import { useRealTexts } from '@/ui/testTexts'
import { nameReferences, recordLink } from './recordLinks'
import { type Binding, rendererService, type RenderType } from './rendererService'

beforeAll(async () => {
  // The expectations below are English texts such as 'Not specified', so the translations have to
  // be there before a cell is drawn.
  await useRealTexts('en')
  typeInfo.setTypeInfo('INCIDENT', { href: 'incident', name: 'Incident' })
  nameReferences('METRIC', ({ name }) => `metric ${name}`)
  // Fourteen characters let 'Fall' pass whole and cut 'Fall from height' after 'Fall from heig'.
  rendererService.register({ INCIDENT: recordLink({ maxLength: 14 }) })
})

/**
 * Besides giving the text, it checks for searching and ordering that the service has turned markup
 * into plain text already.
 */
function render(kind: string, type: RenderType, value: unknown, row?: object, binding?: Binding): string {
  const cell = rendererService.Renderer(kind, binding)(value, type, row)
  if (type !== 'display') expect(isHtml(cell)).toBe(false)
  return textOf(cell)
}

/**
 * A name cache with one entry: 'u1' in the list 'ManagingUser'. A wrong list name or id gives
 * null, which falls through to the row's name.
 */
const names = { get: (list: string, id: string) => (list === 'ManagingUser' && id === 'u1' ? 'Ada' : null) }

// The column's own source goes before the row's name: 'Roof' and 'Ada' win over 'Fall'. Without an
// id the row's name doesn't count, so null shows 'Not specified' even beside 'Fall'. Shortening is
// for display alone; the sort text stays whole.
it.each<[string, unknown, object | undefined, Binding | undefined, shown: string, sorted: string]>([
  ['INCIDENT', 'i1', { name: 'Fall' }, undefined, 'Fall', 'Fall'],
  ['INCIDENT', 'i1', { name: 'Fall from height' }, undefined, 'Fall from heig...', 'Fall from height'],
  ['INCIDENT', 'i1', { name: 'Fall', task: { title: 'Roof' } }, { nameSource: 'task.title' }, 'Roof', 'Roof'],
  ['INCIDENT', 'i1', undefined, undefined, 'Not specified', 'Not specified'],
  ['INCIDENT', null, { name: 'Fall' }, undefined, 'Not specified', 'Not specified'],
  ['MANAGING_USER', 'u1', { name: 'Fall' }, { nameSource: names }, 'Ada', 'Ada'],
  ['MANAGING_USER', 'u2', {}, { nameSource: names }, 'Not specified', 'Not specified'],
])('%s shows %j of %j', (kind, value, row, binding, shown, sorted) => {
  expect(render(kind, 'display', value, row, binding)).toBe(shown)
  expect(render(kind, 'sort', value, row, binding)).toBe(sorted)
})

/**
 * Parses the markup as a page would, and gives null where the cell has no link.
 */
const link = (kind: string, value: unknown, row?: object) => {
  const holder = document.createElement('div')
  holder.innerHTML = String(rendererService.Renderer(kind)(value, 'display', row))
  return holder.querySelector('a')
}

it('links to a record whatever its id and name are', () => {
  // An unescaped slash, hash or question mark in the id would split the address, and a name with
  // tags would become markup. The id has to come out encoded and the name as literal text.
  const user = link('MANAGING_USER', 'R&D/ç#1?', { name: '<b>"R&D"</b>' })!
  expect(user.getAttribute('href')).toBe('#/user/R%26D%2F%C3%A7%231%3F')
  expect(user.textContent).toBe('<b>"R&D"</b>')
  expect(link('INCIDENT', 'i1', {})!.getAttribute('href')).toBe('#/incident/i1')
})

const employee = { type: 'EMPLOYEE', _id: 'e1', name: 'Deniz' }
const lowLevelTerm = 'com.halvestor.tulan.model.meddra.LowLevelTerm'

// A unique name of '0' counts as none. A value with neither name nor number stands for the row,
// but one with just a number stays itself, hence 'N1 ' and not 'Slip'. In a list the row is no
// substitute: a nameless record is called by its type, 'Incident'.
it.each<[string, unknown, object | undefined, shown: string, address?: string]>([
  [
    'a reference',
    { type: 'INCIDENT', _id: 'i1', name: 'Fall', uniqueName: 'N1' },
    {},
    'N1 Fall',
    '#/incident/i1',
  ],
  [
    'no unique name',
    { type: 'INCIDENT', _id: 'i1', name: 'Fall', uniqueName: '0' },
    {},
    'Fall',
    '#/incident/i1',
  ],
  ['an identity number', { ...employee, uniqueName: '12345678901' }, {}, 'Deniz', '#/employee/e1'],
  [
    'an internal number',
    { ...employee, uniqueName: '12345678901', internalUniqueName: '7' },
    {},
    '7 Deniz',
    '#/employee/e1',
  ],
  ['a term', { type: lowLevelTerm, _id: '10', name: 'Rash' }, {}, 'Rash', '#/list/adverse-reactions?LLT=10'],
  ['an archived one', { ...employee, archived: true }, {}, 'Deniz (archived)', '#/employee/e1'],
  ['a type without a page', { type: 'STD_GROUP', _id: 'g', name: 'All' }, {}, 'All'],
  ['an unknown type', { type: 'GHOST', _id: 'g', name: 'Boo' }, {}, 'Boo'],
  ['a named type', { type: 'METRIC', _id: 'm', name: 'ltir' }, {}, 'metric ltir'],
  ['a name without a record', { name: 'Somebody' }, { _id: 'i1', name: 'Fall' }, 'Somebody'],
  ['the row', { _id: 'x' }, { type: 'INCIDENT', _id: 'i1', name: 'Fall' }, 'Fall', '#/incident/i1'],
  [
    'a number without a name, not the row',
    { type: 'INCIDENT', _id: 'i1', uniqueName: 'N1' },
    { type: 'INCIDENT', _id: 'i2', name: 'Slip' },
    'N1 ',
    '#/incident/i1',
  ],
  [
    'a list with one that has no name yet',
    [{ type: 'INCIDENT', _id: 'i1' }],
    {},
    'Incident',
    '#/incident/i1',
  ],
  ['nothing', undefined, { name: 'Fall' }, 'Not specified'],
])('shows %s', (_, value, row, shown, address) => {
  expect(render('ENTITY_RELATION', 'display', value, row)).toBe(shown)
  // Cases without an address expect undefined, which is what the optional chaining makes of a
  // missing link.
  expect(link('ENTITY_RELATION', value, row)?.getAttribute('href')).toBe(address)
})

it.each([true, false])('an identity number is shown and searched only with the right: %s', (holds) => {
  const permissionsMap = { SENSITIVEINFO_EMPLOYEE_UNIQUEID: holds }
  // The user is shared by the whole module, so it is taken away again at the end; the other cases
  // count on nobody being logged in.
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
  const person = { ...employee, uniqueName: '123456789' }
  for (const type of ['display', 'filter'] as const)
    expect(render('ENTITY_RELATION', type, person, {}).includes('123456789')).toBe(holds)
  page.user = undefined
})

it('an employee is found by the registry number that the link shows', () => {
  const person = { ...employee, uniqueName: '12345678901', internalUniqueName: '3166' }
  // The filter text joins the visible number, the internal one and the name; the first is withheld
  // here and leaves no gap.
  expect(render('ENTITY_RELATION', 'filter', person, {})).toBe('3166 Deniz')
})

it('draws the first links of a long list, and finds and orders by all names', () => {
  const group = Array.from({ length: 25 }, (_, index) => ({ ...employee, name: `E${index}` }))
  const shown = render('ENTITY_RELATION', 'display', group, {}).split('\n')
  // Twenty links and a last line of dots make 21. The filter text isn't cut, so 'E24' is found
  // although it isn't drawn.
  expect(shown).toHaveLength(21)
  expect(shown.slice(-2)).toEqual(['E19', '...'])
  expect(render('ENTITY_RELATION', 'filter', group, {})).toContain('E24')
  expect(render('ENTITY_RELATION', 'display', [employee], {}, { withType: true })).toBe('Deniz\nEmployees')
})
