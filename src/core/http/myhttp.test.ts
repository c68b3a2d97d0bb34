/*
 * Runs `myhttp` from the question before a call to the message after it, against a `testServer`
 * whose `answer` each test sets and whose `seen` lists the requests that arrived. The service
 * patterns are replaced by a few rows, and the hooks for offline work, token recovery and
 * analytics are spied on where a test needs them. Tests read the outcome from the returned result,
 * from `toasts` and `alerts`, and from `openDialogs`, where they also answer questions. A test
 * that expects no question simply awaits the call: an unexpected dialog would leave it hanging
 * until the time limit.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { alerts, toasts } from '@/ui/messages/myalert'
import { addTexts } from '@/ui/translate'
import { waitingData } from '@/ui/waiting/waiting'
import { myhttp } from './myhttp'
import { analytics, offline, tokenRecovery } from './hooks'
import { repeats } from './repeats'
import { testServer } from './testServer'
import type { HttpAnswer, RestCall, ServiceDef } from './types'

vi.mock('@/ui/dialogs/QuestionDialog.vue', () => ({ default: {} }))
// Vitest hoists this call above the imports, so the rows have to be declared inside the factory.
vi.mock('@/core/patterns/serviceDefs', () => {
  const rows: ServiceDef[] = [
    { name: 'deleteDrill', pattern: /^DELETE:\/tulan\/drill\//, pop: true },
    {
      name: 'sendCall',
      pattern: /^GET:\/tulan\/drill\/send\//,
      confirmButtonLabel: 'SEND',
      cancelButtonLabel: 'CANCEL',
      confirmButtonStyle: 'success',
    },
    { name: 'saveDrill', pattern: /^PUT:\/tulan\/drill$/, pop: true, dataWaiting: true, eventLog: true },
    { name: 'saveZone', pattern: /^PUT:\/tulan\/zone$/ },
    {
      name: 'bulk',
      pattern: /^POST:\/tulan\/bulk$/,
      dataWaiting: true,
      dataBlocking: 'bulk',
      repeatAfterBlock: 5,
    },
  ]
  // A key is the method, a colon and the path. `PUT:/tulan/drill` finds `saveDrill`, while
  // `PUT:/tulan/drill/d1` finds nothing because that pattern ends with `$`, and the call then runs
  // with null as its row.
  return { getServiceDef: (key: string) => rows.find(({ pattern }) => pattern.test(key)) ?? null }
})

// The inner keys of SERVICE_MESSAGES match the names of the rows. No row has a `failure` text, so
// a refused save falls through to the text for the server's `Def`, such as DUPLICATE.
addTexts('tr', {
  ACTIONS: { APPROVAL_REQUIRED: 'Onay gerekli', DELETE: 'Sil' },
  FORMS: { YES: 'Evet', NO: 'Hayır' },
  SEND: 'Gönder',
  CANCEL: 'Vazgeç',
  OFFLINE: { OFFLINE_MESSAGE: 'Cihazda bekliyor' },
  SERVICE_MESSAGES: {
    MAY_BE_DONE: {
      AGAIN_MESSAGE: 'Yeniden mi?',
      CORRECTED_SINCE: 'Eksik olabilir',
      LOOK_FIRST: 'Yapılmış olabilir',
      TRY_AGAIN: 'Belli değil',
    },
    SERVER: { DUPLICATE: 'Kayıt zaten var' },
    deleteDrill: { confirmation: 'Silinsin mi?', success: 'Silindi' },
    sendCall: { confirmation: 'Gönderilsin mi?' },
    saveDrill: { success: 'Kaydedildi' },
    saveZone: { success: 'Bölge kaydedildi' },
  },
})

/**
 * `more` is spread last, so it can replace even the segments made from `path`.
 */
const call = (method: RestCall['method'], path: string, more: Partial<RestCall> = {}): RestCall => ({
  method,
  root: 'tulan',
  segments: path.split('/'),
  ...more,
})
const saveDrill = call('PUT', 'drill', { data: { _id: 'd1', name: 'Yangın' } })
/**
 * Reads toasts only. The success of `saveZone`, whose row has no `pop`, goes to `alerts` and would
 * be missed here.
 */
const shown = () => toasts.map(({ type, message }) => `${type}: ${message}`)

