import type { Job } from '@/core/companies/job'
import { jobService } from '@/core/companies/jobService'
import type { RestCall } from '@/core/http/types'
import { entityService } from '@/core/records/entityService'
import { get, otherwise, put } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { uniqueById } from '@/core/tenants/managingEntity'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { ManagingUser } from './user'

type Person = Pick<EntityReference, '_id' | 'name'>

export interface UserChoice extends EntityReference {
  id: string
  text?: string
}

const getRelatedUsersFromJob = (job?: Job | null): EntityReference[] =>
  job?.jobAssignments?.flatMap(({ userRef }) => userRef ?? []) ?? []

function defaultUserOf(job: Job | null | undefined, currentUser: Person): Person {
  const users = getRelatedUsersFromJob(job)
  if (users.some(({ _id }) => _id === currentUser._id)) return currentUser
  const marked = job?.jobAssignments?.findLast(({ defaultAssignment }) => defaultAssignment)
  return marked?.userRef ?? users[0] ?? currentUser
}

/**
 * Who serves which jobs, and whether a new user may have an e-mail address.
 *
 * @example const users = userService.getRelatedUsersFromJobs(await userService.getRelatedJobsForCompany(company))
 */
export const userService = {
  getRelatedJobsForCompany: (company: { _id: string }): Promise<Job[]> =>
    jobService.query({ jobOwningEntityIds: [company._id] }),

  getRelatedUsersFromJob,

  getRelatedUsersFromJobs: (jobs: readonly Job[] = []): EntityReference[] =>
    uniqueById(jobs.flatMap(getRelatedUsersFromJob)),

  /** Whom a form suggests for a job: the current user if assigned, else its default or first assignee. */
  getJobRelatedDefaultUser<Preset extends object = never>(
    job: Job | null | undefined,
    currentUser: Person,
    preset?: Preset | null,
  ): Preset | UserChoice {
    if (preset) return preset
    const { _id, name } = defaultUserOf(job, currentUser)
    return { id: _id, text: name, name, _id, type: 'MANAGING_USER' }
  },

  /**
   * For the request that makes an account. It rejects when the address is refused; the user knows why then.
   *
   * @example await put('user', { data, ...userService.forNewAccount(email, readUsers) })
   */
  forNewAccount(
    email: string,
    readUsers: () => Promise<{ account?: { email?: string } }[]>,
  ): Pick<RestCall, 'beforeSending' | 'findOutcome'> {
    const address = email.toLowerCase()
    return {
      beforeSending: () => userService.checkEmailValidity(email).catch(otherwise(false)),
      // Without it a second try would find the address in use: by the account that the first one has made.
      findOutcome: async () =>
        (await readUsers()).find(({ account }) => account?.email?.toLowerCase() === address),
    }
  },

  create<User extends ManagingUser>(data: User): Promise<User | null> {
    const readUsers = () =>
      entityService.queryList<User>('user', { includeEmployeeUsers: true }, { showError: false })
    return put('user', { data, ...userService.forNewAccount(data.account.email!, readUsers) })
  },

  /** Tells the user why an address is refused; rejects when the server can't be asked. */
  async checkEmailValidity(email: string): Promise<boolean> {
    const { emailPresent, emailSafe } = await get<{ emailPresent?: boolean; emailSafe?: boolean }>(
      ['user/check-email/present-and-safe', email],
      { cacheable: false },
    )
    if (!emailPresent && emailSafe) return true
    myalert('pop-error', t(emailPresent ? 'POPUP.EMAIL_IN_USE' : 'POPUP.EMAIL_NOT_SAFE'))
    return false
  },
}
