import { entityService } from '@/core/records/entityService'
import type { PendingValues } from '@/framework/router/stateDef'
import type { LowLevelTerm } from './reaction'

/** The term whose reactions the list is to show; the list opens without its name too. */
export const readTerm = async ({ params }: PendingValues): Promise<LowLevelTerm | undefined> =>
  params.LLT
    ? entityService.queryById<LowLevelTerm>('pharma/meddra', params.LLT).catch(() => undefined)
    : undefined
