import type { Job, JobAssignment } from '@/core/companies/job'
import { jobService } from '@/core/companies/jobService'
import { createReference } from '@/core/records/references'
import { go } from '@/framework/router/router'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { type AssignmentRow, withoutAssignee } from './assignments'
import type { JobOwner } from './jobOwner'

export const confirmRemoval = ({ userRef }: JobAssignment): Promise<boolean> =>
  confirm({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: t('JOB_ASSIGNMENT.DELETE_ASSIGNEE_ALERT', { assigneeName: userRef?.name }),
    confirmLabel: t('ACTIONS.DELETE'),
    cancelLabel: t('ACTIONS.CANCEL'),
    confirmStyle: 'danger',
  })

/**
 * Gives the job as it is now, because others may have joined it or accepted their assignment meanwhile; nothing
 * happens if the assignee has left it.
 */
export async function changeJob(
  { relatedJob, userRef }: AssignmentRow,
  change: (newest: Job) => Promise<unknown>,
): Promise<void> {
  const jobs = await jobService.query({ jobOwningEntityIds: [relatedJob.jobOwningEntity!._id] })
  const newest = jobs.find(({ _id }) => _id === relatedJob._id)
  if (newest?.jobAssignments?.some((one) => one.userRef?._id === userRef?._id)) await change(newest)
}

/** A job goes with its last assignee, if the user agrees. */
export async function removeAssignee(job: Job, assignment: JobAssignment): Promise<void> {
  const changed = withoutAssignee(job, assignment)
  if (changed.jobAssignments?.length) await jobService.save(changed)
  else await jobService.remove(job, t('JOB_ASSIGNMENT.APPROVAL_TO_DELETE_JOB'))
}

export const redirectToJobCreateWizard = (owner: JobOwner, jobContractId?: string): Promise<boolean> =>
  go('company.new-contract-wizard', {
    companyId: owner.companyRef?._id ?? owner._id,
    jobOwningEntityRef: JSON.stringify(createReference(owner)),
    jobContractId,
  })
