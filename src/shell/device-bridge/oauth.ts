import type { PhoneShell } from './phoneShell'

/** Runs a provider's sign-in in the in-app browser, and goes on to the main page when that closes. */
export function signInAtProvider(
  shell: PhoneShell,
  given: unknown,
  restBase: string,
  provider?: string,
): void {
  if (typeof given !== 'string' || !/^https?:\/\//i.test(given)) return
  let address = given.replace(`${location.protocol}//${location.hostname}/rest`, () => restBase)
  if (provider && !address.includes('oauthProvider='))
    address += `${address.includes('?') ? '&' : '?'}oauthProvider=${encodeURIComponent(provider)}`

  let returnTo = new URL('./main.html', location.href).href
  const browser = shell.openBrowser(address)
  browser.onLoad(() => browser.show())
  browser.onLoadError((failed) => {
    const word = import.meta.env.VITE_PRODUCT_DOMAIN_WORD as string
    if (word && failed.includes(word)) {
      const here = new URL(location.href)
      here.pathname = here.pathname.replace(/login(?=(\.html)?$)/, 'main')
      returnTo = here.href
    }
    browser.close()
  })
  browser.onClose(() => location.assign(returnTo))
}
