import { onScopeDispose } from 'vue'
import { clientConfig } from '@/core/config'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { put } from '@/core/records/requests'
import type { EntityQuery, EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import { events } from '@/ui/events'

declare module '@/ui/events' {
  interface AppEvents {
    /** A document was changed or deleted. */
    DocumentsChanged: undefined
  }
}

/** A file with what the system knows of it. */
export interface StoredDocument extends TulanRecord {
  description?: string
  /** 0 for a logo that nobody has chosen yet: it has no date. */
  documentDate?: number
  /** Good until then. */
  expiryDate?: number | null
  resourceCategoryRef?: ReferenceItem
  ownerEntityRefs?: EntityReference[]
  image?: boolean
  extension?: string
  mimeType?: string
}

/** Which documents; each field narrows them further. */
export interface ResourcesQuery extends Omit<EntityQuery, 'sort'> {
  /** Attached to one of these records. */
  entityIds?: string[]
  entityRef?: Partial<EntityReference>
  resourceCategoryIds?: string[]
  taskIds?: string[]
  includeTemporary?: boolean
  /** Pictures only. */
  image?: boolean
  sort?: boolean
}

export const documentsAddress = 'resource/managed-resource'

export const templateCategory = 'RC90'

export const isDocumentTemplate = ({ _class, resourceCategoryRef }: StoredDocument): boolean =>
  resourceCategoryRef?._id === templateCategory || !!_class?.endsWith('.ResourceDocumentTemplate')

/** The files themselves stay where they are. */
const withoutFiles = { includeBinaryData: false, includeThumbnails: false, includeMediumImage: false }

export const queryDocuments = (
  query: ResourcesQuery,
  options?: { showError?: boolean },
): Promise<StoredDocument[]> =>
  entityService.queryList(documentsAddress, { ...withoutFiles, ...query } as EntityQuery, options)

/** Stores name, description and dates. */
export const updateDocument = (document: StoredDocument): Promise<unknown> =>
  put([`${documentsAddress}/update-dates`], { data: [document] })

export const belongsTo = ({ ownerEntityRefs }: StoredDocument, owner: TulanRecord): boolean =>
  !!ownerEntityRefs?.some(({ _id }) => _id === owner._id)

/** Stores which records the documents are attached to. */
export async function storeOwners(documents: StoredDocument[]): Promise<void> {
  if (!documents.length) return
  await put(`${documentsAddress}/update-entity-refs`, { data: documents })
  events.emit('DocumentsChanged')
}

/** Attaches documents to one more record. */
export const attachTo = (owner: TulanRecord, documents: readonly StoredDocument[]): Promise<void> =>
  storeOwners(
    documents
      .filter((document) => !belongsTo(document, owner))
      .map((document) => ({
        ...document,
        ownerEntityRefs: [...(document.ownerEntityRefs ?? []), createReference(owner)],
      })),
  )

/** As long as the component is there: new documents are stored, or others changed or deleted. */
export function onDocumentChange(load: () => unknown): void {
  const stops = [events.on('UploadFileCompleted', load), events.on('DocumentsChanged', load)]
  onScopeDispose(() => stops.forEach((stop) => stop()))
}

type Size = 'thumbnail' | 'medium'

const binaryAddress = (...path: string[]) =>
  [clientConfig.restBaseUrl, 'tulan/resource/binary-resource', ...path.map(encodeURIComponent)].join('/')

export const pictureAddress = (id: string, size: Size): string => binaryAddress(size, id)
/** The first picture of a record. */
export const recordPictureAddress = (recordId: string, size: 'medium' | 'original' = 'medium'): string =>
  binaryAddress('query-by-owner-entity', size, recordId)
