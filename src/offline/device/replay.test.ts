/*
 * Runs the replay of queued writes against a fake server and compares what the server got with
 * what still waits. A test usually shows the device a record, queues writes, calls `serve` to set
 * how requests are answered, and then calls `replay`. The object that `serve` returns is live
 * state: tests change its user or records after the call, and the request handler reads them at
 * the next request. Records are named by one letter, which turns up again in the server's log of
 * names and, as the first letter of the entity id, in `left`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type SeenRequest, testServer } from '@/core/http/testServer'
import { changedFrom } from '@/core/records/changedFrom'
import { clock } from '@/ui/clock'
import { getCachedQueryResponse, keepAnswer } from './answers'
import { databaseStore } from './answerStores'
import type { OfflineRequestRecord } from './database'
import { discardWrites } from './discard'
import { enqueueOfflineRequest } from './enqueue'
import { leftToSend } from './leftToSend'
import { actsOnWaiting, getQueuedRequests, mayHaveArrived, mustWait, sendAgain } from './queue'
import { processQueue } from './replay'
import type { DeviceRequest, Fields } from './requests'
import { id, queue, tulan, useDevice } from './testDevice'

useDevice()
// Some tests fake `Date`, others spy on `clock.wait`, `Date.now` or `indexedDB.open`; left in
// place, these would reach into the tests that follow.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * `null` means that no answer comes at all, as without a connection. That differs from
 * `undefined`, with which a callback leaves the request to the server's usual behaviour.
 */
type Answer = { status?: number; body?: unknown } | null
/**
 * The id comes from the first argument and `fields` is spread last, so `zone('a', { name: 'good'
 * })` is still record a, only under another name.
 */
const zone = (name: string, fields = {}): Fields & { _id: string } => ({ _id: id(name), name, ...fields })

/** A server that takes every write, unless `answer` says otherwise. */
function serve(answer: (request: SeenRequest, name?: string) => Answer | undefined = () => undefined) {
  const server = {
    user: 'ayse' as string | undefined,
    writes: [] as unknown[],
    zones: [] as ReturnType<typeof zone>[],
  }
  testServer((request) => {
    const { method, path, body } = request
    const name = (body as { name?: string } | undefined)?.name
    // Logged before the answer is chosen, so refused and unanswered writes count too. A DELETE has
    // no body and is logged by its path; a list body has no name of its own and isn't logged.
    if (name || method === 'DELETE') server.writes.push(name ?? path)
    const own = answer(request, name)
    if (own !== undefined) return own
    // Both session questions follow `server.user`: once a test clears it, the first says false and
    // the other gives 401.
    if (path.endsWith('is-logged-in')) return { body: { value: !!server.user } }
    if (path.endsWith('self')) return server.user ? { body: { _id: server.user } } : { status: 401 }
    if (method === 'GET') {
      const body = server.zones.find(({ _id }) => path.endsWith(_id))
      return body ? { body } : { status: 404 }
    }
    // This has to come before the storing below, or the body of a query would be echoed as if it
    // were a record.
    if (path.endsWith('query')) return { body: { list: [] } }
    const sent = [body].flat() as typeof server.zones
    // Replaces the records whole by id and puts them at the end, for POST and PUT alike. A field
    // that a write leaves out is therefore gone, which is how the tests notice a lost change.
    // Other paths only echo the body.
    if (path === 'tulan/zone')
      server.zones = [...server.zones.filter(({ _id }) => sent.every((one) => one._id !== _id)), ...sent]
    return { body }
  })
  return server
}

const asked = (request: DeviceRequest, data: unknown) => ({ request, data, askedAt: Date.now() })

/** The record as the device has shown it. */
const show = (record: Fields) =>
  keepAnswer([databaseStore], asked({ method: 'GET', url: `${tulan}/zone/${record._id}` }, record), 'ayse')

/**
 * Boils a run down to one line: the last word of each message type, and for the end
 * successes+failures/total. `START SUCCESS FAILED 1+1/3` is a run that ended with the third write
 * untouched.
 */
async function replay(): Promise<string> {
  const told: string[] = []
  await processQueue((message) =>
    told.push(
      message.type === 'TULAN_SYNC_COMPLETE'
        ? `${message.successCount}+${message.failCount}/${message.totalCount}`
        : message.type.split('_').at(-1)!,
    ),
  )
  return told.join(' ')
}

