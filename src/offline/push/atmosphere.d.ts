declare module 'atmosphere.js' {
  export interface AtmosphereResponse {
    status?: number
    reasonPhrase?: string
    responseBody?: string
    /** The connection failed. */
    error?: boolean | null
  }

  export interface AtmosphereRequest {
    url: string
    fallbackTransport?: string
    onOpen(): void
    onReopen(): void
    onClose(response: AtmosphereResponse): void
    onError(response: AtmosphereResponse): void
    /** Nothing was heard for too long: the client closes the connection and forgets it. */
    onClientTimeout(): void
    onMessage(response: AtmosphereResponse): void
    onTransportFailure(reason: string, request: AtmosphereRequest): void
    [setting: string]: unknown
  }

  const atmosphere: {
    subscribe(request: AtmosphereRequest): void
    unsubscribe(): void
    util: { log(): void }
    callbacks: Record<'unload' | 'beforeUnload', () => void>
  }
  export default atmosphere
}
