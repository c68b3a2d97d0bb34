/*
 * Checks that a page whose script has gone moves to the server's newer release, and stays where it
 * is when there is none. `serve` decides which page `fetch` gives, `open` imports the module
 * afresh, and `failToLoad` sends the event it listens for. `serve` has to come before
 * `failToLoad`, because the module starts fetching as soon as it hears the event.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '@/ui/messages/myalert'

const script = (name: string) => `<script type="module" src="./assets/${name}.js"></script>`
const assign = vi.spyOn(location, 'assign').mockImplementation(() => {})

let close = () => {}

/** A page that runs the script "main-1", opened at this address in place of the last one. */
async function open(address = '/main#/zones') {
  // Without this the listener of the last import would answer the next event too, and could call
  // `assign` itself.
  close()
  history.replaceState(null, '', address)
  const own = document.createElement('script')
  own.type = 'text/plain'
  own.setAttribute('src', './assets/main-1.js')
  document.body.replaceChildren(own)
  // Later, so that nothing is loaded.
  own.type = 'module'
  // The module reads the address and keeps its state when it is evaluated, so the address is set
  // first and the import comes last.
  vi.resetModules()
  const listening = vi.spyOn(window, 'addEventListener')
  const { newRelease } = await import('./newRelease')
  const [type, listener] = listening.mock.calls.find(([type]) => type === 'vite:preloadError')!
  listening.mockRestore()
  close = () => window.removeEventListener(type, listener)
  // The browser is still at "#/zones", so a target with "#/zone/7" can only come from here.
  newRelease.askedAddress = () => '#/zone/7'
  return newRelease
}

function failToLoad(): Error {
  const payload = new Error('Failed to fetch dynamically imported module')
  // Listeners run before `dispatchEvent` returns, so the failure is already noted. It is looked up
  // by identity: callers must pass on this very object.
  window.dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  return payload
}

const serve = (page: string) => vi.stubGlobal('fetch', async () => new Response(page))
beforeEach(() => assign.mockClear())

test('loads the client anew, once, where its scripts were replaced', async () => {
  serve(script('main-2'))
  const release = await open()
  expect(await release.explains(failToLoad())).toBe(true)
  expect(await release.explains(new Error('of another kind'))).toBe(false)
  const [address] = assign.mock.calls[0]!
  expect(new URL(address).hash).toBe('#/zone/7')

  // A cache on the way has given the old page again.
  assign.mockClear()
  // This address names main-2 as its release. The server gives main-2 again, which equals
  // `loadedFor`, so there is no second load.
  const again = await open(String(address))
  expect(location.href).toMatch(/\/main#\/zone\/7$/)
  expect(await again.explains(failToLoad())).toBe(false)
  expect(assign).not.toHaveBeenCalled()
})

test.each([
  ['the same release', script('main-1')],
  ["a proxy's page", '<title>Sign in to the network</title>'],
])('stays where the server gives %s', async (_what, page) => {
  serve(page)
  const release = await open()
  expect(await release.explains(failToLoad())).toBe(false)
  expect(assign).not.toHaveBeenCalled()
  expect(toasts).toEqual([])
})

test('a shown page can be worked with until the worker has the new release, and the page asked for meanwhile opens', async () => {
  serve(script('main-2'))
  const worker = Object.assign(new EventTarget(), { state: 'installing' })
  const registration = { update: async () => {}, installing: worker }
  vi.stubGlobal('navigator', { serviceWorker: { getRegistration: async () => registration } })
  const release = await open()
  const { page } = await import('./page')
  release.askedAddress = () => undefined
  failToLoad()
  // Time for `loadAnew` to get past its fetch and wait for the worker.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(page.stateBeingChanged).toBe(false)

  release.askedAddress = () => '#/zone/7'
  // The first load is still pending, so this failure joins it and only changes the address wanted.
  const explained = release.explains(failToLoad())
  expect(page.stateBeingChanged).toBe(true)
  expect(assign).not.toHaveBeenCalled()
  worker.state = 'activated'
  worker.dispatchEvent(new Event('statechange'))
  expect([await explained, page.stateBeingChanged]).toEqual([true, false])
  expect(new URL(String(assign.mock.calls[0]![0])).hash).toBe('#/zone/7')
})
