import { reactive } from 'vue'
import { page } from '@/core/page'
import { reload } from '@/framework/router/router'
import { openDialog } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { type BulkQuery, newBulkQuery } from './bulk'
import type { ReportedRecord } from './ibys'
import type { SubmissionContext } from './ibysService'

/** What the dialog shows; it is the same when it is opened again on its page. */
export interface BulkForm {
  query: BulkQuery
  results?: ReportedRecord[]
}

let last: { form: BulkForm; context: SubmissionContext } | undefined

function newForm(context: SubmissionContext): BulkForm {
  const form = reactive<BulkForm>({ query: newBulkQuery(page.user!) })
  last = { form, context }
  const { hash } = location
  const stop = events.on('state-change-success', () => {
    // The page itself is read again after a report.
    if (location.hash === hash) return
    stop()
    if (last?.form === form) last = undefined
  })
  return form
}

/**
 * Chooses records and reports them to the ministry all at once. The page behind it is read again after that.
 *
 * @example const button = createButton({ label: 'ACTIONS.SEND_BULK', click: () => openBulkSend('TRAINING') })
 */
export async function openBulkSend(context: SubmissionContext): Promise<void> {
  const form = last?.context === context ? last.form : newForm(context)
  const { default: IbysBulkSend } = await import('./IbysBulkSend.vue')
  if (!(await openDialog<boolean>(IbysBulkSend, { context, form }))) return
  form.results = undefined
  await reload()
}
