/*
 * Gives a job's page its documents and the actions on them. Uploads, notes and removals ask the
 * user first and then change the newest copy of the job, where requirement and document are looked
 * up again, since those on the screen may be older. Changes of state go through `decide` instead.
 * Cancelling a question ends the action. Two things outlive a failed try: the reason for the last
 * denial, and the uploaded files that the job doesn't hold yet.
 */
import { computed } from 'vue'
import { page as client } from '@/core/page'
import { post } from '@/core/records/requests'
import type { StoredDocument } from '@/framework/documents/documents'
import { attempt } from '@/ui/attempt'
import { ask, openDialog } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { JobPage } from '../job/jobPage'
import { askText } from './askText'
import {
  addDocumentToSubcontractorJob,
  findRequirement,
  findStoredDocument,
  isStillDocument,
  keyOfItem,
} from './documentIdentity'
import { documentStateChangeKey, useDocumentStates } from './documentStates'
import { editDocument } from './editDocument'
import type { JobDocuments } from './jobDocuments'
import { askHowToRemove, deleteFiles } from './removeDocument'
import {
  getSubcontractorJobRequiredDocumentList,
  type RequiredDocumentItem,
  type SubcontractorDocument,
  type SubcontractorDocumentNote,
  type SubcontractorDocumentState,
} from './requiredDocuments'
import UploadDocument from './UploadDocument.vue'
import { useStoredFiles } from './useStoredFiles'

const askNote = (text?: string, saveLabel?: string) =>
  askText({
    title: 'SUBCONTRACTOR.PROVIDE_DESCRIPTION',
    label: 'FORMS.DESCRIPTION',
    text,
    saveLabel,
    long: true,
  })

/**
 * Text, date and author together identify a note. If somebody has changed the text meanwhile, the
 * note no longer matches and `editDocumentNote` leaves it as it is.
 */
const isSameNote = (one: SubcontractorDocumentNote, other: SubcontractorDocumentNote) =>
  one.note === other.note &&
  one.creationDate === other.creationDate &&
  one.createdByRef._id === other.createdByRef._id

/** A document as the server knows its upload. */
const documentOf = (
  file: StoredDocument,
  { relatedEntityRef }: RequiredDocumentItem,
  isAwaited: boolean,
): SubcontractorDocument => ({
  _class: 'com.halvestor.tulan.model.subcontractor.SubcontractorDocument',
  documentDate: file.documentDate,
  validUntil: file.expiryDate ?? undefined,
  creationDate: file.creationDate,
  relatedResources: [file as StoredDocument & { _id: string }],
  ...(relatedEntityRef && { relatedEntityRef }),
  ...(isAwaited && { documentState: 'AWAITING_APPROVAL' }),
})

/** A file is stored that the job could not be saved with. */
const askAboutUnfiled = ({ name }: StoredDocument) =>
  ask<'file' | 'upload' | undefined>({
    title: t('SUBCONTRACTOR.DOCUMENT_NOT_FILED.TITLE'),
    message: t('SUBCONTRACTOR.DOCUMENT_NOT_FILED.MESSAGE', { name }),
    buttons: [
      { label: t('ACTIONS.CANCEL'), value: undefined },
      { label: t('SUBCONTRACTOR.DOCUMENT_NOT_FILED.OTHER'), value: 'upload' },
      { label: t('SUBCONTRACTOR.DOCUMENT_NOT_FILED.FILE'), value: 'file', style: 'primary' },
    ],
  })

