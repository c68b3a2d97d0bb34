import { computed, type ComputedRef, shallowReactive } from 'vue'
import { page } from '@/core/page'
import { post } from '@/core/records/requests'
import { clock } from '@/ui/clock'
import type { JobPage } from '../job/jobPage'
import type { SubcontractorJob } from '../job/subcontractorJob'
import { findStoredDocument } from './documentIdentity'
import type {
  RequiredDocumentItem,
  SubcontractorDocument,
  SubcontractorDocumentNote,
  SubcontractorDocumentState,
} from './requiredDocuments'

/** Equal for two clicks that want the same. */
export const documentStateChangeKey = (
  document: SubcontractorDocument,
  toState: SubcontractorDocumentState,
  { category, subCategory }: RequiredDocumentItem,
): string =>
  [
    category._id,
    subCategory,
    document.relatedEntityRef?._id,
    document.relatedResources?.map(({ _id }) => _id).join(','),
    toState,
  ].join('|')

interface Decision {
  document: SubcontractorDocument
  item: RequiredDocumentItem
  toState: SubcontractorDocumentState
  /** Why it was denied. */
  note?: SubcontractorDocumentNote
}

/** Each decision is made on the job as the one before has left it; what is under way is not sent again. */
export function useDocumentStates({ send, renew }: JobPage): {
  isDeciding: ComputedRef<boolean>
  decide(decision: Decision): Promise<void>
} {
  const underWay = shallowReactive(new Set<string>())

  const request =
    ({ document, item, toState, note }: Decision) =>
    (newest: SubcontractorJob): Promise<SubcontractorJob> => {
      // Where the decision fails because the document has changed, the user sees what it is now.
      renew(newest)
      const stored = findStoredDocument(newest, document, item) ?? document
      return post<SubcontractorJob>(['subcontractor-job/change-document-state', newest._id], {
        params: { categoryId: item.category._id, subCategory: item.subCategory ?? '' },
        data: {
          ...stored,
          documentState: toState,
          stateChangedBy: page.user!.createRef(),
          stateChangedDate: new Date(clock.now()).toISOString(),
          notes: [...(stored.notes ?? []), ...(note ? [note] : [])],
        },
      })
    }

  return {
    isDeciding: computed(() => underWay.size > 0),
    async decide(decision) {
      const key = documentStateChangeKey(decision.document, decision.toState, decision.item)
      if (underWay.has(key)) return
      underWay.add(key)
      try {
        await send(request(decision))
      } finally {
        underWay.delete(key)
      }
    },
  }
}
