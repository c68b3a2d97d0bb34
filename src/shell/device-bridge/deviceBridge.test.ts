/*
 * Runs the bridge on a simulated phone, with the clock, the page's address and the window's
 * dialogs replaced by fakes, and checks what reaches the phone, the storage and the location. A
 * test arranges the storage and the address first, since startPhone creates and initializes the
 * bridge at once. It then acts through the bridge or the phone and calls settle, because most
 * bridge methods return before their work is done. Storage, window and document are shared between
 * tests, so beforeEach sets them up anew.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createBridge, installBridge } from './deviceBridge'
import type { PhoneShell } from './phoneShell'
import { simulatedShell } from './simulatedShell'

/**
 * vi.mock is lifted above the imports, so its factory can use this fake only if vi.hoisted creates
 * it just as early. It returns a promise because changeServer calls catch on the result.
 */
const { forgetAnswers } = vi.hoisted(() => ({ forgetAnswers: vi.fn(async () => {}) }))
vi.mock('@/offline/device/account', () => ({ forgetAnswers }))

const folder = 'file:///storage/emulated/0/Android/data/app/files/'
const data = new Blob(['x'])
const fail = () => Promise.reject(new Error('refused'))
/**
 * Even with a time of 0 this lets pending promise callbacks run, which is enough for work that
 * waits for no timer.
 */
const settle = (time = 0) => vi.advanceTimersByTimeAsync(time)
const moves = { assign: vi.fn(), replace: vi.fn(), reload: vi.fn() }
const visit = (path: string) =>
  vi.stubGlobal('location', Object.assign(new URL(path, 'https://localhost'), moves))
const alert = vi.fn()
const confirm = vi.fn()
const start = vi.fn()

type Simulated = ReturnType<typeof simulatedShell>
/**
 * Changes the shell or acts on the phone before the bridge exists. The result is ignored, so a
 * bare assignment or delete can serve as the body.
 */
type Prepare = (shell: Required<PhoneShell>, phone: Simulated['phone']) => unknown

/**
 * Returns once the start has run as far as it can without time passing. Timers set by the start,
 * such as the 450 ms for the status bar, are still pending then.
 */
async function startPhone(prepare: Prepare = () => {}, device?: { platform: string; version: string }) {
  const { shell, phone } = simulatedShell(device)
  prepare(shell as Required<PhoneShell>, phone)
  const bridge = createBridge(shell)
  bridge.initialize()
  await settle()
  return { bridge, phone }
}

