/*
 * Corrects a handed-in document in two places: the record of its first file, and the job that
 * refers to it. The form works on an entry of its own; saving updates the file first and then
 * applies the same entry to the newest job through the page. If the first step fails, the job
 * stays untouched.
 */
import { reactive } from 'vue'
import { otherwise } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { queryDocuments, type StoredDocument, updateDocument } from '@/framework/documents/documents'
import { openForm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import type { JobPage } from '../job/jobPage'
import EditDocument, { type DocumentEntry } from './EditDocument.vue'
import { findStoredDocument } from './documentIdentity'
import type { JobDocuments } from './jobDocuments'
import type { JobWithDocuments, RequiredDocumentItem, SubcontractorDocument } from './requiredDocuments'

/**
 * Writes what was said of a document's first file into the job. Every document of the category that has the
 * file follows, and the edited one keeps only the chosen files.
 */
export function applyEntry(
  job: JobWithDocuments,
  document: SubcontractorDocument,
  item: RequiredDocumentItem,
  { files, name, documentDate, expiryDate }: DocumentEntry,
): void {
  // Looked up before anything changes, as the match is by the whole set of files. It is undefined
  // when that set has changed meanwhile; then only the documents that share the file are updated.
  const edited = findStoredDocument(job, document, item)
  const fileId = document.relatedResources?.[0]?._id
  // Goes by category alone, so requirements of other scopes and sub-categories are included.
  const ofCategory = (job.requiredDocumentCategories ?? [])
    .filter(({ category }) => category._id === item.category._id)
    .flatMap(({ documents = [] }) => documents)
  for (const one of ofCategory) {
    const file = one.relatedResources?.find(({ _id }) => _id === fileId)
    if (!file && one !== edited) continue
    if (file) file.name = name
    // A cleared expiry date is null in the form and overwrites the old `validUntil` with
    // undefined.
    Object.assign(one, { documentDate, validUntil: expiryDate ?? undefined })
  }
  // Comes last, since the loop still needs the first file to find its documents. With a, b, c
  // stored and only b chosen, b is left.
  if (edited)
    edited.relatedResources = edited.relatedResources?.filter(({ _id }) =>
      files.some((one) => one._id === _id),
    )
}

/** Lets the user correct name, dates and files of what was handed in. */
export async function editDocument(
  page: JobPage,
  fileOf: JobDocuments['fileOf'],
  document: SubcontractorDocument,
  item: RequiredDocumentItem,
): Promise<void> {
  const files = document.relatedResources ?? []
  const [first] = files as [EntityReference?]
  if (!first) return
  // A failed query counts as nothing found, and the form is then filled from what the job knows.
  const [found] = await queryDocuments({ ids: [first._id] }).catch(otherwise([]))
  const file: StoredDocument = found ?? {
    ...first,
    documentDate: document.documentDate,
    expiryDate: document.validUntil,
    resourceCategoryRef: item.category,
  }
  const { name, description, documentDate, expiryDate } = file
  // The list is copied, so that taking a file out in the form leaves the job's own list alone.
  const entry = reactive<DocumentEntry>({ name, description, documentDate, expiryDate, files: [...files] })
  await openForm({
    title: t('DOCUMENT.CHANGE'),
    body: EditDocument,
    props: { entry, category: item.category, fileOf },
    saveLabel: t('ACTIONS.UPDATE'),
    async onSave() {
      const { files: _files, ...details } = entry
      // Sends null for a missing expiry date, because JSON would leave out undefined and the old
      // date could remain.
      await updateDocument({ ...file, ...details, expiryDate: entry.expiryDate ?? null })
      events.emit('DocumentsChanged')
      await page.change((newest) => applyEntry(newest, document, item, entry))
    },
  })
}
