/*
 * Opens a small form on a reactive entry and gives back the text that the entry holds once it is
 * saved.
 */
import { reactive } from 'vue'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import TextEntry from './TextEntry.vue'

export interface AskedText {
  /** Keys. */
  title: string
  label: string
  text?: string
  saveLabel?: string
  long?: boolean
}

/** Asks for a text; nothing when the user gave up. */
export async function askText({
  title,
  label,
  text,
  saveLabel = 'ACTIONS.SAVE',
  long,
}: AskedText): Promise<string | undefined> {
  const entry = reactive({ text })
  const isSaved = await openForm({
    title: t(title),
    body: TextEntry,
    props: { entry, label, long },
    saveLabel: t(saveLabel),
    size: 'small',
    // An empty text doesn't count as saved, so a caller gets either a non-empty text or undefined.
    onSave: () => !!entry.text,
  })
  return isSaved ? entry.text : undefined
}
