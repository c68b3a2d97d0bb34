import type { ModuleCondition } from '@/catalog'
import { entityRegistry } from '@/catalog/recordTypes/entityRegistry'
import { clientConfig } from '@/core/config'
import { knownUser } from '@/core/page'
import { clock } from '@/ui/clock'
import { keepAnswer, wholeList } from './device/answers'
import { databaseStore } from './device/answerStores'
import { sendDirectly } from './device/direct'
import type { PageMessage } from './device/messages'
import { isOffline } from './mode'
import { offlineWorker } from './sync'

/** A function that reads what some form needs, or the full name of a class whose list is wanted. */
export type PreCacheTask = string | (() => unknown)

const tasks: { task: PreCacheTask; moduleId?: string }[] = []

export function registerPreCacheTask(task: PreCacheTask, moduleId?: string): void {
  tasks.push({ task, moduleId })
}

/** Fetches all records of a class, if the user may list them; the device answers their lists from it. */
export async function preCacheList(entityClass: string, moduleId?: string): Promise<void> {
  const entry = entityRegistry.get(entityClass)
  const user = await knownUser()
  if (!entry || !user.mayList(entry.registry.authorizationRights.listRightId)) return
  const restPath = entry.registry.restBasePath.replace(/^tulan\//, '')
  const message: PageMessage = { type: 'PRE_CACHE_ENTITY', entityClass, restPath, moduleId }
  const worker = offlineWorker()
  if (worker) return worker.postMessage(message, [])
  const request = wholeList({ baseUrl: clientConfig.restBaseUrl, address: restPath })
  const askedAt = Date.now()
  const { ok, data } = await sendDirectly(request)
  if (ok) await keepAnswer([databaseStore], { request, data, askedAt }, user._id)
}

/** Fills the device for the next time without a connection. */
export async function runPreCacheTasks(): Promise<void> {
  if (clientConfig.isLoginPage() || isOffline.value) return
  await clock.wait(500)
  const user = await knownUser()
  const wanted = tasks.filter(
    ({ moduleId }) => !moduleId || user.isModuleEnabled(moduleId.toUpperCase() as ModuleCondition),
  )
  await Promise.allSettled(
    wanted.map(async ({ task, moduleId }) =>
      typeof task === 'string' ? preCacheList(task, moduleId) : task(),
    ),
  )
}
