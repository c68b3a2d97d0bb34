import { storedText } from './storage'

/** Where the phone build keeps the server that its user chose. */
export const serverKey = 'SERVER'

function serverAddress(): string {
  const chosen = 'deviceBridge' in window && storedText(serverKey).load()
  return (chosen || location.origin).replace(/\/+$/, '')
}

/** The client's configuration: fixed when it is built, but for the server's address. */
export const clientConfig = {
  get restBaseUrl(): string {
    return `${serverAddress()}/rest`
  },
  /** The server's host name, with its port when the address has one. */
  get serverHost(): string {
    return serverAddress().split('/')[2] ?? ''
  },
  /** The login page stands beside the others, wherever the client is installed. */
  get loginPagePath(): string {
    return new URL('./login', location.href).pathname
  },
  isLoginPage(): boolean {
    return location.pathname.startsWith(this.loginPagePath)
  },
  /** Leaves for the login page; `sessionEnded` makes it say why. */
  goToLogin(sessionEnded = false): void {
    // The browser's way back would show the user's records again as they were left.
    window.addEventListener('pageshow', ({ persisted }) => persisted && location.reload())
    location.assign(this.loginPagePath + (sessionEnded ? '?sessionEnded=true' : ''))
  },
  analyticsEnabled: import.meta.env.VITE_ANALYTICS === 'true',
  supportEmail: import.meta.env.VITE_SUPPORT_EMAIL as string,
  buildOptions: { BUILD_OPTIONS: { ISDEBUG: import.meta.env.DEV } },
  configReady: (): Promise<void> => Promise.resolve(),
  /** True when the address answers, false when it does not. */
  async probeUrl(address: string): Promise<boolean> {
    const url = new URL(address)
    try {
      const answer = await fetch(url, {
        mode: 'no-cors',
        cache: 'no-store',
        signal: AbortSignal.timeout(15_000),
      })
      return answer.type === 'opaque' || answer.ok
    } catch {
      return false
    }
  },
}
