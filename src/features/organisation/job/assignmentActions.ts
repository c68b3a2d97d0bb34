import type { Job, JobAssignment } from '@/core/companies/job'
import { jobService } from '@/core/companies/jobService'
import { createReference } from '@/core/records/references'
import { go } from '@/framework/router/router'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { withoutAssignee } from './assignments'
import type { JobOwner } from './jobOwner'

export const confirmRemoval = ({ userRef }: JobAssignment): Promise<boolean> =>
  confirm({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: t('JOB_ASSIGNMENT.DELETE_ASSIGNEE_ALERT', { assigneeName: userRef?.name }),
    confirmLabel: t('ACTIONS.DELETE'),
    cancelLabel: t('ACTIONS.CANCEL'),
    confirmStyle: 'danger',
  })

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
