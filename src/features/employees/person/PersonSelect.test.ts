/*
 * Drives the mounted person field the way a user would, by typing, opening the list and clicking,
 * and then checks the options, the value and the requests. One fake server answers every search
 * from a small table, while users come from the session that is set up before each test. The tests
 * cover searches narrowed by company, the order and merging of groups, leavers of a removed
 * company, lists of several people, lists given by the host, and people made on the spot.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { registerModules } from '@/framework/declaration/registerModules'
import { showForbiddenDialog } from '@/core/http/forbiddenDialog'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import RecordPicker from '@/framework/fields/picker/RecordPicker.vue'
import { registerRecordDialog } from '@/framework/fields/picker/recordForms'
import { testField } from '@/framework/fields/testField'
import { newPersonForm } from './personTypes'
import personModule from './module'

// Done before a test mounts the field, since the tests ask for it by its kind,
// `personRelatedSelect`, which this module declares.
registerModules({ personModule })

vi.mock('@/core/http/forbiddenDialog')
// Options are looked up in the whole document, so a field left mounted could lend its options to
// the next test.
enableAutoUnmount(afterEach)

const mill = { _id: 'c1', name: 'Mill', type: 'COMPANY' }
/**
 * The number and the occupation are what the option shows after the name: "17 · Welder".
 */
const kaya = { _id: 'e1', name: 'Ayşe Kaya', internalUniqueName: '17', occupation: 'Welder' }
const demir = { _id: 'e2', name: 'Can Demir' }
/**
 * The value that is expected for Kaya once chosen: the occupation served for the list only and is
 * not kept.
 */
const kayaRef = { type: 'EMPLOYEE', _id: 'e1', name: 'Ayşe Kaya', internalUniqueName: '17' }

/**
 * Keyed by the second part of the path, so "tulan/employee/query" reads `employee`. A kind without
 * an entry here is refused with 403.
 */
const people: Record<string, { name: string }[]> = { employee: [kaya, demir], 'third-party-person': [] }
const server = testServer(({ path, body }) => {
  const { companyIds = [], nameLike = '' } = (body ?? {}) as { companyIds?: string[]; nameLike?: string }
  // The company `port` has Demir alone; any other id, or none, gives the full list of the kind.
  const all = companyIds[0] === 'port' ? [demir] : people[path.split('/')[1]!]
  const list = all?.filter(({ name }) => name.includes(nameLike))
  return list ? { body: { list } } : { status: 403, body: {} }
})

beforeEach(() => {
  // Without this, an answer kept from one test could spare the next one its request, and
  // `server.seen` would lack it.
  clearCache()
  server.seen.length = 0
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' } })
  // Ayşe is a user as well as an employee: `employeeRef` ties u1 to e1, which the merging tests
  // rely on. Marek is a subcontractor's user, so the plain user group must leave him out.
  user.allActiveUsers = [
    { _id: 'u2', name: 'Ela Su' },
    { _id: 'u1', name: 'Ayşe Kaya', employeeRef: { _id: 'e1' } },
    { _id: 'u3', name: 'Marek Wilk', _class: '.SubcontractorUser' },
  ]
  user.allUsers = [{ _id: 'u4', name: 'Eski Kullanıcı', archived: true }]
  page.user = user
})

type Field = ReturnType<typeof testField>

async function open(field: Field): Promise<HTMLElement[]> {
  // The input component is imported on demand, so the first lookups may throw; `waitFor` repeats
  // them until the input is there.
  const input = await vi.waitFor(() => field.view.get('input:not([type=hidden])'))
  await input.trigger('focus')
  await input.trigger('keydown', { key: 'ArrowDown' })
  return vi.waitFor(() => {
    const options = [...document.querySelectorAll<HTMLElement>('[role=option]')]
    // Fails while the list is still empty, which makes `waitFor` look again.
    expect(options.length).toBeGreaterThan(0)
    return options
  })
}
const textsOf = (elements: HTMLElement[]) => elements.map(({ textContent }) => textContent)

