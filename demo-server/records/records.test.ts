// @vitest-environment node
import { beforeAll, expect, test } from 'vitest'
import { companyId, companyRef, sampleCompanies } from '../seed/companies.ts'
import { selectRecords } from './query.ts'
import { unknownWords } from './queryWords.ts'
import type { StoredRecord } from './store.ts'
import { useServer, type Client } from '../testing/testServer.ts'

const server = useServer()
const [metal, food] = sampleCompanies.map(companyRef)
/** Served by nobody but the administrator. */
const unserved = companyRef(sampleCompanies.at(-1)!)
/**
 * Signed in once and shared by the tests, so what one test writes may stand in the lists that a
 * later one reads.
 */
let admin: Client
let safety: Client
let plant: Client
beforeAll(async () => {
  admin = await server.signIn('admin')
  safety = await server.signIn('safety')
  plant = await server.signIn('plant')
})

/**
 * The status isn't checked: a refusal carries no list, so the caller gets undefined and its
 * expectation fails.
 */
const listOf = async (client: Client, path: string, query: object = {}) =>
  ((await client.post(`tulan/${path}/query`, query)).data as { list: StoredRecord[] }).list

/**
 * For records that must be accepted; tests of refusals post directly and look at the status
 * themselves.
 */
async function create(client: Client, path: string, record: object): Promise<StoredRecord> {
  const { status, data } = await client.post(`tulan/${path}`, record)
  expect(status).toBe(200)
  return data as StoredRecord
}

test('a record is made, changed, found and deleted', async () => {
  const zone = await create(safety, 'zone', { name: 'Test Alanı', zoneType: 'AREA', companyRef: metal })
  // The server adds all of this: the id, the class, a number whose prefix is the type's first
  // three letters, and the user who is signed in as maker.
  expect(zone).toMatchObject({
    _id: expect.stringMatching(/^[0-9a-f]{24}$/),
    _class: 'com.halvestor.tulan.model.company.Zone',
    uniqueName: expect.stringMatching(/^ZON-\d{4}-\d{4}$/),
    createdByRef: { name: 'Emre Taşdelen' },
  })
  // Leaves out uniqueName and createdByRef, which the update must carry over from the stored
  // record.
  const changed = { _id: zone._id, name: 'Test Holü', companyRef: metal }
  expect((await safety.put('tulan/zone', changed)).data).toMatchObject({
    ...changed,
    uniqueName: zone.uniqueName,
    createdByRef: zone.createdByRef,
  })
  expect(await listOf(safety, 'zone', { ids: [zone._id] })).toHaveLength(1)
  expect((await safety.delete(`tulan/zone/${zone._id}`)).data).toEqual({ removed: true })
  expect((await safety.get(`tulan/zone/${zone._id}`)).status).toBe(404)
})

test('every other record has null for what it lacks, also after a save', async () => {
  // Neither zone has a zoneType, which the null filling must know from the sample zones. The
  // description is sent as null on purpose, to tell a stored null from one filled in.
  const names = ['One', 'Two'].map((name) => ({ name: `Null ${name}`, companyRef: metal, description: null }))
  const zones = await Promise.all(names.map((zone) => create(safety, 'zone', zone)))
  const ask = { method: 'POST', headers: { cookie: safety.cookie, 'Content-Type': 'application/json' } }
  const body = JSON.stringify({ ids: zones.map(({ _id }) => _id) })
  // Asked with plain fetch, so that the JSON is read just as the server wrote it.
  const answer = await fetch(`${server.get().url}/rest/tulan/zone/query`, { ...ask, body })
  const { list } = (await answer.json()) as { list: StoredRecord[] }
  // Index 0 is filled and index 1 is not: the first zone has null for its zoneType, the second has
  // no such field.
  expect(list.map(({ zoneType }) => zoneType)).toEqual([null, undefined])
  // What was sent is stored as it was.
  expect(list.map(({ description }) => description)).toEqual([null, null])
})

