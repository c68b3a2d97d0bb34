import type { App } from 'vue'
import { newRelease } from '@/core/newRelease'
import { clock } from '@/ui/clock'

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

/** Puts the application on the page; the splash leaves when it is there. */
export function mountPage(app: App): void {
  // A press that does nothing because its code did not load.
  app.config.errorHandler = (failure) => {
    console.error(failure)
    void newRelease.tell(failure)
  }
  window.addEventListener('unhandledrejection', ({ reason }) => void newRelease.tell(reason))
  app.mount('#app')
  const splash = document.getElementById('splash')
  if (!splash) return
  splash.classList.add('leaving')
  clock.after(400, () => splash.remove())
}
