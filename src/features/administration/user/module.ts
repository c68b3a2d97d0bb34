import { pageContext } from '@/core/context'
import { page } from '@/core/page'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { ofThisPage } from '@/framework/lists/listParams'
import type { ManagingUser, StoredUser } from './user'

declare module '@/core/context' {
  interface PageContext {
    selectedUser: ManagingUser
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    selectedUser: StoredUser
    editedUser: ManagingUser
  }
}

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** On a user's page: the approval requests about that user. */
    'user.requests': { contextEntity: StoredUser }
    /** In the form of one's own or a new user; a section saves with it through `useHostRecord().register`. */
    'user.notificationSettings': object
  }
}

const records = () => import('./userRecords')
const views = { 'header@': () => import('./UserHeader.vue') }
const staffCrumb = () =>
  breadcrumbService.addRootItem(
    'BREADCRUMB.OHS_STAFF',
    page.user?.hasPermission('USER_LIST') ? 'users' : undefined,
  )
const userCrumbs = (userId?: string) =>
  staffCrumb().addCustomItem('BREADCRUMB.STAFF_MEMBER', 'user.main', { userId })

export default defineModule({
  labels: { role: { prefix: 'BACKEND.ROLE' } },
  states: [
    {
      name: 'users',
      parent: 'root',
      url: '/users',
      component: () => import('./UsersPage.vue'),
      resolve: { users: lazy(records, 'readUsers') },
      data: { pageHeader: { title: 'LIST.USER.USER_LIST', titleSmall: 'LIST.USER.DESCRIPTION' } },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.ALLUSERS', 'users'),
    },
    {
      name: 'user',
      parent: 'root',
      abstract: true,
      url: '/user/:userId',
      component: () => import('./UserPage.vue'),
      views,
      resolve: { selectedUser: lazy(records, 'readUser') },
      onEnter: ({ selectedUser }) => void (pageContext.selectedUser = selectedUser),
    },
    {
      name: 'user.main',
      url: '',
      component: () => import('./UserOverview.vue'),
      onEnter: ({ params }) => userCrumbs(params.userId),
    },
    {
      name: 'user.tasks',
      url: '/tasks?chosen',
      params: { chosen: ofThisPage },
      component: () => import('./UserTasks.vue'),
      resolve: { companyQuery: () => ({}) },
      data: { showCalendar: false, showOnlyCurrentUser: true, userSearchStartstate: 'SCOPEDUSER' },
      onEnter: ({ params }) => userCrumbs(params.userId).addCustomItem('BREADCRUMB.TASKS'),
    },
    {
      name: 'user-detail',
      parent: 'root',
      url: '/user-detail/:userId',
      params: { userId: { value: null, squash: true } },
      component: () => import('./UserForm.vue'),
      views,
      resolve: { editedUser: lazy(records, 'readOrStartUser') },
      data: { pageHeader: { title: 'user-detail.TITLE', isOnPage: true } },
      onEnter({ editedUser: user }) {
        // The menu's entries for the open user need the user's page.
        delete pageContext.selectedUser
        if (!user._id) return void staffCrumb().addCustomItem('BREADCRUMB.NEW_USER')
        staffCrumb()
          .addEntityName({ name: user.commonName ?? user.name }, 'user.main', { userId: user._id })
          .addCustomItem('BREADCRUMB.USER_UPDATE')
      },
    },
    {
      name: 'event-logs',
      parent: 'list',
      url: '/event-log',
      component: () => import('./EventLogList.vue'),
      data: {
        pageHeader: { title: 'PAGE_HEADER.EVENT_LOG.TITLE', titleSmall: 'PAGE_HEADER.EVENT_LOG.DESCRIPTION' },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.EVENT_LOGS', 'event-logs'),
    },
  ],
  guards: [
    {
      entering: ['user', 'user-detail'],
      beforeResolve({ params }) {
        const user = page.user!
        if (!user.isEmployeeUser()) return undefined
        // "My account" names the account.
        const isOwn = [user._id, user.account._id].includes(params.userId!)
        return isOwn && { state: 'velshare-employee-detail' }
      },
    },
  ],
})
