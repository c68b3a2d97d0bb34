import { defineAsyncComponent } from 'vue'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { selfServiceStates } from './selfServiceStates'

/** The area of ordinary employees, most of whom use it on a phone. */
export default defineModule({
  states: selfServiceStates,
  frame: { selfServiceMenu: defineAsyncComponent(() => import('./VelshareFooterMenu.vue')) },
  contributions: { preCacheTasks: { VELSHARE: lazy(() => import('./ownReads'), 'preCacheSubmission') } },
})
