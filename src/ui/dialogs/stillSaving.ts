import { clock } from '../clock'
import { t } from '../translate'
import { ask } from './dialogs'

/** So long an answer is waited for without a word; one that takes longer may never come. */
export const longestWait = 10_000
export const checkInterval = 50

/** Asks whether to leave before the server has answered; undefined when its answer comes before the user's. */
export async function leavesUnanswered(isSaving: () => boolean): Promise<boolean | undefined> {
  const ended = new AbortController()
  const stop = clock.every(checkInterval, () => isSaving() || ended.abort())
  const leaves = await ask({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: t('BOOTBOX.ALERTS.STILL_SAVING'),
    buttons: [
      { label: t('ACTIONS.CANCEL'), value: false, style: 'success' },
      { label: t('ACTIONS.LEAVE_ANYWAY'), value: true, style: 'danger' },
    ],
    signal: ended.signal,
  }).finally(stop)
  return ended.signal.aborted ? undefined : leaves === true
}
