import { inject, type InjectionKey, provide } from 'vue'
import type { EntityReference } from '@/core/records/types'
import type { StoredDocument } from '@/framework/documents/documents'
import type {
  RequiredDocumentItem,
  SubcontractorDocument,
  SubcontractorDocumentNote,
  SubcontractorDocumentState,
} from './requiredDocuments'

/** What the system found out about a stored file. */
export interface DocumentAnalysisResult {
  managedResourceRef?: EntityReference
  /** It fits what the document is needed for. */
  suitable?: boolean
  description?: string
}

type Act<Rest extends unknown[] = []> = (
  document: SubcontractorDocument,
  item: RequiredDocumentItem,
  ...rest: Rest
) => Promise<void>

/**
 * The documents of the job that the page shows, and what can be done with them. Every action asks the user
 * what it needs, changes the job on the server and tells of a failure itself.
 */
export interface JobDocuments {
  /** A row each for the job, an employee or a machine. */
  readonly documentsList: readonly RequiredDocumentItem[]
  /** A decision is on its way to the server. */
  readonly disableStateChangeButtons: boolean
  /** All that is known of a file; its reference until that is read. */
  fileOf(file: EntityReference): StoredDocument
  analysisOf(file: EntityReference): DocumentAnalysisResult | undefined

  uploadDocument(item: RequiredDocumentItem): Promise<void>
  /** Name, dates and files. */
  editDocument: Act
  addDocumentNote: Act
  editDocumentNote: Act<[note: SubcontractorDocumentNote]>
  deleteOrRemoveDocument: Act
  /** "DENIED" asks for the reason first. */
  changeDocumentState: Act<[toState: SubcontractorDocumentState]>
}

const key: InjectionKey<JobDocuments> = Symbol('job documents')

export const provideJobDocuments = (documents: JobDocuments): void => provide(key, documents)

/** The job's documents, for what shows them. */
export const useJobDocuments = (): JobDocuments => inject(key)!
