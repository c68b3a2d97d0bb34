import { reactive } from 'vue'
import { page } from '@/core/page'
import { reload } from '@/framework/router/router'
import { openDialog } from '@/ui/dialogs/dialogs'
import { type BulkQuery, newBulkQuery } from './bulk'
import type { ReportedRecord } from './ibys'
import type { SubmissionContext } from './ibysService'

/** What the dialog shows; it is the same when it is opened again on its page. */
export interface BulkForm {
  query: BulkQuery
  results?: ReportedRecord[]
}

let last: { form: BulkForm; of: string } | undefined

/**
 * Chooses records and reports them to the ministry all at once. The page behind it is read again after that.
 *
 * @example const button = createButton({ label: 'ACTIONS.SEND_BULK', click: () => openBulkSend('TRAINING') })
 */
export async function openBulkSend(context: SubmissionContext): Promise<void> {
  const of = `${context} ${location.hash}`
  if (last?.of !== of) last = { of, form: reactive({ query: newBulkQuery(page.user!) }) }
  const { form } = last
  const { default: IbysBulkSend } = await import('./IbysBulkSend.vue')
  if (!(await openDialog<boolean>(IbysBulkSend, { context, form }))) return
  form.results = undefined
  await reload()
}