test('finds the people of a company, and asks anew for another one', async () => {
  const field = testField('personRelatedSelect', undefined, { allowEmployeeSelection: true, company: mill })
  const [first] = await open(field)
  expect(first!.textContent).toBe('Ayşe Kaya17 · Welder')
  expect(server.seen[0]).toMatchObject({ path: 'tulan/employee/query', body: { companyIds: ['c1'] } })
  first!.click()
  await flushPromises()
  expect(field.value).toEqual(kayaRef)

  field.view.getComponent(RecordPicker).vm.$emit('update:modelValue', undefined)
  await flushPromises()
  // Clearing the picker emits undefined, but the field's value becomes null.
  expect(field.value).toBeNull()

  await field.view.setProps({ company: { ...mill, _id: 'c2' } })
  await open(field)
  expect(server.seen.at(-1)!.body).toMatchObject({ companyIds: ['c2'] })
  await field.view.setProps({ excludeCompanyIdForQuery: true })
  await open(field)
  // Two queries go out now, the one for the given company first. The last one is for all companies
  // and so carries no ids.
  expect(server.seen.at(-1)!.body).toMatchObject({ companyIds: [] })
})

test('a name that was typed stands for somebody of the company that is chosen meanwhile', async () => {
  const port = { ...mill, _id: 'port' }
  const field = testField('personRelatedSelect', null, { allowEmployeeSelection: true, company: port })
  await field.type('Ayşe')
  // Nobody at `port` fits "Ayşe", so the typed text stays without a person until the company
  // changes.
  await vi.waitFor(() => expect(field.error).toBe('FORM_FIELD.NOTHING_FOUND'))
  const { element } = field.view.get<HTMLInputElement>('input:not([type=hidden])')
  await field.view.setProps({ company: mill })
  await vi.waitFor(() => expect(field.value).toEqual(kayaRef))
  // The input must be the same element as before: a field built anew would have lost what was
  // typed.
  expect([element.isConnected, element.value]).toEqual([true, 'Ayşe Kaya'])
})

test('an employee goes with the company that is taken out, and nobody else does', async () => {
  const port = { ...mill, _id: 'port' }
  const [can, ela] = [
    { ...demir, type: 'EMPLOYEE' },
    { _id: 'u2', name: 'Ela Su', type: 'MANAGING_USER' },
  ]
  const settings = { allowEmployeeSelection: true, multiple: true, companies: [mill, port] }
  const field = testField('personRelatedSelect', [kayaRef, can, ela], settings)
  await vi.waitFor(() => field.view.get('input'))
  // New objects with the same ids are no change of companies, so nothing may be asked.
  await field.view.setProps({ companies: [{ ...mill }, { ...port }] })
  expect(server.seen).toEqual([])
  await field.view.setProps({ companies: [mill] })
  await vi.waitFor(() => expect(field.value).toEqual([kayaRef, ela]))
  // Only the two employees are asked about, not the user u2. The server names Demir for `port`, so
  // e2 goes while e1 and u2 stay.
  expect(server.seen[0]!.body).toMatchObject({ ids: ['e1', 'e2'], companyIds: ['port'] })
})

test('the people of the company come first among those of all companies', async () => {
  const field = testField('personRelatedSelect', undefined, {
    allowEmployeeSelection: true,
    company: { ...mill, _id: 'port' },
    excludeCompanyIdForQuery: true,
  })
  // Demir is found twice, first for `port` and then among all, but is listed once, at the earlier
  // place.
  expect(textsOf(await open(field))).toEqual(['Can Demir', 'Ayşe Kaya17 · Welder'])
})

