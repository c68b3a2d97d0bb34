/*
 * Builds the starting values of an external examination report, linked to the referral that the
 * address's `relatedReferral` parameter names. The referral is read first, and one that can't be
 * used leaves `stemmingEntityRefs` out instead of failing the page.
 */
import { dayOf } from '@/core/days'
import { newRecordId } from '@/core/recordId'
import type { EntityReference } from '@/core/records/types'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import { type ExaminationReport, examinationReportClass } from './examinationReport'

/** The referral that an address names as JSON; nothing when it names none. */
export function readReferral(text: string | undefined): EntityReference | undefined {
  try {
    // A missing parameter is read as `{}` and ends as undefined at the `_id` check; broken JSON
    // and the text "null" throw and end in the catch.
    const { _id, name, type } = JSON.parse(text ?? '{}') as Partial<EntityReference>
    return typeof _id === 'string' ? { _id, name, type } : undefined
  } catch {
    return undefined
  }
}

/** A report that somebody brings from outside. */
export async function newReport({ params, employee }: PendingValues): Promise<ExaminationReport> {
  const referral = readReferral(params.relatedReferral)
  return {
    _id: newRecordId(),
    _class: examinationReportClass,
    createdByRef: undefined,
    companyRef: (await employee).companyRef,
    reportType: 'EXAM',
    external: true,
    decision: 'MAYWORK',
    diagnosisList: [],
    beginDate: dayOf(clock.now()),
    autoCalculateInput: true,
    ...(referral && { stemmingEntityRefs: [referral] }),
  }
}
