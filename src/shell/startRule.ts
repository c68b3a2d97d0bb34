declare global {
  interface Window {
    /** The page's application, started by the device bridge when the device is ready. */
    myApp?: { start(): void }
  }
}

/** A browser starts the page at once; in the phone build the device bridge does. */
export function startPage(start: () => void): void {
  window.myApp = { start }
  if (!('deviceBridge' in window)) start()
}
