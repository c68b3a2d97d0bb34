/*
 * Runs `myrest` and `rest` against a test server and judges them by the requests that reach it.
 * The number of requests tells a cached answer from a fresh one, and the headers of the last
 * request tell whether a write was marked for the device's queue. The cache outlives a single
 * test, so it is emptied before each one, after the fake clock is in place, because emptying it
 * also starts its timer.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { attempt } from '@/ui/attempt'
import { toasts } from '@/ui/messages/myalert'
import { clearCache, myrest, rest } from './myrest'
import { offline } from './hooks'
import { testServer } from './testServer'
import type { RestCall } from './types'

const id = '65a1b2c3d4e5f60718293a4b'
const list: RestCall = {
  method: 'POST',
  root: 'tulan',
  segments: ['incident', 'query'],
  data: { ids: ['a', 'b'] },
}
const save: RestCall = { method: 'PUT', root: 'tulan', segments: ['incident'], data: { _id: id } }

let server: ReturnType<typeof testServer>
const sentPaths = () => server.seen.map(({ path }) => path)

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-01T08:00:00Z') })
  clearCache()
  let count = 0
  // Each request gets its own number, so `{ list: [1] }` proves that an answer came from the
  // first.
  server = testServer(() => ({ body: { list: [++count] } }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('the request cache', () => {
  it('shares one request and one answer, also with a call made after it', async () => {
    // The ids come in another order, and still both calls must find the same cache entry.
    const together = await Promise.all([myrest(list), myrest({ ...list, data: { ids: ['b', 'a'] } })])
    const later = await myrest(list)
    expect(server.seen).toHaveLength(1)
    expect(server.seen[0]!.headers.get('X-Cache-Enabled')).toBe('true')
    // The same object, not a copy: whoever changes it changes it for the others.
    expect(together[1]!.data).toBe(together[0]!.data)
    expect(together[0]).toHaveProperty('response')
    // An answer taken from the cache comes without `response`; only the call that made the request
    // has it.
    expect(later).toEqual({ ok: true, data: { list: [1] }, status: 200 })
  })

  it('tells everyone of a failure and then asks again', async () => {
    server.answer = () => ({ status: 404, body: { Def: 'GONE' } })
    const failed = await Promise.all([myrest(list), myrest(list)])
    const failure = { ok: false, data: { Def: 'GONE' }, status: 404 }
    expect(failed).toEqual([failure, failure])
    await expect(rest(list)).rejects.toMatchObject({ data: { Def: 'GONE' }, status: 404 })
    // The two calls made together shared the first request. Their failure was not kept, so `rest`
    // caused the second.
    expect(server.seen).toHaveLength(2)
  })

  it('of a refused read tells only those who asked for it by a click', async () => {
    toasts.splice(0)
    server.answer = () => ({ status: 403 })
    // `rest` alone only rejects. A toast needs `tell`, which also keeps quiet when `showError` is
    // false.
    await rest(list).catch(() => {})
    await attempt(() => rest({ ...list, showError: false }))
    expect(toasts).toEqual([])
    await attempt(() => rest(list))
    expect(toasts).toHaveLength(1)
  })

  it('asks again for what the device did not hold while it was offline', async () => {
    // The result is `ok` but its data is null, and that is not cached, so the next call reaches
    // the server.
    server.answer = () => ({ status: 404, body: { error: 'OFFLINE_NOT_CACHED' } })
    expect(await myrest(list)).toMatchObject({ ok: true, data: null, status: 200 })
    server.answer = () => ({ body: 'there' })
    expect(await myrest(list)).toMatchObject({ data: 'there' })
  })

  it('forgets what a running save may have made stale', async () => {
    await myrest(list)
    let finish = () => {}
    // The save hangs until `finish` is called, while reads are answered at once.
    server.answer = ({ method }) =>
      method === 'PUT' ? new Promise((resolve) => (finish = () => resolve({}))) : { body: 'old' }
    const saving = myrest(save)
    // Starting the save emptied the cache, so this read goes out and its answer is kept.
    await myrest(list)
    finish()
    await saving
    await myrest(list)
    // One read before the save, one during it, one after it. Without the second emptying when the
    // save ends, the last would get 'old' from the cache and the count would be 2.
    expect(sentPaths().filter((path) => path.endsWith('query'))).toHaveLength(3)
  })

  it('does not let an old failure drop a newer answer', async () => {
    let fail = () => {}
    server.answer = () =>
      new Promise((resolve) => (fail = () => resolve({ status: 500, body: { Def: 'X' } })))
    const old = myrest(list)
    // The first request must have arrived before the answer is replaced, or it would get the new
    // one.
    await vi.waitFor(() => expect(server.seen).toHaveLength(1))
    clearCache()
    server.answer = () => ({ body: 'new' })
    await myrest(list)
    // The old call now fails while the cache holds a newer promise under the same key. It may only
    // delete its own, so the last read still finds 'new' and the count stays at 2.
    fail()
    await old
    await myrest(list)
    expect(server.seen).toHaveLength(2)
  })

  it('is emptied once, 180 seconds after it was last emptied', async () => {
    await myrest(list)
    // The time runs from the emptying in `beforeEach`, not from the moment the answer was stored.
    // At 179,999 ms it is still there; one more millisecond removes it.
    vi.advanceTimersByTime(179_999)
    await myrest(list)
    expect(server.seen).toHaveLength(1)
    vi.advanceTimersByTime(1)
    await myrest(list)
    expect(server.seen).toHaveLength(2)
  })
})

describe('writes that the device may queue', () => {
  const post = (path: string, data: unknown): RestCall => {
    const [root = '', ...segments] = path.split('/')
    return { method: 'POST', root, segments, data }
  }
  const marks = () => {
    const { headers } = server.seen.at(-1)!
    return [headers.get('X-Offline-Enabled'), headers.get('X-Entity-Id')]
  }

  it('gives a new record its id, which the caller sees too', async () => {
    vi.spyOn(offline, 'isOffline').mockReturnValue(true)
    const record: { _id?: string; name: string } = { name: 'Fall' }
    await myrest(post('tulan/incident', record))
    // The first eight digits are the fake time in seconds: 1,772,352,000 is 69a3f200 in
    // hexadecimal.
    expect(record._id).toMatch(/^69a3f200[0-9a-f]{16}$/)
    expect(marks()).toEqual(['true', record._id])
    // A key of 24 hexadecimal digits shows that this is no record, so no `_id` may be added.
    const boxes = { [id]: 2 }
    await myrest({ ...save, method: 'POST', segments: ['stock-item/remove'], data: boxes })
    expect(boxes).toEqual({ [id]: 2 })
    expect(server.seen[0]!.body).toEqual(record)
  })

  it('follows the mark of the record while there is a connection, and leaves the mark out', async () => {
    // With neither `_id` nor `ownerId`, the entity id comes from the first owner. A PUT gives no
    // new id.
    const marked = { _offlineEnabled: true, ownerEntityRefs: [{ _id: 'owner' }] }
    await myrest({ ...save, data: marked })
    expect(marks()).toEqual(['true', 'owner'])
    expect(server.seen[0]!.body).toEqual({ ownerEntityRefs: [{ _id: 'owner' }] })
    // The flag is left out of a copy; the caller's object keeps it.
    expect(marked).toEqual({ _offlineEnabled: true, ownerEntityRefs: [{ _id: 'owner' }] })

    // The mark of the first record decides for the whole list, and the entity id is taken from it
    // too. The second keeps the id it has.
    const records = [{ _offlineEnabled: true }, { _id: 'second' }]
    await myrest(post('tulan/vital', records))
    expect(marks()).toEqual(['true', expect.stringMatching(/^[0-9a-f]{24}$/)])
    expect(server.seen[1]!.body).toEqual([{ _id: marks()[1] }, { _id: 'second' }])
  })

  it.each([
    ['tulan/incident', 'true'],
    ['tulan/incident/query', null],
    ['tulan/incident/count', null],
    ['tulan/event-log', null],
    [`tulan/reference/roles-with-right/${id}`, null],
    // Neither sign-in data nor passwords are kept on the device.
    ['new-password/token', null],
    ['account', null],
    ['tulan/user/change-password-v2', null],
  ])('without a connection: POST %s is marked %s', async (path, expected) => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    await myrest(post(path, { value: 1 }))
    // Null means that the header was not sent at all.
    expect(marks()[0]).toBe(expected)
  })

  it('without a connection: a record that holds a password is not marked', async () => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    // The password sits one level below the record, where a look at the top-level names would miss
    // it.
    await myrest(post('tulan/user/self', { properties: { medulaPassword: 'secret' } }))
    expect(marks()[0]).toBe(null)
  })
})
