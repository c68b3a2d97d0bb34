import { contributionsTo } from '@/framework/sections/contributions'
import { startedOfflineService, startOffline } from '@/offline/start'

/** Starts offline operation where the device has it, with what the features want read ahead. */
export async function startOfflineWork(): Promise<void> {
  startOffline()
  const service = await startedOfflineService()
  for (const [moduleId, task] of contributionsTo('preCacheTasks')) service?.registerPreCacheTask(task, moduleId)
}
