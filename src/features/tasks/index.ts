import { lazyPart } from '@/core/lazyPart'

export type { CommandRequest } from './approval/commandRequest'
export { commandRequestService } from './approval/commandRequestService'

/** Approval requests with their buttons, for pages without the layout of a record page. */
export const CommandRequestList = lazyPart(() => import('./approval/CommandRequestList.vue'))
export type { SimpleTask } from './task/task'

/** The task list with its filters; with `userId`, of that user alone. */
export const TaskList = lazyPart(() => import('./task/TaskList.vue'))
