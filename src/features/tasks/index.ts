import { defineAsyncComponent } from 'vue'

export type { CommandRequest } from './approval/commandRequest'
export { commandRequestService } from './approval/commandRequestService'

/** Approval requests with their buttons, for pages without the layout of a record page. */
export const CommandRequestList = defineAsyncComponent(() => import('./approval/CommandRequestList.vue'))
export type { SimpleTask, TaskStepProps, TaskVariable } from './task/task'

/** The task list with its filters; with `userId`, of that user alone. */
export const TaskList = defineAsyncComponent(() => import('./task/TaskList.vue'))
/** Given tasks as a table; `<record-table>` shows the same. */
export const TaskTable = defineAsyncComponent(() => import('./task/TaskTable.vue'))
/** The tasks of one process with its progress. */
export const ProcessSteps = defineAsyncComponent(() => import('./process/ProcessSteps.vue'))
