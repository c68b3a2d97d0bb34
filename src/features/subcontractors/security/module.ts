/*
 * Declares the guard's page and adds a notice to the pages of scanned people and machines. It also
 * registers the task that reads the gate's lists ahead of need.
 */
import { page } from '@/core/page'
import { defineModule, everybody, lazy, section } from '@/framework/declaration/defineModule'

const scanned = ['subcontractor-employee', 'subcontractor-machinery']

export default defineModule({
  states: [
    {
      name: 'home.security',
      url: 'security',
      component: () => import('./SecurityHome.vue'),
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.HOME_SECURITY.TITLE',
          titleSmall: 'PAGE_HEADER.HOME_SECURITY.DESCRIPTION',
        },
        hideHeaderSearch: true,
      },
    },
  ],
  contributions: {
    preCacheTasks: { SUBCONTRACTOR_EMPLOYEE: lazy(() => import('./gate'), 'preCacheGate') },
  },
  sections: [
    section('record.notices', () => import('./GateNotice.vue'), {
      permission: everybody,
      // The section is open to everybody, so the role is checked here; without a user this is
      // false.
      when: ({ screen }) =>
        screen.isViewed && scanned.includes(screen.address) && !!page.user?.hasRole('SECURITY'),
    }),
  ],
})
