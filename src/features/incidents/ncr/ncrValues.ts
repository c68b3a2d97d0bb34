/*
 * Supplies the values that the pages of findings wait for before they open, and fills the cache
 * for scoring. The count and the actions turn a failed request into undefined or an empty list, so
 * a side request can't block a page.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { managingEntityService } from '@/core/tenants/managingEntityService'
import { readLegends } from '@/features/risk'
import type { PendingValues } from '@/framework/router/stateDef'
import type { Ncr, NcrAction } from './ncr'

/** The list opens without it. */
export const countNcrs = (): Promise<number | undefined> =>
  entityService.countByQuery('non-conformity', {}).catch(() => undefined)

/** The finding's page opens without them. */
export async function readPreventives({ record }: PendingValues): Promise<NcrAction[]> {
  // Both are awaited together, so neither wait adds to the other.
  const [{ _id }, user] = await Promise.all([record, knownUser()])
  // Without an id there is nothing to look up, and without the permission the request isn't made
  // at all.
  if (!_id || !user.hasPermission('PREVENTIVE_READ')) return []
  return entityService.queryList<NcrAction>('preventive', { stemmingEntityRefIds: [_id] }).catch(() => [])
}

/**
 * A zone that resolves to null becomes undefined here.
 */
export const newNcrFields = async ({ zone }: PendingValues): Promise<Ncr> => ({
  state: 'Open',
  zoneRef: (await zone) ?? undefined,
  channel: deviceDetectorService.isPhoneApp ? 'MOBILE_APP' : 'WEB',
})

/** Reads what scoring a finding needs, so that the device has it without a connection. */
export async function preCacheScoring(): Promise<void> {
  // Nothing is caught here, so a failure reaches the caller, and the steps after it don't run.
  await managingEntityService.getApplicableRiskScoringMethods(undefined, true)
  await managingEntityService.getAvailableRiskScoringMethods(true)
  await Promise.all((['MATRIX', 'FINE_KINNEY', 'PEAR_MATRIX_COMBINED'] as const).map(readLegends))
}
