import type { EntityQuery } from '@/core/records/types'
import { defineModule, lazy } from '@/framework/declaration/defineModule'

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** Below the dashboard's own cards. The query says which companies it is about. */
    dashboard: { companyQuery: EntityQuery; durationScope: string }
  }
}

export default defineModule({
  cellActions: {
    'view-document': lazy(() => import('@/framework/downloads/documentLinks'), 'viewLinkedDocument'),
    'click-video': lazy(() => import('@/framework/tours/playHelpVideo'), 'playHelpVideo'),
  },
})
