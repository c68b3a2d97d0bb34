import { deviceDetectorService } from '@/core/deviceDetector'
import { clock } from '@/ui/clock'
import { isRecordWrite } from './calls'
import { offline } from './hooks'
import { startsSomething } from './repeatable'
import type { RequestConfig } from './types'

const patience = 6000
/** After a request was given up, until the server answers one; then one waits longer again, as the line may be slow. */
const littlePatience = 1500
const memory = 30_000
let silentUntil = 0
let answeredAt = 0

/** Reads, and writes that the device may keep; never a sign-in. */
function canDoWithout(config: RequestConfig): boolean {
  const { method, url, headers } = config
  if (method === 'GET') return !startsSomething(config)
  const isRead = url.includes('/rest/tulan/') && !isRecordWrite(method, url)
  return headers['X-Offline-Enabled'] === 'true' || isRead || url.endsWith('/rest/account')
}

/**
 * In a basement a line may be there that carries nothing: a request hangs for minutes before it fails. Where the
 * device can take the server's place, `giveUp` ends it as soon as the line is known to be dead. To be told of the
 * answer when it begins.
 */
export function watchSilence(config: RequestConfig, giveUp: () => void): (answer?: Response) => void {
  if (!deviceDetectorService.isOfflineSupportedDevice || !canDoWithout(config)) return () => {}
  let isWaiting = true
  const isSilent = offline.isOffline() && clock.now() < silentUntil
  const stop = clock.every(isSilent ? littlePatience : patience, async () => {
    // The line is there, and the server busy with just this.
    if (clock.now() - answeredAt < patience) return
    await offline.checkLine()
    if (!isWaiting || !offline.isOffline()) return
    if (!isSilent) silentUntil = clock.now() + memory
    giveUp()
  })
  return (answer) => {
    isWaiting = false
    stop()
    if (!answer || answer.headers.get('X-Offline-Cache-Fallback') === 'true') return
    silentUntil = 0
    answeredAt = clock.now()
  }
}
