import type { SessionUserLike } from '@/core/page'
import type { EntityReference, ResourceCategory } from '@/core/records/types'
import type { Tone } from '@/framework/renderers/markup'
import { clock } from '@/ui/clock'

export type RequiredDocumentScope = 'PER_JOB' | 'PER_EMPLOYEE' | 'PER_MACHINERY'

/** Whom documents can be required of, as far as the tenant has the modules. */
export const scopesOf = (user: Pick<SessionUserLike, 'isModuleEnabled'>): RequiredDocumentScope[] => [
  'PER_JOB',
  ...(user.isModuleEnabled('SUBCONTRACTOR_EMPLOYEE') ? (['PER_EMPLOYEE'] as const) : []),
  ...(user.isModuleEnabled('SUBCONTRACTOR_MACHINERY') ? (['PER_MACHINERY'] as const) : []),
]

/** "UNDEFINED" is never stored: a document is missing. */
export type SubcontractorDocumentState =
  | 'UNSPECIFIED'
  | 'AWAITING_APPROVAL'
  | 'APPROVED'
  | 'DENIED'
  | 'REJECTED'
  | 'EXPIRED'
  | 'UNDEFINED'

export interface SubcontractorDocumentNote {
  note: string
  createdByRef: EntityReference
  /** From the server. */
  creationDate?: number
}

/** What was handed in for a requirement: one or more files with one state. */
export interface SubcontractorDocument {
  _class?: string
  /** The employee or machine that it belongs to; none for a document of the job. */
  relatedEntityRef?: EntityReference
  relatedResources?: EntityReference[]
  documentDate?: number
  validUntil?: number
  creationDate?: number
  documentState?: SubcontractorDocumentState
  stateChangedBy?: EntityReference
  stateChangedDate?: string | number
  notes?: SubcontractorDocumentNote[]
}

/** A kind of document that must be there before the job may start. */
export interface RequiredDocumentCategory {
  requiredDocumentScope: RequiredDocumentScope
  category: ResourceCategory
  subCategory?: string
  description?: string
  /** The only employees or machines that need it; all of the job's when empty. */
  onlyRequiredForEntityRefs?: EntityReference[]
  /** Those of all employees or machines together. */
  documents?: SubcontractorDocument[]
  /** Sent with the job; without a meaning once it is stored. */
  isNew?: boolean
  restrictWithEntity?: boolean
}

/** A requirement as the job, one employee or one machine has to meet it. */
export interface RequiredDocumentItem extends Pick<
  RequiredDocumentCategory,
  'requiredDocumentScope' | 'category' | 'subCategory' | 'description'
> {
  relatedEntityRef?: EntityReference
  documents: SubcontractorDocument[]
}

/** One state for all requirements of the job ("PER_JOB"), or of an employee or machine, by its id. */
export type DocumentStateMap = Record<string, SubcontractorDocumentState>

/** What is read here of a job. */
export interface JobWithDocuments {
  requiredDocumentCategories?: RequiredDocumentCategory[]
  relatedEmployeeRefs?: EntityReference[]
  relatedMachineryRefs?: EntityReference[]
  dueDate?: number
}

export interface TrainingStatus {
  completed?: boolean | number
}

const ofEntity =
  (entity?: EntityReference) =>
  ({ relatedEntityRef }: SubcontractorDocument) =>
    relatedEntityRef?._id === entity?._id

const itemFor = (entity: EntityReference, requirement: RequiredDocumentCategory): RequiredDocumentItem => ({
  relatedEntityRef: entity,
  description: requirement.description,
  subCategory: requirement.subCategory,
  category: requirement.category,
  requiredDocumentScope: requirement.requiredDocumentScope,
  documents: (requirement.documents ?? []).filter(ofEntity(entity)),
})

/** The job's requirements: a row each for the job, or for each employee or machine concerned. */
export function getSubcontractorJobRequiredDocumentList(job: JobWithDocuments): RequiredDocumentItem[] {
  const concerned = {
    PER_EMPLOYEE: job.relatedEmployeeRefs,
    PER_MACHINERY: job.relatedMachineryRefs,
  }
  return (job.requiredDocumentCategories ?? []).flatMap((requirement) => {
    const { requiredDocumentScope: scope, category, subCategory, description } = requirement
    if (scope === 'PER_JOB') {
      const { documents = [] } = requirement
      return [{ requiredDocumentScope: scope, category, subCategory, description, documents }]
    }
    const only = requirement.onlyRequiredForEntityRefs ?? []
    return (concerned[scope] ?? [])
      .filter(({ _id }) => !only.length || only.some((entity) => entity._id === _id))
      .map((entity) => itemFor(entity, requirement))
  })
}

const documentsOf = (job: JobWithDocuments) =>
  getSubcontractorJobRequiredDocumentList(job).flatMap(({ documents }) => documents)

export const hasAnyMissingDocument = (job: JobWithDocuments): boolean =>
  getSubcontractorJobRequiredDocumentList(job).some(({ documents }) => !documents.length)

export const hasAnyRejectedDocument = (job: JobWithDocuments): boolean =>
  documentsOf(job).some(({ documentState }) => documentState === 'DENIED' || documentState === 'REJECTED')

