/*
 * Declares the pages, menu item and page sections for approval requests. A single request, the
 * user's lists and the undoing of imports each have a state, which loads its component on demand
 * and sets the breadcrumbs on entry. The sections bring the same requests into other pages.
 */
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { viewer } from '@/core/session/viewer'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

/**
 * The state, the menu item and the breadcrumbs share this name; a link with another spelling would
 * miss the state.
 */
const listState = 'user-command-request-list'
const listTitle = 'COMMAND.COMMAND_REQUEST_MULTIPLE_NAME'

export default defineModule({
  states: [
    {
      name: 'command-request',
      parent: 'root',
      url: '/command-request/:commandRequestId',
      component: () => import('./CommandRequestPage.vue'),
      resolve: {
        commandRequest: ({ params }) => entityService.queryById('command-request', params.commandRequestId),
      },
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.COMMAND_REQUEST.TITLE',
          titleSmall: 'PAGE_HEADER.COMMAND_REQUEST.DESCRIPTION',
        },
      },
      // The list comes first in the trail, so that a single request leads back to it.
      onEnter: () =>
        breadcrumbService
          .addRootItem(listTitle, listState)
          .addCustomItem('PAGE_HEADER.COMMAND_REQUEST.TITLE'),
    },
    {
      name: listState,
      parent: 'root',
      url: '/user-command-request-list',
      component: () => import('./UserRequestsPage.vue'),
      resolve: {
        // The query needs the user's id, so it waits until the user is known.
        commandRequestsCreatedByUser: async () =>
          entityService.queryList('command-request', { createdByActorIds: [(await knownUser())._id] }),
        // Names no user in the query, unlike the one above; nothing is narrowed down on this side.
        commandRequestsApprovedByUser: () => entityService.queryList('command-request', {}),
      },
      data: { pageHeader: { title: listTitle } },
      onEnter: () => breadcrumbService.addRootItem(listTitle, listState),
    },
    {
      name: 'managing-entity.bulk-import-rollback',
      url: '/bulk-import-rollback',
      component: () => import('./ImportRollbackPage.vue'),
      data: { pageHeader: { title: 'COMMAND.IMPORT.HEADER', titleSmall: 'COMMAND.IMPORT.DESCRIPTION' } },
      onEnter: () =>
        breadcrumbService.addRootItem('COMMAND.IMPORT.HEADER', 'managing-entity.bulk-import-rollback'),
    },
  ],
  menuItems: [
    {
      parent: 'menu-settings-settings',
      index: 1,
      label: listTitle,
      sref: listState,
      icon: 'fa-bell',
      class: 'title',
    },
  ],
  sections: [
    section('record.notices', () => import('./RecordRequests.vue'), {
      permission: everybody,
      // All four conditions must hold. A screen can opt out by listing "approvalRequests" in
      // `without`. With no viewer the last condition is true, so only a known employee user is
      // kept from the notices.
      when: ({ screen, without }) =>
        screen.isViewed &&
        screen.place !== 'part' &&
        !without?.includes('approvalRequests') &&
        !viewer()?.isEmployeeUser(),
    }),
    section('user.requests', () => import('./AccountRequests.vue'), { permission: everybody }),
  ],
  labels: { commandRequestApprovalState: { prefix: 'COMMAND.STATE' } },
})
