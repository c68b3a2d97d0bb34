import { ref, watch } from 'vue'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { attempt, t } from '@/framework/recordScreen'
import { useDraft } from '@/offline/drafts'
import { ask } from '@/ui/dialogs/dialogs'
import type { Inspection } from './inspection'
import { draftEntries, readDraft, removeDraft, restoreAnswers } from './inspectionDrafts'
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

/** Keeps the form on the device when the user is signed out, and offers it back. */
export function useInspectionDraft(screen: EntityDetail<Inspection>, checklist: Checklist) {
  const { record } = screen
  /** While it is offered, a draft must not be overwritten by the form that doesn't have it yet. */
  const status = ref<'unknown' | 'none' | 'offered' | 'settled'>('unknown')
  const accepted = ref<() => void>()

  useDraft(() => {
    const sections = checklist.read.data?.sections
    const mayWrite = screen.beingEdited && ['none', 'settled'].includes(status.value)
    return mayWrite && sections && draftEntries({ ...record }, sections)
  })

  function settle(): void {
    removeDraft(record._id!)
    status.value = 'settled'
    accepted.value = undefined
  }
  watch(
    () => checklist.read.data && accepted.value,
    (restore) => restore?.(),
  )

  async function offer(): Promise<void> {
    const draft = record.archived ? undefined : await readDraft(record._id!)
    status.value = draft ? 'offered' : 'none'
    if (!draft) return
    const continues = await askToRestore()
    if (continues === false) settle()
    if (!continues) return
    if (!screen.beingEdited) await screen.edit()
    screen.touch()
    Object.assign(record, draft.inspection)
    void checklist.prepareChecklist({ keepTags: true })
    accepted.value = () => {
      restoreAnswers(checklist.answers, draft.items)
      settle()
    }
  }
  void attempt(offer)

  return { hasNoDraft: () => status.value === 'none' }
}
