/*
 * Feeds made-up failures to the error handler and checks what follows: messages, dialogs, events,
 * the way to the login page and the report to the server. `fail` builds the answer, and the tests
 * then read `toasts`, `alerts`, `openDialogs` and `heard`, which live as long as the module. The
 * hooks therefore empty them around each test and move a fake clock on, because the handler
 * remembers an earlier 401 for a while.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { page } from '@/core/page'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { alerts, toasts } from '@/ui/messages/myalert'
import { addTexts } from '@/ui/translate'
import { myhttpErrorHandler } from './errorHandler'
import { errorSubmitter } from './errorSubmitter'
import { refusedReads } from './forbiddenDialog'
import { navigation, offline, registerUser, tokenRecovery } from './hooks'
import { testServer } from './testServer'
import type { RequestConfig, ServiceDef } from './types'

// Nothing is rendered: the tests read the props of the open dialogs, so an empty component will
// do.
vi.mock('@/ui/dialogs/QuestionDialog.vue', () => ({ default: {} }))

// The expected messages come from these few texts, so a missing key is as deliberate as a present
// one: the reason `NEW` has none and leads to the last resort.
addTexts('tr', {
  SERVICE_MESSAGES: {
    GENERAL: {
      STATUS_0: 'Yanıt yok: %s',
      STATUS_403: 'Yetkiniz yok',
      STATUS_404: 'Yok: %s',
      STATUS_OTHER: 'Hata: %s',
    },
    SERVER: { COMPANY_NOT_FOUND: '{{param1}} içinde {{param0}} yok', WRONG_PASSWORD: 'Yanlış parola' },
    TULAN_SYS_7: 'Kod yedi',
    saveZone: { success: 'Kaydedildi' },
    report: { failure: 'Rapor alınamadı' },
    scan: { notFound: 'Bu kod tanınmıyor' },
    MAY_BE_DONE: { LOOK_FIRST: 'Yapılmış olabilir' },
    FORBIDDEN_BOOTBOX: { HEADER: 'Yetkiniz yok', CONTENT: 'Destek: ' },
  },
})

/**
 * This row has a text for success but none for failure and no `pop`; the next one has a failure
 * text and `pop`. The tests below tell the two apart by "danger" and "error".
 */
const row: ServiceDef = { name: 'saveZone', pattern: /x/ }
const rowWithText: ServiceDef = { name: 'report', pattern: /x/, pop: true }

interface Failing extends Partial<RequestConfig> {
  path?: string
  row?: ServiceDef | null
}
/**
 * By default a failed, visible GET of `tulan/zone` without a row. `more` is spread last, so a test
 * can replace any field of the request, such as `method` or `showError`.
 */
function fail(
  status: number,
  data: unknown = null,
  { path = 'tulan/zone', row = null, ...more }: Failing = {},
) {
  const url = `https://server/rest/${path}`
  const config: RequestConfig = {
    method: 'GET',
    url,
    withCredentials: true,
    cache: false,
    showError: true,
    headers: {},
    ...more,
  }
  myhttpErrorHandler(row, { status, data, config, headers: () => null })
}
/**
 * Toasts come before alerts, whatever the order in which they appeared.
 */
const shown = () => [...toasts, ...alerts].map(({ type, message }) => `${type}: ${message}`)
/**
 * Dialogs open only after a dynamic import, so a look at `openDialogs` without this wait could
 * find it empty too early.
 */
const dialogs = () => vi.dynamicImportSettled().then(() => openDialogs.map(({ props }) => props.title))

const heard: string[] = []
// Registered once for all tests, which is why `heard` is emptied before each and the listeners
// stay.
events.on('submit-error', () => heard.push('submit-error'))
events.on('serviceUnavailable', () => heard.push('serviceUnavailable'))

