/*
 * Drives the employee group field through its real list, with a test server in place of the stored
 * groups and templates. The tests open the list, choose or remove entries, and compare what the
 * field wrote with what the server was asked. Most turn on the link between a group and the
 * template it was made from, which `fromTemplateRef` holds. `beforeEach` resets the cache, the
 * request log, the user and the answer to a creation, so a test changes these only for itself.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { registerModules } from '@/framework/declaration/registerModules'
import { clearCache } from '@/core/http/myrest'
import { type SeenRequest, testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { registerRecordDialog } from '@/framework/fields/picker/recordForms'
import { testField } from '@/framework/fields/testField'
import { employeeGroupClass } from './employeeGroup'
import groupModule from './module'

registerModules({ groupModule })

// The options are looked up in the whole document, so a field left mounted would offer its entries
// to the next test.
enableAutoUnmount(afterEach)

/**
 * The template's id is `OCC_TMPL_` followed by an occupation from the list below, which ties this
 * group to the template Kaynakçı. The other group comes from no template.
 */
const welders = { _id: 'g1', name: 'Kaynak ekibi', fromTemplateRef: { _id: 'OCC_TMPL_Kaynakçı' } }
const women = { _id: 'g2', name: 'Kadınlar' }
/**
 * The short form in which the field is expected to write a group, whatever else the record holds.
 */
const reference = ({ _id, name }: { _id: string; name: string }) => ({ _id, name, type: employeeGroupClass })

const lists: Record<string, unknown> = {
  'custom-employee-group/query': { list: [welders, women] },
  'reference/employee-occupations/t1': ['Kaynakçı', 'Elektrikçi'],
  'reference/enum/com.halvestor.tulan.model.employee.RegistrationType': [],
  'reference/employee-group-template': [],
  'reference/dynagroups/RISK_GROUPS': [{ _id: 'pregnant', query: {} }],
  'reference/stdgroupspecs': [],
}
/**
 * Answers the request that turns a template into a group; a test may replace it, even after its
 * field is mounted, because it is looked up at each request.
 */
let makeGroup: (request: SeenRequest) => { status?: number; body?: unknown }
const server = testServer((request) => {
  const path = request.path.replace('tulan/', '')
  return path.includes('create-or-return') ? makeGroup(request) : { body: lists[path] }
})

let hasTemplates: boolean
beforeEach(() => {
  // Lists kept from an earlier test would make the requests counted below come out too few.
  clearCache()
  server.seen.length = 0
  hasTemplates = true
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' }, ownerIds: ['t1'] })
  // Reads the variable at each call, so a test can switch the templates off after this setup has
  // run.
  user.isModuleEnabled = () => hasTemplates
  page.user = user
  makeGroup = ({ body }) => {
    const { _id, name } = body as typeof women
    return { body: { _id: `made of ${_id}`, name, fromTemplateRef: { _id } } }
  }
})
page.releaseVersion = '5.1'
sharedConstants.setConstants('tr', 'tr-TR')

type Field = ReturnType<typeof testField>

/**
 * Opens the list with the arrow key and returns the names in the order shown. It waits for the
 * input and for a first option, since both can appear late.
 */
async function offered(field: Field): Promise<string[]> {
  const input = await vi.waitFor(() => field.view.get('input:not([type=hidden])'))
  await input.trigger('keydown', { key: 'ArrowDown' })
  await vi.waitFor(() => expect(document.querySelector('[role=option]')).toBeTruthy())
  return [...document.querySelectorAll('[role=option] > .picker-list__text')].map(
    ({ textContent }) => textContent,
  )
}
/**
 * Matches on part of the text, because an option may hold more than its name. A name that isn't
 * offered makes the test fail here.
 */
async function choose(field: Field, name: string): Promise<void> {
  await offered(field)
  const option = [...document.querySelectorAll<HTMLElement>('[role=option]')]
  option.find(({ textContent }) => textContent.includes(name))!.click()
  await flushPromises()
}
const remove = async (field: Field) => {
  await field.view.get('.v-chip__close').trigger('click')
  field.view.get<HTMLElement>('input:not([type=hidden])').element.blur()
  await flushPromises()
}

test('a chosen template becomes a group before the record has it', async () => {
  const field = testField('customEmployeeGroupSelectAndCreate', [reference(women)], { entity: {} })
  await choose(field, 'Elektrikçi')
  const { path, body } = server.seen.at(-1)!
  expect(path).toBe('tulan/custom-employee-group/create-or-return-from-template/t1')
  expect(body).toMatchObject({ _id: 'OCC_TMPL_Elektrikçi', occupation: 'Elektrikçi', name: 'Elektrikçi' })
  const made = { _id: 'made of OCC_TMPL_Elektrikçi', name: 'Elektrikçi' }
  // There is one write, and it already holds the created group: the record never sees the template
  // itself.
  expect(field.written).toEqual([[reference(women), reference(made)]])
  const ticked = document.querySelectorAll('[role=option][aria-selected=true] > .picker-list__text')
  // The new group now stands among the groups in alphabetical order, ahead of Kadınlar, where
  // templates would come after all groups.
  expect([...ticked].map(({ textContent }) => textContent)).toEqual(['Elektrikçi', 'Kadınlar'])
})

