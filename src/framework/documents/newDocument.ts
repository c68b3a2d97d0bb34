import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import type { EntityReference, ReferenceItem, ResourceCategory } from '@/core/records/types'
import type { FileToSend } from '@/core/uploads/uploads'
import type { StoredDocument } from './documents'

type Category = ReferenceItem & Partial<ResourceCategory>

/** What the user says of a document. */
export interface DocumentDetails extends Pick<
  StoredDocument,
  '_id' | 'name' | 'description' | 'documentDate' | 'expiryDate'
> {
  resourceCategoryRef?: Category
}

/** Where new documents belong. */
export interface DocumentPlace {
  entityRefs: readonly EntityReference[]
  /** The one that they were chosen for. */
  recordId?: string
  companyRef?: EntityReference
  /** The tenant. */
  ownerId?: string
  subCategory?: string
  _offlineEnabled?: boolean
}

/** When a document of this category runs out, if it does. */
export const usualExpiryDate = (date?: number, category?: Category): number | undefined =>
  date && category?.expirable && category.expiresInMonths
    ? dayjs(dayHere(date)).add(category.expiresInMonths, 'month').valueOf()
    : undefined

const categoryRef = ({ _id, name }: Category) => ({ _id, name, _class: '.ResourceCategory' })

/** A day that was typed while it had another category stays in the form, where nobody sees it. */
export const withoutHiddenDay = (details: DocumentDetails): DocumentDetails =>
  details.resourceCategoryRef?.expirable ? details : { ...details, expiryDate: undefined }

export function fileToSend(
  file: File,
  document: DocumentDetails,
  { entityRefs, recordId, ...place }: DocumentPlace,
): Omit<FileToSend, 'onStored'> {
  const { resourceCategoryRef, ...details } = withoutHiddenDay(document)
  const data = {
    _class: '.BinaryResource',
    ...details,
    ...place,
    resourceCategoryRef: resourceCategoryRef && categoryRef(resourceCategoryRef),
    ownerEntityRefs: entityRefs,
  }
  return {
    name: details.name || file.name,
    ownerIds: entityRefs.map(({ _id }) => _id),
    recordId,
    segments: ['resource', 'binary-resource'],
    fieldName: 'resource',
    file,
    data: { data },
  }
}
