import dayjs from 'dayjs'
import type { EntityReference } from '@/core/records/types'
import { newRecordId } from '@/core/recordId'
import type { HealthRecord } from '@/features/examinations'
import type { CommandRequest } from '@/features/tasks'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'

/** How long an examination takes unless the user says otherwise. */
export const usualDuration = 10 * 60_000

/** Whether an employee may do other work than before. */
export interface JobTransferExamination extends HealthRecord {
  /** The approval requests that called for it. */
  examReasonRefs?: EntityReference[]
  description?: string
  restrictionsEndDate?: number | null
}

/** One change in an employee's work. */
export interface ExamReason {
  /** Key of what has changed. */
  reasonType: string
  fromValue?: unknown
  toValue?: unknown
}

/** Waits for an examination to decide whether the employee's work may change. */
export interface ExamRequest extends CommandRequest {
  examReasons?: ExamReason[]
  relatedExamRef?: EntityReference
}

function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).join(', ')
  return String(Object(value).name ?? value ?? t('UNDEFINED'))
}

export const reasonText = ({ reasonType, fromValue, toValue }: ExamReason): string =>
  `${t(reasonType)} : ${textOf(fromValue)}/${textOf(toValue)}`

/** Vital signs, permits and files name it before it is stored. */
export function newJobTransferExamination(): Partial<JobTransferExamination> {
  const startTime = clock.now()
  return {
    _id: newRecordId(),
    startTime,
    endTime: startTime + usualDuration,
    restrictionsEndDate: dayjs(startTime).add(1, 'month').valueOf(),
    stemmingEntityRefs: [],
    examReasonRefs: [],
    assigneeRefs: undefined,
  }
}
