/*
 * Drives `entityService` against a test server that keeps the requests it gets in `seen` and
 * replies with what `answer` returns. Tables check which request a call sends, how an answer is
 * unwrapped, and whether a failure becomes a fallback value or a rejection. Single tests cover the
 * scan message, the saved event and the remembered query. The offline group makes `isOffline`
 * answer true, to reach what the service does without a connection.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { offline } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { sharedConstants } from '@/core/sharedConstants'
import { events } from '@/ui/events'
import { toasts } from '@/ui/messages/myalert'
import { entityService } from './entityService'

const id = '65a1b2c3d4e5f60718293a4b'
const record = { _id: id, name: 'Fall from a ladder' }
const reference = { _id: 'r1', type: 'NCR', name: 'Open edge' }
const target = { _id: id, type: '.Incident' }
const entityQuery = { companyIds: ['c1'] }
/**
 * With `report` alone, `query` sends just the `entityQuery` half; `companyQuery: true` sends both
 * halves and goes to another path.
 */
const both = { entityQuery, companyQuery: { ownerIds: ['o1'] } }
const scanReport = 'pharma/literature-scan-report'

let server: ReturnType<typeof testServer>
// A new server for each test keeps `seen` to that test's own requests, which the exact comparisons
// below rely on.
beforeEach(() => {
  clearCache()
  sharedConstants.setConstants('tr', 'tr-TR')
  server = testServer()
})
// Undoes the spy of `goOffline`; otherwise the tests after it would still run as if offline.
afterEach(() => vi.restoreAllMocks())

/**
 * A request without a query would end in a space, which `trimEnd` takes off, so that the rows can
 * be written plainly.
 */
const sent = () => server.seen.map(({ method, path, query }) => [method, path, query].join(' ').trimEnd())
/**
 * Changes just what the app believes about the connection; the test server still answers.
 */
const goOffline = () => vi.spyOn(offline, 'isOffline').mockReturnValue(true)

// The first column is both the test's name and the expected request. Several rows guard the
// encoding: "../user" must stay one path segment, "..%2Fuser", or it would lead to another
// address. A scanned link is cut down to the code after "#/qr/", while a bare code such as "/A?1"
// is sent whole, encoded.
it.each<[string, () => Promise<unknown>, unknown?]>([
  ['POST tulan/incident/query', () => entityService.query('incident', entityQuery), entityQuery],
  ['POST tulan/incident/query', () => entityService.queryList('incident'), {}],
  [
    'POST tulan/incident/query/report',
    () => entityService.query('incident', both, { report: true }),
    entityQuery,
  ],
  [
    'POST tulan/incident/query/report-with-companyquery',
    () => entityService.query('incident', both, { report: true, companyQuery: true }),
    both,
  ],
  [
    'POST tulan/incident/query/with-companyquery',
    () => entityService.query('incident', both, { companyQuery: true }),
    both,
  ],
  [
    'POST tulan/incident/count/report',
    () => entityService.countByQuery('incident', entityQuery, { report: true }),
    entityQuery,
  ],
  ['POST tulan/drill/query/due', () => entityService.customQuery('drill', 'query/due', both), both],
  [`GET tulan/${scanReport}/${id}`, () => entityService.findById(scanReport, id)],
  ['GET tulan/incident/..%2Fuser', () => entityService.queryById('incident', '../user')],
  [
    `GET tulan/entity/any-entity/.Incident/${id}`,
    () => entityService.findAnyEntityByEntityRef({ _id: id, _class: '.Incident' }),
  ],
  ['GET tulan/name-like/qr/ABC123', () => entityService.queryWithQr('https://x.example/#/qr/ABC123')],
  ['GET tulan/name-like/qr/%2FA%3F1', () => entityService.queryWithQr('/A?1')],
  ['PUT tulan/incident/revision', () => entityService.createRevision('incident', record), record],
  ['PUT tulan/incident/revision/rollback', () => entityService.rollbackRevision('incident', record), record],
  ['PUT tulan/incident', () => entityService.update('incident', [{ name: 'New' }]), [{ name: 'New' }]],
  [`DELETE tulan/incident/${id}`, () => entityService.deleteById('incident', id)],
  [
    `DELETE tulan/incident/${id} byPassApproval=true`,
    () => entityService.deleteById('incident', id, { bypassApproval: true }),
  ],
  [
    `POST tulan/entity/add-to-stemming/${id}/.Incident`,
    () => entityService.addStemmingEntity(reference, target),
    [reference],
  ],
  [
    'GET tulan/inspection/generate-identifier/with-dummy/A%2FB',
    () => entityService.generateIdentifier('inspection', 'A/B'),
  ],
  [
    'POST tulan/inspection/generate-identifier/with-entity',
    () => entityService.generateIdentifier('inspection', record),
    record,
  ],
])('sends %s', async (request, call, body) => {
  // Comparing the whole list also proves that the call sends one request and no more.
  await call()
  expect(sent()).toEqual([request])
  // Rows without a third column expect `undefined`, so these requests must carry no body.
  expect(server.seen[0]!.body).toEqual(body)
})

