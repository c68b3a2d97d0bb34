import { dateWithTime } from '@/framework/formats'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { drafts, useDraft } from '@/offline/drafts'
import { ask } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { HealthRecord } from './healthRecord'

/** The unsaved form of one employee: the record under the prefix alone, its parts with names behind it. */
export interface HealthDraft {
  /** What was kept of a part; nothing unless the user chose to go on with the draft. */
  read<Value>(name: string): Promise<Value | undefined>
  /** Keeps a part with the record; `value` gives nothing while there is none. */
  keep(name: string, value: () => unknown): void
  remove(): void
}

export interface DraftSettings {
  /** As in "<employee id>-mandatory-". */
  prefix: string
  isContinued?: boolean
}

const removeDraft = (prefix: string) => drafts.remove(...drafts.keys(prefix))

/** What the user goes on with at another page, where nobody asks again. */
let taken = ''

/** The draft belongs to another page than the one that has offered it, which opens now. */
export function takeAlong(prefix: string): void {
  taken = prefix
}

/** Offers an unsaved record; resolves with it if the user goes on with it, and removes it otherwise. */
export async function offerDraft<Kind extends HealthRecord>(
  prefix: string,
  /** Key of what such a record is called. */
  nameOf: (draft: Kind) => string,
): Promise<Kind | undefined> {
  const draft = await drafts.read<Kind>(prefix)
  const isTaken = taken === prefix
  taken = ''
  if (!draft || isTaken) return draft
  const goesOn = await ask({
    title: `${t('BOOTBOX.ALERTS.UNSAVED_EXAMINATION_WARNING')}: ${t(nameOf(draft))}`,
    message: t('BOOTBOX.ALERTS.UNSAVED_EXAMINATION_MESSAGE', {
      creationDate: dateWithTime(draft.creationDate),
    }),
    buttons: [
      { label: t('BOOTBOX.ACTIONS.DELETE_PREVIOUS_DATA_AND_CONTINUE'), value: false, style: 'danger' },
      { label: t('BOOTBOX.ACTIONS.CONTINUE_PREVIOUS_DATA'), value: true, style: 'success' },
    ],
    dismissible: false,
  })
  if (goesOn) return draft
  // Undefined: the page was left before an answer.
  if (goesOn === false) removeDraft(prefix)
  return undefined
}

export function useHealthDraft({ prefix, isContinued }: DraftSettings, isNew: () => boolean): HealthDraft {
  const parts = new Map<string, () => unknown>()
  const kept = new Set<string>()
  useDraft(() => {
    if (!isNew() || !hasUnsavedWork()) return false
    // A part that was taken out again leaves no draft behind; one that is still being read keeps its own.
    const now = [...parts].map(([name, value]) => [name, value() || undefined] as const)
    for (const [name, value] of now) if (value) kept.add(name)
    return Object.fromEntries(
      now.filter(([name]) => kept.has(name)).map(([name, value]) => [prefix + name, value]),
    )
  })
  return {
    read: async (name) => (isContinued ? drafts.read(prefix + name) : undefined),
    keep: (name, value) => void parts.set(name, value),
    remove: () => removeDraft(prefix),
  }
}