let server: ReturnType<typeof testServer>
// The message arrays are shared with the code under test, so they are emptied in place.
beforeEach(() => {
  server = testServer()
  toasts.splice(0)
  alerts.splice(0)
})
// Runs after a failed test too, so that neither fake timers nor spies on shared objects such as
// `offline` reach the next one.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('confirmation', () => {
  // Waits for exactly one dialog and flattens it to title, message and one "label style" text per
  // button, so that a single comparison covers the order of the buttons too.
  async function question() {
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    const { title, message, buttons } = openDialogs[0]!.props as {
      title: string
      message: string
      buttons: { label: string; style: string }[]
    }
    return [title, message, ...buttons.map(({ label, style }) => `${label} ${style}`)]
  }

  it('asks before a delete, and sends nothing when refused', async () => {
    const removing = myhttp(call('DELETE', 'drill/d1'))
    // The row of `deleteDrill` gives neither labels nor styles, so these are the defaults for a
    // delete.
    expect(await question()).toEqual(['Onay gerekli', 'Silinsin mi?', 'Hayır primary', 'Sil danger'])
    // Closing without a value counts as a refusal. The status is then -1, for a call that was not
    // sent, whereas 0 means that no answer came.
    openDialogs[0]!.close()
    expect(await removing).toEqual({ ok: false, data: null, status: -1 })
    expect(server.seen).toHaveLength(0)
  })

  it('takes labels and styles from the pattern, and sends when confirmed', async () => {
    const sending = myhttp(call('GET', 'drill/send/d1'))
    expect((await question()).slice(2)).toEqual(['Vazgeç primary', 'Gönder success'])
    openDialogs[0]!.close(true)
    expect(await sending).toMatchObject({ ok: true, status: 200 })
    expect(server.seen).toHaveLength(1)
  })
})

describe('what is sent', () => {
  it('sends a body with POST and PUT only, and writes lists by repeating the name', async () => {
    // Covers three rules at once: `to` is left out because it is undefined, the `&` in the name is
    // escaped as `%26`, and the two ids become `ids=x&ids=y`.
    const params = { from: 1, to: undefined, name: 'a&b', ids: ['x', 'y'] }
    await myhttp(call('DELETE', 'zone/z1', { data: { a: 1 }, params }))
    expect(server.seen[0]).toMatchObject({ body: undefined, query: 'from=1&name=a%26b&ids=x&ids=y' })
    await myhttp(call('POST', 'zone', { data: { a: 1 } }))
    expect(server.seen[1]!.body).toEqual({ a: 1 })
    expect(server.seen[1]!.headers.get('Content-Type')).toBe('application/json')
  })

  it('reads reference lists in the language of the user, once that is known', async () => {
    server.answer = ({ path }) =>
      path === 'tulan-status/info' ? { body: { releaseVersion: '7.2' } } : { body: [] }
    // Two reads start together to show that they share one request for the release version.
    const reads = ['provinces', 'dangers'].map((name) => myhttp(call('GET', `reference/${name}`)))
    // A timer turn lets the pending promise steps run first, so a read that did not wait for the
    // language would have reached the server by now.
    await new Promise((resolve) => setTimeout(resolve))
    expect(server.seen).toHaveLength(0)
    sharedConstants.setConstants('tr', 'tr-tr')
    await Promise.all(reads)
    expect(server.seen.map(({ path, query }) => [path, query])).toEqual([
      ['tulan-status/info', ''],
      ['tulan/reference/provinces', 'language=TR&releaseVersion=7.2'],
      ['tulan/reference/dangers', 'language=TR&releaseVersion=7.2'],
    ])
    expect(page.releaseVersion).toBe('7.2')
  })

  it('answers with -1 what cannot be sent, and ends the waiting', async () => {
    const log = vi.spyOn(console, 'error').mockReturnValue()
    const circle: Record<string, unknown> = {}
    // An object that contains itself makes `JSON.stringify` throw, so the call fails before there
    // is a request.
    circle.self = circle
    expect(await myhttp({ ...saveDrill, data: circle })).toEqual({ ok: false, data: null, status: -1 })
    // `saveDrill` has `dataWaiting`, so a failure this early must still take back the waiting
    // state, or the page would go on showing it.
    expect(waitingData()).toBe(false)
    expect(log).toHaveBeenCalledOnce()
  })

  it('holds a call while another of its group runs', async () => {
    vi.useFakeTimers()
    let finish = () => {}
    // `finish` belongs to the latest request: the first use below answers the first call, the
    // second use answers the second.
    server.answer = () => new Promise((resolve) => (finish = () => resolve({})))
    const first = myhttp(call('POST', 'bulk'))
    // Advancing by nothing still runs the pending promise steps, so the first call is under way
    // before the second one starts.
    await vi.advanceTimersByTimeAsync(0)
    const second = myhttp(call('POST', 'bulk'))
    // With `repeatAfterBlock: 5` the second call looks again after 5000 ms, finds the first still
    // running and waits for 10000 ms. The first ends at 6000, so 3999 ms later, at 9999, only one
    // request has been seen, and one more millisecond brings the second.
    await vi.advanceTimersByTimeAsync(6000)
    finish()
    await first
    await vi.advanceTimersByTimeAsync(3999)
    expect(server.seen).toHaveLength(1)
    await vi.advanceTimersByTimeAsync(1)
    expect(server.seen).toHaveLength(2)
    finish()
    await second
  })
})

