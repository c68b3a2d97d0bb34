import { reactive } from 'vue'
import type { Job } from '@/core/companies/job'
import { jobService } from '@/core/companies/jobService'
import { createReference } from '@/core/records/references'
import type { TenantUser } from '@/core/tenants/managingEntity'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import AssigneeFields, { type AssigneeChoice } from './AssigneeFields.vue'
import { redirectToJobCreateWizard } from './assignmentActions'
import { assignmentFor, type AssignmentRow, rowsOf, userReference, withoutAssigned } from './assignments'
import type { JobOwner, OwnerKind } from './jobOwner'

export interface AssignmentPlace {
  contractId: string
  /** The kind of owner whose jobs are shown. */
  kind: OwnerKind
  /** Who may own a job here, by kind. */
  owners: Partial<Record<OwnerKind, JobOwner[]>>
  /** All jobs under the contract, of whatever owner. */
  jobs: readonly Job[]
  rows: readonly AssignmentRow[]
  /** Those whose role fits the contract. */
  users: TenantUser[]
}

/** There is no job yet: the wizard makes one, for an owner that may have to be asked for. */
async function startJob({ contractId, kind, owners }: AssignmentPlace): Promise<void> {
  const candidates = owners[kind] ?? []
  const choice = reactive<AssigneeChoice>({ kind, owner: candidates[0] })
  const isClear = kind === 'company' || (kind === 'zone' && candidates.length === 1)
  const isChosen =
    isClear ||
    (await openForm({
      title: t('COMPANY.NEW_JOB'),
      body: AssigneeFields,
      props: { choice, owners },
      isQuestion: true,
      saveLabel: t('company-main.SET_UP_SERVICE'),
      onSave() {},
    }))
  if (isChosen) await redirectToJobCreateWizard(choice.owner!, contractId)
}

/** Answers with the kind of owner whose job got an assignee, if one did. */
export async function addNewAssignee(place: AssignmentPlace): Promise<OwnerKind | undefined> {
  const { kind, owners, jobs, rows, users } = place
  const [{ managingRole, relatedJob } = {} as Partial<AssignmentRow>] = rows
  if (!managingRole || !relatedJob) return void (await startJob(place))

  const jobsOf = (owner?: JobOwner) => jobs.filter((job) => job.jobOwningEntity?._id === owner?._id)
  const usersFor = (owner?: JobOwner) => withoutAssigned(users, [...rows, ...rowsOf(jobsOf(owner))])
  const choice = reactive<AssigneeChoice>({ kind, owner: relatedJob.jobOwningEntity })
  async function onSave(): Promise<void> {
    const job = jobsOf(choice.owner)[0] ?? relatedJob!
    const assignment = {
      ...assignmentFor(managingRole!),
      userRef: userReference(choice.user!),
      approvalInfo: { approved: false },
      jobOwningEntityRef: createReference(choice.owner!),
    }
    const target = { kind: choice.kind, ownerId: choice.owner!._id, contractId: job.eventContractRef?._id }
    await jobService.initiate(target, { ...job, jobAssignments: [assignment] })
  }
  const isAdded = await openForm({
    title: t('INCIDENT.SELECT_PREDEFINED_PERSON'),
    body: AssigneeFields,
    props: { choice, owners, usersFor },
    saveLabel: t('ACTIONS.SAVE'),
    onSave,
  })
  return isAdded ? choice.kind : undefined
}
