/*
 * Registers the vital signs feature with the framework: its record type, menu entries, pages,
 * breadcrumb, link renderer and the two sections it adds elsewhere. Screens come in through
 * dynamic imports, so their code is loaded when one of these functions is called and not with this
 * declaration. The sections share one condition on module and permission, and the one on the
 * employee form adds its own.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, section } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { clock } from '@/ui/clock'

/**
 * Merges the key into the framework's interface for the type checker alone; the function behind it
 * is the entry of the same name under `renderers`.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    HEALTH_VITAL: true
  }
}

const health = 'menu-healthcare-healthcare'
const title = 'HEALTH_VITAL.MULTIPLE_NAME'
const needs = { module: 'HEALTH_VITALS', permission: 'HEALTH_VITAL_LIST' } as const

/**
 * `after` refers to menu entries by id, such as `examination_mandatory-company`, which the module
 * of mandatory examinations declares; such ids have to change together.
 */
export default defineModule({
  definition: {
    moduleName: 'health-vital',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.medicalinfo.HealthVital',
      stateParent: 'employee',
    },
    ui: {
      icon: 'fa-heartbeat',
      translations: { import: 'HEALTH_VITAL.UPLOAD' },
      overrides: { isExcelImportable: true },
      typeInfo: { clazz: 'text-primary', name: title },
      list: { dateIntervalEnabled: true, userQueryField: 'createdByIds', dateMonthFilter: 6 },
      menu: {
        list: {
          id: 'health_vital-multiple-name',
          label: 'HEALTH_VITAL.MULTIPLE',
          parent: health,
          after: 'intervention-multiple_name',
        },
        companyList: {
          id: 'health_vital-company',
          label: 'HEALTH_VITAL.COMPANY',
          parent: `export-company-name/${health}`,
          after: 'examination_mandatory-company',
        },
        import: {
          id: 'health_vital-upload',
          label: 'HEALTH_VITAL.UPLOAD',
          parent: `menu-import-import/${health}`,
          after: 'immunization_program-upload',
        },
      },
    },
  },
  pages: {
    list: () => import('./HealthVitalList.vue'),
    record: () => import('./HealthVitalPage.vue'),
    import: () => import('./HealthVitalImport.vue'),
    // The clock is read at each call, so a new record starts at that moment and ends 600,000 ms
    // later: a start of 1,000,000 gives an end of 1,600,000.
    newRecord: async () => (await import('./healthVital')).measuredAt(clock.now()),
    states: {
      edit: {
        onEnter: ({ record: { _id, uniqueName = '', companyRef } }) =>
          breadcrumbService
            .addRootItem(title, 'health-vitals')
            .addCompanyRefItem({ companyRef }, title, 'company.list.health-vitals')
            .addCustomItem(uniqueName, 'health-vital', { healthVitalId: _id }),
      },
    },
  },
  renderers: {
    HEALTH_VITAL: recordLink<{ name?: string; uniqueName?: string }>({
      // With `||` an empty name falls back to `uniqueName` as well, not just a missing one.
      name: (row) => row.name || row.uniqueName,
    }),
  },
  sections: [
    section('health.vitals', () => import('./HealthVitals.vue'), needs),
    section('employee.form', () => import('./EmployeeVitals.vue'), {
      ...needs,
      // An employee without an id isn't stored yet, so there is nothing to look up vital signs by.
      when: ({ employee, hideVital }) => !hideVital && !!employee._id,
    }),
  ],
})
