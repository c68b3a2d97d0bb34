import {
  findRequirement,
  isStillDocument,
  type RequiredDocumentCategory,
} from '../documents/requiredDocuments'
import type { SubcontractorJob } from './subcontractorJob'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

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
