/*
 * Runs the criteria editor of an employee group against a stub server and checks what it would
 * store and whether it would let the group be saved. A test opens a group through `open`, or
 * through `loaded` when the lists must have arrived, moves switches or values, then looks at
 * `groupToStore()` or `problem`. The server's failures and the user's rights hang on module
 * variables that are reset before each test, so a test sets them before it opens the editor.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { effectScope, reactive } from 'vue'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import type { EmployeeGroup, GroupQuery } from '../employeeGroup'
import { useCriteria } from './useCriteria'

const listOf = (...ids: string[]) => ({ list: ids.map((_id) => ({ _id, name: _id })) })
const answers: Record<string, unknown> = {
  'department/query': listOf('welding', 'paint'),
  'zone/query': listOf('dock'),
  'location/query': listOf(),
  'tag/query': listOf('night'),
  'employee/query': listOf('ada', 'ali'),
  'reference/icd-10-maingroups': { codeItemsMap: { E: { _id: 'E', name: 'Endocrine' } } },
}
let failing: string | undefined
let missingModule: string | undefined
let missingRight: string | undefined
testServer((request) => {
  const path = request.path.replace('tulan/', '')
  // A path without an entry gets an empty array, so a test need not prepare lists that it doesn't
  // look at.
  return path === failing ? { status: 500, body: {} } : { body: answers[path] ?? [] }
})

page.releaseVersion = '5.1'
sharedConstants.setConstants('tr', 'tr-TR')
let scope = effectScope()
beforeEach(() => {
  clearCache()
  scope = effectScope()
  failing = missingModule = missingRight = undefined
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' }, ownerIds: ['t1'] })
  // The variable is looked up at each call, so a test can still change it after this hook has run.
  user.isModuleEnabled = (id) => id !== missingModule
  user.hasPermissions = (id) => id !== missingRight
  page.user = user
})
afterEach(() => scope.stop())

function open(query: GroupQuery, fields: EmployeeGroup = {}) {
  const record: EmployeeGroup = { ownerId: 't1', query, ...fields }
  // `stored` is a copy of its own: switches start from it, while values are edited in `record`.
  const form = reactive({ record, stored: structuredClone(record), beingEdited: true })
  // The scope owns the editor's watchers and computed values until `afterEach` stops it. Only the
  // company `mine` is visible here; any other company id counts as out of sight.
  const editor = scope.run(() => useCriteria(form, () => [{ _id: 'mine', name: 'Mine' }]))!
  // Assigning to the editor itself keeps `problem` a getter; spreading it into a new object would
  // freeze its value.
  return Object.assign(editor, { form })
}
async function loaded(query: GroupQuery, fields?: EmployeeGroup) {
  const editor = open(query, fields)
  const reads = editor.states.flatMap((state) => ('reads' in state ? state.reads : []))
  await expect.poll(() => reads.some(({ isLoading }) => isLoading)).toBe(false)
  await flushPromises()
  return editor
}

test('a deleted department is left out, but not one that may be in a company out of sight', async () => {
  const departmentIds = ['paint', 'unknown']
  // With `mine` alone, 1 of 1 companies is visible, so `mayReachFurther` is false and `unknown`
  // goes. With `hidden` added it is 1 of 2, and `unknown` stays.
  const stored = async (companyIds: string[]) =>
    (await loaded({ companyIds, departmentIds })).groupToStore().query
  expect((await stored(['mine']))?.departmentIds).toEqual(['paint'])
  expect((await stored(['mine', 'hidden']))?.departmentIds).toEqual(departmentIds)
})

test('a group about all companies keeps the places out of sight, until it is narrowed', async () => {
  const places = { departmentIds: ['paint', 'far'], zoneIds: ['dock', 'far'], locationIds: ['far'] }
  // Choosing a company writes `companyIds` into the record's query. Without the clone that would
  // end up in `places` and change what the last expectation asks for.
  const editor = await loaded(structuredClone(places))
  expect(editor.groupToStore().query).toMatchObject(places)

  const companies = editor.named('selectCompanies')
  companies.isOn = true
  companies.chosen = ['mine']
  await expect
    .poll(() => editor.groupToStore().query)
    .toMatchObject({ departmentIds: ['paint'], zoneIds: ['dock'], locationIds: [] })

  // With the switch off, the scope has no company ids and reaches further again. `far` comes back
  // because narrowing only affected the copy to be stored, not the record.
  companies.isOn = false
  expect(editor.groupToStore().query).toMatchObject(places)
})

test('companies that the user cannot see stay when the last visible one is taken out', async () => {
  const editor = await loaded({ companyIds: ['mine', 'hidden'] })
  // The setter appends the unlisted ids to the new choice, so an empty choice still writes
  // `hidden`.
  editor.named('selectCompanies').chosen = []
  expect(editor.groupToStore().query?.companyIds).toEqual(['hidden'])
  expect(editor.problem).toBeUndefined()
})

// Each case is a function so that its variable is set after `beforeEach` has cleared it. The last
// one uses `open`, which doesn't wait for the lists.
test.each([
  ['has failed', () => ((failing = 'tag/query'), loaded({ tagsIdsIn: ['other'] }))],
  ['belongs to a module that is off', () => ((missingModule = 'TAG'), loaded({ tagsIdsIn: ['other'] }))],
  ['may not be read', () => ((missingRight = 'TAG_LIST'), loaded({ tagsIdsIn: ['other'] }))],
  ['has not arrived', () => open({ tagsIdsIn: ['other'] })],
])('a criterion whose list %s keeps its values', async (_, start) => {
  const editor = await start()
  expect(editor.groupToStore().query?.tagsIdsIn).toEqual(['other'])
  expect(editor.problem).toBeUndefined()
})

test('a hand-picked group stores list criteria only, and the form keeps the others', async () => {
  const query: GroupQuery = {
    ids: ['ada'],
    zoneIds: ['dock'],
    ageAfter: 50,
    gender: 'MALE',
    titleExactList: ['Usta'],
  }
  const editor = await loaded(query)
  const picked = editor.groupToStore().query!
  // The stored query starts empty here. Range criteria only delete fields, so `ageAfter` can't get
  // in, whereas a list criterion that is off still writes its empty list.
  expect(picked).toMatchObject({ ids: ['ada'], zoneIds: ['dock'], skillExactList: [] })
  for (const field of ['ageAfter', 'gender', 'titleExactList']) expect(picked).not.toHaveProperty(field)

  editor.named('chooseEmployees').isOn = false
  expect(editor.groupToStore().query).toMatchObject({ ...query, ids: [] })
})

test('what is switched off is not stored', async () => {
  const editor = await loaded({
    icd10DiagnosisCodeItemIds: ['E'],
    ageBefore: 18,
    ageRestrictionWorksWithOr: true,
  })
  // The code set id is not in the opened query: it is a companion, written along with the chosen
  // ids. The main group is the first of those ids.
  expect(editor.groupToStore()).toMatchObject({
    chronicDiseaseMainGroup: 'E',
    query: { icd10DiagnosisCodeSetId: 'ICD10_Main_Classification', ageBefore: 18 },
  })
  expect(hasUnsavedWork()).toBe(false)
  for (const state of editor.states) state.isOn = false
  expect(hasUnsavedWork()).toBe(true)
  // The round trip through JSON drops properties that are undefined, which `toHaveProperty` would
  // otherwise still find.
  const sent = JSON.parse(JSON.stringify(editor.groupToStore())) as EmployeeGroup
  // Flattening removes empty lists but keeps single values, so a leftover such as
  // `ageRestrictionWorksWithOr` would show.
  expect(Object.values(sent.query!).flat()).toEqual([])
  expect(sent).not.toHaveProperty('chronicDiseaseMainGroup')
  expect(editor.problem).toBe('EMPLOYEE.GROUP.NO_CRITERION')
})

test('criteria that a colleague has added meanwhile stay, unless they are switched off here', async () => {
  const editor = await loaded({ gender: 'FEMALE', ageAfter: 50 })
  const title = editor.named('chooseTitle')
  // On and off again leaves the switch moved to false, unlike one never touched. That alone makes
  // the title be dropped below, though the stored group never had one.
  title.isOn = true
  title.isOn = false
  const added: GroupQuery = {
    companyIds: ['mine'],
    zoneIds: ['dock'],
    employedWithinMonthsTo: 3,
    ageAfter: 50,
  }
  editor.form.record.query = { ...added, titleExactList: ['Usta'] }
  expect(editor.groupToStore().query).toMatchObject({ ...added, titleExactList: [] })
})

test('a criterion that a colleague has put in the place of another one counts', async () => {
  const { form, named, ...editor } = await loaded({ zoneIds: ['dock'] })
  const query: GroupQuery = { titleExactList: ['Usta'] }
  // Record and stored group both change, each with its own clone. The title switch was not moved,
  // so it follows the stored group and turns on.
  for (const group of [form.record, form.stored]) group.query = structuredClone(query)
  expect([named('chooseTitle').isOn, editor.problem]).toEqual([true, undefined])
  expect(editor.groupToStore().query).toMatchObject(query)
})

test.each<[string, GroupQuery, EmployeeGroup, boolean]>([
  ['any gender', { gender: 'ALL' }, {}, true],
  ['one bound', { employedWithinMonthsTo: 3 }, {}, true],
  ['added employees only', {}, { additionalEmployeeIds: ['ada'] }, false],
  ['empty lists', { registrationTypes: [], departmentIds: [] }, {}, false],
  ['a deleted tag only', { tagsIdsIn: ['gone'] }, {}, false],
])('%s: can be saved?', async (_, query, fields, isValid) => {
  expect(!(await loaded(query, fields)).problem).toBe(isValid)
})