/** The documents of a job and what its page can do with them. */
export function useDocumentActions(page: JobPage): JobDocuments {
  const documentsList = computed(() => getSubcontractorJobRequiredDocumentList(page.job))
  const files = useStoredFiles(
    () => page.job,
    () => documentsList.value,
  )
  const { isDeciding, decide } = useDocumentStates(page)

  /** Changes the same document in the newest copy of the job, also when it has got another file; one that is gone stays so. */
  const change = (
    document: SubcontractorDocument,
    item: RequiredDocumentItem,
    apply: (stored: SubcontractorDocument, all: SubcontractorDocument[]) => unknown,
  ) =>
    page.change((newest) => {
      const { documents = [] } = findRequirement(newest, item) ?? {}
      const stored =
        findStoredDocument(newest, document, item) ?? documents.find((one) => isStillDocument(one, document))
      // False stands for nothing changed. The result of `apply` is passed on, so a callback can
      // give false as well, and must not return another value by accident.
      return stored ? apply(stored, documents) : false
    })

  /** The author doesn't wait for the others to be told. */
  const tellOthers = (
    document: SubcontractorDocument,
    item: RequiredDocumentItem,
    note: SubcontractorDocumentNote,
  ) =>
    void attempt(() =>
      post('subcontractor-job/send-notification-when-document-note-added', {
        data: {
          subcontractorJob: page.job,
          note: note.note,
          document: { ...document, notes: [...(document.notes ?? []), note] },
          category: item,
        },
      }),
    )

  /** What was said `earlier` is offered again; the others have been told. */
  async function askAndTell(
    document: SubcontractorDocument,
    item: RequiredDocumentItem,
    earlier?: SubcontractorDocumentNote,
  ) {
    const text = await askNote(earlier?.note)
    if (!text) return undefined
    // Unchanged text gives back the earlier note itself, so no second message goes out. Changed
    // text makes a new note and a new message.
    if (text === earlier?.note) return earlier
    const note = { note: text, createdByRef: client.user!.createRef() }
    // This goes out before the note is stored, which is why `tellOthers` adds the note to the
    // document's notes itself.
    tellOthers(document, item, note)
    return note
  }

  /** Why the last document was denied, until that is stored. */
  let reason: { decision: string; note: SubcontractorDocumentNote } | undefined
  async function changeState(
    document: SubcontractorDocument,
    item: RequiredDocumentItem,
    toState: SubcontractorDocumentState,
  ): Promise<void> {
    // A kept reason is offered again only under the same key. For another decision the question
    // starts empty.
    const decision = documentStateChangeKey(document, toState, item)
    let note: SubcontractorDocumentNote | undefined
    if (toState === 'DENIED' || toState === 'REJECTED') {
      note = await askAndTell(document, item, reason?.decision === decision ? reason.note : undefined)
      if (!note) return
      // Kept before the decision is sent: if `decide` throws, the line that clears it is skipped,
      // and the next try finds the text again. A decision that succeeds clears it, whichever
      // document it was for.
      reason = { decision, note }
    }
    await decide({ document, item, toState, note })
    reason = undefined
  }

  /** By row: uploaded files that are not among the job's documents yet. */
  const unfiled = new Map<string, StoredDocument>()

  async function uploadDocument(item: RequiredDocumentItem): Promise<void> {
    const row = keyOfItem(item)
    const waiting = unfiled.get(row)
    // A file left over from an earlier try is offered first. 'file' takes it without another
    // upload, 'upload' opens the dialog, and cancelling leaves it waiting for the next time.
    const choice = waiting ? await askAboutUnfiled(waiting) : 'upload'
    if (!choice) return
    const file =
      choice === 'file' ? waiting : await openDialog<StoredDocument>(UploadDocument, { job: page.job, item })
    if (!file) return
    // The file is stored by now, whatever becomes of the job. Remembering it before the change
    // lets a later try use it; a newer upload for the same row takes its place.
    unfiled.set(row, file)
    try {
      await page.change((newest) => {
        // Made inside the callback because the newest copy decides: if that job is in
        // AWAITING_APPROVAL, the document starts in this state too, otherwise it gets none.
        const document = documentOf(file, item, newest.jobState === 'AWAITING_APPROVAL')
        // Only the answer of the last try may have been lost.
        if (findRequirement(newest, item)?.documents?.some((one) => isStillDocument(document, one)))
          return false
        addDocumentToSubcontractorJob(document, newest, item)
      })
      unfiled.delete(row)
    } catch (failure) {
      // The row still holds its file, so this second call begins with the question about it. It
      // isn't awaited, so the failure can be thrown on at once to the `attempt` around the first
      // call.
      void attempt(() => uploadDocument(item))
      throw failure
    }
  }

  async function addDocumentNote(document: SubcontractorDocument, item: RequiredDocumentItem): Promise<void> {
    const note = await askAndTell(document, item)
    // `void` drops the new length that push returns, since `change` passes on what the callback
    // gives.
    if (note) await change(document, item, (stored) => void (stored.notes ??= []).push(note))
  }

  async function editDocumentNote(
    document: SubcontractorDocument,
    item: RequiredDocumentItem,
    note: SubcontractorDocumentNote,
  ): Promise<void> {
    const text = await askNote(note.note, 'ACTIONS.UPDATE')
    if (!text || text === note.note) return
    await change(document, item, ({ notes = [] }) => {
      const stored = notes.find((one) => isSameNote(one, note))
      if (!stored) return false
      stored.note = text
    })
  }

  async function deleteOrRemoveDocument(
    document: SubcontractorDocument,
    item: RequiredDocumentItem,
  ): Promise<void> {
    const how = await askHowToRemove()
    if (!how) return
    // Only the files that the user saw are taken away. One that was added meanwhile stays, and the
    // document with it.
    const shown = (document.relatedResources ?? []).map(({ _id }) => _id)
    // 'delete' goes on with the ids that `deleteFiles` gives back; the other way only takes the
    // files off the document. If a and b were shown and just a could be deleted, b stays attached.
    const leaving = how === 'delete' ? await deleteFiles(shown) : shown
    if (!leaving.length) return
    await change(document, item, (stored, all) => {
      // What could not be deleted stays, to be tried again.
      stored.relatedResources = stored.relatedResources?.filter(({ _id }) => !leaving.includes(_id))
      // A document goes with its last file. `all` is the requirement's own array, so it has to be
      // cut in place; a filtered copy would not reach the job.
      if (!stored.relatedResources?.length) all.splice(all.indexOf(stored), 1)
    })
  }

  return {
    // A getter, as is the next one: a plain property would keep the value from the moment this
    // object was made.
    get documentsList() {
      return documentsList.value
    },
    get disableStateChangeButtons() {
      return isDeciding.value
    },
    ...files,
    uploadDocument: (item) => attempt(() => uploadDocument(item)),
    editDocument: (...given) => attempt(() => editDocument(page, files.fileOf, ...given)),
    addDocumentNote: (...given) => attempt(() => addDocumentNote(...given)),
    editDocumentNote: (...given) => attempt(() => editDocumentNote(...given)),
    deleteOrRemoveDocument: (...given) => attempt(() => deleteOrRemoveDocument(...given)),
    changeDocumentState: (...given) => attempt(() => changeState(...given)),
  }
}
