import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Assessment } from '../assessment/assessment'

export const sourceTypes = ['INCIDENT', 'OCCUPATIONAL_DISEASE', 'OTHER'] as const

/** What an absence came from: the whole record once it was chosen, before that a reference to it. */
export type Cause = TulanRecord | EntityReference

/** By a word in the type of each. */
const fieldsByWord = {
  incident: 'relatedIncident',
  report: 'relatedReport',
  occupational: 'relatedIllness',
} as const
export type CauseField = (typeof fieldsByWord)[keyof typeof fieldsByWord]

/** Whether somebody who was away may work again. */
export interface ReturnToWorkAssessment extends Assessment, Partial<Record<CauseField, Cause | null>> {
  sourceType?: (typeof sourceTypes)[number]
  awayForDurationInDays?: number
}

const fieldOf = ({ type = '' }: EntityReference): CauseField | undefined =>
  Object.entries(fieldsByWord).find(([word]) => type.toLowerCase().includes(word))?.[1]

/** Fills in the causes of a stored assessment, which keeps them among its origins. */
export function showCauses(record: ReturnToWorkAssessment): void {
  const { stemmingEntityRefs = [] } = record
  for (const field of Object.values(fieldsByWord)) {
    const found = stemmingEntityRefs.filter((reference) => fieldOf(reference) === field)
    // The chosen one may have brought others of its kind.
    record[field] = found.find(({ _id }) => _id === record[field]?._id) ?? found.at(-1)
  }
}

/** The causes with their own origins, each named once. */
export function originsOf(record: ReturnToWorkAssessment): EntityReference[] {
  const causes = [record.relatedReport, record.relatedIllness, record.relatedIncident]
  const references = causes.flatMap((cause) =>
    cause ? [createReference(cause), ...((cause as TulanRecord).stemmingEntityRefs ?? [])] : [],
  )
  return references.filter(
    ({ _id }, index) => references.findIndex((earlier) => earlier._id === _id) === index,
  )
}