/**
 * Gives the first letter of the entity id and, for a write that was set aside, the reason: `b
 * refused` needs the user, a bare `b` goes out in a later run.
 */
const left = async () =>
  (await getQueuedRequests()).map(({ entityId, problem }) => [entityId[0], problem?.reason].join(' ').trim())

async function queueThree(): Promise<void> {
  for (const name of 'abc') await queue('POST', 'zone', zone(name))
}

// A refusal in a live session concerns only b, which is set aside while c goes on. When the
// session is gone the run pauses, and with 503 or no answer it ends; then b stays without a
// problem and c isn't tried, though b counts as failed.
test.each([
  [409, true, 'START SUCCESS FAILED SUCCESS 2+1/3', ['b refused']],
  [500, true, 'START SUCCESS FAILED SUCCESS 2+1/3', ['b refused']],
  [403, true, 'START SUCCESS FAILED SUCCESS 2+1/3', ['b refused']],
  [403, false, 'START SUCCESS FAILED PAUSED 1+1/3', ['b', 'c']],
  [401, false, 'START SUCCESS FAILED PAUSED 1+1/3', ['b', 'c']],
  [503, true, 'START SUCCESS FAILED 1+1/3', ['b', 'c']],
  [0, true, 'START SUCCESS FAILED 1+1/3', ['b', 'c']],
])('the second of three writes gets %i, session alive: %s', async (status, isAlive, messages, kept) => {
  await queueThree()
  const server = serve((_request, name) => {
    if (name !== 'b') return undefined
    // The session ends only as b arrives, so a has still gone through and the refusal of b is what
    // the run has to explain.
    if (!isAlive) server.user = undefined
    return status ? { status } : null
  })
  expect(await replay()).toBe(messages)
  expect(await left()).toEqual(kept)
})

test('a run that ends because nobody answers has not sent everything', async () => {
  await queueThree()
  // Only the question of who is signed in goes unanswered, and only after the first write. Had b
  // been sent, it would have been taken; so a run doesn't send while it can't tell whose session
  // it is.
  const server = serve(({ path }) => (server.writes.length && path.endsWith('self') ? null : undefined))
  expect([await replay(), await left()]).toEqual(['START SUCCESS FAILED 1+1/3', ['b', 'c']])
})

test.each([
  [undefined, 'PAUSED'],
  ['burak', ''],
])('nothing is sent in the session of %s', async (user, messages) => {
  await queueThree()
  // `Object.assign` changes the very object that the handler reads; a spread copy would leave ayse
  // signed in.
  const server = Object.assign(serve(), { user })
  expect([await replay(), server.writes]).toEqual([messages, []])
})

test('a run ends when somebody else signs in, and passes over the writes of others', async () => {
  await queue('POST', 'zone', zone('d'), { account: 'burak' })
  await queueThree()
  // The user changes while a is being answered, and `void` makes the callback return `undefined`,
  // so a is still stored. The run then ends rather than going on with d, although that one belongs
  // to burak.
  const server = serve((_request, name) => void (name && (server.user = 'burak')))
  await replay()
  expect([server.writes, await left()]).toEqual([['a'], ['d', 'b', 'c']])
})

test('two runs at once send each write once', async () => {
  await queueThree()
  const server = serve()
  await Promise.all([replay(), replay()])
  expect(server.writes).toEqual(['a', 'b', 'c'])
})

const shown = zone('a', { floor: 1, tags: ['x'], manager: 'Ali', companyRef: { _id: 'c1' } })