beforeEach(() => {
  vi.useFakeTimers()
  // Also drops the return value that an earlier test gave to confirm, so an unexpected question
  // gets undefined, which counts as a refusal.
  vi.resetAllMocks()
  localStorage.clear()
  sessionStorage.clear()
  // With a server stored, a web link of another origin has to ask first. The tests for a first
  // server remove this entry.
  localStorage.setItem('SERVER', 'https://osh.example/')
  visit('/main.html#/')
  Object.assign(window, { alert, confirm, myApp: { start } })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

describe('the start', () => {
  // Android asks for "storage" below version 13 and for images and video in one request from 13
  // on; iOS asks for neither.
  it.each([
    ['Android', '12', ['push', 'camera', 'microphone', 'storage']],
    ['Android', '13', ['push', 'camera', 'microphone', 'images+video']],
    ['iOS', '17.4.1', ['push', 'camera', 'microphone']],
  ])('on %s %s asks for %j', async (platform, version, asked) => {
    const { bridge, phone } = await startPhone(undefined, { platform, version })
    // The status bar is styled 450 ms after the device is ready, and startPhone has not moved the
    // clock.
    await settle(450)
    expect(phone).toMatchObject({ asked, statusBar: '#3d3d3d' })
    expect([bridge.getIsAndroid(), bridge.getIsIos()]).toEqual([platform === 'Android', platform === 'iOS'])
    expect(localStorage.getItem('firebaseId')).toBe('simulated-push-token')
  })

  // The rejected check for the camera is caught on its own, so "camera" is missing from the list
  // while the requests after it still happen.
  it('keeps a stored token, and goes on after a failed request', async () => {
    localStorage.setItem('firebaseId', 'earlier')
    const { phone } = await startPhone(({ permissions }) => {
      permissions.isGranted = async (name) => (name === 'camera' ? fail() : false)
    })
    expect(phone.asked).toEqual(['push', 'microphone', 'images+video'])
    expect(localStorage.getItem('firebaseId')).toBe('earlier')
  })

  // startApplication looks for myApp at 0, 50 and 100 ms, finds it at 150 and sets no further
  // timer. The push request that never settles holds up the other permissions, but the start
  // doesn't await them.
  it('waits for the scripts of the page but not for the user, and starts once', async () => {
    delete window.myApp
    await startPhone(({ push }) => (push.requestPermission = () => new Promise(() => {})))
    await settle(120)
    window.myApp = { start }
    await settle(500)
    expect(start).toHaveBeenCalledOnce()
  })

  // Push is registered as the first step of asking for permissions, so without that part of the
  // shell it isn't requested either.
  it('says that no permission can be asked for, and starts without push', async () => {
    const { phone } = await startPhone((shell: PhoneShell) => delete shell.permissions)
    expect(alert).toHaveBeenCalledWith(expect.stringMatching(/^Hata!\n\nGerekli izinleri/))
    expect(phone.asked).toEqual([])
    expect(start).toHaveBeenCalledOnce()
  })

  // The link leads from the picker to another page, so followLink resolves with true and
  // startApplication is skipped.
  it('lets the link that opened the app win over the first page', async () => {
    visit('/server-picker.html')
    await startPhone((_shell, phone) => phone.openLink('tasmolinde://main#/task/7'))
    expect(moves.replace).toHaveBeenCalledWith('https://localhost/main.html#/task/7')
    expect(start).not.toHaveBeenCalled()
  })
})

describe('a web link', () => {
  it.each([
    ['https://osh.example', undefined, 'https://osh.example/', true],
    ['https://other.example', false, 'https://osh.example/', true],
    ['https://other.example', true, 'https://other.example', false],
  ])('of %s, answered with %s', async (origin, answer, server, isRemembered) => {
    for (const key of ['loginData', 'userProfile']) localStorage.setItem(key, '{}')
    confirm.mockReturnValue(answer)
    const { bridge } = await startPhone()
    bridge.handleOpenURL({ url: `${origin}/main#/task/7` })
    await settle()
    expect(confirm).toHaveBeenCalledTimes(answer === undefined ? 0 : 1)
    expect(localStorage.getItem('SERVER')).toBe(server)
    for (const key of ['loginData', 'userProfile']) expect(!!localStorage.getItem(key)).toBe(isRemembered)
    expect(moves.replace).toHaveBeenCalledTimes(answer === false ? 0 : 1)
    // The link differs from the open /main.html#/ by its hash alone, so replace loads nothing
    // anew. After a change of server the page must therefore be reloaded as well.
    expect(moves.reload).toHaveBeenCalledTimes(answer ? 1 : 0)
    expect(forgetAnswers).toHaveBeenCalledTimes(answer ? 1 : 0)
    expect(!!localStorage.getItem('pendingLogout')).toBe(!!answer)
  })

  // Without a stored server there is nothing to ask about, yet changeServer still runs and clears
  // what was remembered, so a newly named server doesn't inherit a sign-in.
  it('that names the first server gives it no remembered sign-in', async () => {
    localStorage.removeItem('SERVER')
    localStorage.setItem('loginData', '{}')
    await startPhone((_shell, phone) => phone.openLink('https://other.example/login'))
    expect(localStorage.getItem('SERVER')).toBe('https://other.example')
    expect(localStorage.getItem('loginData')).toBeNull()
  })

  // An immediate reload would cancel the navigation that assign has begun, so it waits for a
  // visibilitychange that finds the document visible.
  it('that is short and of another server is opened, and the old page goes when the user returns', async () => {
    confirm.mockReturnValue(true)
    await startPhone((_shell, phone) => phone.openLink('https://other.example/rest/s/x1'))
    expect(moves.assign).toHaveBeenCalledWith('https://other.example/rest/s/x1')
    expect(moves.reload).not.toHaveBeenCalled()
    document.dispatchEvent(new Event('visibilitychange'))
    expect(moves.reload).toHaveBeenCalledOnce()
  })
})

it.each([
  ['https://localhost/main.html#/task/7', null],
  ['https://maps.example/', '_blank'],
])('a link to %s opens in the window %s', (href, target) => {
  installBridge(simulatedShell().shell)
  const link = Object.assign(document.createElement('a'), { href, target: '_blank' })
  // Keeps the click from navigating. The bridge listens on the document in the capture phase, so
  // it has already handled the target by then.
  link.addEventListener('click', (event) => event.preventDefault())
  document.body.append(link)
  link.click()
  expect(link.getAttribute('target')).toBe(target)
})

describe('a push message with a link', () => {
  const payload = { data: { url: 'main#/task/7' } }

  // Unsaved work holds back a link that merely arrived, but not one the user tapped. Listeners
  // hear of the message in all three cases.
  it.each([
    { isTapped: false, isUnsaved: false, follows: true },
    { isTapped: false, isUnsaved: true, follows: false },
    { isTapped: true, isUnsaved: true, follows: true },
  ])('%j', async ({ isTapped, isUnsaved, follows }) => {
    const { bridge, phone } = await startPhone()
    const heard: unknown[] = []
    bridge.eventEmitter.addEventListener('message', (event) => heard.push((event as CustomEvent).detail))
    // Cancelling beforeunload is how a page shows here that it has unsaved work.
    const object = (event: Event) => isUnsaved && event.preventDefault()
    window.addEventListener('beforeunload', object)
    phone.push(payload, isTapped)
    await settle()
    // The window outlives the test, and a listener left behind would make later pages count as
    // unsaved.
    window.removeEventListener('beforeunload', object)
    expect(moves.replace).toHaveBeenCalledTimes(follows ? 1 : 0)
    expect(heard).toEqual([{ payload, clickNotification: isTapped }])
  })

  // Following the tapped link leaves the login page before anything listens, so the message has to
  // wait for a later page. The two passes create new bridges as page loads would, and the second
  // must not deliver it again.
  it('that was tapped on an earlier page reaches the first listener, once', async () => {
    visit('/login.html')
    await startPhone((_shell, phone) => phone.push(payload, true))
    const listener = vi.fn()
    for (let page = 0; page < 2; page++) {
      const { bridge } = await startPhone()
      bridge.eventEmitter.addEventListener('message', listener)
      await settle()
    }
    expect(listener.mock.calls.map(([event]) => event.detail)).toEqual([{ payload, clickNotification: true }])
  })
})

describe('files', () => {
  // The ending is looked up in lower case but the name keeps its spelling. Without a dot the last
  // part gets ".pdf", even if it is "pdf" itself. The long name is cut to 120 characters: 116
  // letters and the 4 of ".png".
  it.each([
    ['/report.XLSX', 'report.XLSX', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
    ['/download?id=5', 'download?id=5.pdf', 'application/pdf'],
    ['/incident/pdf', 'pdf.pdf', 'application/pdf'],
    [`/${'ş'.repeat(300)}.png`, `${'ş'.repeat(116)}.png`, 'image/png'],
  ])('from %s', async (path, name, type) => {
    vi.stubGlobal('fetch', async () => ({ ok: true, blob: async () => data }))
    const { bridge, phone } = await startPhone()
    bridge.writeUrl(`https://osh.example/rest${path}`)
    await settle()
    expect(phone.opened).toEqual([{ address: folder + name, type }])
  })

  // Slashes and backslashes become "_" first, then the leading dots become one more: "..\a.pdf"
  // turns into ".._a.pdf" and then "__a.pdf".
  it.each([
    ['../../shared/a.pdf', '__.._shared_a.pdf'],
    ['..\\a.pdf', '__a.pdf'],
    ['..', '_'],
  ])('%s stays in the folder', async (wanted, name) => {
    const { bridge, phone } = await startPhone()
    bridge.writeFile(wanted, data, 'application/pdf')
    await settle()
    expect([...phone.files.keys()]).toEqual([folder + name])
  })

  // One case for each step that can fail: the answer's status, a web page in place of the file,
  // the folder, writing and opening. When opening fails, the folder is tried too, and still one
  // message appears.
  it.each<[RegExp, Prepare]>([
    [/could not be downloaded/, () => vi.stubGlobal('fetch', async () => new Response('', { status: 403 }))],
    [/could not be downloaded/, () => vi.stubGlobal('fetch', async () => new Response('<html>Sign in'))],
    [/dizin belirlenemedi/, ({ files }) => (files.directories = async () => ({}))],
    [/"a.pdf" could not be saved/, ({ files }) => (files.write = fail)],
    [/"a.pdf" olarak .* "Android\/data\/app\/files\/" klasörünü/, ({ files }) => (files.open = fail)],
  ])('tell %s', async (message, prepare) => {
    // Comes before startPhone so that a case can replace this working fetch with its own.
    vi.stubGlobal('fetch', async () => ({ ok: true, blob: async () => data }))
    const { bridge, phone } = await startPhone(prepare)
    bridge.writeUrl('https://osh.example/rest/a.pdf')
    await settle()
    expect(alert.mock.calls).toEqual([[expect.stringMatching(message)]])
    expect(phone.opened).toEqual([])
  })

  // Opening the folder passes no type. The data prefix is cut off before decoding, and "YWI="
  // gives "ab".
  it('open their folder when they are not to be opened themselves', async () => {
    const { bridge, phone } = await startPhone(undefined, { platform: 'iOS', version: '17' })
    bridge.writeFile(
      'a.png',
      bridge.b64toBlob('data:image/png;base64,YWI=', 'image/png'),
      'image/png',
      true,
      false,
    )
    await settle()
    expect(phone.opened).toEqual([{ address: 'file:///Documents/' }])
    expect(await phone.files.get('file:///Documents/a.png')!.text()).toBe('ab')
  })
})

// A missing address means that no picture was handed over, which has its own message; a rejection
// while taking or reading gives the general one.
it.each<[string, Partial<PhoneShell['camera']>]>([
  ['Tekrar deneyiniz', { takePicture: fail }],
  ['izin veriniz', { takePicture: async () => undefined }],
  ['Tekrar deneyiniz', { read: fail }],
])('a picture that fails says "%s"', async (message, camera) => {
  const { bridge } = await startPhone((shell) => Object.assign(shell.camera, camera))
  const take = vi.fn()
  bridge.getCameraPicture(take)
  await settle()
  expect(alert).toHaveBeenCalledWith(expect.stringContaining(message))
  expect(take).not.toHaveBeenCalled()
})

// An end at the app's own web address returns to the main page with the query of the login page,
// here "?a=1"; a failing page of the provider returns without it.
it.each([
  ['https://app.tasmolinde.example/done', 'https://localhost/main.html?a=1'],
  ['https://provider.example/down', 'https://localhost/main.html'],
])('the sign-in at a provider that ends at %s', async (failed, returnTo) => {
  visit('/login.html?a=1')
  const { bridge, phone } = await startPhone()
  const answer = { data: 'https://provider.example/?back=https://localhost/rest/in' }
  bridge.redirectWithOauth(answer, 'https://osh.example/rest', 'GOOGLE')
  phone.browser!.load()
  expect(phone.browser).toMatchObject({
    address: 'https://provider.example/?back=https://osh.example/rest/in&oauthProvider=GOOGLE',
    isShown: true,
  })
  phone.browser!.fail(failed)
  expect(moves.assign.mock.calls).toEqual([[returnTo]])
})
