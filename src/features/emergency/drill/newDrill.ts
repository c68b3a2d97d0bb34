import { entityService } from '@/core/records/entityService'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import type { Drill } from './drill'

interface NextDate {
  nextMandatoryDate?: number
  reason?: string
}

/** The server says when the company has to hold its next drill. */
export async function newDrill({ company }: PendingValues): Promise<Drill> {
  const { nextMandatoryDate, reason } = await entityService.customQuery<NextDate>(
    'drill',
    `next-mandatory-date/${(await company)._id}`,
    clock.now(),
  )
  return { attendeeRefs: [], nextMandatoryDate, nextMandatoryDateReason: reason }
}