// A write is compared with the state before it, and only the differences are laid over the
// server's record. In the second row `companyRef` equals the earlier state, so the old value isn't
// brought back. `toEqual` takes an undefined property for a missing one, hence `manager:
// undefined` for a cleared field. For tags, y was added to x, and the server's z and x become z,
// x, y.
test.each([
  ['what a colleague changed stays', { floor: 2 }, { manager: 'Eda' }, { floor: 2, manager: 'Eda' }],
  [
    'what the server keeps elsewhere is no edit',
    { zoneRefs: ['z1'] },
    { companyRef: null, companyRefs: ['c1'] },
    { zoneRefs: ['z1'], companyRef: undefined, companyRefs: ['c1'] },
  ],
  ['a cleared field is cleared', { manager: undefined }, { floor: 3 }, { floor: 3, manager: undefined }],
  ['lists are joined', { tags: ['x', 'y'] }, { tags: ['z', 'x'] }, { tags: ['z', 'x', 'y'] }],
  ['of the same field the own value counts', { floor: 2 }, { floor: 3 }, { floor: 2 }],
])('a change made offline is laid over the newest record: %s', async (_what, own, others, expected) => {
  // Shown before the write is queued, because the queue looks up the state before the change at
  // that moment.
  await show(shown)
  await queue('PUT', 'zone', { ...shown, ...own })
  const server = serve()
  server.zones = [{ ...shown, ...others }]
  await replay()
  expect([server.zones, await left()]).toEqual([[{ ...shown, ...expected }], []])
})

// The page still has manager Ali, while the device has already kept Eda. Measured against the
// page's own state only `floor` was edited; measured against the device's, Ali would look like an
// edit and overwrite Eda.
test('a page that is still open undoes nothing that only the device has learnt of', async () => {
  await show({ ...shown, manager: 'Eda' })
  await changedFrom(shown, () => queue('PUT', 'zone', { ...shown, floor: 2 }))
  const server = serve()
  server.zones = [{ ...shown, manager: 'Eda' }]
  await replay()
  expect(server.zones).toEqual([{ ...shown, floor: 2, manager: 'Eda' }])
})

// The write may have arrived earlier, so the server's record is looked at first. With floor 1
// before and 2 in the write, a 2 on the server means stored, a 1 means that it has to be sent, and
// a 3 can't be told apart from a newer edit, so the user decides.
test.each([
  ['POST', 'new, and changed by others since', {}, { name: 'other', state: 'Approved' }, 0, []],
  ['PUT', 'as it was sent', { floor: 2 }, { floor: 2, manager: 'Eda' }, 0, []],
  ['PUT', 'without the change', { floor: 2 }, { manager: 'Eda' }, 1, []],
  ['PUT', 'with a third value, older or newer', { floor: 2 }, { floor: 3 }, 0, ['a conflict']],
])('a %s without an answer, whose record is there %s', async (method, _what, own, others, times, kept) => {
  // The pause before the server is asked would otherwise really be waited for.
  vi.spyOn(clock, 'wait').mockResolvedValue()
  if (method === 'PUT') await show(shown)
  await queue(method, 'zone', { ...shown, ...own }, { mayBeStored: true })
  const server = serve()
  server.zones = [{ ...shown, ...others }]
  await replay()
  expect([server.writes.length, await left()]).toEqual([times, kept])
})

// Without an earlier state nobody can tell which fields were edited, so the first run sends
// nothing. Once the user agrees, the write's own fields win, and `manager`, which it lacks, isn't
// taken for cleared.
test('a change of a record that the device never had is sent once the user has agreed', async () => {
  await queue('PUT', 'zone', zone('a', { floor: 2 }))
  const server = serve()
  server.zones = [zone('a', { floor: 1, manager: 'Eda' })]
  await replay()
  expect([server.writes, await left()]).toEqual([[], ['a conflict']])
  for (const write of await getQueuedRequests()) await sendAgain(write.id)
  await replay()
  expect([server.zones, await left()]).toEqual([[zone('a', { floor: 2, manager: 'Eda' })], []])
})

// The write is for a, which is now archived, and b is its second revision. After the user's
// consent only `floor` goes into b; its name, manager and revision number stay, since the write
// hadn't changed those fields.
test('a change of a revision that was replaced waits for the user, and goes into the latest one', async () => {
  const first = zone('a', { revisionNumber: 1, floor: 1 })
  await show(first)
  await queue('PUT', 'zone', { ...first, floor: 2 })
  const archived = { ...first, archived: true }
  const second = zone('b', { originalEntityId: id('a'), revisionNumber: 2, floor: 1, manager: 'Eda' })
  const server = serve(({ path }) => (path.endsWith('query') ? { body: { list: server.zones } } : undefined))
  server.zones = [archived, second]
  await replay()
  expect([server.writes, await left()]).toEqual([[], ['a conflict']])
  for (const write of await getQueuedRequests()) await sendAgain(write.id)
  await replay()
  expect([server.zones, await left()]).toEqual([[archived, { ...second, floor: 2 }], []])
})