// In the second row the employee group comes first, so user u1 is dropped as e1 has been offered
// already. In the third row the users lead, so u1 stays and employee e1 is dropped instead; the
// archived user shows the label key behind the name.
test.each([
  [{}, ['Ayşe Kaya17 · Welder', 'Can Demir', 'Ayşe Kaya', 'Ela Su']],
  [{ mergeEmployeeAndUsers: true }, ['Ayşe Kaya17 · Welder', 'Can Demir', 'Ela Su']],
  [
    { mergeEmployeeAndUsers: true, personSelectGroupOrder: ['SEARCH.GROUP.USER'], includeArchiveds: true },
    ['Ayşe Kaya', 'Ela Su', 'Eski KullanıcıFORMS.ARCHIVED', 'Can Demir'],
  ],
  // Who may not see the firms' people still gets the others, and stays on the page.
  [{ allowSubcontractorEmployeeSelection: true, allowEmployeeSelection: false }, ['Ayşe Kaya', 'Ela Su']],
])('with %j offers %j', async (settings, expected) => {
  const kinds = { allowEmployeeSelection: true, allowUserSelection: true }
  const field = testField('personRelatedSelect', undefined, { ...kinds, ...settings })
  expect(textsOf(await open(field))).toEqual(expected)
  // A refused kind must not raise the dialog either, although the server answered 403 in the last
  // row.
  expect(showForbiddenDialog).not.toHaveBeenCalled()
})

test('only users who can open the record are offered for it', async () => {
  // Both tenants have a user of the same name, so only the id can tell that the one of t2 was
  // offered.
  page.user!.setManagingEntities([{ _id: 't1' }, { _id: 't2' }], {
    t1: [{ _id: 'u2', name: 'Ela Su' }],
    t2: [{ _id: 'u5', name: 'Ela Su' }],
  })
  const entity = { ownerId: 't2' }
  const field = testField('personRelatedSelect', undefined, { allowUserSelection: true, entity })
  const options = await open(field)
  expect(options).toHaveLength(1)
  options[0]!.click()
  await flushPromises()
  expect(field.value).toMatchObject({ _id: 'u5' })
})

test('several people are a list of references, also when the last one has gone', async () => {
  const field = testField('personRelatedSelect', null, { allowEmployeeSelection: true, multiple: true })
  const [first] = await open(field)
  first!.click()
  await flushPromises()
  expect(field.value).toEqual([kayaRef])
  await field.view.get('.v-chip__close').trigger('click')
  field.view.get<HTMLElement>('input:not([type=hidden])').element.blur()
  // Removing the last chip leaves an empty list, not null, even after the field has lost the
  // focus.
  expect(field.value).toEqual([])
})

test('of a given list the entry itself is the value', async () => {
  const doctors = [{ _id: 'd1', name: 'Defne', branch: 'Work' }]
  const field = testField('personRelatedSelect', undefined, { selectFromList: doctors, required: true })
  const [first] = await open(field)
  first!.click()
  await flushPromises()
  // `toBe` asks for the very object of the list; a copy or a reference made from it would fail.
  expect(field.value).toBe(doctors[0])
  expect(server.seen).toEqual([])
})

test('somebody from outside is made on the spot, and the host hears of it', async () => {
  const created = { type: 'THIRD_PARTY_PERSON', _id: 'p1', name: 'Hans' }
  // The dialog's answer carries `isNew`, which must show up neither in the value nor in what the
  // host is told.
  const ask = vi.fn(async () => ({ ...created, isNew: true }))
  registerRecordDialog(newPersonForm, ask)
  const onThirdPartyPersonCreated = vi.fn()
  const field = testField('personRelatedSelect', undefined, {
    allowThirdPartySelection: true,
    allowUserSelection: true,
    onThirdPartyPersonCreated,
  })
  await open(field)
  document.querySelector<HTMLElement>('footer button')!.click()
  await flushPromises()
  expect(field.value).toEqual(created)
  expect(field.view.get<HTMLInputElement>('input:not([type=hidden])').element.value).toBe('Hans')
  expect(onThirdPartyPersonCreated).toHaveBeenCalledExactlyOnceWith({ entityRef: created })
})
