import { isSameContent, type Merged, mergeRecord } from '@/core/records/mergeRecord'
import {
  findRequirement,
  isStillDocument,
  type RequiredDocumentCategory,
} from '../documents/requiredDocuments'
import type { SubcontractorJob } from './subcontractorJob'

const documentsOf = ({ requiredDocumentCategories = [] }: SubcontractorJob) =>
  requiredDocumentCategories.flatMap(({ documents = [] }) => documents)

/**
 * The form says which documents are needed. Those that were handed in go with their requirement, but are
 * themselves changed elsewhere.
 */
function mergeRequirements(
  before: SubcontractorJob,
  edited: SubcontractorJob,
  newest: SubcontractorJob,
): RequiredDocumentCategory[] {
  const stored = documentsOf(newest)
  const kept = (edited.requiredDocumentCategories ?? []).map((requirement) => {
    const [then = [], now = []] = [before, newest].map((job) => findRequirement(job, requirement)?.documents)
    const own = (requirement.documents ?? []).flatMap(
      // Those of a requirement that the user gave another category are stored under the old one.
      (document) => [...now, ...stored].find((one) => isStillDocument(one, document)) ?? [],
    )
    const added = now.filter((document) => !then.some((one) => isStillDocument(one, document)))
    return { ...requirement, documents: [...own, ...added] }
  })
  const addedByOthers = (newest.requiredDocumentCategories ?? []).filter(
    (requirement) => !findRequirement(before, requirement) && !findRequirement(edited, requirement),
  )
  return [...kept, ...addedByOthers]
}

const field = 'requiredDocumentCategories'

/** Its required documents have no ids, and some of their fields are not the form's to change. */
export function mergeJob(
  before: SubcontractorJob,
  edited: SubcontractorJob,
  newest: SubcontractorJob,
): Merged<SubcontractorJob> {
  const { record, conflicts } = mergeRecord(before, edited, newest)
  if (!isSameContent(before[field], edited[field])) record[field] = mergeRequirements(before, edited, newest)
  return { record, conflicts: conflicts.filter((name) => name !== field) }
}