test('nobody sees or changes what belongs to another tenant', async () => {
  // Made by the plant's user, so it belongs to another tenant than the administrator's.
  const zone = await create(plant, 'zone', { name: 'Furnace' })
  const attempts = [
    admin.get(`tulan/zone/${zone._id}`),
    admin.put('tulan/zone', { ...zone, name: 'Mine' }),
    admin.put('tulan/zone/revision', zone),
    admin.delete(`tulan/zone/${zone._id}`),
    admin.get(`tulan/entity/any-entity/ZONE/${zone._id}`),
    admin.post(`tulan/entity/add-to-stemming/${zone._id}/ZONE`, [{ _id: 'x' }]),
    admin.get(`tulan/name-like/qr/${zone._id}`),
  ]
  // The answer is 404 and not 403, which would give away that the id exists. The 7 is the number
  // of attempts above and must grow with them.
  expect((await Promise.all(attempts)).map(({ status }) => status)).toEqual(Array(7).fill(404))
  // Neither by its id, nor by giving a record away, nor through another tenant's company.
  expect((await admin.post('tulan/zone', zone)).status).toBe(409)
  // The zone before carries the foreign ownerId too and still gets 409, so a taken id is noticed
  // first. Without an id, the ownerId alone causes the refusal.
  expect((await admin.post('tulan/zone', { name: 'Gift', ownerId: zone.ownerId })).status).toBe(403)
  // Another tenant's company is reported as not found, not as forbidden.
  const foreign = { name: 'Spy', companyRef: { _id: companyId('plant') } }
  expect((await admin.post('tulan/zone', foreign)).data).toMatchObject({ Def: 'COMPANY_NOT_FOUND' })

  // Equal in every field, so none of the attempts left a trace.
  expect((await plant.get(`tulan/zone/${zone._id}`)).data).toEqual(zone)
  const owners = (list: StoredRecord[]) => new Set(list.map(({ ownerId }) => ownerId))
  // Naming the other tenant in ownerIds doesn't widen the search: the list is empty.
  expect(owners(await listOf(admin, 'zone', { ownerIds: [zone.ownerId] }))).toEqual(new Set())
  expect(owners(await listOf(plant, 'employee'))).toEqual(new Set([zone.ownerId]))
  expect((await listOf(plant, 'user')).map(({ name }) => name)).toEqual(['Helen Brackwater'])
})

test('a professional works with the companies served, an administrator with all', async () => {
  // Reading about a company that isn't served gives an empty list, whereas writing to it below is
  // refused with 403.
  expect(await listOf(safety, 'department', { companyIds: [unserved._id] })).toEqual([])
  expect(await listOf(admin, 'department', { companyIds: [unserved._id] })).toHaveLength(2)
  expect((await safety.post('tulan/zone', { name: 'x', companyRef: unserved })).status).toBe(403)
  // ALL counts the companies that this professional doesn't serve as well, 4 of the 12. Both
  // numbers rest on the sample data.
  expect((await safety.get('tulan/stats/COMPANY/ALL')).data).toEqual({ count: 12 })
  expect((await safety.get('tulan/stats/COMPANY/AUTHORIZED')).data).toEqual({ count: 8 })
})

test('missing rights and unknown addresses are refused, never answered with nothing', async () => {
  const employee = await server.signIn('employee')
  // Promise.all keeps the order of the requests, so each status can be matched to its line.
  const statuses = async (...answers: Promise<{ status: number }>[]) =>
    (await Promise.all(answers)).map(({ status }) => status)
  expect(
    await statuses(
      employee.post('tulan/employee/query', {}),
      employee.post('tulan/zone', { name: 'x' }),
      employee.get('tulan/user'),
      employee.post('tulan/message/notification/query', { userId: 'somebody' }),
    ),
  ).toEqual([403, 403, 403, 403])
  // `zone/something` is read as `POST :id`, which has no entry, and `%23credentials` decodes to
  // `#credentials`, which is no record type.
  expect(
    await statuses(
      admin.post('tulan/nothing/query', {}),
      admin.post('tulan/zone/something', {}),
      admin.get('tulan/reference/nothing'),
      admin.get('tulan/stats/NOTHING/ALL'),
      admin.get('tulan/name-list/Nothing'),
      admin.post('tulan/%23credentials/query', {}),
      admin.get('nothing'),
    ),
  ).toEqual(Array(7).fill(404))
  // A client that hasn't signed in gets 401, before rights come into question.
  expect(await statuses(server.newClient().post('tulan/zone/query', {}))).toEqual([401])
})

