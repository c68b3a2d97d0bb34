/*
 * Ties two cell actions to their handlers, whose modules are imported only when `lazy` calls for
 * them.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'

export default defineModule({
  cellActions: {
    'view-document': lazy(() => import('@/framework/downloads/documentLinks'), 'viewLinkedDocument'),
    'click-video': lazy(() => import('@/framework/tours/playHelpVideo'), 'playHelpVideo'),
  },
})
