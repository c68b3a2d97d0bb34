/*
 * Finds the photos that belong to given records, and takes a set out of one photo's owners.
 */
import type { TulanRecord } from '@/core/records/types'
import { queryDocuments, type StoredDocument, storeOwners } from '@/framework/documents/documents'

/** The photos of these records. */
export const getImages = async (records: readonly TulanRecord[]): Promise<StoredDocument[]> =>
  records.length ? queryDocuments({ entityIds: records.map(({ _id }) => _id!), image: true, sort: true }) : []

/**
 * Stores a changed copy: the photo's other owners stay, and the passed object isn't altered.
 */
export const removePhoto = (photo: StoredDocument, set: TulanRecord): Promise<void> =>
  storeOwners([{ ...photo, ownerEntityRefs: photo.ownerEntityRefs?.filter(({ _id }) => _id !== set._id) }])
