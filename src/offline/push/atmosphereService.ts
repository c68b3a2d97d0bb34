import atmosphere, { type AtmosphereRequest, type AtmosphereResponse } from 'atmosphere.js'
import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { parseAnswer } from '@/core/http/json'
import { leaveForLogin } from '@/core/leaving'
import { once } from '@/core/once'
import { authService } from '@/core/session/authService'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

export interface PushedMessage {
  type?: string
  [member: string]: unknown
}

declare module '@/ui/events' {
  interface AppEvents {
    /** The server has pushed a message to this page. */
    ReceivedBroadcast: PushedMessage
    /** The channel was lost for a time, and is there again: messages may have been missed. */
    'push-channel-returned': undefined
  }
}

const reconnectInterval = 5000

let open = false
let wasLost = false
let destroyed = false

const prepareClient = once(async () => {
  atmosphere.util.log = () => {}
  // The service sees to the page's end itself.
  window.removeEventListener('unload', atmosphere.callbacks.unload)
  window.removeEventListener('beforeunload', atmosphere.callbacks.beforeUnload)
  window.addEventListener('pagehide', closeWithPage)
})

function connectionRequest(): AtmosphereRequest {
  const { serverHost, restBaseUrl } = clientConfig
  const isSecure = restBaseUrl.startsWith('https:')
  const scheme = isSecure ? 'https' : 'http'
  const usesBeacon = isSecure && !deviceDetectorService.isPhoneApp && !!navigator.sendBeacon
  return {
    webSocketUrl: `${isSecure ? 'wss' : 'ws'}://${serverHost}/wsatmosphere`,
    // The close notice goes here, and a beacon takes no socket's address.
    url: `${scheme}://${serverHost}/wsatmosphere`,
    transport: 'websocket',
    fallbackTransport: 'long-polling',
    connectTimeout: 10_000,
    timeout: 60_000,
    reconnectInterval,
    maxReconnectOnClose: 3,
    pollingInterval: 60_000,
    enableProtocol: isSecure,
    unloadBackwardCompat: !usesBeacon,
    contentType: 'application/json;charset=UTF-8',
    headers: { 'X-Atmosphere-WebSocket-Proxy': 'true' },
    dropHeaders: false,
    enableXDR: true,
    withCredentials: true,
    // Otherwise the client keeps the status of a refusal to itself.
    reconnectOnServerError: false,
    logLevel: 'none',
    onOpen,
    onReopen: onOpen,
    onClose,
    onError,
    onClientTimeout,
    onMessage,
    onTransportFailure(_reason, request) {
      const port = !serverHost.includes(':') && location.port ? `:${location.port}` : ''
      request.url = `${scheme}://${serverHost}${port}/httpatmosphere`
    },
  }
}

function onOpen(): void {
  open = true
  if (wasLost) events.emit('push-channel-returned')
  wasLost = false
}

function lose(): void {
  open = false
  wasLost = true
}

/** The client gives status 200 to a connection that had been open, and "OK" where it has no reason. */
const isCleanClose = ({ status, error, reasonPhrase }: AtmosphereResponse) =>
  status === 200 && !error && (!reasonPhrase || reasonPhrase === 'OK')

function onClose(response: AtmosphereResponse): void {
  if (destroyed) return
  lose()
  if (isCleanClose(response)) clock.after(reconnectInterval, atmosphereService.subscribe)
}

function onError({ status = 0 }: AtmosphereResponse): void {
  if (destroyed) return
  lose()
  if (status >= 500) atmosphereService.destroy()
  if (status === 401 || status === 403) leaveForLogin()
}

/** After a computer has slept, too. */
function onClientTimeout(): void {
  lose()
  atmosphereService.subscribe()
}

function onMessage({ responseBody = '' }: AtmosphereResponse): void {
  let message: PushedMessage | null
  try {
    message = parseAnswer(responseBody) as PushedMessage | null
  } catch {
    return
  }
  if (!message || typeof message !== 'object' || message.type === 'ping' || message.type === 'pong') return
  events.emit('ReceivedBroadcast', message)
}

async function start(): Promise<void> {
  await authService.user
  await prepareClient()
  if (open || destroyed) return
  // An earlier subscription may be about to reconnect, and every message would come twice.
  atmosphere.unsubscribe()
  atmosphere.subscribe(connectionRequest())
}

/** Not at "beforeunload": the user may still decide to stay. */
function closeWithPage({ persisted }: PageTransitionEvent): void {
  if (!open || persisted) return
  const { sendBeacon } = navigator
  if (!deviceDetectorService.isPhoneApp) navigator.sendBeacon = () => true
  atmosphereService.destroy()
  navigator.sendBeacon = sendBeacon
}

/**
 * The channel over which the server tells the open page something.
 *
 * @example
 * const stop = events.on('ReceivedBroadcast', (message) => refresh(message))
 */
export const atmosphereService = {
  /** Opens the channel once the user is known. The page does without one that can't be started. */
  subscribe(): void {
    if (!open && !destroyed) start().catch(() => {})
  },

  /** For the rest of the page's life. */
  destroy(): void {
    destroyed = true
    open = false
    try {
      atmosphere.unsubscribe()
    } catch {
      // The server ends a connection that stays silent.
    }
  },
}
