import dayjs from 'dayjs'
import { newRecordId } from '@/core/recordId'
import { type HealthRecord, usualVisit } from '@/features/examinations'
import { clock } from '@/ui/clock'

/** Whether an employee may work as things are now. */
export interface Assessment extends HealthRecord {
  /** Explains the result. */
  description?: string
  /** Last day of the restrictions, and of permits that have none of their own. */
  restrictionsEndDate?: number | null
}

export const isLimited = ({ result }: Assessment): boolean => !!result && result !== 'MAYWORK'

/** What is stored with it names it before it is stored itself. */
export function newAssessment(): Partial<Assessment> {
  const startTime = clock.now()
  return {
    _id: newRecordId(),
    startTime,
    endTime: startTime + usualVisit,
    restrictionsEndDate: dayjs(startTime).add(1, 'month').valueOf(),
    stemmingEntityRefs: [],
    assigneeRefs: undefined,
  }
}