// The list may come bare or under `list`, and keeps the server's order: "b" stays before "a". A
// missing or null list becomes an empty one, so callers can always iterate.
it.each([
  [{ list: ['b', 'a'], report: 1 }, ['b', 'a']],
  [
    ['b', 'a'],
    ['b', 'a'],
  ],
  [{ list: null }, []],
  [undefined, []],
])('lists the answer %j as %j', async (body, list) => {
  server.answer = () => ({ body })
  expect(await entityService.queryList('incident')).toEqual(list)
})

it.each<[string, (() => Promise<unknown>)[], unknown]>([
  ['an empty list', [() => entityService.getImplementingClasses('Taggable')], []],
  ['nothing', [() => entityService.findById('incident', id)], null],
  [
    'false',
    [() => entityService.deleteById('incident', id), () => entityService.queryPhotoExistsForEntity(id)],
    false,
  ],
  ['an id of its own', [() => entityService.getNewId()], expect.stringMatching(/^[0-9a-f]{24}$/)],
])('gives %s when the request fails', async (_, calls, expected) => {
  // The failure's body has the same fields as a good answer, so a call that read it despite status
  // 500 would return "failure" or true and be caught here.
  server.answer = () => ({ status: 500, body: { _id: 'failure', list: ['failure'], exists: true } })
  for (const call of calls) expect(await call()).toEqual(expected)
})

// Unlike the calls above, these have no fallback value, so the caller learns of the failure.
// `_ignorable` marks the rejection as one that may go unhandled.
it.each<[string, () => Promise<unknown>]>([
  ['query', () => entityService.query('incident')],
  ['queryList', () => entityService.queryList('incident')],
  ['getEmployeeOccupationalDisease', () => entityService.getEmployeeOccupationalDisease(id)],
  ['queryById', () => entityService.queryById('incident', id)],
  ['create', () => entityService.create('incident', record)],
  ['update', () => entityService.update('incident', record)],
  ['countByQuery', () => entityService.countByQuery('incident', {})],
  ['customGetRequest', () => entityService.customGetRequest('incident', 'open')],
  // The failure's body must not become the name of a record.
  ['generateIdentifier', () => entityService.generateIdentifier('incident', record)],
])('%s rejects when the request fails, and nobody has to catch it', async (_, call) => {
  server.answer = () => ({ status: 500, body: 'Out of order' })
  await expect(call()).rejects.toMatchObject({ _ignorable: true, status: 500 })
})

// The empty `seen` shows that the check comes before any request, so an incomplete argument never
// becomes part of an address.
it.each<[string, () => Promise<unknown>]>([
  ['a record without id', () => entityService.update('incident', { name: 'New' })],
  ['a revision of nothing', () => entityService.createRevision('incident', undefined)],
  ['no record', () => entityService.create('incident', undefined)],
  ['no id to read', () => entityService.findById('incident', undefined)],
  ['no id to delete', () => entityService.deleteById('incident', '')],
  ['no code', () => entityService.queryWithQr('')],
  ['a record without type', () => entityService.retrieveRelatedRecords({ _id: id })],
])('refuses %s without a request', async (_, call) => {
  await expect(call()).rejects.toMatchObject({ _ignorable: true })
  expect(server.seen).toEqual([])
})

