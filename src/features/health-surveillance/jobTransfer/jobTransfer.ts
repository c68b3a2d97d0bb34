import type { EntityReference } from '@/core/records/types'
import type { CommandRequest } from '@/features/tasks'
import { t } from '@/ui/translate'
import { type Assessment, newAssessment } from '../assessment/assessment'

/** Whether an employee may do other work than before. */
export interface JobTransferExamination extends Assessment {
  /** The approval requests that called for it. */
  examReasonRefs?: EntityReference[]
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

export const newJobTransferExamination = (): Partial<JobTransferExamination> => ({
  ...newAssessment(),
  examReasonRefs: [],
})
