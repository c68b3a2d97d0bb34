import { entityService } from '@/core/records/entityService'
import { get, put, send } from '@/core/records/requests'
import type { EntityQuery } from '@/core/records/types'
import type { SimpleTask, TaskVariable } from './task'

export interface ProcessInfo {
  processInstanceId: string
  processDefinitionName?: string
  tasks?: SimpleTask[]
}

/** The actions resolve with false when the server's answer is empty, which means that nothing happened. */
export const taskService = {
  async query(entityQuery: EntityQuery, companyQuery: EntityQuery = {}): Promise<SimpleTask[]> {
    if (!Object.keys(companyQuery).length) return entityService.queryList('simple-task', entityQuery)
    const query = { entityQuery, companyQuery }
    return (await entityService.query<SimpleTask>('simple-task', query, { companyQuery: true })).list
  },

  complete: async (id: string): Promise<boolean> => !!(await get(['simple-task', id, 'complete'])),
  uncomplete: async (id: string): Promise<boolean> => !!(await get(['simple-task', id, 'uncomplete'])),
  reassign: async (id: string, userId: string): Promise<boolean> =>
    !!(await send({
      method: 'PUT',
      root: 'tulan',
      segments: ['simple-task', id, 'reassign'],
      // A text would go out as it is, without its quotes.
      data: JSON.stringify(userId),
      headers: { 'Content-Type': 'application/json' },
    })),
  setDueDate: async (id: string, dueDate: number): Promise<boolean> =>
    !!(await put(['simple-task', id, 'setDueDate'], { data: dueDate })),
  updateVariables: (id: string, variables: TaskVariable[]): Promise<unknown> =>
    put(['simple-task', id, 'update-variables'], { data: variables }),

  getProcess: (id: string): Promise<ProcessInfo> => get(['simple-task/process-instance', id, 'process-info']),
  getCompanyProcesses: async (id: string): Promise<ProcessInfo[]> =>
    (await get<ProcessInfo[] | null>(['simple-task/company', id, 'process-infos'])) ?? [],
}
