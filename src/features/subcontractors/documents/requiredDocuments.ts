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

/** The job's requirements: a row each for the job, or for each employee or machine concerned. */
export function getSubcontractorJobRequiredDocumentList(job: JobWithDocuments): RequiredDocumentItem[] {
  const entitiesOf = { PER_EMPLOYEE: job.relatedEmployeeRefs, PER_MACHINERY: job.relatedMachineryRefs }
  return (job.requiredDocumentCategories ?? []).flatMap((requirement) => {
    const { requiredDocumentScope, category, subCategory, description } = requirement
    const documents = requirement.documents ?? []
    const row = { requiredDocumentScope, category, subCategory, description }
    if (requiredDocumentScope === 'PER_JOB') return [{ ...row, documents }]
    const only = requirement.onlyRequiredForEntityRefs ?? []
    return (entitiesOf[requiredDocumentScope] ?? [])
      .filter(({ _id }) => !only.length || only.some((entity) => entity._id === _id))
      .map((entity) => ({
        ...row,
        relatedEntityRef: entity,
        documents: documents.filter(({ relatedEntityRef }) => relatedEntityRef?._id === entity._id),
      }))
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

/** What the job's lists of employees and machines show beside each of them. */
export function getDocumentStatesForEachEntity(job: JobWithDocuments): DocumentStateMap {
  const states: Record<string, (SubcontractorDocumentState | undefined)[]> = {}
  for (const { relatedEntityRef, documents } of getSubcontractorJobRequiredDocumentList(job)) {
    const id = relatedEntityRef?._id ?? 'PER_JOB'
    const found = documents.length
      ? documents.map(({ documentState }) => documentState)
      : ['UNDEFINED' as const]
    states[id] = [...(states[id] ?? []), ...found]
  }
  return Object.fromEntries(Object.entries(states).map(([id, all]) => [id, decideDocumentStateOfEntity(all)]))
}

const tones: Partial<Record<SubcontractorDocumentState, Tone>> = {
  APPROVED: 'success',
  DENIED: 'error',
  EXPIRED: 'error',
  AWAITING_APPROVAL: 'info',
}
export const documentStateTone = (state?: SubcontractorDocumentState): Tone =>
  (state && tones[state]) ?? 'warning'

/** The documents, employees and machines of such a job are final. */
export const isSubcontractorJobEndDateBeforeToday = (job?: JobWithDocuments): boolean =>
  !!job?.dueDate && job.dueDate < clock.now()
