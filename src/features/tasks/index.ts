import { defineAsyncComponent } from 'vue'

export type { CommandRequest } from './approval/commandRequest'
export { commandRequestService } from './approval/commandRequestService'

/** Approval requests with their buttons, for pages without the layout of a record page. */
export const CommandRequestList = defineAsyncComponent(() => import('./approval/CommandRequestList.vue'))
export type { SimpleTask } from './task/task'

/** The task list with its filters; with `userId`, of that user alone. */
export const TaskList = defineAsyncComponent(() => import('./task/TaskList.vue'))
