/*
 * Offers a draft kept on the device back to the user and keeps a new one while the form is edited.
 * `status` links the two: nothing is written until the device was searched and a draft found there
 * was dealt with. An accepted draft returns in two steps, its fields at once and its answers only
 * after the checklist was read anew, because that read replaces the answer objects.
 */
import { ref, watch } from 'vue'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { attempt, myalert, t } from '@/framework/recordScreen'
import { useDraft } from '@/offline/drafts'
import { ask } from '@/ui/dialogs/dialogs'
import type { Inspection } from './inspection'
import { discardDraft, draftEntries, readDraft, removeDraft, restoreAnswers } from './inspectionDrafts'
import type { Checklist } from './useChecklist'

const askToRestore = () =>
  ask({
    title: t('INSPECTION.UNSAVED_WARNING'),
    message: t('INSPECTION.UNSAVED_MESSAGE'),
    buttons: [
      { label: t('BOOTBOX.ACTIONS.DO_NOT_SAVE_PREVIOUS_DATA'), value: false, style: 'danger' },
      { label: t('BOOTBOX.ACTIONS.CONTINUE_PREVIOUS_DATA'), value: true, style: 'success' },
    ],
    dismissible: false,
  })

/** Keeps what is typed into the form on the device, and offers it back. */
export function useInspectionDraft(screen: EntityDetail<Inspection>, checklist: Checklist) {
  const { record } = screen
  /** While it is offered, a draft must not be overwritten by the form that doesn't have it yet. */
  const status = ref<'unknown' | 'none' | 'offered' | 'settled'>('unknown')
  const accepted = ref<() => void>()

  // Reacts to a change only, not at setup, so a form that isn't being edited yet leaves its draft
  // for `offer` to find.
  watch(
    () => screen.beingEdited,
    (isEdited) => isEdited || removeDraft(record._id!),
    { flush: 'sync' },
  )
  useDraft(() => {
    const mayWrite = screen.beingEdited && ['none', 'settled'].includes(status.value)
    return (
      mayWrite &&
      !!checklist.read.data &&
      hasUnsavedWork() &&
      draftEntries(screen.keptEdit(), checklist.answers)
    )
  })
  // `accepted` is emptied by the function itself, so a later reload doesn't restore the same draft
  // again.
  watch(
    () => checklist.read.data && accepted.value,
    (restore) => restore?.(),
  )

  async function offer(): Promise<void> {
    const draft = record.archived ? undefined : await readDraft(record._id!)
    status.value = draft ? 'offered' : 'none'
    if (!draft) return
    const continues = await askToRestore()
    if (continues === false) {
      status.value = 'settled'
      if (await discardDraft(record._id!)) await checklist.prepareChecklist()
    }
    // If the question ends without a choice, `status` stays 'offered': the draft is kept and this
    // form writes none.
    if (!continues) return
    if (!screen.beingEdited) await screen.edit()
    const replacesFields = screen.continueEdit(draft.fields)
    // Comes after the fields, since the template is read from the inspection's `specRef`.
    // `keepTags` stops that template from filling its tags in over the restored ones.
    void checklist.prepareChecklist({ keepTags: true })
    accepted.value = () => {
      accepted.value = undefined
      const replacesAnswers = restoreAnswers(checklist.answers, draft.answers)
      status.value = 'settled'
      if (replacesFields || replacesAnswers) myalert('pop-warning', t('RECORD.CHANGED_SINCE_DRAFT'))
    }
  }
  void attempt(offer)

  // Also false while the search is still running, and it stays false once a draft was offered,
  // whatever the answer was.
  return { hasNoDraft: () => status.value === 'none' }
}
