import { stateStorageService } from '@/framework/router/stateStorageService'

/** Lists are found again as they were left. This one begins anew when its address names something else. */
export function keepListFor(named: string | null | undefined): void {
  const key = 'address'
  if ((stateStorageService.getDatatableState<string>(key) ?? '') === (named ?? '')) return
  stateStorageService.clearCurrentState()
  stateStorageService.setDatatableState(key, named ?? '')
}
