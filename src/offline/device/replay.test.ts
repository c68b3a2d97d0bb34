import { afterEach, expect, test, vi } from 'vitest'
import { type SeenRequest, testServer } from '@/core/http/testServer'
import { clock } from '@/ui/clock'
import { getCachedQueryResponse, keepAnswer } from './answers'
import { databaseStore } from './answerStores'
import { actsOnWaiting, getQueuedRequests, mustWait, sendAgain } from './queue'
import { processQueue } from './replay'
import { id, queue, tulan, useDevice } from './testDevice'

useDevice()
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

type Answer = { status?: number; body?: unknown } | null
const zone = (name: string, fields = {}) => ({ _id: id(name), name, ...fields })

/** A server that takes every write, unless `answer` says otherwise. */
function serve(answer: (request: SeenRequest, name?: string) => Answer | undefined = () => undefined) {
  const server = { user: 'ayse' as string | undefined, writes: [] as unknown[] }
  testServer((request) => {
    const { method, path, body } = request
    const name = (body as { name?: string } | undefined)?.name
    if (name || method === 'DELETE') server.writes.push(name ?? path)
    const own = answer(request, name)
    if (own !== undefined) return own
    if (path.endsWith('is-logged-in')) return { body: { value: !!server.user } }
    if (path.endsWith('self')) return server.user ? { body: { _id: server.user } } : { status: 401 }
    return method === 'GET' ? { status: 404 } : { body: path.endsWith('query') ? { list: [] } : body }
  })
  return server
}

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

const left = async () =>
  (await getQueuedRequests()).map(({ entityId, problem }) => [entityId[0], problem?.reason].join(' ').trim())

async function queueThree(): Promise<void> {
  for (const name of 'abc') await queue('POST', 'zone', zone(name))
}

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
    if (!isAlive) server.user = undefined
    return status ? { status } : null
  })
  expect(await replay()).toBe(messages)
  expect(await left()).toEqual(kept)
})

test.each([
  [undefined, 'PAUSED'],
  ['burak', ''],
])('nothing is sent in the session of %s', async (user, messages) => {
  await queueThree()
  const server = Object.assign(serve(), { user })
  expect([await replay(), server.writes]).toEqual([messages, []])
})

test('a run ends when somebody else signs in, and passes over the writes of others', async () => {
  await queue('POST', 'zone', zone('d'), { account: 'burak' })
  await queueThree()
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

test.each([
  ['POST', 'with what the server added', zone('a', { state: 'Open' }), 0],
  ['POST', 'in an older state', zone('a', { name: 'old' }), 1],
  ['PUT', 'as it was sent', zone('a', { uniqueName: 'ZON-1', tags: [] }), 0],
  ['PUT', 'with a field that was cleared', zone('a', { description: 'old' }), 1],
])('a %s without an answer, whose record is there %s', async (method, _what, stored, times) => {
  vi.spyOn(clock, 'wait').mockResolvedValue()
  await queue(method, 'zone', zone('a'), { mayBeStored: true })
  const server = serve(({ path }) => (path.endsWith(id('a')) ? { body: stored } : undefined))
  await replay()
  expect([server.writes.length, await left()]).toEqual([times, []])
})

test('a server that is still storing a write is given time before it is asked', async () => {
  let stored = false
  vi.spyOn(clock, 'wait').mockImplementation(async () => void (stored = true))
  await queue('POST', 'zone', zone('a'), { mayBeStored: true })
  const server = serve(({ path }) => (stored && path.endsWith(id('a')) ? { body: zone('a') } : undefined))
  await replay()
  expect([server.writes, await left()]).toEqual([[], []])
})

test('a refused state is dropped once a newer one is stored', async () => {
  for (const name of ['bad', 'good']) await queue('PUT', 'zone', zone('a', { name }))
  serve((_request, name) => (name === 'bad' ? { status: 400 } : undefined))
  await replay()
  expect(await left()).toEqual([])
})

test('a refused state stays, with a warning, when the newer one was made without it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  serve((_request, name) => (name === 'bad' ? { status: 400 } : undefined))
  for (const name of ['bad', 'good']) {
    await queue('PUT', 'zone', zone('a', { name }))
    await replay()
    vi.advanceTimersByTime(1000)
  }
  expect(await getQueuedRequests()).toMatchObject([{ data: { name: 'bad' }, isOvertaken: true }])
})

test.each([
  [0, 1, ['a unanswered']],
  [504, 1, ['a unanswered']],
  [503, 2, []],
])('a command that got %i is sent %i times, and again when the user says so', async (status, times, kept) => {
  await queue('POST', `command-request/${id('b')}/approve`, zone('a'))
  const server = serve((_request, name) =>
    name && server.writes.length === 1 ? (status ? { status } : null) : undefined,
  )
  await replay()
  await replay()
  expect([server.writes.length, await left()]).toEqual([times, kept])
  for (const write of await getQueuedRequests()) await sendAgain(write.id)
  await replay()
  expect([server.writes.length, await left()]).toEqual([2, []])
})

test('old writes keep waiting while there is no connection', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  await queue('POST', 'zone', zone('a'))
  vi.advanceTimersByTime(1441 * 60_000)
  serve(() => null)
  await replay()
  expect(await left()).toEqual(['a'])
})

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
  await keepAnswer([databaseStore], list, { list: [] }, 'ayse')
  await queue('POST', 'zone', zone('a'))
  serve(({ path }) => (path.endsWith('query') ? null : undefined))
  await replay()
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
  await queue('POST', 'zone', [zone('c'), zone('a')])
  expect(await mustWait({ method, url: `${tulan}/${path}`, data, headers }, 'ayse')).toBe(expected)
})