describe('a success', () => {
  it('shows its message as the pattern says, and waits for every running call', async () => {
    // Keeps one resolver per request, so that the two saves can be answered one after the other.
    const finish: (() => void)[] = []
    server.answer = () => new Promise((resolve) => finish.push(() => resolve({ body: {} })))
    const saves = [myhttp(saveDrill), myhttp(saveDrill)]
    await vi.waitFor(() => expect(finish).toHaveLength(2))
    finish[0]!()
    await saves[0]
    // Both saves wait under the same name. The first to end must not clear the state while the
    // other is still running.
    expect(waitingData('saveDrill')).toBe(true)
    finish[1]!()
    await saves[1]
    expect(waitingData('saveDrill')).toBe(false)
    // The same message renews its toast.
    expect(shown()).toEqual(['success: Kaydedildi'])

    server.answer = () => ({})
    await myhttp(call('PUT', 'zone', { data: {} }))
    expect(alerts).toMatchObject([{ type: 'success', message: 'Bölge kaydedildi' }])
  })

  it.each([
    ['asked to be quiet', { headers: { 'Skip-Success-Message': 'true' } }, {}],
    ['that needs an approval', {}, { resolution: 'ApprovalNeeded' }],
    ['that was refused', {}, { resolution: 'Forbidden' }],
    ['that has deleted nothing', {}, { removed: false }],
  ])('of a call %s shows none', async (_what, more, body) => {
    server.answer = () => ({ body })
    // Only the message is held back: the call itself still counts as a success.
    expect(await myhttp({ ...saveDrill, ...more })).toMatchObject({ ok: true })
    expect(shown()).toEqual([])
  })

  it('of a write queued on the device says so once a spell, and answers with what was typed', async () => {
    // An answer from `holdBack` takes the place of sending. Its 202 reaches the caller as 200, and
    // its data is joined with what was typed, which is why `name` is there although the queue did
    // not return it.
    vi.spyOn(offline, 'holdBack').mockImplementation(async (config) => ({
      config,
      status: 202,
      data: { _id: 'd1', _queued: true },
      headers: () => null,
    }))
    expect(await myhttp(saveDrill)).toMatchObject({
      ok: true,
      status: 200,
      data: { _id: 'd1', name: 'Yangın', _queued: true },
    })
    expect(shown()).toEqual(['info: Cihazda bekliyor'])
    toasts.splice(0)
    await myhttp(saveDrill)
    expect(shown()).toEqual([])
    // Being online ends the spell, so the next queued write is announced again.
    events.emit('tulan-network-status', { online: true })
    await myhttp(saveDrill)
    expect(shown()).toEqual(['info: Cihazda bekliyor'])
  })
})