// Sending a once more would replace the stored record and lose its `Approved`, so the list is cut
// down to b.
test('of new records in one write those that are stored are not sent again', async () => {
  vi.spyOn(clock, 'wait').mockResolvedValue()
  await queue('POST', 'zone', [zone('a'), zone('b')], { mayBeStored: true })
  const server = serve()
  server.zones = [zone('a', { state: 'Approved' })]
  await replay()
  expect([server.zones, await left()]).toEqual([[zone('a', { state: 'Approved' }), zone('b')], []])
})

// An error in answer to the question leaves open whether the write arrived, so it stays queued
// without a problem. A 403 won't change by waiting, so there the write is sent.
test.each([
  [503, 'POST', 'zone', zone('a'), []],
  [500, 'POST', 'zone', zone('a'), []],
  [500, 'PUT', 'zone', { ...shown, floor: 2 }, []],
  [500, 'POST', 'resource/managed-resource', zone('a'), []],
  // Who may only report near misses is refused the question, and the report has to arrive.
  [403, 'POST', 'zone', zone('a'), ['a']],
])('a server that answers %i when it is asked for a %s %s', async (status, method, path, data, sent) => {
  vi.spyOn(clock, 'wait').mockResolvedValue()
  if (method === 'PUT') await show(shown)
  await queue(method, path, data, { mayBeStored: true })
  // Zones are asked for by id, but a managed resource is looked up with a query.
  const isQuestion = ({ path, method }: SeenRequest) =>
    path.endsWith('managed-resource/query') || (method === 'GET' && path.endsWith(id('a')))
  const failing = serve((request) => (isQuestion(request) ? { status } : undefined))
  await replay()
  expect([failing.writes, await left()]).toEqual([sent, sent.length ? [] : ['a']])

  // Now the question is answered with the record, changed by somebody else meanwhile. That proves
  // the arrival, and the write leaves the queue unsent.
  const stored = { ...data, manager: 'Eda' }
  const server = serve((request) =>
    isQuestion(request) ? { body: path.startsWith('resource') ? { list: [stored] } : stored } : undefined,
  )
  await replay()
  expect([server.writes, await left()]).toEqual([[], []])
})

test('a record that the server fails to give keeps back all for a minute, and then only what is about it', async () => {
  await show(shown)
  await queue('PUT', 'zone', { ...shown, floor: 2 })
  await queue('POST', 'machinery', zone('b', { zoneRef: { _id: id('a') } }))
  await queue('POST', 'zone', zone('c'))
  serve(({ method, path }) => (method === 'GET' && path.endsWith(id('a')) ? { status: 500 } : undefined))
  expect([await replay(), await left()]).toEqual(['START FAILED 0+1/3', ['a', 'b', 'c']])
  // Stops the time 61 seconds ahead, just past the minute. Now c is sent, while b still waits
  // because it refers to a; b counts neither as sent nor as failed, hence 1+1/3.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000)
  expect([await replay(), await left()]).toEqual(['START FAILED SUCCESS 1+1/3', ['a', 'b']])
})

test('a server that is still storing a write is given time before it is asked', async () => {
  let stored = false
  // The record appears only once the pause has been taken. A run that asked straight away would
  // get 404 and send a second time.
  vi.spyOn(clock, 'wait').mockImplementation(async () => void (stored = true))
  await queue('POST', 'zone', zone('a'), { mayBeStored: true })
  const server = serve(({ path }) => (stored && path.endsWith(id('a')) ? { body: zone('a') } : undefined))
  await replay()
  expect([server.writes, await left()]).toEqual([[], []])
})

// Setting the first write aside hands its own earlier state, with floor 1, to the second. So floor
// 2 counts as a change of the second write too and reaches the server along with the new name.
test('a refused state is dropped once a newer one is stored, which brings its changes along', async () => {
  await show(shown)
  await queue('PUT', 'zone', { ...shown, name: 'bad', floor: 2 })
  await queue('PUT', 'zone', { ...shown, name: 'good', floor: 2 })
  const server = serve((_request, name) => (name === 'bad' ? { status: 400 } : undefined))
  server.zones = [{ ...shown, manager: 'Eda' }]
  await replay()
  expect([server.zones, await left()]).toEqual([[{ ...shown, name: 'good', floor: 2, manager: 'Eda' }], []])
})

