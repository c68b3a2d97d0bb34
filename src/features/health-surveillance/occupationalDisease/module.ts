/*
 * Declares the occupational disease feature as one object for defineModule: menu items, two
 * dashboard counters, pages, routes and a link renderer. A single page component serves both new
 * and stored diseases, and the route decides which by what it resolves: a fresh object holding two
 * references, or the record read by the id in the URL. The definition sets the edit and new states
 * to false, and the states array declares both routes itself. Each route sets its breadcrumbs on
 * entry, when the employee is already settled.
 */
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { employeeRecordLink, openByIdAlone } from '../employeeRecord'
import { occupationalDiseaseClass } from './occupationalDisease'

/**
 * Merges a key into an interface of the renderer service. It exists for the type checker alone,
 * and the key is the one used under renderers at the end of the module.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    OCCUPATIONAL_DISEASE: true
  }
}

const record = () => import('./OccupationalDiseasePage.vue')
const name = 'OCCUPATIONAL_DISEASE.NAME'
const newName = 'OCCUPATIONAL_DISEASE.NEW'
/**
 * The header for a new disease. The route for a stored one spreads it and replaces only the title,
 * so a change to the other two fields shows on both.
 */
const pageHeader = { title: newName, titleSmall: 'OCCUPATIONAL_DISEASE.DETAILED_INFO', isOnPage: true }

const tile = { name, context: 'DASHBOARD', beforeStat: 'CHRONIC' } as const
/**
 * Each of these keys names a counter and also the permission it depends on. The tenant name stands
 * in both permission lists, with condition true in one and false in the other, so the two lists
 * cannot both hold for one user.
 */
const ofTenant = 'OCCUPATIONAL_DISEASE_STAT_COUNT_TENANT'
const ofUser = 'OCCUPATIONAL_DISEASE_STAT_COUNT_USER'

export default defineModule({
  definition: {
    moduleName: 'occupational-disease',
    primaryEntity: { class: occupationalDiseaseClass, editState: 'employee.occupational-disease' },
    ui: {
      icon: 'fa-procedures',
      translations: { description: 'OCCUPATIONAL_DISEASE.FIND_AND_LIST' },
      typeInfo: { href: 'occupational-disease', icon: 'fa-syringe', clazz: 'text-primary' },
      states: { companyList: false, edit: false, new: false },
      list: { hideUserFilter: true, hideCompanyFilter: true },
      menu: {
        customItems: [
          {
            label: name,
            id: 'occupational_disease-name',
            sref: 'occupational-diseases',
            class: 'title',
            parent: 'menu-healthcare-healthcare',
            after: 'menu-healthcare-chronic-chronics',
          },
          {
            hiddenOnMenu: true,
            label: newName,
            sref: 'employee.new-occupational-disease',
            // There may be no employee at hand; the id is then undefined instead of an error.
            params: ({ employee }) => ({ employeeId: employee?._id }),
            permission: 'UI_GENERAL_CREATE',
            class: 'title',
          },
        ],
      },
      statDefs: [
        {
          ...tile,
          statKey: ofTenant,
          class: 'red',
          countPath: { address: 'OCCUPATIONAL_DISEASE/ALL', includeDurationScope: true },
          permissions: [{ name: ofTenant, condition: true }],
        },
        {
          ...tile,
          statKey: ofUser,
          class: 'red',
          countPath: {
            address: 'OCCUPATIONAL_DISEASE/AUTHORIZED',
            addRelatedUser: true,
            includeDurationScope: true,
          },
          permissions: [
            { name: ofUser, condition: true },
            { name: ofTenant, condition: false },
          ],
        },
      ],
    },
  },
  // Also for dialogs.
  pages: { list: () => import('./OccupationalDiseaseList.vue'), record },
  states: [
    {
      name: 'employee.new-occupational-disease',
      url: '/new-occupational-disease',
      component: record,
      resolve: {
        // The new record has no _id yet. Both values are awaited because they may still be pending
        // while the route resolves.
        occupationalDisease: async ({ employee, company }) => ({
          companyRef: createReference(await company, 'COMPANY'),
          employeeRef: createReference(await employee, 'EMPLOYEE'),
        }),
        isNew: () => true,
        beingEdited: () => true,
      },
      data: { pageHeader, createPermission: 'MANDATORY_EXAMINATION_CREATE' },
      // The void drops what the breadcrumb chain returns, so the hook itself returns nothing.
      onEnter: () =>
        void breadcrumbService
          .addRootItem('OCCUPATIONAL_DISEASE.ALL', 'occupational-diseases')
          .addCustomItem(newName),
    },
    {
      name: 'employee.occupational-disease',
      url: '/occupational-disease/:occupationalDiseaseId?justSaved',
      component: record,
      resolve: {
        // The parameter name must be the same in the url above, here and in the idParam given to
        // openByIdAlone below.
        occupationalDisease: ({ params }) =>
          entityService.queryById('occupational-disease', params.occupationalDiseaseId),
        // A query parameter is text, so it is compared with 'true'; a missing one gives false.
        justSaved: ({ params }) => params.justSaved === 'true',
      },
      data: { pageHeader: { ...pageHeader, title: name } },
      onEnter: ({ employee }) =>
        void breadcrumbService
          .addEmployee(employee)
          .addCustomItem('OCCUPATIONAL_DISEASE.ALL', 'occupational-diseases')
          .addCustomItem(name),
    },
    openByIdAlone('occupational-disease', 'occupational-disease', {
      state: 'employee.occupational-disease',
      idParam: 'occupationalDiseaseId',
    }),
  ],
  renderers: { OCCUPATIONAL_DISEASE: employeeRecordLink('occupational-disease') },
})
