/*
 * Declares groups of employees to the application: their menu entries, dashboard count, pages,
 * record links and the field kinds that pick groups. Pages, fields and value functions are reached
 * through import functions, so they load when first called rather than with this declaration.
 * Besides the record states it adds two states around one teams screen, for several companies and
 * for a single one. The type declarations extend framework interfaces so that the keys used
 * further down are known to the compiler.
 */
import { page } from '@/core/page'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import { recordLink } from '@/framework/renderers/recordLinks'
import { t } from '@/ui/translate'
import { employeeGroupClass } from './employeeGroup'
import type { GroupSettings } from './useGroupSelect'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Employee groups; `customEmployeeGroupSelectAndCreate` also makes new ones. */
    customEmployeeGroupSelect: FieldType<EntityReference[], GroupSettings>
    /**
     * Its value is a list of picker entries, where the plain select holds references.
     */
    customEmployeeGroupSelectAndCreate: FieldType<
      Entry[],
      { entity?: object; companies?: readonly TulanRecord[] }
    >
  }
}

declare module '@/framework/renderers/rendererService' {
  // Adds the key under which the renderer below is registered; the merge exists for types alone
  // and leaves nothing at run time.
  interface FeatureKinds {
    CUSTOM_EMPLOYEE_GROUP: true
  }
}

/**
 * The second argument of lazy names an export of this module, so renaming a function there means
 * changing the string here.
 */
const values = () => import('./groupValues')
/**
 * The root state hands this screen companies; the state below a company hands it
 * selectedCompanies, a list of just that one.
 */
const teams = () => import('./teams/EmployeeGroups.vue')
const teamsTitle = 'PAGE_HEADER.EMPLOYEE_GROUPS.TITLE'
/**
 * Shared by the menu item and the state definition, so that the item cannot point at a name the
 * state no longer has.
 */
const newState = 'managing-entity.new-custom-employee-group'

/**
 * The place keeps the ids of the five entries apart: 'ppe' gives
 * custom_employee_group-multiple_name-ppe. Without after, as for training and ppe, the entry names
 * no neighbour.
 */
const listEntry = (place: string, parent: string, after?: string) => ({
  id: `custom_employee_group-multiple_name-${place}`,
  parent,
  after,
})

const groupSelect = { input: () => import('./GroupSelect.vue'), show: showReferences }

export default defineModule({
  definition: {
    moduleName: 'custom-employee-group',
    primaryEntity: { class: employeeGroupClass },
    ui: {
      icon: 'fa-users-class',
      typeInfo: {
        keys: ['CUSTOM_EMPLOYEE_GROUP', '.CustomEmployeeQueryBasedDynamicEmployeeGroup'],
        clazz: 'text-info',
        name: 'CUSTOM_EMPLOYEE_GROUP.MULTIPLE_NAME',
      },
      list: { hideReport: true, userQueryField: 'createdByActorIds' },
      menu: {
        list: [
          listEntry('classification', 'menu-general-classification', 'operation-multiple_name'),
          listEntry('employee', 'menu-general-employee-employee', 'menu-general-policies'),
          listEntry('safety', 'menu-safety-safety/ppe_item-title', 'ppe_item-name-safety'),
          listEntry('training', 'menu-safety-training-training_management'),
          listEntry('ppe', 'ppe_item-title'),
        ],
        customItems: [
          {
            id: 'custom_employee_group-new',
            label: 'CUSTOM_EMPLOYEE_GROUP.NEW',
            sref: newState,
            class: 'title',
            permission: 'EMPLOYEE_SET_CREATE',
            hiddenOnMenu: true,
          },
        ],
      },
      statDefs: [
        {
          context: 'DASHBOARD',
          countPath: {
            address: 'EMPLOYEE_SET/AUTHORIZED',
            addRelatedUser: true,
            includeDurationScope: false,
          },
          beforeStat: 'OCCUPATIONAL_DISEASE.NAME',
          class: 'dgreen',
          permissions: [{ name: 'EMPLOYEE_SET_STAT_COUNT_TENANT', condition: true }],
        },
      ],
    },
  },
  pages: {
    list: () => import('./GroupList.vue'),
    record: () => import('./GroupPage.vue'),
    newRecord: lazy(values, 'newGroup'),
    states: {
      edit: {
        resolve: {
          customEmployeeGroup: lazy(values, 'openedGroup'),
          companies: lazy(values, 'companiesOfGroup'),
        },
        data: {
          pageHeader: {
            title: 'CUSTOM_EMPLOYEE_GROUP.NAME',
            titleSmall: 'CUSTOM_EMPLOYEE_GROUP.DEFINITION',
            isOnPage: true,
          },
        },
      },
      new: {
        name: newState,
        url: '/new-custom-employee-group/:companies',
        data: {
          pageHeader: {
            title: 'CUSTOM_EMPLOYEE_GROUP.NEW',
            titleSmall: 'CUSTOM_EMPLOYEE_GROUP.NEW_DESCRIPTION',
            isOnPage: true,
          },
        },
      },
    },
  },
  states: [
    {
      name: 'employee-groups',
      parent: 'root',
      url: '/employee-groups',
      component: teams,
      resolve: { companies: lazy(values, 'companyNames') },
      data: { pageHeader: { title: teamsTitle, titleSmall: 'PAGE_HEADER.EMPLOYEE_GROUPS.DESCRIPTION' } },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.EMPLOYEE_GROUPS', 'employee-groups'),
    },
    {
      name: 'company.stdGroup',
      url: '/stdgroup',
      component: teams,
      resolve: { selectedCompanies: async ({ company }) => [await company] },
      data: {
        pageHeader: { title: teamsTitle, titleSmall: 'PAGE_HEADER.DESCRIPTION_RESTRICTED_TO_COMPANY' },
      },
      // Outermost level first: the companies, this company, then the screen. The title is
      // translated here because it is joined to the company's name, and a joined text is no longer
      // a key.
      onEnter: ({ company }) =>
        breadcrumbService
          .addCompanies()
          .addCompany(company)
          .addCustomItem(`${page.companyName} ${t(teamsTitle)}`),
    },
  ],
  renderers: {
    CUSTOM_EMPLOYEE_GROUP: recordLink({
      // An empty name falls through to the title as well: { name: '', title: 'Welders' } shows
      // Welders.
      name: ({ name, title }: { name?: string; title?: string }) => name || title,
    }),
  },
  labels: {
    employeeGroupRole: { prefix: 'EMPLOYEE_GROUPS' },
    employeeContentTransitionState: { prefix: 'EMPLOYEE.GROUP.TRANSITIONS' },
    occupationSelect: { prefix: 'EMPLOYEE.GROUP.OCCUPATION_SELECT' },
  },
  fieldKinds: {
    customEmployeeGroupSelect: groupSelect,
    customEmployeeGroupSelectAndCreate: {
      ...groupSelect,
      // withNew comes after the spread, so a setting of that name cannot turn it off.
      props: (settings) => ({ ...settings, withNew: true }),
    },
  },
})