let now = 0
let goToLogin = vi.fn<(sessionEnded?: boolean) => void>()
beforeEach(() => {
  // Far from the last test, so that its 401 is forgotten.
  vi.useFakeTimers({ now: (now += 3_600_000) })
  // Emptied in place: the handler writes to these same arrays, so a new array would not be seen by
  // it.
  toasts.splice(0)
  alerts.splice(0)
  heard.splice(0)
  goToLogin = vi.spyOn(clientConfig, 'goToLogin').mockReturnValue()
})
afterEach(async () => {
  // Closing can take the dialog out of `openDialogs`, so the loop runs over a copy. The second
  // that follows lets whatever the closing started finish while `goToLogin` and the others are
  // still mocked.
  for (const dialog of [...openDialogs]) dialog.close()
  await vi.advanceTimersByTimeAsync(1000)
  vi.restoreAllMocks()
})

describe('no answer', () => {
  it('goes offline and says which address', () => {
    const goOffline = vi.spyOn(offline, 'setOffline')
    fail(0)
    expect(goOffline).toHaveBeenCalledWith(true)
    expect(shown()).toEqual(['error: Yanıt yok: https://server/rest/tulan/zone'])
  })

  // The first three failures stay unseen, each for its own reason. The 409 comes while the device
  // still counts as offline, yet it is shown, since it proves that a server answered.
  it('is passed over for silent calls, error reports and while offline, but an answer is not', () => {
    const goOffline = vi.spyOn(offline, 'setOffline')
    fail(0, null, { showError: false })
    fail(-1, null, { path: 'tulan/error' })
    vi.spyOn(offline, 'isOffline').mockReturnValue(true)
    fail(0)
    expect(goOffline).not.toHaveBeenCalled()
    expect(shown()).toEqual([])
    fail(409, { Def: 'WRONG_PASSWORD' })
    expect(shown()).toEqual(['error: Yanlış parola'])
  })
})

// A single 401 is only remembered; a second one within a minute leaves the page. With 59 seconds
// between them `goToLogin` is called once, with 61 not at all, and neither case shows a message.
describe('401', () => {
  it.each([
    [59_000, 1],
    [61_000, 0],
  ])('the second one after %i ms leaves for the login page %i times', async (pause, times) => {
    fail(401)
    expect(goToLogin).not.toHaveBeenCalled()
    vi.advanceTimersByTime(pause)
    fail(401)
    await vi.advanceTimersByTimeAsync(0)
    expect(goToLogin).toHaveBeenCalledTimes(times)
    expect(shown()).toEqual([])
  })

  it('of the user itself ends the session at once', async () => {
    fail(401, null, { path: 'tulan/user/self' })
    // Moves no time, but lets waiting promises run, as the way to the login page isn't taken
    // synchronously.
    await vi.advanceTimersByTimeAsync(0)
    expect(goToLogin).toHaveBeenCalledWith(true)
  })

  it('is left to the token page', () => {
    vi.spyOn(tokenRecovery, 'handleBypass401').mockReturnValue(true)
    fail(401, null, { path: 'tulan/user/self' })
    expect(goToLogin).not.toHaveBeenCalled()
  })

  it('shows the reason on the login page', () => {
    vi.spyOn(clientConfig, 'isLoginPage').mockReturnValue(true)
    fail(401, { Def: 'WRONG_PASSWORD' })
    expect(shown()).toEqual(['error: Yanlış parola'])
  })

  it.each<[string, Failing, number]>([
    ['a save', { method: 'PUT' }, 1],
    ['a GET that acts', { path: 'tulan/task/1/complete', row }, 1],
    ['a read', {}, 0],
    ['a query', { method: 'POST', path: 'tulan/zone/query' }, 0],
    ['an error report', { method: 'POST', path: 'tulan/error' }, 0],
  ])('of %s tells that nothing was saved, if it was to save', async (_what, call, questions) => {
    // One 401 is enough here: a lost save asks at once, and agreeing leads to the login page.
    // Reads, queries and error reports open nothing, so `openDialogs[0]` is undefined and the page
    // stays.
    fail(401, null, call)
    expect(await dialogs()).toHaveLength(questions)
    openDialogs[0]?.close(true)
    await vi.advanceTimersByTimeAsync(0)
    expect(goToLogin).toHaveBeenCalledTimes(questions)
  })

  // While the question is open, neither a second 401 nor one of the user itself may leave the page
  // or ask again. After the answer `false` a further lost save doesn't ask either.
  it('leaves the page alone while it asks, and with whoever stays', async () => {
    fail(401, null, { method: 'PUT' })
    fail(401)
    fail(401, null, { path: 'tulan/user/self' })
    expect(await dialogs()).toHaveLength(1)
    openDialogs[0]!.close(false)
    await vi.advanceTimersByTimeAsync(0)
    fail(401, null, { method: 'PUT' })
    expect(await dialogs()).toHaveLength(1)
    expect(goToLogin).not.toHaveBeenCalled()
  })
})

