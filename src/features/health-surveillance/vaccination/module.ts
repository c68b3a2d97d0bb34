/*
 * Declares the vaccination feature for defineModule: list, record and import pages, menu items,
 * type information and a link renderer. The states under pages carry the breadcrumbs, and most of
 * these go through one helper that adds the crumb for the list. The import page appears in two
 * states, one of them for a company, and both show the same header.
 */
import { importPage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { employeeRecordLink, openByIdAlone } from '../employeeRecord'

/**
 * Adds the key for the type checker only; the renderer itself is given at the end of the module.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    VACCINATION: true
  }
}

export const vaccinationClass = 'com.halvestor.tulan.model.health.vaccination.Vaccination'

/**
 * This and the next constant are prefixes of translation keys, not keys that are used alone; a
 * suffix such as .TITLE is appended wherever they occur.
 */
const title = 'PAGE_HEADER.VACCINATION'
const bulk = 'PAGE_HEADER.VACCINE_BULK'
const importHeader = { pageHeader: { title: `${bulk}.TITLE`, titleSmall: `${bulk}.DESCRIPTION` } }
/**
 * Returns what the breadcrumb call returns, so that the edit and new states can chain their own
 * crumb to it. The list state uses the function directly as its hook.
 */
const addList = () =>
  breadcrumbService.addCustomItem('BREADCRUMB.VACCINATION.VACCINATIONS_ALL', 'vaccinations')

export default defineModule({
  definition: {
    moduleName: 'vaccination',
    primaryEntity: {
      class: vaccinationClass,
      editState: 'employee.vaccination',
      stateParent: 'employee',
    },
    ui: {
      icon: 'fa-syringe',
      translations: {
        name: `${title}.VACCINATION_TITLE`,
        multipleName: `${title}.TITLE`,
        new: `${title}.NEW_TITLE`,
        import: `${bulk}.TITLE`,
        description: `${title}.DETAIL`,
      },
      overrides: { isExcelImportable: true },
      states: { companyList: false },
      list: {
        dateIntervalEnabled: true,
        dateQueryField: 'date',
        availableDateFields: [{ queryField: 'date', name: 'FORMS.DATE', isDay: true }],
        hideReport: true,
      },
      typeInfo: {
        clazz: 'text-primary',
        name: 'BREADCRUMB.VACCINATIONS',
        extra: [
          {
            keys: ['VACCINE', 'com.halvestor.tulan.model.health.vaccination.Vaccine'],
            href: '#',
            icon: 'fa fa-suitcase',
            name: 'BREADCRUMB.VACCINES',
          },
        ],
      },
      menu: {
        customItems: [
          {
            label: 'MENU.HEALTHCARE.VACCINATION.VACCINATIONS',
            id: 'menu-healthcare-vaccination-vaccinations',
            sref: 'vaccinations',
            class: 'title',
            parent: 'menu-healthcare-healthcare/menu-healthcare-vaccination',
          },
          {
            label: 'MENU.IMPORT.VACCINATION',
            id: 'menu-import-vaccination',
            ...importPage('vaccination'),
            permission: 'MANDATORY_EXAMINATION_CREATE',
            class: 'title',
            parent: 'MENU.IMPORT.IMPORT/MENU.HEALTHCARE.HEALTHCARE',
            after: 'EXAMINATION_TEST_ITEM.IMPORT',
          },
          {
            hiddenOnMenu: true,
            label: 'MENU.HEALTHCARE.VACCINATION.NEW_VACCINATION',
            sref: 'employee.new-vaccination',
            // Without an employee the id is undefined, where a plain property access would throw.
            params: ({ employee }) => ({ employeeId: employee?._id }),
            permission: 'MANDATORY_EXAMINATION_CREATE',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    // Each page is a function with a dynamic import, so its code is loaded when the function is
    // called and not together with this module.
    list: () => import('./VaccinationList.vue'),
    record: () => import('./VaccinationPage.vue'),
    import: () => import('./VaccinationImport.vue'),
    newRecord: lazy(() => import('./vaccination'), 'newVaccination'),
    states: {
      list: { onEnter: addList },
      edit: {
        // The crumb of the employee has to be added before the list crumb, because the calls set
        // the order of the trail. The employee must be settled by now, since its _id is read
        // without a check.
        onEnter({ employee }) {
          breadcrumbService.addCustomCompanyRefItem(employee, {
            list: { label: 'BREADCRUMB.EMPLOYEES', state: 'company.list.employees' },
            state: 'employee.main',
            params: { employeeId: employee._id },
          })
          addList().addCustomItem(`${title}.VACCINATION_TITLE`)
        },
      },
      new: {
        name: 'employee.new-vaccination',
        url: '/new-vaccination',
        // This trail starts with the list and has no crumb for the employee, unlike the one for a
        // stored vaccination.
        onEnter: () => addList().addCustomItem('BREADCRUMB.VACCINATION.VACCINATION_NEW'),
      },
      import: { data: importHeader },
      companyImport: { url: '/vaccination-bulk', data: importHeader },
    },
  },
  states: [
    openByIdAlone('vaccination', 'vaccination', { state: 'employee.vaccination', idParam: 'vaccinationId' }),
  ],
  renderers: { VACCINATION: employeeRecordLink('vaccination') },
})