test('a refused state stays, with a warning, when the newer one was made without it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  serve((_request, name) => (name === 'bad' ? { status: 400 } : undefined)).zones = [shown]
  await show(shown)
  for (const name of ['bad', 'good']) {
    await queue('PUT', 'zone', { ...shown, name })
    await replay()
    // The faked date stands still otherwise. A newer write counts as made on top of a refused one
    // if its timestamp isn't later than the setting aside; without this second both would be equal
    // and the refused state would be dropped.
    vi.advanceTimersByTime(1000)
  }
  expect(await getQueuedRequests()).toMatchObject([{ data: { name: 'bad' }, isOvertaken: true }])
})

// Running a command twice may do harm, so after a lost answer the second run doesn't repeat it;
// only the user can. A server that says it hasn't finished starting is the exception, and there
// the second run sends it.
test.each<[Answer, number, string[]]>([
  [null, 1, ['a unanswered']],
  [{ status: 504 }, 1, ['a unanswered']],
  [{ status: 503 }, 1, ['a unanswered']],
  [{ status: 503, body: { Def: 'STARTUP_NOT_FINISHED' } }, 2, []],
])('a command that got %j is sent %i times, and again when the user says so', async (lost, times, kept) => {
  await queue('POST', `command-request/${id('b')}/approve`, zone('a'))
  // The write is logged before this is called, so a length of 1 means the first sending. The test
  // for a name keeps the session questions answered.
  const server = serve((_request, name) => (name && server.writes.length === 1 ? lost : undefined))
  await replay()
  await replay()
  expect([server.writes.length, await left()]).toEqual([times, kept])
  for (const write of await getQueuedRequests()) await sendAgain(write.id)
  await replay()
  expect([server.writes.length, await left()]).toEqual([2, []])
})

/**
 * Only the first write has a problem of its own. The file, the update and the machine mention
 * record a, so they wait without one; d has nothing to do with it and is sent.
 */
async function queueRefused(): Promise<OfflineRequestRecord> {
  await queue('POST', 'zone', zone('a'))
  await queue('POST', 'resource/binary-resource/base-64', {
    _id: id('b'),
    ownerEntityRefs: [{ _id: id('a') }],
  })
  await queue('PUT', 'zone', zone('a', { floor: 2 }))
  await queue('POST', 'machinery', zone('c', { zoneRef: { _id: id('a') }, tags: [{ _id: id('a') }, 'x'] }))
  await queue('POST', 'zone', zone('d'))
  serve((_request, name) => (name === 'a' ? { status: 400 } : undefined))
  await replay()
  expect(await left()).toEqual(['a refused', 'b', 'a', 'c'])
  return (await getQueuedRequests())[0]!
}

test('what is about a refused new record waits for it', async () => {
  await sendAgain((await queueRefused()).id)
  // A new server with no zones: d went to the one in `queueRefused`, and the file and the machine
  // aren't stored as zones, so only a is left to see.
  const server = serve()
  await replay()
  expect([server.zones, await left()]).toEqual([[zone('a', { floor: 2 })], []])
})

// The second creation has everything that the first one had, so it needn't wait for it, unlike an
// update of the same record. Once it is stored, the refused one is dropped.
test('a new record that was saved again is stored, though its first state is refused', async () => {
  await queue('POST', 'zone', zone('a', { name: 'bad' }))
  await queue('POST', 'zone', zone('a', { name: 'good', floor: 2 }))
  const server = serve((_request, name) => (name === 'bad' ? { status: 400 } : undefined))
  await replay()
  expect([server.zones, await left()]).toEqual([[zone('a', { name: 'good', floor: 2 })], []])
})

// The file and the update go with record a. The machine stays, but loses its `zoneRef` and the tag
// that pointed to a, and keeps the plain tag x.
test('what hangs on a discarded new record goes with it, and other records no longer refer to it', async () => {
  await discardWrites([await queueRefused()])
  expect((await getQueuedRequests()).map(({ data }) => data)).toEqual([zone('c', { tags: ['x'] })])
})

