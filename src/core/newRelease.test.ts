import { beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '@/ui/messages/myalert'

const script = (name: string) => `<script type="module" src="./assets/${name}.js"></script>`
const assign = vi.spyOn(location, 'assign').mockImplementation(() => {})

/** A page that runs the script "main-1", opened at this address. */
async function open(address = '/main#/zones') {
  history.replaceState(null, '', address)
  const own = document.createElement('script')
  own.type = 'text/plain'
  own.setAttribute('src', './assets/main-1.js')
  document.body.replaceChildren(own)
  // Later, so that nothing is loaded.
  own.type = 'module'
  vi.resetModules()
  const { newRelease } = await import('./newRelease')
  newRelease.askedAddress = () => '#/zone/7'
  return newRelease
}

function failToLoad(): Error {
  const payload = new Error('Failed to fetch dynamically imported module')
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
