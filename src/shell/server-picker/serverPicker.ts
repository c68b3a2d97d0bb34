/*
 * Keeps the state behind the server picker and decides whether the picker is needed at all. `init`
 * goes straight to the login page when localStorage holds a server; otherwise it proposes an
 * address and shows the picker. `setRestUrl` checks the address, probes it and stores it under
 * `serverKey`, which is what the next `init` looks for. Both work on the one reactive object that
 * `useServerPicker` returns, so a view follows their changes.
 */
import { reactive } from 'vue'
import { clientConfig, serverKey } from '@/core/config'

const attemptKey = 'LAST_ATTEMPTED_SERVER'
const settings = import.meta.env

export interface Edition {
  applicationName: string
  server: string
  icon: string
}

export const editions: Record<string, Edition> = {
  tasmolinde: { applicationName: 'Tasmolinde', server: settings.VITE_PUBLIC_SERVER, icon: 'tasmolinde' },
  morvanel: { applicationName: 'Morvanel', server: settings.VITE_MORVANEL_SERVER, icon: 'morvanel' },
  quillmar: { applicationName: 'quillmar', server: settings.VITE_QUILLMAR_SERVER, icon: 'quillmar' },
}
const developmentEnvironments = ['dev', 'live']

const turkish = {
  prompt: 'Sunucu adresini giriniz',
  tryApp: 'Test kullanıcısı oluşturarak uygulamamızı denemek için ',
  tryLink: 'tıklayınız',
  next: 'İLERLE',
  empty: 'Lütfen bir sunucu adresi giriniz.',
  format: 'URL http:// veya https:// ile başlamalıdır.',
  unreachable: 'Sunucu adresine erişilemiyor. Lütfen doğru adresi giriniz.',
  invalid: 'Geçersiz sunucu adresi!',
  failed: 'Sunucu bağlantısı kontrol edilirken hata oluştu.',
}
const english: typeof turkish = {
  prompt: 'Please enter server address.',
  tryApp: 'For trying our app with dummy user ',
  tryLink: 'click',
  next: 'NEXT',
  empty: 'Please enter a server address.',
  format: 'URL must start with http:// or https://',
  unreachable: 'Cannot access server address. Please enter correct address.',
  invalid: 'Invalid server address!',
  failed: 'Error occurred while checking server connection.',
}

/** Asks for the server of the phone build, checks that it answers and goes on to the login page. */
export function useServerPicker(browserLanguage = navigator.language) {
  const texts = browserLanguage.includes('tr') ? turkish : english
  const picker = reactive({
    texts,
    applicationName: 'Tasmolinde',
    address: settings.VITE_PUBLIC_SERVER as string,
    shown: false,
    probing: false,
    invalid: false,
    init,
    setRestUrl,
  })

  function init(editionKey = 'tasmolinde', environment = 'master'): void {
    if (localStorage.getItem(serverKey)) {
      location.replace('./login')
      return
    }
    // Only an own key counts, so a name such as `constructor` finds no inherited member and falls
    // back to the default edition.
    const edition = (Object.hasOwn(editions, editionKey) && editions[editionKey]) || editions.tasmolinde!
    // With `dev` or `live` the edition still sets the name and the icon, but no longer the server.
    const server = developmentEnvironments.includes(environment)
      ? settings.VITE_DEVELOPMENT_SERVER
      : edition.server
    picker.applicationName = edition.applicationName
    // An address tried before goes ahead of the configured one, so a mistyped one can be corrected
    // instead of typed anew.
    picker.address = localStorage.getItem(attemptKey) ?? server
    document.title = edition.applicationName
    document
      .querySelector('link[rel=icon]')
      ?.setAttribute('href', `asset/images/site/ico/${edition.icon}.ico`)
    picker.shown = true
  }

  async function setRestUrl(): Promise<void> {
    // A second press during a probe does nothing, so two probes of one picker never overlap.
    if (picker.probing) return
    const address = picker.address.trim()
    if (!address) return window.alert(texts.empty)
    if (!/^https?:\/\//.test(address)) return window.alert(texts.format)
    // Stored before the probe, so that an address that fails is still there for the next `init`;
    // empty and malformed ones have returned above.
    localStorage.setItem(attemptKey, address)
    picker.probing = true
    try {
      if (await clientConfig.probeUrl(`${address}/login`)) {
        localStorage.setItem(serverKey, address)
        location.assign('./login')
        return
      }
      picker.invalid = true
      window.alert(texts.unreachable)
    } catch {
      window.alert(texts.failed)
    } finally {
      // Runs after the early return too, so each outcome ends the probing state.
      picker.probing = false
    }
  }

  return picker
}