test('a template that becomes no group leaves nothing behind', async () => {
  let answer = (_status: number) => {}
  const field = testField('customEmployeeGroupSelectAndCreate', [], { required: true })
  // The answer is held back until the test calls `answer`, so the time in between can be observed.
  // The cast is needed because `makeGroup` is typed to answer at once.
  makeGroup = () => new Promise((resolve) => (answer = (status) => resolve({ status, body: {} }))) as never
  await choose(field, 'Elektrikçi')
  // While the request is pending, the chosen template already shows as a chip; the refusal then
  // takes it away without a write.
  expect(field.view.get('.v-chip').text()).toBe('Elektrikçi')
  answer(403)
  await vi.waitFor(() => expect(field.view.find('.v-chip').exists()).toBe(false))
  expect(field.written).toEqual([])
  expect(await offered(field)).toContain('Elektrikçi')
})

test('a group stands for the template that it was made from', async () => {
  const field = testField('customEmployeeGroupSelectAndCreate', [])
  // Groups come first and templates after them, each part in alphabetical order. Kaynakçı is still
  // offered beside the group made from it, as nothing is chosen yet.
  expect(await offered(field)).toEqual(['Kadınlar', 'Kaynak ekibi', 'Elektrikçi', 'Kaynakçı', 'Pregnant'])
  await choose(field, 'Kaynak ekibi')
  expect(field.value).toEqual([reference(welders)])
  // Choosing the group removes its template from the list, while the group stays listed as an
  // option.
  expect(await offered(field)).toEqual(['Kadınlar', 'Kaynak ekibi', 'Elektrikçi', 'Pregnant'])
  await remove(field)
  expect(field.value).toEqual([])
})

test('a template whose group is there already adds no second one', async () => {
  // The server returns the group that exists already instead of a new one, so the field has to
  // recognise its id.
  makeGroup = () => ({ body: welders })
  const field = testField('customEmployeeGroupSelectAndCreate', [])
  await choose(field, 'Kaynakçı')
  expect(field.value).toEqual([reference(welders)])
  await remove(field)
  // Kaynak ekibi is listed once, and the template stays away even after the group is removed from
  // the field.
  expect(await offered(field)).toEqual(['Kadınlar', 'Kaynak ekibi', 'Elektrikçi', 'Pregnant'])
})

test('offers only groups where a tenant has no templates, one at a time when asked to', async () => {
  hasTemplates = false
  const field = testField('customEmployeeGroupSelect', undefined, { singleSelect: true })
  expect(await offered(field)).toEqual(['Kadınlar', 'Kaynak ekibi'])
  // The single request is the one for the groups: without the module the lists behind the
  // templates are not read at all.
  expect(server.seen).toHaveLength(1)
  await choose(field, 'Kadınlar')
  await choose(field, 'Kaynak ekibi')
  // The second choice replaces the first, so each write is a list of one.
  expect(field.written).toEqual([[reference(women)], [reference(welders)]])
})

test('offers the groups of some companies, and no templates', async () => {
  const field = testField('customEmployeeGroupSelect', [], {
    onlyCompanies: true,
    companies: [{ _id: 'c1' }],
  })
  expect(await offered(field)).toEqual(['Kadınlar', 'Kaynak ekibi'])
  // The companies narrow the query on the server, and again no request for templates follows.
  expect(server.seen.map(({ body }) => body)).toEqual([{ employeeQuery: { companyIds: ['c1'] } }])
})

test('a new group is added to the list from which it was made, and an old record is kept as a reference', async () => {
  const made = { _id: 'new', name: 'Yeni' }
  registerRecordDialog(employeeGroupClass, async () => made)
  // A whole record, as an older value may hold it; the next write is expected to reduce it to id,
  // name and type.
  const old = { ...women, query: {}, _class: '.CustomEmployeeQueryBasedDynamicEmployeeGroup' }
  const [field, other] = [
    testField('customEmployeeGroupSelectAndCreate', [old]),
    testField('customEmployeeGroupSelectAndCreate', []),
  ]
  // Both fields are mounted, but only the first one's button is clicked. The dialog answers with
  // `made`, which must reach that field alone and leave the other without a write.
  await field.view.get('.group-select > .v-btn').trigger('click')
  await flushPromises()
  expect(field.value).toEqual([reference(women), reference(made)])
  expect(other.written).toEqual([])
})
