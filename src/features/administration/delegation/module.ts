import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { NoRecord } from '@/core/records/requests'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { label } from '@/framework/renderers/factories'
import { createLink, emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { t } from '@/ui/translate'
import { creatorDelegationClass, type Delegation, typeKeyOf } from './delegation'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    AUTHORIZATION_DELEGATION: true
    AUTHORIZATION_DELEGATION_TYPE: true
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    authorizationDelegation: Delegation
  }
}

const title = 'AUTHORIZATION_DELEGATION.MULTIPLE_NAME'
const form = () => import('./DelegationPage.vue')
const listCrumb = () => breadcrumbService.addRootItem(title, 'auth-delegations')
const keysOf = (keys: Record<string, string>) => ({ keyOf: (value: string) => keys[value], empty: '' })

const link: RendererKind<string | undefined> = (id, type) => {
  if (!id) return emptyCell(type)
  return type === 'display' ? createLink({ address: ['authorization-delegation', id], name: t(title) }) : id
}

export default defineModule({
  states: [
    {
      name: 'auth-delegations',
      parent: 'list',
      url: '/auth-delegations',
      component: () => import('./DelegationList.vue'),
      data: {
        pageHeader: { title, titleSmall: 'AUTHORIZATION_DELEGATION.DESCRIPTION' },
        dateIntervalEnabled: true,
      },
      onEnter: listCrumb,
    },
    {
      name: 'managing-entity.authorization-delegation-new',
      url: '/authorization-delegation-new',
      component: form,
      resolve: {
        authorizationDelegation: async ({ managingEntity }) => ({
          ownerId: (await managingEntity)?._id,
          _class: creatorDelegationClass,
          allowedActions: ['MODIFY'],
        }),
        isNew: () => true,
      },
      data: {
        pageHeader: {
          title: 'AUTHORIZATION_DELEGATION.NEW',
          titleSmall: 'AUTHORIZATION_DELEGATION.PROVIDE_DETAILS',
          isOnPage: true,
        },
        createPermission: 'AUTHORIZATION_DELEGATION_CREATE',
      },
      onEnter: () => listCrumb().addCustomItem('AUTHORIZATION_DELEGATION.NEW'),
    },
    {
      name: 'authorization-delegation',
      parent: 'root',
      url: '/authorization-delegation/:authorizationDelegationId?justSaved',
      component: form,
      resolve: {
        async authorizationDelegation({ params }) {
          const found = await entityService.findById<Delegation>(
            'auth-delegation',
            params.authorizationDelegationId,
          )
          if (!found) throw new NoRecord()
          return found
        },
        justSaved: ({ params }) => params.justSaved === 'true',
      },
      data: { pageHeader: { title: 'AUTHORIZATION_DELEGATION.NAME', isOnPage: true } },
      onEnter: ({ authorizationDelegation: { _class, type } }) =>
        listCrumb().addCustomItem(typeKeyOf(_class ?? type) ?? 'AUTHORIZATION_DELEGATION.NAME'),
    },
  ],
  guards: [
    {
      entering: [
        'auth-delegations',
        'managing-entity.authorization-delegation-new',
        'authorization-delegation',
      ],
      beforeResolve: () =>
        page.user!.isModuleEnabled('AUTHORIZATION_DELEGATION') &&
        page.user!.hasPermission('AUTHORIZATION_DELEGATION_CREATE')
          ? undefined
          : false,
    },
  ],
  menuItems: [
    {
      id: 'menu-settings-authorization_delegation',
      label: 'MENU.SETTINGS.AUTHORIZATION_DELEGATION',
      sref: 'auth-delegations',
      icon: 'fa-shield-alt',
      permission: 'AUTHORIZATION_DELEGATION_CREATE',
      module: 'AUTHORIZATION_DELEGATION',
      parent: 'menu-settings-settings',
      after: 'menu-settings-ent_settings',
    },
  ],
  renderers: {
    AUTHORIZATION_DELEGATION: link,
    AUTHORIZATION_DELEGATION_TYPE: label((className: string) => t(typeKeyOf(className) ?? className)),
  },
  labels: {
    authorizationDelegationType: { keyOf: typeKeyOf, empty: '' },
    authorizationDelegationAction: { prefix: 'AUTHORIZATION_DELEGATION.ALLOWED_ACTION', empty: '' },
    authorizationDelegationGranteeType: keysOf({
      ROLE: 'AUTHORIZATION_DELEGATION.DELEGATEE_ROLE',
      USER: 'AUTHORIZATION_DELEGATION.DELEGATEE_USER',
    }),
    authorizationDelegationExpiryStatus: keysOf({
      ACTIVE: 'AUTHORIZATION_DELEGATION.FILTER.UNEXPIRED',
      EXPIRED: 'AUTHORIZATION_DELEGATION.FILTER.EXPIRED',
    }),
    authorizationDelegationUntilDate: keysOf({ INDEFINITE: 'DIRECTIVE.CRON.INDEFINITE' }),
  },
})
