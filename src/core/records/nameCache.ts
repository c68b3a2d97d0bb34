import { shallowReactive } from 'vue'
import { fold } from '@/ui/fold'
import { get } from './requests'

/** Names by record id, for each list; views follow them. */
const lists = shallowReactive(new Map<string, Map<string, string>>())
const refreshing = new Set<string>()

async function refresh(list: string): Promise<void> {
  const items = await get<{ id?: string; name?: string }[]>(['name-list', list]).catch(() => null)
  if (!items) return
  const names = lists.get(list) ?? shallowReactive(new Map<string, string>())
  lists.set(list, names)
  for (const { id, name } of items) if (id && name) names.set(id, name)
}

/** Reads the list again for a name that it lacks: once for all the rows of a table. */
async function refreshForMiss(list: string): Promise<void> {
  if (refreshing.has(list)) return
  refreshing.add(list)
  await refresh(list)
  refreshing.delete(list)
}

/**
 * Names of records that tables know by their id only.
 *
 * @example const name = nameCache.get('company', companyId)
 */
export const nameCache = {
  refresh,

  /** Null until the name has arrived. */
  get(list: string, id: string): string | null {
    const names = lists.get(list)
    const name = names?.get(id)
    if (names && !name) void refreshForMiss(list)
    return name ?? null
  },

  /** For a list that has been read. */
  put(list: string, id: string, name: string): void {
    lists.get(list)?.set(id, name)
  },

  /** What select fields offer for a typed text. */
  select2search(list: string, text: string): { id: string; text: string }[] {
    const typed = fold(text)
    return [...(lists.get(list) ?? [])]
      .filter(([, name]) => fold(name).includes(typed))
      .map(([id, name]) => ({ id, text: name }))
  },
}
