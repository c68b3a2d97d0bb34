/*
 * Puts three questions about revisions to the user and returns the answers. Nothing is stored or
 * opened here: acting on the answer is up to the caller.
 */
import { ask, confirm } from '@/ui/dialogs/dialogs'
import type { Moment } from '@/ui/dialogs/pause'
import { t } from '@/ui/translate'

/** Before the first change of a stored form; Escape keeps the current revision. */
export async function confirmChangeWithoutRevision(when?: Moment): Promise<'update' | 'revise'> {
  // The type argument ties the button values to the two words that callers test for.
  const answer = await ask<'update' | 'revise'>({
    when,
    title: t('RISK_ASSESSMENT.REVISION_WARNING'),
    message: t('RISK_ASSESSMENT.ACTIONS.QUESTION_NEW_REVISION'),
    buttons: [
      { label: t('RISK_ASSESSMENT.ACTIONS.UPDATE_REVISION'), value: 'update', style: 'danger' },
      { label: t('RISK_ASSESSMENT.ACTIONS.NEW_REVISION'), value: 'revise', style: 'success' },
    ],
    hideClose: true,
  })
  // Without a chosen button there is no answer, and the caller still gets one of the two words.
  return answer ?? 'update'
}

/**
 * True means only that the user agreed; the revision is not made yet.
 */
export const confirmNewRevision = (): Promise<boolean> =>
  confirm({
    title: t('RISK_ASSESSMENT.NEW_REVISION_WARNING'),
    message: t('RISK_ASSESSMENT.ASK_FOR_NEW_REVISION'),
    confirmLabel: t('ACTIONS.CREATE'),
    confirmStyle: 'success',
    cancelLabel: t('ACTIONS.CANCEL'),
    cancelStyle: 'danger',
  })

/**
 * The cancel button is an answer of its own here: false means staying on the revision that is
 * open.
 */
export const confirmGotoLatestRevision = (): Promise<boolean> =>
  confirm({
    title: t('RISK_ASSESSMENT.PREVIOUS_REVISION_WARNING'),
    message: t('RISK_ASSESSMENT.ARCHIVED_MESSAGE'),
    confirmLabel: t('RISK_ASSESSMENT.VIEW_LAST_REVISION'),
    confirmStyle: 'success',
    cancelLabel: t('RISK_ASSESSMENT.VIEW_THIS_REVISION'),
    cancelStyle: 'danger',
  })
