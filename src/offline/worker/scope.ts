/** The part of a service worker's globals that we use; the project is checked against the DOM's types. */

export interface ExtendableEvent extends Event {
  waitUntil(work: Promise<unknown>): void
}

export interface FetchEvent extends ExtendableEvent {
  request: Request
  /**
   * Has to be called while the listener is still running, hence it takes a promise: the answer
   * itself may come later.
   */
  respondWith(answer: Promise<Response>): void
}

export interface WindowClient {
  url: string
  postMessage(message: unknown, transfer?: Transferable[]): void
}

export interface WorkerEvents {
  install: ExtendableEvent
  activate: ExtendableEvent
  fetch: FetchEvent
  message: ExtendableEvent & { data: unknown }
  sync: ExtendableEvent & { tag: string }
}

export interface WorkerScope {
  location: URL
  registration: ServiceWorkerRegistration
  clients: {
    claim(): Promise<void>
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<WindowClient[]>
  }
  skipWaiting(): Promise<void>
  addEventListener<Name extends keyof WorkerEvents>(
    name: Name,
    listener: (event: WorkerEvents[Name]) => void,
  ): void
}

/**
 * The DOM's types describe `globalThis` as a window, so the cast goes through `unknown`. It checks
 * nothing at run time.
 */
export const worker = globalThis as unknown as WorkerScope

/**
 * Includes pages that this worker doesn't control, such as those loaded before it took over.
 */
export const openPages = (): Promise<WindowClient[]> =>
  worker.clients.matchAll({ type: 'window', includeUncontrolled: true })

export async function sendToClients(message: object): Promise<void> {
  // Without an open page the message goes nowhere; it isn't kept for later.
  for (const page of await openPages()) page.postMessage(message, [])
}
