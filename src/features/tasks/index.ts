import { defineAsyncComponent } from 'vue'

export type { CommandRequest } from './approval/commandRequest'
export { commandRequestService } from './approval/commandRequestService'

/** Approval requests with their buttons, for pages without the layout of a record page. */
export const CommandRequestList = defineAsyncComponent(() => import('./approval/CommandRequestList.vue'))
