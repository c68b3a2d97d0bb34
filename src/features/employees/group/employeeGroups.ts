import dayjs from 'dayjs'
import { get, post } from '@/core/records/requests'
import type { QueryAnswer, TulanRecord } from '@/core/records/types'
import { clock } from '@/ui/clock'
import type { EmployeeGroup, EmployeeGroupEmployeeContentTransitionLog } from './employeeGroup'
import type { GroupTemplate } from './groupChoices'

const address = 'custom-employee-group'

/** Records by their server class. */
export type RecordsByClass = Record<string, TulanRecord[]>

/** What the server knows of employee groups beside the records themselves. */
export const employeeGroups = {
  /** The tenant's group for a template: made when it is first asked for, the same one ever after. */
  fromTemplate: (template: GroupTemplate, ownerId: string | undefined): Promise<EmployeeGroup> =>
    post([`${address}/create-or-return-from-template`, ownerId], { data: template }),

  countMembers: (groupId: string): Promise<number> => get([`${address}/count-group`, groupId]),
  /** By group id. */
  countAllMembers: (): Promise<Record<string, number>> => get(`${address}/total-employee-of-each-group`),
  getMembers: (groupId: string): Promise<TulanRecord[]> => post(`${address}/show-group`, { data: [groupId] }),

  /** Who entered the group and who left it in the last three months. */
  async getTransitions(groupId: string): Promise<EmployeeGroupEmployeeContentTransitionLog[]> {
    const creationDateFrom = dayjs(clock.now()).subtract(3, 'month').toISOString()
    const answer = await post<QueryAnswer<EmployeeGroupEmployeeContentTransitionLog> | null>(
      'employee-group-employee-content-transition-log/query',
      { data: { employeeGroupIds: [groupId], creationDateFrom }, cacheable: false },
    )
    return answer?.list ?? []
  },

  /** The records that apply to the group's members. */
  getRelationships: (groupId: string): Promise<RecordsByClass> => get([`${address}/relationships`, groupId]),
  /** The records that apply to members of any of the groups: those that lessen risks, or all. */
  getRelationshipsOfAny: (groupIds: string[], { onlyRiskMitigating = true } = {}): Promise<RecordsByClass> =>
    post(`${address}/relationships`, {
      data: groupIds,
      params: { onlyRiskMitigating: onlyRiskMitigating || undefined },
    }),
  /** The records that could apply to the group's members. */
  getPossibleRelationships: (groupId: string): Promise<RecordsByClass> =>
    get([`${address}/requirement-strategy-owners`, groupId]),
  /** Saves records whose list of groups was changed. */
  updateRelationships: (records: TulanRecord[]): Promise<unknown> =>
    post(`${address}/update-relationships`, { data: records }),
}
