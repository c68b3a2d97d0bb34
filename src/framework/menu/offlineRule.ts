import { entityRegistry } from '@/catalog/recordTypes/entityRegistry'
import type { MenuItem } from './menuItem'

const plain = (name: string): string => name.replaceAll('-', '').toLowerCase()

const offlinePaths = [...entityRegistry.values()]
  .filter(({ interfaces }) => interfaces.includes('OfflineCapableEntity'))
  .map(({ registry }) => plain(registry.restBasePath.replace(/^tulan\//, '')))

/** Whether an entry is of use without a connection; a branch is as long as one of its entries is. */
export function worksOffline({ offlineAllowed, sref, subItems }: MenuItem): boolean {
  if (offlineAllowed) return true
  if (!sref) return Boolean(subItems)
  const state = plain(sref)
  const page = state.split('.').at(-1)!
  return offlinePaths.some((path) => state.includes(path) || path.includes(page))
}
