/*
 * Describes a person's membership in a team and decides whether it belongs to a given team.
 */
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

export const membershipAddress = 'predefined-employee-group-membership'

/** Somebody's seat in a team or committee of a company. */
export interface Membership extends TulanRecord {
  groupId?: string
  employeeGroup?: Pick<ReferenceItem, '_id' | 'name'>
  groupableRef?: EntityReference
  role?: string
}

export const teamRoles = ['MEMBER', 'LEADER', 'CHAIR', 'SECRETARY', 'REPRESENTATIVE']

/**
 * groupId decides when present; the id inside employeeGroup counts only without it.
 */
export const isOfTeam = ({ groupId, employeeGroup }: Membership, team: ReferenceItem): boolean =>
  (groupId ?? employeeGroup?._id) === team._id