test.each<[string, Answer | undefined, number | undefined, number]>([
  ['taken', undefined, 0, 0],
  ['perhaps taken', null, undefined, 2],
  ['refused', { status: 400 }, 1, 0],
])(
  'a write that is being sent and then %s is not discarded before',
  async (_what, answer, discarded, kept) => {
    await queue('POST', 'zone', zone('a'))
    await queue('PUT', 'zone', zone('a', { floor: 2 }))
    const [first] = await getQueuedRequests()
    let discarding: ReturnType<typeof discardWrites> | undefined
    serve((_request, name) => {
      if (!name || discarding) return undefined
      // Not awaited here: discarding waits for the write's turn to end, and that needs the answer
      // which this callback is about to give.
      discarding = discardWrites([first!])
      return answer
    })
    await replay()
    expect([(await discarding)?.length, (await left()).length]).toEqual([discarded, kept])
  },
)

// Floor 2 was the change of the discarded write, so the later one brings only its manager and the
// server's floor 3 stays. Had the first write been handled, that 3 would have been a conflict.
test('what is discarded just before its turn counts neither as failed nor for later changes', async () => {
  vi.spyOn(clock, 'wait').mockResolvedValue()
  await show(shown)
  await queue('PUT', 'zone', { ...shown, floor: 2 }, { mayBeStored: true })
  await queue('PUT', 'zone', { ...shown, floor: 2, manager: 'Eda' })
  const server = serve()
  server.zones = [{ ...shown, floor: 3 }]
  const [first] = await getQueuedRequests()
  const results: object[] = []
  await processQueue(async (message) => {
    if (message.type === 'TULAN_SYNC_START') await discardWrites([first!])
    if (message.type === 'TULAN_SYNC_COMPLETE') results.push(message)
  })
  expect(results).toMatchObject([{ successCount: 1, failCount: 0 }])
  expect(server.zones).toEqual([{ ...shown, floor: 3, manager: 'Eda' }])
})

test.each<[string, string, unknown, Answer, boolean]>([
  ['DELETE', `zone/${id('a')}`, undefined, { body: { removed: false } }, false],
  ['POST', 'zone', zone('a'), { status: 409 }, false],
  ['POST', 'zone', zone('a'), { status: 500 }, true],
  ['POST', `command-request/${id('b')}/approve`, zone('a'), null, true],
])('%s %s, %j: after %j, and once it is to be sent again, the server may have it: %s', async (...given) => {
  const [method, path, data, answer, expected] = given
  await queue(method, path, data)
  serve((request, name) => (name || request.method === 'DELETE' ? answer : undefined))
  await replay()
  await replay()
  // The answer has to be the same before and after the user asks for another sending, though that
  // clears the problem. For the command, `resentAt` then takes the place of the reason
  // `unanswered`.
  for (const isAgain of [false, true]) {
    const [write] = await getQueuedRequests()
    expect([isAgain, mayHaveArrived(write!)]).toEqual([isAgain, expected])
    await sendAgain(write!.id)
  }
})

// The photo names two owners, and `recordId` picks the second, so the question is about the NCR.
// Only a 404 shows that this record is gone; a 403 merely hides it.
test.each([
  [200, false],
  [403, false],
  [404, true],
])('a photo goes with the record it was chosen for: %i, %s', async (status, isGone) => {
  const data = { name: 'photo', ownerEntityRefs: [{ _id: id('s') }, { _id: id('n'), type: 'NCR' }] }
  const upload = { fields: { data }, fileField: 'resource', fileName: 'a.png', file: new Blob(['a']) }
  const write = { method: 'POST', url: `${tulan}/resource/binary-resource`, headers: {}, data }
  const place = { ...upload, recordId: id('n') }
  await enqueueOfflineRequest({ ...write, upload: place }, 'ayse', { mayBeStored: false })
  serve(({ path }) => (path.endsWith(`any-entity/NCR/${id('n')}`) ? { status } : undefined))
  const [photo] = await getQueuedRequests()
  expect((await leftToSend(photo!)) === 'discarded').toBe(isGone)
})

// The write is a minute past its day, but nobody answers who is signed in, so it isn't marked as
// expired.
test('old writes keep waiting while there is no connection', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  await queue('POST', 'zone', zone('a'))
  vi.advanceTimersByTime(1441 * 60_000)
  serve(() => null)
  await replay()
  expect(await left()).toEqual(['a'])
})

