import type { HttpAnswer, RequestConfig, ServiceDef } from './types'

export interface UploadRequest {
  url: string
  headers: Record<string, string>
  data: unknown
  file: Blob
  fileFormDataName: string
  /** The record that the file was chosen for: with that it goes, whichever others it names. */
  recordId?: string
}

/** What the request layer asks of offline operation, which registers itself when it is there. */
export interface OfflineHooks {
  isOffline(): boolean
  setOffline(offline: boolean): void
  /** Switches offline mode on if the server can't be reached; for a request that is long without an answer. */
  checkLine(): Promise<void>
  /** Whether a file that is on its way is also held on the device. */
  keepsFiles(): boolean
  /** A file was chosen: sealed by the time it is sent, it keeps nobody waiting. */
  sealAhead(file: Blob): void
  /**
   * Keeps a write on the device until what this answers with is called: a phone may close the page at any moment.
   * Nobody has to wait for it.
   */
  hold(request: RequestConfig | UploadRequest): (isDone: boolean) => void
  /** Asked before a request is sent: the answer of the queue for a write that must not overtake queued ones. */
  holdBack(config: RequestConfig): Promise<HttpAnswer | null>
  holdBackUpload?(request: UploadRequest): Promise<{ data: unknown; status: number } | null>
  /** The server's answer, with the writes that it has not got yet. */
  withQueuedWrites(response: HttpAnswer): Promise<HttpAnswer>
  /** Keeps what offline reads will need; never fails the caller. */
  cacheQueryResponse(response: HttpAnswer): Promise<void> | void
  /** An answer in place of the one that did not come, or null. */
  handleOfflineFallback(
    config: RequestConfig,
    row: ServiceDef | null,
    failure: HttpAnswer,
  ): Promise<HttpAnswer | null>
  handleOfflineUploadFallback(
    request: UploadRequest,
    row: ServiceDef | null,
    failure: { status: number; data: unknown },
  ): Promise<{ data: unknown; status: number } | null>
}

export const offline: OfflineHooks = {
  isOffline: () => false,
  setOffline: () => {},
  checkLine: async () => {},
  keepsFiles: () => false,
  sealAhead: () => {},
  hold: () => () => {},
  holdBack: async () => null,
  withQueuedWrites: async (response) => response,
  cacheQueryResponse: () => {},
  handleOfflineFallback: async () => null,
  handleOfflineUploadFallback: async () => null,
}

export function registerOffline(hooks: Partial<OfflineHooks>): void {
  Object.assign(offline, hooks)
}

export interface ReplayOutcome {
  outcome: 'delegate' | 'handled' | 'replay-failed' | 'replayed'
  success?: boolean
  response?: HttpAnswer
}

/** How a 401 is dealt with on a page without a signed-in user; other pages leave it alone. */
export interface TokenRecovery {
  scheduleReplay(
    config: RequestConfig,
    failure: HttpAnswer,
    replay: () => Promise<{ ok: boolean; response: HttpAnswer }>,
  ): Promise<ReplayOutcome>
  handleBypass401(failure: HttpAnswer): boolean
}

export const tokenRecovery: TokenRecovery = {
  scheduleReplay: async () => ({ outcome: 'delegate' }),
  handleBypass401: () => false,
}

export function registerTokenRecovery(recovery: TokenRecovery): void {
  Object.assign(tokenRecovery, recovery)
}

/** The analytics client, when a build has one. */
export const analytics = {
  track: (_event: string, _properties: Record<string, unknown>): void => {},
  identify: (_id: string, _traits: Record<string, unknown>): void => {},
}

export const session = {
  /** The signed-in user, for what has to wait until one is known. */
  user: Promise.resolve() as Promise<unknown>,
  /** False once the browser's session is no longer that of the page's user; nothing is sent then. */
  isCurrent: (): boolean => true,
  /** Aborted at that moment, for what is asked about the session. */
  ended: new AbortController().signal,
}

export function registerUser(user: Promise<unknown>): void {
  session.user = user
}

/** Moves between the page's states; a page without states opens the main page. */
export interface Navigation {
  go(state: string): Promise<void>
  /** Opens an address of the main page, such as "employee/<id>". */
  open(address: string): void
}

export const navigation: Navigation = {
  go: async () => location.assign('./main'),
  open: (address) => location.assign(`./main#/${address}`),
}

export function registerNavigation(own: Navigation): void {
  Object.assign(navigation, own)
}
