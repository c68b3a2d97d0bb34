import { defineAsyncComponent } from 'vue'

export type { SimpleTask, TaskStepProps, TaskVariable } from './task/task'

/** The task list with its filters; with `userId`, of that user alone. */
export const TaskList = defineAsyncComponent(() => import('./task/TaskList.vue'))
/** Given tasks as a table; `<record-table>` shows the same. */
export const TaskTable = defineAsyncComponent(() => import('./task/TaskTable.vue'))
/** The tasks of one process with its progress. */
export const ProcessSteps = defineAsyncComponent(() => import('./process/ProcessSteps.vue'))
