import type { EntityReference, TulanRecord } from '@/core/records/types'

export type ChoiceKind = 'employee' | 'machinery'

const has = (list: readonly { _id?: string }[], { _id }: { _id?: string }) =>
  list.some((one) => one._id === _id)

/** The job's new list: what was chosen, in that order, with what others have added or taken off meanwhile. */
export function withChoice(
  chosen: readonly EntityReference[],
  atOpening: readonly EntityReference[],
  now: readonly EntityReference[] = atOpening,
): EntityReference[] {
  const isTakenOff = (one: EntityReference) => has(atOpening, one) && !has(now, one)
  const addedMeanwhile = now.filter((one) => !has(atOpening, one) && !has(chosen, one))
  return [...chosen.filter((one) => !isTakenOff(one)), ...addedMeanwhile]
}

/** Those who have every document that the job asks of them come first. */
export function groupedByDocuments<Kind extends TulanRecord>(
  candidates: readonly Kind[],
  hasAllDocuments: Record<string, boolean> | undefined,
): { isComplete?: boolean; candidates: Kind[] }[] {
  if (!hasAllDocuments) return [{ candidates: [...candidates] }]
  const groups = [true, false].map((isComplete) => ({
    isComplete,
    candidates: candidates.filter(({ _id }) => !!hasAllDocuments[_id!] === isComplete),
  }))
  return groups.filter((group) => group.candidates.length)
}