describe('a failure', () => {
  const answer = (config: HttpAnswer['config'], status: number, data: unknown): HttpAnswer => ({
    data,
    status,
    config,
    headers: (name) => (name === 'X-Offline-Cache-Fallback' ? 'true' : null),
  })

  it('is replaced by what the device has', async () => {
    const goOffline = vi.spyOn(offline, 'setOffline')
    // Only status 0, a missing answer, is replaced; for another status the hook returns null.
    vi.spyOn(offline, 'handleOfflineFallback').mockImplementation(async (config, _row, { status }) =>
      status === 0 ? answer(config, 200, { list: [1] }) : null,
    )
    server.answer = () => null
    const read = call('POST', 'drill/query', { data: {} })
    expect(await myhttp(read)).toMatchObject({ ok: true, data: { list: [1] }, status: 200 })
    // The lost connection is noted even though the caller gets a success and the user sees no
    // message.
    expect(goOffline).toHaveBeenCalledWith(true)
    expect(shown()).toEqual([])
  })

  it('of a read that the device cannot serve is an empty success', async () => {
    server.answer = () => ({ status: 404, body: { error: 'OFFLINE_NOT_CACHED' } })
    expect(await myhttp(call('GET', 'drill/d1'))).toMatchObject({ ok: true, data: null, status: 200 })
    expect(shown()).toEqual([])
  })

  it('with 401 can be repaired by sending it again', async () => {
    // A request is already in `seen` when its answer is made, so the first gets the 401 and its
    // replay the fresh data.
    server.answer = () => (server.seen.length === 1 ? { status: 401 } : { body: { fresh: true } })
    vi.spyOn(tokenRecovery, 'scheduleReplay').mockImplementation(async (_config, _failure, replay) => {
      const { ok, response } = await replay()
      return { outcome: ok ? 'replayed' : 'replay-failed', success: ok, response }
    })
    expect(await myhttp(saveDrill)).toMatchObject({ ok: true, data: { fresh: true } })
    expect(server.seen[1]).toMatchObject({ method: 'PUT', body: saveDrill.data })

    // Now the replay gets a 401 as well: the caller receives that failure, and nothing is shown.
    server.answer = () => ({ status: 401, body: { Def: 'X' } })
    toasts.splice(0)
    expect(await myhttp(saveDrill)).toEqual({ ok: false, data: { Def: 'X' }, status: 401 })
    expect(shown()).toEqual([])

    // Two calls share these answers, each using a 401 and then the answer to its replay. The save
    // ends with 409 and the text for DUPLICATE; the creation ends without an answer, so it may
    // have been done.
    const answers = [{ status: 401 }, { status: 409, body: { Def: 'DUPLICATE' } }, { status: 401 }, null]
    server.answer = () => answers.shift()!
    expect(await myhttp(saveDrill)).toMatchObject({ status: 409, data: { Def: 'DUPLICATE' } })
    expect(shown()).toEqual(['error: Kayıt zaten var'])
    expect(await myhttp(call('POST', 'zone', { data: {} }))).toMatchObject({ status: 0 })
    expect(shown()).toContain('error: Yapılmış olabilir')
  })
})

