import { reactive } from 'vue'
import { newRecordId } from '@/core/recordId'
import { createReference } from '@/core/records/references'
import { post } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { SavePart } from '../entityDetail'

const noteClass = 'com.halvestor.tulan.model.history.AddCommitNoteHistory'

/** What the user says about a change; it becomes an entry of the record's history once the change is stored. */
export function useChangeNote<Kind extends TulanRecord>(mayBeEmpty = false) {
  let note: string | undefined
  /** What the button says that the note was given for; nothing for a save. */
  let notedStep: string | undefined
  /** The same for every try to store the note, so that none stores it a second time. */
  let _id: string | undefined
  /** Why the record was to be deleted, until that is stored: the next press of "Delete" offers it again. */
  let reason: { text: string; _id: string } | undefined

  const entryOf = (record: Kind) =>
    note?.trim() && {
      _id,
      _class: noteClass,
      fromValue: null,
      toValue: null,
      entityRef: createReference(record),
      note: note.trim(),
      ownerId: record.ownerId,
    }

  async function store(record: Kind): Promise<void> {
    const data = entryOf(record)
    if (data) await post('entity-history', { data })
    note = undefined
    reason = undefined
  }

  return {
    /**
     * False when the user gives up. What was said for a change that isn't stored yet still holds. A `step` is what
     * the button says that does more than save.
     */
    async ask(
      action: 'save' | 'delete',
      step = action === 'delete' ? t('ACTIONS.DELETE') : undefined,
    ): Promise<boolean> {
      if (note !== undefined && (!step || step === notedStep)) return true
      const earlier = action === 'delete' ? reason : undefined
      const entry = reactive({ text: earlier?.text ?? '' })
      const { default: body } = await import('./ChangeNote.vue')
      const isGiven = await openForm({
        title: step ? t('ENTITY_HISTORY.DESCRIBE_STEP', { step }) : t('ENTITY_HISTORY.DESCRIBE_CHANGE'),
        body,
        props: { entry, mayBeEmpty },
        saveLabel: step ?? t('ACTIONS.SAVE'),
        saveStyle: action === 'save' ? 'primary' : 'danger',
        onSave: () => {},
      })
      if (isGiven) {
        // It stays in the history of a record that could not be deleted after all.
        const isReason = action === 'delete' && entry.text.trim()
        note = isReason ? t('ENTITY_HISTORY.FOR_DELETION', { reason: entry.text }) : entry.text
        notedStep = step
        _id = earlier?.text === entry.text ? earlier._id : newRecordId()
        if (isReason) reason = { text: entry.text, _id }
      }
      return isGiven
    },
    isGiven: () => note !== undefined,
    forget: (): void => void (note = undefined),
    store,
    part: {
      order: Infinity,
      name: t('ENTITY_HISTORY.NOTE'),
      save: store,
      followUps(record) {
        const data = entryOf(record)
        return data ? [{ method: 'POST', root: 'tulan', segments: ['entity-history'], data }] : []
      },
    } as SavePart<Kind>,
  }
}
