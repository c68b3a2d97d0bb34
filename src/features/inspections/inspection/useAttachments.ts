/*
 * Attaches photos, findings and actions to single answers and takes them away again. Adding
 * follows a fixed order: check that the inspection can be stored, have the checklist store the
 * answer, and only then create what refers to it. Findings and actions are held both by their
 * answer and in the checklist's lists, so each change updates both; photo ids are held by the
 * answer alone. Arrays are replaced and not changed in place, which the rereading of photos relies
 * on.
 */
import { onScopeDispose } from 'vue'
import { newRecordId } from '@/core/recordId'
import { createReference } from '@/core/records/references'
import { remove } from '@/core/records/requests'
import type { DeleteResult } from '@/core/records/types'
import { uploads } from '@/core/uploads/uploads'
import { ncrClass } from '@/features/incidents'
import { planPreventive, removePreventive, uniqueRefs } from '@/features/risk'
import { withoutLarge } from '@/framework/documents/chosenDocuments'
import { attachTo } from '@/framework/documents/documents'
import { fileToSend } from '@/framework/documents/newDocument'
import { useCategories } from '@/framework/documents/useCategories'
import {
  attempt,
  canCreateRecord,
  entityService,
  inform,
  myalert,
  openRecordDialog,
  openStoredRecordDialog,
  t,
  type TulanRecord,
} from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import { takeFiles } from '@/ui/files/acceptedFiles'
import { type Answer, isStorable } from './checklist'
import type { Inspection } from './inspection'
import { readPhotos } from './inspectionReads'
import type { Checklist } from './useChecklist'

const without = (records: TulanRecord[], { _id }: TulanRecord) => records.filter((one) => one._id !== _id)
export const canAddFinding = (): boolean => canCreateRecord(ncrClass)

const findingProps = { hideImageUpload: true, hideFindingDate: true }

interface Options {
  /** Takes the user to the field that is wrong. */
  checkFields(): unknown
  /** The page was opened by a save, whose files the server may still be working on. */
  justSaved?: boolean
}

