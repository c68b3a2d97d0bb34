import {
  findRequirement,
  type RequiredDocumentCategory,
  type SubcontractorDocument,
} from '../documents/requiredDocuments'
import type { SubcontractorJob } from './subcontractorJob'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

/** Also when it got another file or state meanwhile. */
const sharesFile = (one: SubcontractorDocument, other: SubcontractorDocument) =>
  !!one.relatedResources?.some((file) => other.relatedResources?.some(({ _id }) => _id === file._id))

/** The form says which documents are needed; the documents themselves are changed elsewhere. */
function mergeRequirements(
  before: SubcontractorJob,
  edited: SubcontractorJob,
  newest: SubcontractorJob,
): RequiredDocumentCategory[] {
  const stored = newest.requiredDocumentCategories ?? []
  const kept = (edited.requiredDocumentCategories ?? []).map((requirement) => {
    const { documents = [] } = requirement
    const counterpart =
      findRequirement(newest, requirement) ??
      // The user gave it another category.
      stored.find((one) => one.documents?.some((now) => documents.some((then) => sharesFile(now, then))))
    return { ...requirement, documents: counterpart?.documents ?? documents }
  })
  const addedByOthers = stored.filter(
    (requirement) => !findRequirement(before, requirement) && !findRequirement(edited, requirement),
  )
  return [...kept, ...addedByOthers]
}

/** Lays what the user has changed since `before` over the newest copy, where others may have changed the rest. */
export function mergeJob(
  before: SubcontractorJob,
  edited: SubcontractorJob,
  newest: SubcontractorJob,
): SubcontractorJob {
  const names = Object.keys({ ...before, ...edited }) as (keyof SubcontractorJob)[]
  const changed = names.filter((name) => !isSame(before[name], edited[name]))
  const merged = { ...newest, ...Object.fromEntries(changed.map((name) => [name, edited[name]])) }
  if (changed.includes('requiredDocumentCategories'))
    merged.requiredDocumentCategories = mergeRequirements(before, edited, newest)
  return merged
}