test('what somebody else made is deleted with approval only', async () => {
  const employee = await server.signIn('employee')
  const finding = await create(employee, 'non-conformity', { name: 'Islak zemin', companyRef: metal })
  const doctor = await server.signIn('doctor')
  const others = await create(admin, 'preventive', { name: 'Kaymaz bant', companyRef: metal })
  // A deletion that needs approval removes nothing and names those who may approve it.
  expect((await doctor.delete(`tulan/preventive/${others._id}`)).data).toMatchObject({
    removed: false,
    resolution: 'ApprovalNeeded',
    approversWithOr: [{ type: 'MANAGING_USER', name: 'Selin Karaçınar' }, { name: 'Zeynep Aksoy' }],
  })
  // Changing the same record offers no such way out and is simply refused.
  expect((await doctor.put('tulan/preventive', { ...others, name: 'x' })).status).toBe(403)
  // Having made the finding doesn't help this employee: the answer is Forbidden, and toEqual makes
  // sure that no approvers come with it.
  expect((await employee.delete(`tulan/non-conformity/${finding._id}`)).data).toEqual({
    removed: false,
    resolution: 'Forbidden',
  })
})

test('a revision takes the place of the record until it is rolled back', async () => {
  const first = await create(admin, 'checklist-spec', { name: 'Forklift kontrolü' })
  // The revision is a record of its own that points back to the first, which is archived in its
  // place.
  const second = (await admin.put('tulan/checklist-spec/revision', { ...first, name: 'Forklift' }))
    .data as StoredRecord
  expect(second).toMatchObject({ revisionNumber: 2, originalEntityId: first._id, archived: false })
  expect((await admin.get(`tulan/checklist-spec/${first._id}`)).data).toMatchObject({
    archived: true,
    archivementInfo: { reason: 'revision' },
  })
  // withOriginalId finds the original along with its revisions, and includeArchiveds is needed
  // because one of the two is archived at any time here.
  const all = { withOriginalId: first._id, includeArchiveds: true }
  expect(await listOf(admin, 'checklist-spec', all)).toHaveLength(2)
  // Only the _id of the body is used. The original returns from the archive under its old id.
  expect((await admin.put('tulan/checklist-spec/revision/rollback', first)).data).toMatchObject({
    _id: first._id,
    archived: false,
  })
  // Archived records are still included, so a count of 1 means that the revision is gone, not
  // archived.
  expect(await listOf(admin, 'checklist-spec', all)).toHaveLength(1)
})

test('a list of changes happens as a whole or not at all', async () => {
  const zone = await create(admin, 'zone', { name: 'Eski', companyRef: food })
  // The valid change stands first, so that the failure of the second would leave it behind if the
  // list weren't undone as a whole.
  const { status } = await admin.put('tulan/zone', [{ ...zone, name: 'Yeni' }, { _id: 'unknown' }])
  expect(status).toBe(404)
  expect((await admin.get(`tulan/zone/${zone._id}`)).data).toEqual(zone)
})

test('a write that a device sends twice makes one record', async () => {
  // The device chooses the id itself, which is how the server can recognize the second sending.
  const zone = { _id: 'a'.repeat(24), name: 'Çevrimdışı', companyRef: metal }
  await create(safety, 'zone', zone)
  await create(safety, 'zone', { ...zone, name: 'Çevrimdışı 2' })
  // toMatchObject also compares the length of a list, so this demands exactly one record, with the
  // later name.
  expect(await listOf(safety, 'zone', { ids: [zone._id] })).toMatchObject([{ name: 'Çevrimdışı 2' }])
})

