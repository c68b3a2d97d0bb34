import type { TulanRecord } from './types'

export interface Revision extends TulanRecord {
  revisionNumber?: number
  /** The first revision. */
  originalEntityId?: string
}

export const numberOf = ({ revisionNumber }: Revision): number => revisionNumber || 1

/** The highest revision that is not archived; the highest of all where every one is. */
export function latestOf<Kind extends Revision>(revisions: readonly Kind[]): Kind | undefined {
  const highestFirst = revisions.toSorted((one, other) => numberOf(other) - numberOf(one))
  return highestFirst.find(({ archived }) => !archived) ?? highestFirst[0]
}

/** The revision that counts in place of an archived one, if a later one was made. */
export function replacementOf<Kind extends Revision>(
  record: Kind,
  revisions: readonly Kind[],
): Kind | undefined {
  const latest = latestOf(revisions)
  return latest && numberOf(latest) > numberOf(record) ? latest : undefined
}

/** The query for all revisions of a record, archived ones too. */
export const allRevisionsOf = ({ _id, originalEntityId }: Revision) => ({
  withOriginalId: originalEntityId ?? _id,
  includeArchiveds: true,
})
