import type { Company } from '@/core/companies/company'
import { parseAnswer } from '@/core/http/json'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { SessionUser } from '@/core/session/sessionUser'

export const taskClass = 'com.halvestor.tulan.model.simpletask.SimpleTask'

export interface SimpleTask extends TulanRecord {
  _id: string
  name: string
  description?: string
  state?: 'Open' | 'Completed' | (string & {})
  /** The kind of the wizard's first step. */
  taskFormKey?: string
  processInstanceId?: string
  processDefinitionId?: string
  processDefinitionRef?: EntityReference
  processVariables?: Record<string, unknown>
  /** JSON of what the form step saved. */
  formContent?: string
  companyId?: string
  companyName?: string
  company?: { _id: string; name: string; ownerId?: string }
  departmentId?: string
  departmentName?: string
  /** Both hold the id of the assigned user. */
  assignee?: string
  assigned?: string
  assigneeRefs?: EntityReference[]
  employeeId?: string
  createTime?: number
  startTime?: number
  endTime?: number
  dueDate?: number
}

export interface TaskVariable {
  name: string
  value: unknown
  /** "TASK" keeps it with the task; otherwise it goes to the process. */
  scope?: 'TASK'
}

/** A contributed step gets those of these props that it declares. */
export interface TaskStepProps {
  task: SimpleTask
  company?: Company
  /** What the form step saved before, if anything. */
  formContent?: unknown
  /** Stores what the form has saved at once: its user may leave the task before the step is completed. */
  keepContent?(content: object): void
  /** From the address, as "NEWPREVENTIVE". */
  action?: string
}

type User = Pick<SessionUser, '_id' | 'hasPermission' | 'isModuleEnabled'>

export const withFormKey = (task: SimpleTask): SimpleTask =>
  !task.taskFormKey && (task._class === '.SimpleTask' || task._class === taskClass)
    ? { ...task, taskFormKey: 'SIMPLETASK' }
    : task

/** Its wizard asks for a decision, without which it can't be completed. */
export const isUndecided = ({ taskFormKey, processVariables }: SimpleTask): boolean =>
  taskFormKey === 'DELETEENTITY' && typeof processVariables?.approved !== 'boolean'

export const taskReference = ({ _id, name }: SimpleTask): EntityReference => ({ _id, name, type: 'TASK' })

export const isAssignee = (task: SimpleTask, user: User): boolean =>
  !!task.assigneeRefs?.some(({ _id }) => _id === user._id)

export function canMutateTask(task: SimpleTask, user: User): boolean {
  if (!task._id || !user.isModuleEnabled('SIMPLETASK')) return false
  if (user.hasPermission('TASK_ALL')) return true
  const isOwn = task.createdByRef?._id === user._id || isAssignee(task, user)
  return (
    user.hasPermission('TASK_MODIFY_CREATEDBY_SELF') &&
    (isOwn || user.hasPermission('TASK_MODIFY_CREATEDBY_ALL'))
  )
}

export function readFormContent({ formContent = '' }: SimpleTask): unknown {
  try {
    return parseAnswer(formContent)
  } catch {
    return undefined
  }
}