describe('403', () => {
  it('opens one dialog for many answers, and leads back or home', async () => {
    const back = vi.spyOn(history, 'back').mockImplementation(() => {})
    // The first target is refused and the second accepted, which shows the fallback from
    // `home.dashboard` to `home`.
    const go = vi
      .spyOn(navigation, 'go')
      .mockRejectedValueOnce(new Error('no such state'))
      .mockResolvedValue()
    page.stateBeingChanged = true
    fail(403, null, { method: 'PUT', row: rowWithText })
    fail(403, null, { method: 'PUT' })
    fail(403, null, { method: 'DELETE' })
    expect(await dialogs()).toEqual(['Yetkiniz yok'])
    expect(openDialogs[0]!.props.message).toBe(`Destek: ${clientConfig.supportEmail}`)
    // The row's own failure text still appears as a toast; the two calls without a row add nothing
    // to the one dialog.
    expect(shown()).toEqual(['error: Rapor alınamadı'])
    expect([heard, page.stateBeingChanged]).toEqual([[], false])

    openDialogs[0]!.close()
    await vi.advanceTimersByTimeAsync(200)
    expect(back).toHaveBeenCalledOnce()
    expect(go.mock.calls).toEqual([['home.dashboard'], ['home']])
  })

  it('is a toast above another dialog', async () => {
    // Stands for a form that is already open. Its `close` empties the list, so the clean-up after
    // the test can remove it like a real dialog.
    openDialogs.push({ id: 0, component: {}, props: { title: 'Form' }, close: () => openDialogs.splice(0) })
    fail(403, null, { method: 'PUT' })
    expect(await dialogs()).toEqual(['Form'])
    expect(shown()).toEqual(['error: Yetkiniz yok'])
  })

  // A refused read only sets `refusedReads.any`, and a silent one not even that. The POST to
  // `zone/query` counts as a read despite its method.
  it('of a read says nothing: only a page that needs it does', async () => {
    refusedReads.any = false
    fail(403, null, { row: rowWithText, showError: false })
    expect(refusedReads.any).toBe(false)
    fail(403, null, { row: rowWithText })
    fail(403, null, { method: 'POST', path: 'tulan/zone/query' })
    expect([await dialogs(), shown(), refusedReads.any]).toEqual([[], [], true])
  })
})

