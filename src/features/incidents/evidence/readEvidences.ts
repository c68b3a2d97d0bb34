/*
 * Joins two queries made one after the other: the evidence of one event, then the documents of all
 * those pieces in a single request, shared out by owner id.
 */
import { entityService } from '@/core/records/entityService'
import { ifRefused } from '@/core/records/requests'
import { queryDocuments } from '@/framework/documents/documents'
import type { Evidence } from './evidence'

/** The evidence of an event, each piece with its documents if the user may see any. */
export async function readEvidences(ownerId: string): Promise<Evidence[]> {
  const query = { relatedEvidenceOwnerIds: [ownerId] }
  const evidences = await entityService.queryList<Evidence>('evidence', query, { showError: false })
  if (!evidences.length) return []
  const documents = await queryDocuments({ entityIds: evidences.map(({ _id }) => _id!) }).catch(
    ifRefused(undefined),
  )
  // If the documents were refused, `resources` stays undefined; a piece that merely has none gets
  // an empty array.
  return evidences.map((evidence) => ({
    ...evidence,
    resources: documents?.filter(({ ownerEntityRefs }) =>
      ownerEntityRefs?.some(({ _id }) => _id === evidence._id),
    ),
  }))
}
