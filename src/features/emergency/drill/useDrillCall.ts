import { computed } from 'vue'
import { get } from '@/core/records/requests'
import { confirm, type EntityReference, page, t } from '@/framework/recordScreen'
import { ask } from '@/ui/dialogs/dialogs'
import { type Drill, uncalledAttendees } from './drill'

/** Calls the participants of a stored drill to it by e-mail. */
export function useDrillCall(drill: Drill) {
  async function send(isSendOnlyUnsentAttendees: boolean): Promise<void> {
    const called = await get<EntityReference[] | null>(['drill/send-drill-call', drill._id], {
      params: { isSendOnlyUnsentAttendees },
      cacheable: false,
    })
    if (called) drill.drillCallSentAttendeeRefs = called
  }

  /** Whether only those are called who have not been yet; undefined when the user gives up. */
  async function askWhom(): Promise<boolean | undefined> {
    if (!drill.drillCallSentAttendeeRefs?.length) return false
    if (uncalledAttendees(drill).length)
      return ask({
        title: t('DRILL.SEND_EMAIL_TO_ATTENDEES'),
        message: t('DRILL.RESEND_EMAIL_TO_ALL_OR_NEW_ATTENDEES'),
        buttons: [
          { label: t('DRILL.SEND_ALL_ATTENDEES'), value: false, style: 'default' },
          { label: t('DRILL.SEND_NEW_ATTENDEES'), value: true, style: 'primary' },
        ],
      })
    const isWanted = await confirm({
      title: t('DRILL.RESEND_TITLE'),
      message: t('DRILL.RESEND_EMAIL_TO_ALL_ATTENDEES'),
      confirmLabel: t('ACTIONS.GENERAL.YES'),
      cancelLabel: t('ACTIONS.GENERAL.NO'),
    })
    return isWanted ? false : undefined
  }

  return {
    /** Nobody takes part yet, or the user may not call them. */
    isOffered: computed(
      () =>
        !!drill._id && !!drill.attendeeRefs?.length && !!page.user?.hasPermission('DRILL_SEND_DRILL_CALL'),
    ),
    callAll: () => send(false),
    async call(): Promise<void> {
      const onlyNew = await askWhom()
      if (onlyNew !== undefined) await send(onlyNew)
    },
  }
}
