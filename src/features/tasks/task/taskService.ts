import { entityService } from '@/core/records/entityService'
import { get, put, send } from '@/core/records/requests'
import type { EntityQuery } from '@/core/records/types'
import type { SimpleTask, TaskVariable } from './task'

export interface ProcessInfo {
  processInstanceId: string
  processDefinitionName?: string
  tasks?: SimpleTask[]
}

const find = (id: string): Promise<SimpleTask | null> =>
  entityService.findById('simple-task', id, { showError: false })

/** A lost answer is told from a lost request by the task's state. */
async function changeState(id: string, action: string, state: SimpleTask['state']): Promise<boolean> {
  const findOutcome = async () => {
    const stored = await find(id)
    return stored?.state === state ? stored : undefined
  }
  return !!(await get(['simple-task', id, action], { findOutcome }))
}

/** The actions resolve with false when the server's answer is empty, which means that nothing happened. */
export const taskService = {
  async query(entityQuery: EntityQuery, companyQuery: EntityQuery = {}): Promise<SimpleTask[]> {
    if (!Object.keys(companyQuery).length) return entityService.queryList('simple-task', entityQuery)
    const query = { entityQuery, companyQuery }
    return (await entityService.query<SimpleTask>('simple-task', query, { companyQuery: true })).list
  },

  /** As it is stored now; null when it can't be read. */
  find,

  complete: (id: string): Promise<boolean> => changeState(id, 'complete', 'Completed'),
  uncomplete: (id: string): Promise<boolean> => changeState(id, 'uncomplete', 'Open'),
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