it('says so when nothing bears a scanned code, until the next one is scanned', async () => {
  // `toasts` is shared by the whole module, so the test counts from what is there already. The
  // miss adds one message, and the next successful scan takes it away again.
  const before = toasts.length
  server.answer = () => ({ body: null })
  await expect(entityService.queryWithQr('ABC123')).rejects.toMatchObject({ _ignorable: true })
  expect(toasts).toHaveLength(before + 1)
  server.answer = () => ({ body: reference })
  await entityService.queryWithQr('ABC124')
  expect(toasts).toHaveLength(before)
})

it('tells of a new record before the caller goes on', async () => {
  const order: string[] = []
  const stop = events.on('SavingStatusSaved', () => order.push('event'))
  // The server adds `uniqueName`, so the result must be its answer and not the object that was
  // passed in.
  server.answer = () => ({ body: { ...record, uniqueName: 'INC-1' } })
  const saved = await entityService.create('incident', { name: record.name })
  order.push('caller')
  stop()
  expect(saved).toEqual({ ...record, uniqueName: 'INC-1' })
  expect(order).toEqual(['event', 'caller'])
})

// `toBe` asks for the very object that the caller passed, though with `report` just half of it is
// sent. The first check comes before the `await`: the query is remembered at the call, not when
// the answer arrives.
it('remembers the last list query of an address, and no other body', async () => {
  const last = () => entityService.getLastQueryForAddress('drill')
  const asked = entityService.query('drill', both, { report: true })
  expect(last()).toBe(both)
  await asked
  await entityService.customQuery('drill', 'next-date', 1_767_225_600_000)
  await entityService.customPostRequest('drill', 'detail', { _id: id })
  await entityService.countByQuery('drill', {})
  expect(last()).toBe(both)
})

describe('offline', () => {
  const notCached = { status: 404, body: { error: 'OFFLINE_NOT_CACHED' } }

  // Online, the same 404 gives null from `findById`, as other failures do. Offline it must reject,
  // or a record that the device lacks would look like one that doesn't exist.
  it('rejects the read of a record that the device lacks, and only then', async () => {
    server.answer = () => notCached
    expect(await entityService.findById('incident', id)).toBeNull()
    goOffline()
    // The methods are called detached from the service here, so they can't depend on `this`.
    for (const read of [entityService.findById, entityService.queryById])
      await expect(read('incident', id)).rejects.toMatchObject({ offlineNotCached: true })
    await expect(entityService.countByQuery('incident', {})).rejects.toMatchObject({ offlineNotCached: true })
  })

  // The number after "TEMP-INS-" runs from 1000 to 9999. The empty `seen` shows that neither call
  // tries the server first.
  it('makes ids and identifiers itself', async () => {
    goOffline()
    expect(await entityService.getNewId()).toMatch(/^[0-9a-f]{24}$/)
    expect(await entityService.generateIdentifier('inspection', record)).toMatch(/^TEMP-INS-[1-9]\d{3}$/)
    expect(server.seen).toEqual([])
  })

  it('makes an identifier when the request for one finds the line dead', async () => {
    // The app is still online when the request leaves and goes offline while it is answered. A
    // look at the connection before sending isn't enough, then; it has to be repeated after the
    // failure. Online, a failed request rejects instead, as the table above shows.
    server.answer = () => (goOffline(), null)
    expect(await entityService.generateIdentifier('inspection', record)).toMatch(/^TEMP-INS-/)
  })
})

// `_class` serves as the type where there is no `type`. An empty `uniqueName` and the `ownerId`
// are left out of the reference.
it.each([
  [{ _id: '1', name: 'A', _class: '.Zone', uniqueName: '', ownerId: 'o' }, { type: '.Zone' }],
  [
    { _id: '1', name: 'A', type: 'COMPANY', uniqueName: 'C-1' },
    { type: 'COMPANY', uniqueName: 'C-1' },
  ],
])('refers to %j', (given, expected) => {
  expect(entityService.createReference(given)).toEqual({ _id: '1', name: 'A', ...expected })
  // A type given by the caller wins over the record's own: "NCR" replaces ".Zone" and "COMPANY".
  expect(entityService.createReference(given, 'NCR', 'p')).toMatchObject({ type: 'NCR', parentId: 'p' })
})