describe('the message', () => {
  // The first value looks like a placeholder itself. It has to come out unchanged, as "İzmir
  // içinde {{param1}} %s yok", so filled-in values must not be searched for placeholders again.
  const values = { Def: 'COMPANY_NOT_FOUND', DefParams: ['{{param1}} %s', 'İzmir'] }
  // Each row shows which text wins when several fit: the call's own over the reason, the code over
  // the reason, and after a 504 the warning that the save may be done even over the call's own.
  // `TULAN-SYS-7` is found under `TULAN_SYS_7`.
  it.each<[string, number, unknown, Failing, string]>([
    ['of the call itself', 500, values, { row: rowWithText }, 'error: Rapor alınamadı'],
    ['of the code', 500, { ...values, Code: 'TULAN-SYS-7' }, {}, 'error: Kod yedi'],
    ['of the reason, its values as they are', 500, values, {}, 'error: İzmir içinde {{param1}} %s yok'],
    ['inline when the pattern wants it', 500, { Def: 'WRONG_PASSWORD' }, { row }, 'danger: Yanlış parola'],
    [
      'of a save that may be done',
      504,
      null,
      { method: 'POST', row: rowWithText },
      'error: Yapılmış olabilir',
    ],
    ['of the status', 500, null, {}, 'error: Hata: https://server/rest/tulan/zone'],
    ['of a missing record', 404, null, {}, 'error: Yok: https://server/rest/tulan/zone'],
    [
      'of last resort',
      500,
      { Def: 'NEW', identifier: '%s 7' },
      {},
      'error: Sunucu hatası oluştu! (TULAN-SYS-002) (ID: %s 7)',
    ],
  ])('%s', (_what, status, data, call, expected) => {
    fail(status, data, call)
    expect(shown()).toEqual([expected])
    expect(heard[0]).toBe('submit-error')
  })

  // Three failures give two notices: the known reason gives none, the unfinished start one, and
  // the 500 without data the other.
  it('comes with a notice when the server is starting or gives no reason', () => {
    fail(500, { Def: 'COMPANY_NOT_FOUND' })
    expect(heard).not.toContain('serviceUnavailable')
    fail(503, { Def: 'STARTUP_NOT_FINISHED' })
    fail(500)
    expect(heard.filter((name) => name === 'serviceUnavailable')).toHaveLength(2)
  })
})

// `notFound` serves a 404 alone, which also raises no event; the 500 falls back to the text of the
// status.
it('of a call that looks for something says that it is not there, and only then', () => {
  const scan: ServiceDef = { name: 'scan', pattern: /x/, pop: true }
  fail(404, null, { row: scan })
  expect([shown(), heard]).toEqual([['error: Bu kod tanınmıyor'], []])
  fail(500, null, { row: scan })
  expect(shown()).toContain('error: Hata: https://server/rest/tulan/zone')
})

it('reports a failure after two seconds, once the user is known', async () => {
  // The server fails the report as well, so the test also shows that a failed report brings up no
  // message and no event.
  const server = testServer(() => ({ status: 500 }))
  let signIn = () => {}
  registerUser(new Promise<void>((resolve) => (signIn = resolve)))
  const errorRequest = { url: 'u', method: 'GET' } as RequestConfig
  const reporting = errorSubmitter({ errorRequest, serverError: { Def: 'X' } })
  await vi.advanceTimersByTimeAsync(2000)
  // The two seconds are over, but the user isn't known yet, so nothing may have been sent.
  expect(server.seen).toHaveLength(0)
  signIn()
  await reporting
  expect(server.seen).toMatchObject([
    {
      method: 'POST',
      path: 'tulan/error',
      body: { errorRequest, url: location.href, serverError: { Def: 'X' } },
    },
  ])
  expect([shown(), heard]).toEqual([[], []])

  for (const url of ['tulan/user/change-password-v2', '/rest/tulan/examination']) {
    // Not awaited, because the report waits on the fake clock that only the next statement moves
    // on; awaiting it here would hang.
    void errorSubmitter({
      errorRequest: { url, data: { value: 'secret' } } as RequestConfig,
      serverError: null,
    })
    await vi.advanceTimersByTimeAsync(2000)
    const { body } = server.seen.at(-1)!
    expect(body).toMatchObject({ errorRequest: { url } })
    // The address stays in the report, but the body of a password or health call must not appear
    // anywhere in it.
    expect(JSON.stringify(body)).not.toContain('secret')
  }
})
