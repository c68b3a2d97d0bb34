/*
 * Declares the notification page, the communication log, a menu entry and a section with the
 * user's notification settings. The notification page gets its data from a resolve function,
 * whereas the log state declares none. Both states add a root breadcrumb on entering, which names
 * the state itself.
 */
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

/**
 * Shared by the page header, the breadcrumb and the menu entry, so that the three read the same.
 */
const title = 'NOTIFICATION.MULTIPLE_NAME'

export default defineModule({
  states: [
    {
      name: 'notifications',
      parent: 'root',
      url: '/notifications',
      component: () => import('./NotificationsPage.vue'),
      resolve: {
        // The query needs the user's id, so it waits for knownUser first. An empty answer becomes
        // an empty list, but a failure isn't caught here and rejects the resolve.
        notifications: async () =>
          (await entityService.customQuery('message/notification', 'query', {
            userId: (await knownUser())._id,
          })) || [],
      },
      data: { pageHeader: { title, titleSmall: 'NOTIFICATION.DESCRIPTION' }, dateIntervalEnabled: true },
      onEnter: () => breadcrumbService.addRootItem(title, 'notifications'),
    },
    {
      name: 'user-comm-log',
      parent: 'list',
      url: '/user-comm',
      component: () => import('./log/UserCommunicationLogList.vue'),
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.USER_COMMUNICATION_LOG.TITLE',
          titleSmall: 'PAGE_HEADER.USER_COMMUNICATION_LOG.DESCRIPTION',
        },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.USER_COMM_LOG', 'user-comm-log'),
    },
  ],
  menuItems: [
    {
      id: 'notification-multiple_name',
      parent: 'menu-settings-settings',
      index: 0,
      label: title,
      sref: 'notifications',
      icon: 'fa-bell',
      class: 'title',
    },
  ],
  sections: [
    section('user.notificationSettings', () => import('./settings/NotificationSettings.vue'), {
      permission: everybody,
    }),
  ],
})
