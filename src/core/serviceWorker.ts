import { deviceDetectorService } from './deviceDetector'

/** Registers the worker script beside the pages; a browser that refuses goes without. */
export async function registerServiceWorker(): Promise<void> {
  const device = deviceDetectorService.isOfflineSupportedDevice ? 'mobile' : 'desktop'
  await navigator.serviceWorker?.register(`./sw.js?device=${device}`).catch(() => undefined)
}
