/*
 * Decides whether a health record is completed or waits for someone with the right to complete it,
 * and words the save button to match. The module switch and the user's permission drive both, so
 * label and stored state follow the same conditions. It also reassigns open records and finds a
 * company's physicians.
 */
import type { RightId } from '@/catalog'
import { knownUser } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import type { TenantUser } from '@/core/tenants/managingEntity'
import { userService } from '@/features/administration'
import { findText, t } from '@/ui/translate'
import type { HealthRecord } from './healthRecord'

/** Whoever holds it completes such a record by saving it. */
export type CompletionRight = Extract<RightId, `${string}_COMPLETE`>

function shouldSetAsIncomplete(
  _record: HealthRecord,
  user: SessionUser | undefined,
  right: CompletionRight,
): boolean {
  return !!user?.isModuleEnabled('HEALTHDATA_STATE') && !user.hasPermission(right)
}

/** Who completes health records, and who answers for them. */
export const healthDataStateService = {
  shouldSetAsIncomplete,

  handlePreSave<Kind extends HealthRecord>(
    record: Kind,
    user: SessionUser | undefined,
    right: CompletionRight,
  ): Kind {
    // Changes the given record in place and returns the same object, replacing whatever state it
    // had.
    record.state = shouldSetAsIncomplete(record, user, right) ? 'AWAITING_COMPLETION' : 'COMPLETED'
    return record
  },

  getDataStateOwnerSaveButtonName(
    record: HealthRecord,
    user: SessionUser | undefined,
    right: CompletionRight,
  ): string {
    if (!user?.isModuleEnabled('HEALTHDATA_STATE')) return t('ACTIONS.SAVE')
    const may = user.hasPermission(right) ? 'HASRIGHT' : 'NOTRIGHT'
    // A record without a state, saved by a user with the right, looks up
    // `FORMS.HEALTHDATA_STATE.SAVE.INITIAL.HASRIGHT`; a missing text falls back to the plain
    // label.
    return findText(`FORMS.HEALTHDATA_STATE.SAVE.${record.state || 'INITIAL'}.${may}`) ?? t('ACTIONS.SAVE')
  },

  /** A physician takes over what somebody else has left to be completed. */
  handleAssignee<Kind extends HealthRecord>(record: Kind, user: SessionUser | undefined): Kind {
    const assigneeId = record.assigneeRefs?.[0]?._id
    // A record without a state doesn't count as open, so its assignee stays.
    const isOpen = !!record.state && record.state !== 'COMPLETED'
    if (user?.hasRole('DOCTOR') && isOpen && assigneeId && assigneeId !== user._id)
      record.assigneeRefs = [user.createRef()]
    return record
  },

  /** Rejects when the company's contracts can't be read. */
  async getDoctorsForCompany(company: { _id: string; ownerId?: string }): Promise<TenantUser[]> {
    const [user, jobs] = await Promise.all([knownUser(), userService.getRelatedJobsForCompany(company)])
    const doctors = user.getManagingEntity(company.ownerId ?? '')?.getUsersForRole('DOCTOR') ?? []
    // Keeps the order of the users from the jobs; `?? []` makes `flatMap` drop those who aren't
    // among the doctors.
    return userService
      .getRelatedUsersFromJobs(jobs)
      .flatMap(({ _id }) => doctors.find((doctor) => doctor._id === _id) ?? [])
  },
}
