import { entityService } from '@/core/records/entityService'
import { queryDocuments } from '@/framework/documents/documents'
import type { Evidence } from './evidence'

/** The evidence of an event, each piece with its documents. */
export async function readEvidences(ownerId: string): Promise<Evidence[]> {
  const query = { relatedEvidenceOwnerIds: [ownerId] }
  const evidences = await entityService.queryList<Evidence>('evidence', query, { showError: false })
  if (!evidences.length) return []
  const documents = await queryDocuments({ entityIds: evidences.map(({ _id }) => _id!) })
  return evidences.map((evidence) => ({
    ...evidence,
    resources: documents.filter(({ ownerEntityRefs }) =>
      ownerEntityRefs?.some(({ _id }) => _id === evidence._id),
    ),
  }))
}
