import type { StateDef } from '@/framework/router/stateDef'
import { coming } from '@/framework/states/coming'

/** Pages of features that aren't there yet, but that others lead to. */
export const comingStates: StateDef[] = [
  // Where lists, search results, notifications and scanned codes lead.
  {
    name: 'coming-record',
    parent: 'root',
    url: '/:recordType/{recordId:[0-9a-f]{24}}',
    component: coming,
    data: { pageHeader: { title: 'COMING.RECORD_TITLE' }, coming: 'COMING.RECORD' },
  },
]
