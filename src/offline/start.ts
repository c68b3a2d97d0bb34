import { deviceDetectorService } from '@/core/deviceDetector'
import { offline, registerOffline } from '@/core/http/hooks'
import { stored } from '@/core/storage'
import { loadFile } from '@/ui/loadFile'
import { isOffline } from './mode'
import type { offlineService } from './offlineService'

type Service = typeof offlineService

/** The device store may hold answers or writes, whatever the window's width is now. */
const isStoreUsed = stored<boolean>('deviceStoreUsed')

let service: Promise<Service | undefined> | undefined

/** None on a desktop, which loads nothing else of this folder. */
export const startedOfflineService = async (): Promise<Service | undefined> => service

/** To be called before the page's first request. */
export function startOffline(): void {
  const isSupported = deviceDetectorService.isOfflineSupportedDevice
  if (!isSupported && !isStoreUsed.load()) return
  const { holdBack } = offline
  service = loadFile(() => import('./offlineService')).then(
    ({ offlineService }) => {
      offlineService.init({ isSupported })
      return offlineService
    },
    () => void registerOffline({ holdBack }),
  )
  if (!isSupported) return
  isStoreUsed.save(true)
  // Every request asks this first, and so waits until the service has put its own hooks in place.
  registerOffline({
    isOffline: () => isOffline.value,
    holdBack: async (config) => ((await service) ? offline.holdBack(config) : null),
  })
}

/** For the logout: the answers go, and queued writes wait for their user. */
export async function forgetOfflineAnswers(): Promise<void> {
  if (await (await service)?.forget()) isStoreUsed.purge()
}
