import { shallowReactive } from 'vue'
import { cachedNameLists, storableLists, type StorableList } from '@/core/constants'
import { offline } from '@/core/http/hooks'
import { stored } from '@/core/storage'
import { entityService } from './entityService'
import { nameCache } from './nameCache'
import type { Province, ReferenceItem } from './types'

interface Lists {
  /** By `_id`, like the other two maps; `Object.values` makes a list of them. */
  provinces: Record<string, Province>
  employeeprops: Record<string, ReferenceItem>
  occupationcodes: Record<string, ReferenceItem>
  /** The standard employee groups. */
  stdgroupspecs: ReferenceItem[]
}
export type KeyedList = 'provinces' | 'employeeprops' | 'occupationcodes'

/** The reference lists that many screens show. Each is missing until it has arrived; views follow. */
export const lists = shallowReactive<Partial<Lists>>({})

/** Nothing until the list has arrived. */
export const getListElem = <Name extends KeyedList>(name: Name, id: string) =>
  lists[name]?.[id] as Lists[Name][string] | undefined

const keyed = (items: object[], key: string) =>
  Object.fromEntries(items.map((item) => [(item as Record<string, unknown>)[key], item]))

/** When a list can't be read, the copy that the device kept stands in. */
export async function refreshList({ name, key, nostore }: StorableList): Promise<void> {
  const kept = stored<object>(name)
  const items = await entityService.getReferenceList<unknown>(name).catch(() => null)
  // Without a connection a list that the device lacks comes back empty.
  if (Array.isArray(items) && (items.length || !offline.isOffline())) {
    const list = key ? keyed(items, key) : items
    Object.assign(lists, { [name]: list })
    if (!nostore) kept.save(list)
  } else if (!Object.hasOwn(lists, name)) {
    const list = kept.load()
    if (list) Object.assign(lists, { [name]: list })
  }
}

/** Starts to read all lists and name caches; the page goes on meanwhile. */
export function storableListsLoad(): void {
  for (const list of storableLists) void refreshList(list)
  for (const name of cachedNameLists) void nameCache.refresh(name)
}