test('lists are searched by what only the server knows', async () => {
  const year = 365 * 86_400_000
  // A type without samples.
  const records = [
    { name: 'a', state: 'Open', date: 1 * year, companyRef: metal, locationRef: { _id: 'l1' } },
    { name: 'b', state: 'Closed', date: 2 * year, companyRef: metal, stemmingEntityRefs: [{ _id: 's1' }] },
    { name: 'ç', state: 'Open', date: 3 * year, companyRef: food, category: 'NEAR' },
    { name: 'd', state: 'Open', date: 3 * year, companyRef: unserved, archived: true },
  ]
  // Made one after another, as the expected names rely on this order wherever a query doesn't
  // sort.
  for (const record of records) await create(admin, 'initiative', record)
  // Every initiative that the administrator sees comes in, so one made by another test would
  // change the expected names.
  const all = await listOf(admin, 'initiative', { includeArchiveds: true })
  // Calls selectRecords directly, without the server's check of words: `something` therefore
  // reaches the filter and finds nothing instead of being refused.
  const found = (query: object) =>
    selectRecords(all, { ...query })
      .map(({ name }) => name)
      .join('')
  // Names are joined in the order found. With dates at 1, 2 and 3 years, the range from 1.5 to 2.5
  // leaves b; the location 'undefined' finds records without one, b and ç; page 2 of size 2 holds
  // only the third, ç. The archived d shows up only when asked for.
  const cases: [query: object, names: string][] = [
    [{ companyIds: [], zoneIds: [], pageSize: -1, notPaged: true, comparisonNeeded: false }, 'abç'],
    [{ companyIds: [metal!._id] }, 'ab'],
    [{ dateFrom: 1.5 * year, dateTo: 2.5 * year }, 'b'],
    [{ stateIn: ['Open'] }, 'aç'],
    [{ states: ['Closed'] }, 'b'],
    [{ excludedStates: ['Closed'] }, 'aç'],
    [{ categoriesNotIn: ['NEAR'] }, 'ab'],
    [{ stemmingEntityRefIds: ['s1'] }, 'b'],
    [{ locationIds: ['undefined'] }, 'bç'],
    [{ onlyArchiveds: true }, 'd'],
    [{ includeArchiveds: true }, 'abçd'],
    [{ sort: { field: 'name', inverse: true } }, 'çba'],
    [{ sort: { field: 'date' }, pageSize: 2, currentPage: 2 }, 'ç'],
    [{ something: 'else' }, ''],
  ]
  // The query stands on both sides so that a failure shows which case it was.
  for (const [query, names] of cases) expect([query, found(query)]).toEqual([query, names])

  // The entityQuery alone would leave b and ç; the companyQuery then keeps only the food company's
  // ç, and the report counts that 1.
  const answer = await admin.post('tulan/initiative/query/report-with-companyquery', {
    entityQuery: { locationIds: ['undefined'] },
    companyQuery: { ids: [food!._id] },
  })
  expect(answer.data).toMatchObject({ list: [{ name: 'ç' }], report: { statValues: [{ value: 1 }] } })
  expect((await admin.post('tulan/initiative/count', { companyIds: [metal!._id] })).data).toEqual({
    count: 2,
  })
})

test('a word that the records don’t know is refused, wherever it stands, also without a value', async () => {
  const company = metal!._id
  // A case without `refused` must be accepted. A null value is still refused, since only undefined
  // counts as not asked, and words in companyQuery are checked against the company type.
  const cases: [path: string, query: object, refused?: string[]][] = [
    ['zone/query', { companyIds: [company] }],
    ['zone/query', { companyId: company }, ['companyId', 'zone']],
    ['zone/query', { companyId: null }, ['companyId', 'zone']],
    ['examination/query', { employeeIds: [] }],
    ['zone/query/report', { entityQuery: { companyId: company } }, ['companyId', 'zone']],
    ['zone/query/with-companyquery', { companyQuery: { zoneId: 'z' } }, ['zoneId', 'company']],
  ]
  for (const [path, query, refused] of cases) {
    const { status, data } = await admin.post(`tulan/${path}`, query)
    const { Def, DefParams } = data as { Def?: string; DefParams?: string[] }
    expect([path, query, status, Def, DefParams]).toEqual(
      refused ? [path, query, 400, 'UNKNOWN_QUERY_WORD', refused] : [path, query, 200, undefined, undefined],
    )
  }

  // Emptied in place, because the server adds to this same array; refused words are noted in it
  // too, so the cases above have left entries.
  unknownWords.length = 0
  // Examinations know employeeIds, so for zones the word is noted but not refused.
  await admin.post('tulan/zone/count', { employeeIds: [] })
  expect(unknownWords).toEqual(['No query of "zone" knows the word "employeeIds"'])
})