/** Adds photos, findings and actions to the answers of an inspection, and removes them. */
export function useAttachments(inspection: Inspection, checklist: Checklist, options: Options) {
  const categories = useCategories(() => ({}))
  let stopTimer = () => {}
  // The arrow looks up stopTimer at the moment of disposal. Passing the variable itself would
  // register the empty function that it holds now.
  onScopeDispose(() => stopTimer())

  /** Says why not. */
  function mayAttach(): boolean {
    // Open questions are no obstacle here, but a missing template, a name that is too long or a
    // date in the future is.
    if (isStorable(inspection)) return true
    myalert('pop-error', t('FORMS.VALIDATION_ERROR'))
    options.checkFields()
    return false
  }

  // Callers use this after storeEarly, so that the references are made from the item as it is by
  // then. The tags are copied, so the new record doesn't share its array with the inspection.
  const originOf = ({ item, question }: Answer) => ({
    companyRef: inspection.companyRef,
    ownerId: item.ownerId,
    tags: inspection.tags && [...inspection.tags],
    stemmingEntityRefs: uniqueRefs(
      { ...createReference(inspection), name: inspection.specRef?.name },
      { ...createReference(item), name: question.name },
      inspection.inspectedEntityRef,
    ),
  })

  function dropFinding(answer: Answer): void {
    // The list goes first, since it needs the id of the finding that the next line clears.
    checklist.findings = without(checklist.findings, answer.finding ?? {})
    answer.finding = undefined
  }

  async function newFinding(answer: Answer): Promise<TulanRecord | undefined> {
    if (!mayAttach()) return undefined
    await checklist.storeEarly(answer)
    const { name } = answer.question
    // An empty comment falls back to the question's name, so the description isn't blank just
    // because nothing was entered.
    const fields = { name, description: answer.item.comment || name, findingDate: inspection.creationDate }
    return openRecordDialog(
      ncrClass,
      { ...originOf(answer), ...fields },
      { title: t('NCR.NEW'), props: findingProps },
    )
  }

  async function rereadPhotos(answer: Answer): Promise<void> {
    const shown = answer.photoIds
    const ids = (await readPhotos([answer.item._id])).map(({ _id }) => _id!)
    // If the array was replaced during the request, a photo was added or removed meanwhile and
    // this result is out of date: using it could bring back a deleted photo. Otherwise the ids are
    // joined, so [a] shown and [a, b] read gives [a, b], and nothing shown is lost when the server
    // doesn't list it yet.
    if (ids.length && answer.photoIds === shown) answer.photoIds = [...new Set([...shown, ...ids])]
  }

  /** What is made after the photos were taken has them, too. */
  async function givePhotos(answer: Answer, made: TulanRecord): Promise<void> {
    if (answer.photoIds.length) await attachTo(made, await readPhotos([answer.item._id]))
  }

  return {
    mayAttach,

    /** An answer has at most one finding. */
    async openFinding(answer: Answer): Promise<void> {
      // Taken before the dialog opens, because answer.finding is set further down and could no
      // longer tell a new finding from an existing one.
      const id = answer.finding?._id
      const onDeleted = () => dropFinding(answer)
      const saved = await (id
        ? openStoredRecordDialog(ncrClass, id, { beingEdited: true, props: findingProps, onDeleted })
        : newFinding(answer))
      if (!saved) return
      answer.finding = saved
      // Taking out the earlier version first prevents a duplicate: [f1, f2] with f1 saved again
      // becomes [f2, f1].
      checklist.findings = [...without(checklist.findings, saved), saved]
      // Only a new finding needs this, as addPhotos gives later photos to an existing one. It
      // comes last, when the finding is already on the answer.
      if (!id) await attempt(() => givePhotos(answer, saved))
    },

    async deleteFinding(answer: Answer): Promise<void> {
      const result = await entityService.deleteEntity('non-conformity', answer.finding)
      if (result && result.removed) dropFinding(answer)
    },

    async addAction(answer: Answer): Promise<void> {
      if (!mayAttach()) return
      await checklist.storeEarly(answer)
      const saved = await planPreventive(
        { ...originOf(answer), description: answer.item.comment },
        { hideTitle: true },
      )
      if (!saved) return
      // An action made here is new, so there is no earlier version to take out.
      answer.actions = [...answer.actions, saved]
      checklist.actions = [...checklist.actions, saved]
      await attempt(() => givePhotos(answer, saved))
    },

    async deleteAction(answer: Answer, action: TulanRecord): Promise<void> {
      // When nothing was removed, both lists stay as they are.
      if (!(await removePreventive(action))) return
      answer.actions = without(answer.actions, action)
      checklist.actions = without(checklist.actions, action)
    },

    /** A photo also belongs to the answer's finding and to its latest action. */
    async addPhotos(answer: Answer, files: File[]): Promise<void> {
      const photos = withoutLarge(takeFiles(files, { accept: 'image/*', multiple: true }))
      // The photos are counted first, so a choice that leaves none doesn't bring up the validation
      // message.
      if (!photos.length || !mayAttach()) return
      await checklist.storeEarly(answer)
      // The category is looked up below, which needs the loaded list.
      await categories.loaded
      const owners = [
        inspection,
        { ...answer.item, name: answer.question.name },
        answer.finding,
        answer.actions.at(-1),
      ]
      const place = {
        entityRefs: uniqueRefs(owners.map((owner) => createReference(owner))),
        recordId: inspection._id,
        companyRef: inspection.companyRef,
        ownerId: answer.item.ownerId,
      }
      const toSend = photos.map((file) => {
        // The id is chosen before sending, so the photo can be shown under it if the response
        // carries none.
        const _id = newRecordId()
        const details = {
          _id,
          name: file.name,
          documentDate: clock.now(),
          resourceCategoryRef: categories.get('RC10'),
        }
        function onStored(stored: unknown): void {
          answer.photoIds = [...new Set([...answer.photoIds, (stored as TulanRecord | null)?._id ?? _id])]
          // Each stored photo restarts the wait, so a quick series for an answer ends in one
          // reread after the last photo and not in one for each.
          stopTimer()
          stopTimer = clock.after(
            options.justSaved ? 3600 : 700,
            () => void attempt(() => rereadPhotos(answer)),
          )
        }
        return { ...fileToSend(file, details, place), onStored }
      })
      await uploads.start(toSend)
    },

    async deletePhoto(answer: Answer, id: string): Promise<void> {
      const result = await remove<DeleteResult | null>(['resource', id])
      // Replacing the array also makes a reread that is still under way drop its result.
      if (result?.removed) answer.photoIds = answer.photoIds.filter((other) => other !== id)
      else if (result?.resolution) await inform({ message: t('BOOTBOX.ALERTS.UNAUTHORIZED_TO_DELETE') })
    },
  }
}

export type Attachments = ReturnType<typeof useAttachments>
