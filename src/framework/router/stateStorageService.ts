import { page } from '@/core/page'
import { useRouter } from '@/framework/router/router'

declare module '@/framework/router/stateDef' {
  interface StateData {
    /** Says whether the page's list is found again as it was left; lists are unless this is false. */
    saveState?: boolean
  }
}

const { globals } = useRouter()

const filtersKey = (state: string) => `qzt_filters_${state}`
const tablesKey = (state: string) => `qzt_datatable_${state}_`

/** Storage that is full or switched off keeps nothing. */
function attempt<Value>(action: () => Value): Value | undefined {
  try {
    return action()
  } catch {
    return undefined
  }
}

const ownerKey = 'qzt_user'

/** Without what another user of this tab has left. */
function ownStorage(): Storage {
  const userId = page.user?._id
  if (userId && sessionStorage.getItem(ownerKey) !== userId) {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith('qzt_')) sessionStorage.removeItem(key)
    sessionStorage.setItem(ownerKey, userId)
  }
  return sessionStorage
}

const write = (key: string, value: unknown) => attempt(() => ownStorage().setItem(key, JSON.stringify(value)))
const read = <Value>(key: string) =>
  attempt(() => JSON.parse(ownStorage().getItem(key) ?? 'null') as Value | null) ?? undefined

function isStateSavingEnabled(): boolean {
  const { name, parent, data } = globals.$current
  const saveState: boolean | undefined = data?.saveState
  return saveState ?? [name, parent?.name].some((name) => name?.includes('list'))
}

/** Each company has lists of its own. */
function getCurrentStateId(): string | undefined {
  if (!isStateSavingEnabled()) return undefined
  const { name } = globals.$current
  const { companyId } = globals.params
  return companyId ? `${name}_${companyId}` : name
}

/** Keeps how the lists of this tab were left, each under its state. */
export const stateStorageService = {
  isStateSavingEnabled,
  getCurrentStateId,

  setFilters(filters: readonly object[], state = getCurrentStateId()): void {
    if (state) write(filtersKey(state), filters)
  },
  getFilters: <Filter>(state = getCurrentStateId()): Filter[] | undefined =>
    state ? read<Filter[]>(filtersKey(state)) : undefined,

  setDatatableState(tableId: string, tableState: unknown, state = getCurrentStateId()): void {
    if (state && tableId) write(tablesKey(state) + tableId, tableState)
  },
  getDatatableState: <TableState>(tableId: string, state = getCurrentStateId()): TableState | undefined =>
    state && tableId ? read<TableState>(tablesKey(state) + tableId) : undefined,

  clearState(state = getCurrentStateId()): void {
    if (!state) return
    attempt(() => {
      const keys = Object.keys(sessionStorage).filter((key) => key.startsWith(tablesKey(state)))
      for (const key of [filtersKey(state), ...keys]) sessionStorage.removeItem(key)
    })
  },
  clearCurrentState: (): void => stateStorageService.clearState(),
}
