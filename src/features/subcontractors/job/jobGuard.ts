/*
 * Decides whether a job may go to a target state. The returned function refreshes the job, refuses
 * if its state has changed meanwhile, and then runs the check for the target from `checks`. A
 * check either lets the job pass, refuses after telling the user why, or leaves the decision to
 * the user's answer.
 */
import dayjs from 'dayjs'
import type { Read } from '@/core/read/useRead'
import { viewer } from '@/core/session/viewer'
import { clock } from '@/ui/clock'
import { inform } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import {
  hasAnyMissingDocument,
  hasAnyNotApprovedDocument,
  hasAnyRejectedDocument,
} from '../documents/requiredDocuments'
import { subcontractorService } from '../documents/subcontractorService'
import type { JobPage } from './jobPage'
import { hasAnyNotCompletedTraining, type RemoteTrainingStatusEntry } from './remoteTraining'
import type { SubcontractorJobState } from './subcontractorJob'

interface GuardedPage extends Pick<JobPage, 'job' | 'refresh' | 'selectedEmployees' | 'show'> {
  screen: Pick<JobPage['screen'], 'edit'>
}

interface Helpers {
  /** How far the employees have got with the remote training. */
  training: Pick<Read<RemoteTrainingStatusEntry[]>, 'data' | 'isLoading' | 'hasFailed' | 'reload'>
  /** Lets the user put off the end of the job. */
  changeDates(): Promise<unknown>
}

/**
 * Compares days, not moments: a job due today at 00:00 is not past at 15:00, but one due yesterday
 * is. Without a date nothing is past.
 */
const isPast = (date?: number) => !!date && dayjs(date).isBefore(clock.now(), 'day')

/**
 * Whether a job may move on, as its newest copy has it. Whatever speaks against it has been told or asked.
 *
 * @example <state-buttons :pre-state-change="jobGuard(page, { training, changeDates })" />
 */
export const jobGuard = (page: GuardedPage, { training, changeDates }: Helpers) => {
  const { job } = page

  /** What is judged by must be there: a failed read is no "nothing to object". */
  async function isThere(read: Omit<Helpers['training'], 'data'>): Promise<boolean> {
    // `hasFailed` is looked up again after the reload, so `read` has to be the live object and not
    // a copy of its fields.
    if (read.isLoading || read.hasFailed) await read.reload()
    return !read.hasFailed
  }

  // Answers false whatever `warn` answers, once the user is through with it.
  const refuse = async (warn: () => Promise<unknown>): Promise<false> => {
    await warn()
    return false
  }

  const checks: Partial<Record<SubcontractorJobState, () => Promise<boolean>>> = {
    async AWAITING_FOR_INITIAL_INPUT() {
      if (job.requiredDocumentCategories?.length) return true
      // True means that the user wants to define documents: the form opens at that section and the
      // move is dropped. Otherwise the job moves on without requirements.
      if (!(await subcontractorService.showNotDefinedDocumentWarning())) return true
      await page.screen.edit()
      page.show('documents')
      return false
    },
    async AWAITING_APPROVAL() {
      if (hasAnyMissingDocument(job)) return refuse(subcontractorService.showMissingDocumentWarning)
      if (hasAnyRejectedDocument(job)) return refuse(subcontractorService.showRejectedDocumentWarning)
      return true
    },
    async APPROVED() {
      if (hasAnyMissingDocument(job)) return refuse(subcontractorService.showMissingDocumentWarning)
      // Stricter than for `AWAITING_APPROVAL`: one approved and one awaiting document may be
      // handed in for approval, but stop the approval itself.
      if (hasAnyNotApprovedDocument(job)) return refuse(subcontractorService.showNotApprovedDocumentWarning)
      if (!(await isThere(training))) return false
      const isUntrained = hasAnyNotCompletedTraining(training.data, viewer()!)
      // Unlike documents, unfinished training doesn't rule the move out; the user's answer
      // decides.
      return !isUntrained || subcontractorService.showNotCompletedTrainingWarning()
    },
    async IN_PROGRESS() {
      // The move is refused even when the user has set new dates, so the job has to be started
      // again afterwards.
      if (isPast(job.dueDate)) return refuse(changeDates)
      if (!viewer()?.isModuleEnabled('SECURITY_QR')) return true
      if (!(await isThere(page.selectedEmployees))) return false
      return subcontractorService.showEmployeeMissingPhoneNumberWarning(
        job,
        page.selectedEmployees.data ?? [],
      )
    },
    // Users without the role pass unasked.
    COMPLETED: async () =>
      !viewer()?.hasRole('SUBCONTRACTING_MANAGER') ||
      subcontractorService.askApprovalBeforeChangingState('COMPLETED'),
  }

  return async (target: string): Promise<boolean> => {
    // Kept before refreshing, because `job` shows the new copy afterwards and the two states could
    // no longer be compared.
    const { jobState } = job
    await page.refresh()
    if (job.jobState !== jobState)
      return refuse(() => inform({ message: t('SUBCONTRACTOR_JOB.MOVED_MEANWHILE') }))
    // A target without a check, such as `SUSPENDED`, is let through.
    return (await checks[target as SubcontractorJobState]?.()) ?? true
  }
}
