import { page } from '@/core/page'
import type { ManagingEntity } from '@/core/tenants/managingEntity'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, lazy, section } from '@/framework/declaration/defineModule'
import type { Tenant } from './tenant'

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** Each card saves its own settings. Orders 40 and 50 are kept for corrective actions and certificates. */
    'corporateSettings.cards': { relatedManagingEntity: ManagingEntity }
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The whole record, which only the operator of the service gets. */
    tenant: Tenant
  }
}

const isOperator = () => !!page.user?.hasRole('SYSTEM_ADMIN')
const form = () => import('./form/ManagingEntityPage.vue')
const customers = () => breadcrumbService.addRootItem('MANAGING_ENTITY.CUSTOMERS', 'admin-dashboard')
const cards = 'corporateSettings.cards'

export default defineModule({
  states: [
    {
      name: 'admin-dashboard',
      parent: 'root',
      url: '/admin',
      component: () => import('./AdminDashboard.vue'),
      data: { pageHeader: { title: 'MANAGING_ENTITY.CUSTOMERS', titleSmall: 'MANAGING_ENTITY.DESCRIPTION' } },
      onEnter: customers,
    },
    {
      name: 'new-managing-entity',
      parent: 'root',
      url: '/admin/new-managing-entity',
      component: form,
      resolve: { tenant: () => ({ permittedRoles: [] }) },
      data: {
        pageHeader: { title: 'MANAGING_ENTITY.NEW', isOnPage: true },
        createPermission: 'UI_GENERAL_CREATE',
      },
      onEnter: () => customers().addCustomItem('MANAGING_ENTITY.NEW'),
    },
    {
      name: 'managing-entity.main',
      url: '',
      component: form,
      resolve: { tenant: lazy(() => import('./tenantAdminService'), 'readTenant') },
      data: { pageHeader: { title: 'MANAGING_ENTITY.NAME', isOnPage: true } },
      onEnter: ({ tenant }) => customers().addEntityName(tenant, 'managing-entity.main'),
    },
    {
      name: 'managing-entity.modules',
      url: '/modules',
      component: () => import('./modules/TenantModulesPage.vue'),
      data: {
        pageHeader: { title: 'PAGE_HEADER.MODULES.TITLE', titleSmall: 'PAGE_HEADER.MODULES.DESCRIPTION' },
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.MODULES'),
    },
    {
      name: 'managing-entity.corporate-settings',
      url: '/corporate-settings',
      component: () => import('./settings/CorporateSettingsPage.vue'),
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.CORP_SETTINGS.TITLE',
          titleSmall: 'PAGE_HEADER.CORP_SETTINGS.DESCRIPTION',
        },
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.CORPORATE_SETTINGS'),
    },
  ],
  guards: [
    {
      entering: ['admin-dashboard', 'new-managing-entity'],
      beforeResolve: () => (isOperator() ? undefined : false),
    },
    // A tenant's own users follow links to it as well.
    {
      entering: 'managing-entity.main',
      beforeResolve: ({ params }) =>
        isOperator() ? undefined : { state: 'managing-entity.modules', params },
    },
  ],
  menuItems: [
    { label: 'MANAGING_ENTITY.CUSTOMERS', sref: 'admin-dashboard', icon: 'fa-shield', visible: isOperator },
  ],
  typeInfo: [
    {
      keys: ['MANAGING_ENTITY', 'com.halvestor.tulan.model.managingentity.ManagingEntity'],
      info: { href: '#', icon: 'fa-shield', clazz: 'text-success', name: 'MANAGING_ENTITY.NAME' },
    },
  ],
  labels: {
    passwordStrength: { prefix: 'MANAGING_ENTITY.PASSWORD_STRENGTH' },
    mfaAuthType: { prefix: 'MANAGING_ENTITY.MFA_AUTH_TYPE' },
    mfaUserType: { prefix: 'MANAGING_ENTITY.MFA_USER_TYPE' },
    mfaChannel: { prefix: 'MANAGING_ENTITY.MFA_CHANNEL' },
  },
  sections: [
    section(cards, () => import('./settings/LogoCard.vue'), { permission: everybody }),
    section(cards, () => import('./settings/LanguageCard.vue'), {
      order: 10,
      module: 'MULTI_LANGUAGE',
      permission: everybody,
    }),
    section(cards, () => import('./settings/FormIdConfiguration.vue'), {
      order: 20,
      module: 'MANAGING_ENTITY_CONFIG_FORMID',
      permission: everybody,
    }),
    section(cards, () => import('./settings/RiskScoringMethodConfiguration.vue'), {
      order: 30,
      module: { anyOf: ['SAFETY', 'SUSTAINABILITY'] },
      permission: everybody,
    }),
    section(cards, () => import('./settings/RolePermissionsCard.vue'), {
      order: 60,
      permission: 'USER_CREATE',
    }),
  ],
})
