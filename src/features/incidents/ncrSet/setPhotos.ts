import { createReference } from '@/core/records/references'
import { put } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { documentsAddress, queryDocuments, type StoredDocument } from '@/framework/documents/documents'
import { events } from '@/ui/events'

/** The photos of these records. */
export const getImages = async (records: readonly TulanRecord[]): Promise<StoredDocument[]> =>
  records.length ? queryDocuments({ entityIds: records.map(({ _id }) => _id!), image: true, sort: true }) : []

export const belongsTo = ({ ownerEntityRefs }: StoredDocument, owner: TulanRecord): boolean =>
  !!ownerEntityRefs?.some(({ _id }) => _id === owner._id)

async function storeOwners(photos: StoredDocument[]): Promise<void> {
  if (!photos.length) return
  await put(`${documentsAddress}/update-entity-refs`, { data: photos })
  events.emit('DocumentsChanged')
}

export const addPhotos = (photos: readonly StoredDocument[], set: TulanRecord): Promise<void> =>
  storeOwners(
    photos
      .filter((photo) => !belongsTo(photo, set))
      .map((photo) => ({
        ...photo,
        ownerEntityRefs: [...(photo.ownerEntityRefs ?? []), createReference(set)],
      })),
  )

export const removePhoto = (photo: StoredDocument, set: TulanRecord): Promise<void> =>
  storeOwners([{ ...photo, ownerEntityRefs: photo.ownerEntityRefs?.filter(({ _id }) => _id !== set._id) }])
