/*
 * Holds the rules for investigating an incident: the order of its states, who may steer it, and
 * when its planning is incomplete. They keep no state and change nothing they are given.
 */
import type { Company } from '@/core/companies/company'
import type { SessionUser } from '@/core/session/sessionUser'
import type { LifeCycle } from '@/framework/records/buttons/stateMachine'
import type { Incident } from './incident'

/**
 * The states form a ring, so a finished investigation can only go back to waiting. Each action is
 * keyed by the state it leads to.
 */
export const investigationCycle: LifeCycle = {
  next: {
    AWAITING_INVESTIGATION: ['UNDER_INVESTIGATION'],
    UNDER_INVESTIGATION: ['INVESTIGATED'],
    INVESTIGATED: ['AWAITING_INVESTIGATION'],
  },
  actions: {
    UNDER_INVESTIGATION: 'INCIDENT.ACTIONS.START_INVESTIGATION',
    INVESTIGATED: 'INCIDENT.ACTIONS.COMPLETE_INVESTIGATION',
    AWAITING_INVESTIGATION: 'INCIDENT.ACTIONS.REOPEN_INVESTIGATION',
  },
}

/** Whether the user decides if an incident is investigated, by whom and until when. */
export function calculateUserAbilityToChangeInvestigationState(
  user: Pick<SessionUser, '_id' | 'isModuleEnabled' | 'hasPermission'>,
  company: Pick<Company, 'getJobsRelatedToConcept'> | null | undefined,
  team: Incident['investigationTeamMembers'] = [],
): boolean {
  // This comes first, so without a company or the module even the override permission doesn't
  // help.
  if (!company || !user.isModuleEnabled('INCIDENT_INVESTIGATION')) return false
  return (
    user.hasPermission('INCIDENT_INVESTIGATIONSTATE_OVERRIDE') ||
    team.some(
      ({ role, predefinedPersonRef }) => role === 'TEAM_LEAD' && predefinedPersonRef._id === user._id,
    ) ||
    company
      .getJobsRelatedToConcept('INCIDENT_INVESTIGATION')
      .flatMap(({ jobAssignments = [] }) => jobAssignments)
      .some(({ defaultAssignment, userRef }) => defaultAssignment && userRef?._id === user._id)
  )
}

/**
 * One gap is enough: a due date with an empty team still counts as lacking. Once the state has
 * moved on, nothing is reported.
 */
export const lacksInvestigationData = (incident: Incident): boolean =>
  incident.state === 'AWAITING_INVESTIGATION' &&
  !(incident.investigationTeamMembers?.length && incident.investigationDueDate)
