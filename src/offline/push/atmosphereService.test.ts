/*
 * Tests the push channel against a mocked client: the test calls the handlers that the service
 * passed to `subscribe` and counts the subscriptions that follow. Time is faked, so reconnecting
 * is checked to the millisecond. The service keeps its state in module variables, so each test
 * imports it anew.
 */
import type { AtmosphereRequest } from 'atmosphere.js'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/**
 * `vi.mock` is moved above the imports, so what its factories use must be hoisted as well. The
 * service writes to `util` and reads `callbacks`, so both have to exist.
 */
const { client, auth } = vi.hoisted(() => ({
  client: { subscribe: vi.fn(), unsubscribe: vi.fn(), util: {}, callbacks: {} },
  auth: { user: Promise.resolve() as Promise<unknown> },
}))
vi.mock('atmosphere.js', () => ({ default: client }))
vi.mock('@/core/session/authService', () => ({ authService: auth }))

const assign = vi.fn()
async function settle(time = 0) {
  await vi.advanceTimersByTimeAsync(time)
  // Advancing the timers doesn't wait for a module that is still loading.
  await vi.dynamicImportSettled()
}

async function subscribed(page = 'http://osh.example/main') {
  // Stubbed before the import, for modules that read the location while they load.
  vi.stubGlobal('location', Object.assign(new URL(page), { assign }))
  const { atmosphereService } = await import('./atmosphereService')
  atmosphereService.subscribe()
  await settle()
  // Undefined as long as the service hasn't subscribed.
  return { atmosphereService, request: client.subscribe.mock.lastCall?.[0] as AtmosphereRequest }
}

beforeEach(() => {
  // Without this, a `destroyed` or `open` left by one test would decide the next.
  vi.resetModules()
  vi.resetAllMocks()
  vi.useFakeTimers()
  auth.user = Promise.resolve()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it.each([
  ['https://osh.example', 'wss://osh.example', 'https://osh.example:81', true],
  ['http://httpserver:8080', 'ws://httpserver:8080', 'http://httpserver:8080', false],
])('reaches %s at %s, else at %s', async (server, socket, polling, enableProtocol) => {
  vi.stubGlobal('deviceBridge', {})
  localStorage.setItem('SERVER', server)
  const { request } = await subscribed('http://localhost:81/main')
  expect(request).toMatchObject({ webSocketUrl: `${socket}/wsatmosphere`, enableProtocol })
  // The handler changes the request in place. A server without a port gets the page's, here 81;
  // one that names 8080 keeps it.
  request.onTransportFailure('', request)
  expect(request.url).toBe(`${polling}/httpatmosphere`)
})

it('passes on messages, but no keep-alive and nothing unreadable', async () => {
  const { request } = await subscribed()
  const heard: unknown[] = []
  ;(await import('@/ui/events')).events.on('ReceivedBroadcast', (message) => heard.push(message))
  // Only the last two get through: a message needs no type, but it must be an object and neither
  // ping nor pong.
  for (const responseBody of [undefined, '  ', 'X', 'null', '{"type":"pong"}', '{"type":"X"}', '{"a":1}'])
    request.onMessage({ responseBody })
  expect(heard).toEqual([{ type: 'X' }, { a: 1 }])
})

it.each([
  [{ status: 200, reasonPhrase: 'OK' }, false, 2],
  [{ status: 200, reasonPhrase: 'OK' }, true, 1],
  [{ status: 200, reasonPhrase: 'Replaced' }, false, 1],
  [{ status: 200, error: true }, false, 1],
  [{ status: 501 }, false, 1],
])('closed with %j and reopened (%s), it has subscribed %i times', async (response, reopens, times) => {
  const { request } = await subscribed()
  request.onOpen()
  request.onClose(response)
  // One millisecond short of the reconnect interval of 5000, so the timer is still pending. A
  // reopening now makes its `subscribe` do nothing, since the channel counts as open.
  await settle(4999)
  expect(client.subscribe).toHaveBeenCalledOnce()
  if (reopens) request.onReopen()
  await settle(1)
  expect(client.subscribe).toHaveBeenCalledTimes(times)
})

it('opens the channel again that the client gave up after a long silence, and tells', async () => {
  const { request } = await subscribed()
  const returned = vi.fn()
  ;(await import('@/ui/events')).events.on('push-channel-returned', returned)
  request.onOpen()
  request.onReopen()
  // A first opening is no return: the event needs a loss before it.
  expect(returned).not.toHaveBeenCalled()
  request.onClientTimeout()
  await settle()
  expect(client.subscribe).toHaveBeenCalledTimes(2)
  request.onOpen()
  expect(returned).toHaveBeenCalledOnce()
})

it.each([
  { status: 0, leaves: false, goesOn: true },
  { status: 404, leaves: false, goesOn: true },
  { status: 403, leaves: true, goesOn: true },
  { status: 503, leaves: false, goesOn: false },
])('after an error: %j', async ({ status, leaves, goesOn }) => {
  const { atmosphereService, request } = await subscribed()
  request.onOpen()
  request.onError({ status })
  // An error alone starts no new subscription; this call shows whether the service still accepts
  // one. After 503 it has destroyed itself, so the count stays at 1.
  atmosphereService.subscribe()
  await settle()
  expect(assign.mock.calls).toEqual(leaves ? [['/login?sessionEnded=true']] : [])
  expect(client.subscribe).toHaveBeenCalledTimes(goesOn ? 2 : 1)
})

it.each([false, true])('waits for the user; destroyed meanwhile: %s', async (isDestroyed) => {
  let signIn = (_user: unknown) => {}
  auth.user = new Promise((resolve) => (signIn = resolve))
  const { atmosphereService, request } = await subscribed()
  expect(request).toBeUndefined()
  // The service is already waiting for the user here, so it has to check again after the wait.
  if (isDestroyed) atmosphereService.destroy()
  signIn({})
  await settle()
  expect(client.subscribe).toHaveBeenCalledTimes(isDestroyed ? 0 : 1)
})
