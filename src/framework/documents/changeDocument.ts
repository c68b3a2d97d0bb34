import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { documentsAddress, queryDocuments, type StoredDocument, updateDocument } from './documents'

async function send(document: StoredDocument): Promise<StoredDocument> {
  await updateDocument({ ...document, expiryDate: document.expiryDate ?? null })
  return document
}

const read = async ({ _id }: StoredDocument) =>
  (await queryDocuments({ ids: [_id!] }, { showError: false }))[0]

/** Stores name, description and dates. What others have said of the document since it was read stays. */
export const changeDocument = (document: StoredDocument, changed: StoredDocument): Promise<StoredDocument> =>
  storeChanges(documentsAddress, document, changed, send, { read })
