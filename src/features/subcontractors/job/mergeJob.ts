import { isSameContent, type Merged, mergeRecord } from '@/core/records/mergeRecord'
import { findRequirement, isStillDocument } from '../documents/documentIdentity'
import type { RequiredDocumentCategory } from '../documents/requiredDocuments'
import type { SubcontractorJob } from './subcontractorJob'

const field = 'requiredDocumentCategories'
const requirementsOf = (job: SubcontractorJob) => job[field] ?? []
const documentsFor = (requirement: RequiredDocumentCategory, job: SubcontractorJob) =>
  findRequirement(job, requirement)?.documents ?? []

/**
 * The form says which documents are needed. Those that were handed in go with their requirement, but are
 * themselves changed elsewhere.
 */
function mergeRequirements(
  before: SubcontractorJob,
  edited: SubcontractorJob,
  newest: SubcontractorJob,
): RequiredDocumentCategory[] {
  const wanted = requirementsOf(edited).map((requirement) => {
    const stored = documentsFor(requirement, newest)
    // Those of a requirement that the user gave another category are stored under the old one.
    const elsewhere = requirementsOf(newest).flatMap(({ documents }) => documents ?? [])
    const shown = (requirement.documents ?? []).flatMap(
      (document) => [...stored, ...elsewhere].find((one) => isStillDocument(one, document)) ?? [],
    )
    const cameMeanwhile = stored.filter(
      (document) => !documentsFor(requirement, before).some((one) => isStillDocument(one, document)),
    )
    return { ...requirement, documents: [...shown, ...cameMeanwhile] }
  })
  const addedByOthers = requirementsOf(newest).filter(
    (requirement) => !findRequirement(before, requirement) && !findRequirement(edited, requirement),
  )
  return [...wanted, ...addedByOthers]
}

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
