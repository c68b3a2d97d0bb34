/*
 * Guards two moments in editing a user: the save of one who loses roles, and the choice of a
 * related employee. Each exported function returns a callback for the screen to run and keeps what
 * it needs between runs in its closure. The save guard collects approved role ids before the save,
 * and the step it registers on the screen uses them up. The employee callback looks for another
 * user linked to the chosen employee, then either clears the choice or fills in the details.
 */
import type { Job } from '@/core/companies/job'
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import { otherwise, post } from '@/core/records/requests'
import { type EntityDetail, NotSaved } from '@/framework/records/entityDetail'
import { go } from '@/framework/router/router'
import { attempt } from '@/ui/attempt'
import { confirm } from '@/ui/dialogs/dialogs'
import { type Moment, usePause } from '@/ui/dialogs/pause'
import { t } from '@/ui/translate'
import type { StoredUser } from './user'
import {
  detailsFromEmployee,
  type EditedUser,
  type LinkedEmployee,
  removedRoleIds,
  roleChoice,
} from './userForm'

async function describeJobs(jobs: Job[]): Promise<string> {
  // When the contracts can't be read, the list is empty and each job falls back on the name in its
  // own reference.
  const contracts = await referenceService.getJobContracts().catch(otherwise([]))
  return jobs
    .filter(({ jobOwningEntity }) => jobOwningEntity?.name)
    .map(({ jobOwningEntity, jobContract, eventContractRef }) => {
      // The job's own contract goes before the one from its event; with neither, the line ends
      // after the dash, as in "Mill - ".
      const own = jobContract ?? eventContractRef
      const contract = contracts.find(({ _id }) => _id === own?._id) ?? own
      return `${jobOwningEntity!.name} - ${contract?.name ?? ''}`
    })
    .join('\n')
}

/**
 * What is to be done before each save: asks whether the job assignments under the roles that the user loses may go. They
 * are removed once the user is stored.
 */
export function assignmentsOfLostRoles(screen: EntityDetail<EditedUser>): () => Promise<void> {
  // Outlives a single save attempt, so ids approved before a save that didn't go through are still
  // here at the next one.
  const approved = new Set<string>()
  const save = async ({ _id, managingRoles }: EditedUser) => {
    // A role given back after the approval keeps its assignments: with r1 and r2 approved and r2
    // among the user's roles again, just r1 is sent.
    const data = [...approved].filter((id) => !managingRoles?.includes(id))
    if (data.length) await post(['user', _id, 'remove-job-assignments-for-roles'], { data })
    // Reached only if the request succeeded; a rejected one leaves the approvals in place.
    approved.clear()
  }
  screen.register({ order: 1, name: t('JOB_ASSIGNMENT.OPTIONS.ASSIGNMENT'), save })

  return async () => {
    const user = screen.record
    const data = removedRoleIds(user)
    // A new record, or one that loses no role, is saved without a question.
    if (screen.isNew || !data.length) return
    const jobs = await post<Job[] | null>(['user', user._id, 'job-assignments-for-roles'], { data })
    if (!jobs?.length) return
    const isApproved = await confirm({
      title: t('JOB_ASSIGNMENT.OPTIONS.ASSIGNMENT'),
      message: t('JOB_ASSIGNMENT.REMOVE_USER_ASSIGNMENTS_CONTENT', {
        roles: data.map((id) => roleChoice(id).name).join(','),
        jobs: await describeJobs(jobs),
      }),
      confirmLabel: t('ACTIONS.APPROVE'),
      confirmStyle: 'success',
      cancelLabel: t('ACTIONS.CANCEL'),
      cancelStyle: 'danger',
      destructive: true,
    })
    // Rejects before anything is added to the approvals, so a declined question leaves no role
    // marked for removal.
    if (!isApproved) throw new NotSaved()
    for (const id of data) approved.add(id)
  }
}

async function offerLinkedUser({ _id, name: username }: StoredUser, when: Moment): Promise<void> {
  const opens = await confirm({
    when,
    title: t('BOOTBOX.USER.EMPLOYEE_HAS_USER_RELATIONSHIP.TITLE', { username }),
    message: t('BOOTBOX.USER.EMPLOYEE_HAS_USER_RELATIONSHIP.MESSAGE', { username }),
    confirmLabel: t('ACTIONS.GO_TO_USER'),
    confirmStyle: 'success',
    cancelLabel: t('ACTIONS.CANCEL'),
  })
  if (opens) await go('user.main', { userId: _id })
}

/**
 * What is to be done when another employee is chosen: their details replace those of the one chosen before, unless
 * another user is that employee.
 */
export function employeeLinkOf(user: EditedUser): () => Promise<void> {
  const atPause = usePause()
  const fillIn = detailsFromEmployee(user)
  return async () => {
    const chosenId = () => (user.employeeRelated ? user.employeeRef?._id : undefined)
    const id = chosenId()
    if (!id) return fillIn()
    // Compares with the id held since the start: if B is chosen while the query for A runs, the
    // answer for A finds B and is dropped.
    const isStillChosen = () => chosenId() === id
    const [linked] = await entityService
      .queryList<StoredUser>('user', { relatedEmployeeIds: [id] })
      .catch(otherwise([]))
    if (!isStillChosen()) return
    if (linked && linked._id !== user._id) {
      // The reference is cleared before the details and before the question, whose condition holds
      // only while no employee is chosen.
      user.employeeRef = undefined
      fillIn()
      // The form doesn't wait for the answer.
      const when = atPause(() => !user.employeeRef)
      return void attempt(() => offerLinkedUser(linked, when))
    }
    // The employee is already linked to this very user, so no employee record is read.
    if (linked) return fillIn()
    const employee = await entityService.findById<LinkedEmployee>('employee', id).catch(otherwise(undefined))
    // Asked again because reading the employee was a second wait, in which the choice may have
    // changed.
    if (isStillChosen()) fillIn(employee ?? undefined)
  }
}
