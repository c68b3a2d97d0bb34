import { lazyPart } from '@/core/lazyPart'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { selfServiceStates } from './selfServiceStates'

/** What employees without a staff role see instead of the cockpit. */
export default defineModule({
  states: selfServiceStates,
  frame: { selfServiceMenu: lazyPart(() => import('./VelshareFooterMenu.vue')) },
  contributions: { preCacheTasks: { VELSHARE: lazy(() => import('./ownReads'), 'preCacheSubmission') } },
})
