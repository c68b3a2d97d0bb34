/*
 * Checks the server addresses, the recognition of login pages and the departure to them, all
 * against a faked `location`. The tests call `open` first, because the configuration works its
 * addresses out from `location` whenever they are read. One `assign` mock serves the whole file
 * and is cleared before each test; faked globals are undone after it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { clientConfig, serverKey } from './config'
import { goToLiteratureLogin, isLiterature } from './session/login/literature'

/**
 * `assign` is declared below, which works because it is read only when `open` is called. A URL
 * object already offers the `origin`, `pathname` and `href` that the configuration reads.
 */
const open = (address: string) => vi.stubGlobal('location', Object.assign(new URL(address), { assign }))
const assign = vi.fn()

beforeEach(() => assign.mockClear())
afterEach(() => vi.unstubAllGlobals())

describe('the server', () => {
  it.each([
    ['https://osh.example/main', undefined, 'https://osh.example/rest', 'osh.example'],
    ['https://localhost/main', 'http://10.0.0.5:8080/', 'http://10.0.0.5:8080/rest', '10.0.0.5:8080'],
  ])('of %s with %s chosen', (page, chosen, rest, host) => {
    open(page)
    // The first case stores an address too, but has no device bridge, so the page's own origin
    // must win.
    localStorage.setItem(serverKey, chosen ?? 'https://stale.example')
    if (chosen) vi.stubGlobal('deviceBridge', {})
    expect(clientConfig.restBaseUrl).toBe(rest)
    expect(clientConfig.serverHost).toBe(host)
  })
})

describe('the login page', () => {
  it.each([
    ['https://osh.example/login?newAccount', true],
    ['https://osh.example/client/login.html#/', true],
    ['https://osh.example/main#/login', false],
    ['https://login.osh.example/client/tokened', false],
  ])('%s: %s', (page, isLogin) => {
    open(page)
    expect(clientConfig.isLoginPage()).toBe(isLogin)
    // The third page has `/login` only in its hash: its address contains the login path, yet it is
    // no login page.
    expect(page.includes(clientConfig.loginPagePath)).toBe(isLogin || page.includes('#/login'))
  })

  it('opens beside the page that is left', () => {
    open('https://osh.example/client/main?x=1#/incidents')
    clientConfig.goToLogin(true)
    expect(assign).toHaveBeenCalledWith('/client/login?sessionEnded=true')
  })

  it('has no way back to what the user left', () => {
    open('https://osh.example/main')
    const reload = vi.fn()
    Object.assign(location, { reload })
    clientConfig.goToLogin()
    const show = (persisted: boolean) =>
      window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted }))
    // `persisted` is true only when the browser brings a page back from its back/forward cache; an
    // ordinary showing must not reload.
    show(false)
    expect(reload).not.toHaveBeenCalled()
    show(true)
    // The listener from the previous test is still on `window` and fires as well, so the number of
    // calls isn't checked.
    expect(reload).toHaveBeenCalled()
  })

  it('is another one in the literature-scan edition', () => {
    open('https://osh.example/literature-client/main')
    vi.stubEnv('VITE_LITERATURE_LOGIN', 'https://scan.example/sign-in?edition=lit')
    expect(isLiterature()).toBe(true)
    goToLiteratureLogin(true)
    // The configured address already has a query, so the flag has to join it with `&`.
    expect(String(assign.mock.lastCall?.[0])).toBe(
      'https://scan.example/sign-in?edition=lit&sessionEnded=true',
    )
  })
})
