import { reactive } from 'vue'
import { newRecordId } from '@/core/recordId'
import { createReference } from '@/core/records/references'
import { post } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { SavePart } from '../entityDetail'

const noteClass = 'com.halvestor.tulan.model.history.AddCommitNoteHistory'

interface ChangeNote {
  /** The same for every try to store the note, so that none stores it a second time. */
  _id: string
  /** As it was typed. */
  text: string
  /** As it stands in the history. */
  note: string
  /** What the button says that it was given for; nothing for a save. */
  step?: string
}

/** What the user says about a change; it becomes an entry of the record's history once the change is stored. */
export function useChangeNote<Kind extends TulanRecord>(mayBeEmpty = false) {
  let given: ChangeNote | undefined
  /** By step, until one is stored: the next press of the same button offers it again. */
  const said = new Map<string, ChangeNote>()

  const entryOf = (record: Kind) =>
    given?.note.trim() && {
      _id: given._id,
      _class: noteClass,
      fromValue: null,
      toValue: null,
      entityRef: createReference(record),
      note: given.note.trim(),
      ownerId: record.ownerId,
    }

  async function store(record: Kind): Promise<void> {
    const data = entryOf(record)
    if (data) await post('entity-history', { data })
    given = undefined
    said.clear()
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
      if (given && (!step || step === given.step)) return true
      const earlier = step ? said.get(step) : undefined
      const entry = reactive({ text: earlier?.text ?? '' })
      const { default: body } = await import('./ChangeNote.vue')
      const isSaid = await openForm({
        title: step ? t('ENTITY_HISTORY.DESCRIBE_STEP', { step }) : t('ENTITY_HISTORY.DESCRIBE_CHANGE'),
        body,
        props: { entry, mayBeEmpty },
        saveLabel: step ?? t('ACTIONS.SAVE'),
        saveStyle: action === 'save' ? 'primary' : 'danger',
        onSave: () => {},
      })
      if (isSaid) {
        const { text } = entry
        // It stays in the history of a record that could not be deleted after all.
        const isReason = action === 'delete' && text.trim()
        const note = isReason ? t('ENTITY_HISTORY.FOR_DELETION', { reason: text }) : text
        given = { _id: earlier?.text === text ? earlier._id : newRecordId(), text, note, step }
        if (step) said.set(step, given)
      }
      return isSaid
    },
    isGiven: () => !!given,
    forget: (): void => void (given = undefined),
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
