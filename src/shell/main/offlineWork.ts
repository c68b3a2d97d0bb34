import { storableListsLoad } from '@/core/records/storableLists'
import { loadLookups } from '@/framework/renderers/lookups'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { go, reload, useState } from '@/framework/router/router'
import { contributionsTo } from '@/framework/sections/contributions'
import { startedOfflineService, startOffline } from '@/offline/start'
import { events } from '@/ui/events'

declare module '@/framework/sections/contributions' {
  interface Contributions {
    /** By module id: reads what the module's forms need without a connection, or names a class to be read. */
    preCacheTasks: string | (() => Promise<unknown>)
  }
}

/** A record's page would go on showing what was discarded, and store it with the next save. */
async function forgetDiscarded(gone: string[]): Promise<void> {
  if (hasUnsavedWork()) return
  const isOfGone = Object.values(useState().params).some((value) => gone.includes(String(value)))
  if (isOfGone || !(await reload())) await go('home')
}

/** Starts offline operation where the device has it, with what the features want read ahead. */
export async function startOfflineWork(): Promise<void> {
  startOffline()
  // A page that started without a connection may lack some of these.
  events.on('tulan-network-status', ({ online }) => {
    if (!online) return
    storableListsLoad()
    loadLookups()
  })
  events.on('queued-write-discarded', (gone) => void forgetDiscarded(gone))
  const service = await startedOfflineService()
  for (const [moduleId, task] of contributionsTo('preCacheTasks'))
    service?.registerPreCacheTask(task, moduleId)
}