describe('a call whose answer was lost', () => {
  const create = (name: string, more: Partial<RestCall> = {}) => {
    window.dispatchEvent(new Event('click'))
    return myhttp(call('POST', 'zone', { data: { name }, ...more }))
  }
  // Checking the text makes sure that this is the question about repeating, not the confirmation
  // of a row. Without an argument the user declines.
  const answerQuestion = async (answer?: boolean) => {
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    expect(openDialogs[0]!.props.message).toBe('Yeniden mi?')
    openDialogs[0]!.close(answer)
  }
  // Runs after the outer `beforeEach`, so `server` is already the new one. Most tests here create
  // "Depo", and without `forget` one of them could be asked about a call that an earlier test had
  // lost.
  beforeEach(() => {
    repeats.forget()
    server.answer = () => null
  })

  it('is sent again only after a question, until it succeeds', async () => {
    await create('Depo')
    expect(shown()).toEqual(['error: Yapılmış olabilir'])
    // The changed name does not make it another call: the question still comes, and after the
    // refusal the server has seen only the first request.
    const refused = create('Depo 2')
    await answerQuestion()
    expect([(await refused).status, server.seen.length]).toEqual([-1, 1])

    // A 500 does not settle whether the work was done, so the next attempt is asked about again.
    server.answer = () => ({ status: 500 })
    const failing = create('Depo 2')
    await answerQuestion(true)
    await failing
    server.answer = () => ({ body: {} })
    // Two attempts at once lead to one question, and its answer lets both through.
    const again = [create('Depo 2'), create('Depo 3')]
    await answerQuestion(true)
    expect((await Promise.all(again)).map(({ ok }) => ok)).toEqual([true, true])
    // The success has settled the matter, so no question comes any more.
    expect((await create('Avlu')).ok).toBe(true)
  })

  it('is no question for another record', async () => {
    // The `data` given here replaces the one built from the name, so the two calls differ only in
    // the record they refer to.
    const decide = (_id: string) => create('Denied', { data: { relatedEntityRef: { _id } } })
    await decide('e1')
    server.answer = () => ({ body: {} })
    expect((await decide('e2')).ok).toBe(true)
    // The success for `e2` has not settled the lost call for `e1`.
    const again = decide('e1')
    await answerQuestion()
    await again
  })

  it.each<[string, Partial<RestCall>, () => void]>([
    ['on another page', {}, () => repeats.forget()],
    ['that the page sends by itself', { showError: false }, () => {}],
  ])('is not asked about %s', async (_what, more, leave) => {
    // The third entry of each row runs between the two attempts; for the quiet call it does
    // nothing, because `showError: false` alone is enough.
    await create('Depo', more)
    leave()
    server.answer = () => ({ body: {} })
    expect((await create('Depo', more)).ok).toBe(true)
  })

  it('that never left the device is not taken for done', async () => {
    // The browser already reports no connection when the call is made, so the missing answer
    // leaves no doubt and the next attempt needs no question.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    await create('Depo')
    expect(shown()).not.toContain('error: Yapılmış olabilir')
    server.answer = () => ({ body: {} })
    expect((await create('Depo')).ok).toBe(true)
  })

  it('has deleted what is missing when it is sent again', async () => {
    const remove = (path: string) => myhttp(call('DELETE', path))
    await remove('zone/z1')
    server.answer = () => ({ status: 404 })
    // The first delete lost its answer, so a 404 now means that it had worked. For `z2`, which was
    // not tried before, the same 404 remains a failure.
    expect(await remove('zone/z1')).toMatchObject({ ok: true, data: { removed: true } })
    expect(await remove('zone/z2')).toMatchObject({ ok: false, status: 404 })
  })

  it('may be done when the connection came back before the user agreed', async () => {
    const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    const sending = myhttp(call('GET', 'drill/send/d1'))
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    // The line returns while the confirmation is open, so the request does go out. What counts is
    // the connection at the time of sending, not at the time of the call.
    onLine.mockReturnValue(true)
    openDialogs[0]!.close(true)
    await sending
    expect(shown()).toEqual(['error: Yapılmış olabilir'])
  })

  it('counts as answered once the server is found to have done it', async () => {
    // Each attempt uses up one lookup: the first finds nothing, the second fails, the third finds
    // the record. A failed lookup settles nothing, so the question is still asked.
    const findOutcome = vi.fn<() => Promise<unknown>>().mockResolvedValueOnce(undefined)
    await create('Depo', { findOutcome })
    findOutcome.mockRejectedValueOnce(new Error('No connection'))
    const refused = create('Depo', { findOutcome })
    await answerQuestion()
    await refused
    findOutcome.mockResolvedValueOnce({ _id: 'z1' })
    expect(await create('Depo', { findOutcome })).toMatchObject({ ok: true, data: { _id: 'z1' } })
    // Only the first attempt was sent, and no message about its doubtful outcome is left.
    expect([server.seen.length, shown()]).toEqual([1, []])
  })

  it('was carried out late when that is why the second attempt is refused', async () => {
    const findOutcome = vi.fn<() => Promise<unknown>>().mockResolvedValue(undefined)
    await create('Depo', { findOutcome })
    const again = create('Depo', { findOutcome })
    server.answer = () => {
      // The record turns up only while the second request is being answered. The lookup before the
      // question must find nothing, and the one after the 409 explains the refusal and turns it
      // into a success.
      findOutcome.mockResolvedValue({ _id: 'z1' })
      return { status: 409, body: { Def: 'DUPLICATE' } }
    }
    await answerQuestion(true)
    expect([(await again).data, shown()]).toEqual([{ _id: 'z1' }, []])
  })

  it.each([
    ['with what was corrected since', 'Ada', []],
    ['without it, which is told', 'Ece', ['warning: Eksik olabilir']],
  ])('is not sent again when it arrives during the question, %s', async (_what, passed, told) => {
    const findOutcome = vi.fn<() => Promise<unknown>>().mockResolvedValue(undefined)
    const complete = (name: string) => {
      const data = { _id: 's1', completed: false, passed: name }
      return create('', { segments: ['training', 'complete'], data, findOutcome })
    }
    await complete('Ece')
    const again = complete('Ada')
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    // The first attempt, with "Ece", proves done while the question about "Ada" is open. If the
    // record found holds "Ada", nothing is lost; if it holds "Ece", the correction is missing and
    // a warning says so. That `completed` differs from what was sent causes no warning.
    findOutcome.mockResolvedValue({ _id: 's1', passed, completed: true })
    await answerQuestion(true)
    expect([(await again).ok, server.seen.length, shown()]).toEqual([true, 1, told])
  })
})

it('reports marked calls to the analytics client', async () => {
  vi.spyOn(clientConfig, 'analyticsEnabled', 'get').mockReturnValue(true)
  const track = vi.spyOn(analytics, 'track')
  await myhttp(saveDrill)
  await myhttp(call('PUT', 'zone', { data: {} }))
  // Only `saveDrill` has `eventLog` in its row, so the save of a zone leaves no entry.
  expect(track.mock.calls).toEqual([['saveDrill', { type: 'httpcall', success: true, status: 200 }]])
})