// The third write equals the first, but the list in between gave a another name. Dropped as a
// repetition, it would leave `other` as the last state.
test('a state saved again after a list write of the same record is no repetition', async () => {
  await queue('PUT', 'zone', zone('a'))
  await queue('PUT', 'zone', [zone('b'), zone('a', { name: 'other' })])
  await queue('PUT', 'zone', zone('a'))
  expect(await left()).toEqual(['a', 'b', 'a'])
})

test.each([
  ['GET', `zone/${id('a')}/complete`, undefined, true],
  ['PUT', 'zone/revision', zone('a'), true],
  ['GET', `zone/${id('b')}/complete`, undefined, false],
  ['GET', `zone/${id('a')}/usage`, undefined, false],
  ['POST', 'zone/query', { ids: [id('a')] }, false],
])('%s %s acts on a record that waits', async (method, path, data, expected) => {
  await queue('PUT', 'zone', zone('a'))
  expect(await actsOnWaiting({ method, url: `${tulan}/${path}`, data, headers: {} }, 'ayse')).toBe(expected)
})

// b is new, but refers to the expired a and has to wait with it. Sending again starts a new day
// for both, and they keep their order.
test('after a day a write and what builds on it wait for the user', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  await queue('POST', 'zone', zone('a'))
  vi.advanceTimersByTime(1441 * 60_000)
  await queue('POST', 'zone', zone('b', { parentRef: { _id: id('a') } }))
  await queue('POST', 'zone', zone('c'))
  const server = serve()
  await replay()
  expect(await left()).toEqual(['a expired', 'b expired'])
  for (const write of await getQueuedRequests()) await sendAgain(write.id)
  await replay()
  expect(server.writes).toEqual(['c', 'a', 'b'])
})

test('a sent record stays in its list when the connection goes before the list is read again', async () => {
  const list = { method: 'POST', url: `${tulan}/zone/query`, data: { name: 'a' } }
  await keepAnswer([databaseStore], asked(list, { list: [] }), 'ayse')
  await queue('POST', 'zone', zone('a'))
  serve(({ path }) => (path.endsWith('query') ? null : undefined))
  await replay()
  // The sent record has been added to the kept empty list, since its name fits the query, and no
  // longer carries the marks of a queued one.
  expect(await getCachedQueryResponse(list, 'ayse')).toEqual({ list: [zone('a')] })
})

test.each([
  ['PUT', 'zone', zone('a'), {}, true],
  ['DELETE', `zone/${id('a')}`, undefined, {}, true],
  ['POST', 'machinery', zone('b', { zoneRef: { _id: id('a') } }), {}, true],
  ['POST', 'machinery', zone('b'), { 'X-Offline-Enabled': 'true' }, true],
  ['POST', 'machinery', zone('b'), {}, false],
  ['POST', 'zone/query', { ids: [id('a')] }, {}, false],
  ['PUT', 'user', zone('a', { password: 'secret' }), {}, false],
  ['PUT', 'zone/revision', zone('a'), { 'X-Offline-Enabled': 'true' }, false],
])('%s %s waits behind a queued write', async (method, path, data, headers, expected) => {
  // The list is filed under c, its first record, so a is found only through the changes of the
  // write. A marked write waits behind anything, an unmarked one only behind what it mentions, and
  // a call that can't be queued never waits.
  await queue('POST', 'zone', [zone('c'), zone('a')])
  expect(await mustWait({ method, url: `${tulan}/${path}`, data, headers }, 'ayse')).toBe(expected)
})

test('while the queue cannot be read no write overtakes it, and no command undoes it', async () => {
  await queue('POST', 'zone', zone('a'))
  // This successful read also leaves the writes in memory, where `getQueuedRequests` finds them
  // once the database can't be opened.
  expect(await left()).toEqual(['a'])
  vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('The connection is lost', 'UnknownError')
  })
  const write = { method: 'PUT', url: `${tulan}/zone`, data: zone('a'), headers: {} }
  const command = { ...write, url: `${tulan}/zone/revision` }
  expect([await mustWait(write, 'ayse'), await actsOnWaiting(command, 'ayse')]).toEqual([true, true])
})