/** A requirement without a document doesn't count here: `hasAnyMissingDocument` finds those. */
export const hasAnyNotApprovedDocument = (job: JobWithDocuments): boolean =>
  documentsOf(job).some(({ documentState }) => documentState !== 'APPROVED')

export const hasAnyUnspecifiedDocument = (job: JobWithDocuments): boolean =>
  documentsOf(job).some(({ documentState }) => documentState === 'UNSPECIFIED')

export const hasAnyNotCompletedTraining = (
  entries: readonly TrainingStatus[] | undefined,
  user: Pick<SessionUserLike, 'isModuleEnabled'>,
): boolean =>
  user.isModuleEnabled('SUBCONTRACTOR_REMOTE_TRAINING') &&
  !!entries?.some(({ completed }) => completed === false || completed === 0)

/** The first of these that is found speaks for all. */
const ranking = ['EXPIRED', 'UNDEFINED', 'AWAITING_APPROVAL', 'UNSPECIFIED', 'DENIED'] as const

/** The one state that speaks for several; nothing adds up to "APPROVED" but approved documents alone. */
export function decideDocumentStateOfEntity(
  states?: SubcontractorDocumentState | readonly (SubcontractorDocumentState | undefined)[],
): SubcontractorDocumentState {
  const all = [states ?? []].flat()
  const isApproved = all.length > 0 && all.every((state) => state === 'APPROVED')
  return isApproved ? 'APPROVED' : (ranking.find((state) => all.includes(state)) ?? 'UNDEFINED')
}

export function getDocumentStatesForEachEntity(items: readonly RequiredDocumentItem[]): DocumentStateMap {
  const states = new Map<string, (SubcontractorDocumentState | undefined)[]>()
  for (const { requiredDocumentScope, relatedEntityRef, documents } of items) {
    const key = requiredDocumentScope === 'PER_JOB' ? 'PER_JOB' : relatedEntityRef?._id
    if (!key) continue
    const found = documents.length
      ? documents.map(({ documentState }) => documentState)
      : (['UNDEFINED'] as const)
    states.set(key, [...(states.get(key) ?? []), ...found])
  }
  return Object.fromEntries([...states].map(([key, all]) => [key, decideDocumentStateOfEntity(all)]))
}

/** What the job's lists of employees and machines show beside each of them. */
export const documentStatesOf = (job: JobWithDocuments): DocumentStateMap =>
  getDocumentStatesForEachEntity(getSubcontractorJobRequiredDocumentList(job))

const tones: Partial<Record<SubcontractorDocumentState, Tone>> = {
  APPROVED: 'success',
  DENIED: 'error',
  EXPIRED: 'error',
  AWAITING_APPROVAL: 'info',
}
export const documentStateTone = (state?: SubcontractorDocumentState): Tone =>
  (state && tones[state]) ?? 'warning'

type CategoryKey = Partial<Pick<RequiredDocumentCategory, 'category' | 'subCategory'>>
export type RequirementKey = CategoryKey & Pick<RequiredDocumentCategory, 'requiredDocumentScope'>

/** A job has each pair of category and sub-category once. */
export const isSameCategory = (one: CategoryKey, other: CategoryKey): boolean =>
  one.category?._id === other.category?._id && (one.subCategory || '') === (other.subCategory || '')

/** The requirement that a row was made from, in any copy of the job. */
export const findRequirement = (
  job: JobWithDocuments,
  item: RequirementKey,
): RequiredDocumentCategory | undefined =>
  job.requiredDocumentCategories?.find(
    (requirement) =>
      requirement.requiredDocumentScope === item.requiredDocumentScope && isSameCategory(requirement, item),
  )

/** Documents have no id: they are known by whom they belong to, and by their files. */
export function sameSubcontractorDocumentIdentity(
  one: SubcontractorDocument,
  other: SubcontractorDocument,
): boolean {
  const filesOf = ({ relatedResources = [] }: SubcontractorDocument) =>
    relatedResources.map(({ _id }) => _id).toSorted()
  const [files, others] = [filesOf(one), filesOf(other)]
  return (
    ofEntity(one.relatedEntityRef)(other) &&
    files.length === others.length &&
    files.every((id, index) => id === others[index])
  )
}

/** Also when it has got another file meanwhile, or lost one. Several people's documents may share a file. */
export const isStillDocument = (one: SubcontractorDocument, other: SubcontractorDocument): boolean =>
  sameSubcontractorDocumentIdentity(one, other) ||
  (ofEntity(one.relatedEntityRef)(other) &&
    !!one.relatedResources?.some((file) => other.relatedResources?.some(({ _id }) => _id === file._id)))

/** The same document in another copy of the job. */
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
    ? documents.find(ofEntity(document.relatedEntityRef))
    : documents[0]
  const file = document.relatedResources?.[0]
  if (!present) documents.push(document)
  else if (file) (present.relatedResources ??= []).push({ name: file.name, type: file.type, _id: file._id })
}

/** A new note, as the signed-in user's. */
export const noteBy = (user: SessionUserLike, note: string): SubcontractorDocumentNote => ({
  note,
  createdByRef: user.createRef(),
})

/** The documents, employees and machines of such a job are final. */
export const isSubcontractorJobEndDateBeforeToday = (job?: JobWithDocuments): boolean =>
  !!job?.dueDate && job.dueDate < clock.now()
