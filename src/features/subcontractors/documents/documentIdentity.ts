import type {
  JobWithDocuments,
  RequiredDocumentCategory,
  RequiredDocumentItem,
  SubcontractorDocument,
} from './requiredDocuments'

/**
 * The required documents of a job, and what was handed in for them, have no ids. Here is how they are found again
 * in another copy of the job.
 */

type CategoryKey = Partial<Pick<RequiredDocumentCategory, 'category' | 'subCategory'>>
type RequirementKey = CategoryKey & Pick<RequiredDocumentCategory, 'requiredDocumentScope'>

/** A job has each pair of category and sub-category once. */
export const isSameCategory = (one: CategoryKey, other: CategoryKey): boolean =>
  one.category?._id === other.category?._id && (one.subCategory || '') === (other.subCategory || '')

export const withoutTwins = <Entry extends CategoryKey>(entries: readonly Entry[]): Entry[] =>
  entries.filter((entry, place) => entries.findIndex((one) => isSameCategory(one, entry)) === place)

export const isSameRequirement = (one: RequirementKey, other: RequirementKey): boolean =>
  one.requiredDocumentScope === other.requiredDocumentScope && isSameCategory(one, other)

export const keyOfItem = ({
  requiredDocumentScope,
  category,
  subCategory,
  relatedEntityRef,
}: RequiredDocumentItem): string =>
  [requiredDocumentScope, category._id, subCategory, relatedEntityRef?._id].join('|')

export const findRequirement = (
  job: JobWithDocuments,
  item: RequirementKey,
): RequiredDocumentCategory | undefined =>
  job.requiredDocumentCategories?.find((requirement) => isSameRequirement(requirement, item))

const hasSameOwner = (one: SubcontractorDocument, other: SubcontractorDocument) =>
  one.relatedEntityRef?._id === other.relatedEntityRef?._id

const filesOf = ({ relatedResources }: SubcontractorDocument) => relatedResources?.map(({ _id }) => _id) ?? []

/** Of the same owner, with the same files. */
export const sameSubcontractorDocumentIdentity = (
  one: SubcontractorDocument,
  other: SubcontractorDocument,
): boolean => hasSameOwner(one, other) && filesOf(one).toSorted().join() === filesOf(other).toSorted().join()

/** Also when it has got another file meanwhile, or lost one. Several people's documents may share a file. */
export const isStillDocument = (one: SubcontractorDocument, other: SubcontractorDocument): boolean =>
  sameSubcontractorDocumentIdentity(one, other) ||
  (hasSameOwner(one, other) && filesOf(one).some((file) => filesOf(other).includes(file)))

export const findStoredDocument = (
  job: JobWithDocuments,
  document: SubcontractorDocument,
  item: RequirementKey,
): SubcontractorDocument | undefined =>
  findRequirement(job, item)?.documents?.find((stored) => sameSubcontractorDocumentIdentity(stored, document))

/**
 * Files a new document under its requirement. One who has a document there already gets the new file
 * added to it: its dates, state and notes stay.
 */
export function addDocumentToSubcontractorJob(
  document: SubcontractorDocument,
  job: JobWithDocuments,
  item: RequirementKey,
): void {
  const requirement = findRequirement(job, item)
  if (!requirement) return
  const documents = (requirement.documents ??= [])
  const present = document.relatedEntityRef
    ? documents.find((one) => hasSameOwner(one, document))
    : documents[0]
  const file = document.relatedResources?.[0]
  if (!present) documents.push(document)
  else if (file) (present.relatedResources ??= []).push({ name: file.name, type: file.type, _id: file._id })
}
