/*
 * Declares the risk record to the framework in one object: menu entries, a statistic, pages with
 * their breadcrumbs, renderers, labels and a section for an employee's risks. The class name comes
 * from `riskClass`, which the label for affected people also relies on through `scopeOf`.
 */
import { companyPage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, section } from '@/framework/declaration/defineModule'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { riskClass, scopeOf } from './riskClass'

/**
 * Declaration merging adds these two kinds to the framework's interface. They are registered under
 * `renderers` below, and the columns of the risk list refer to them by these names, so the three
 * places have to change together.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    RISK: true
    RISK_STATE: true
  }
}

/**
 * Shared by the `import` and `companyImport` states, so a change reaches both.
 */
const importing = { data: { pageHeader: { title: 'RISK.UPLOAD', titleSmall: 'RISK.IMPORT_FROM_EXCEL' } } }

/**
 * Goes from the stored class to its scope and from there to a translation key. The class of
 * `EMPLOYEE_SET` gives `RISK.AFFECTED_SCOPE.EMPLOYEE_SET`, while `EVERYONE` is the exception whose
 * key ends in `ALL_EMPLOYEES`. An unknown class gives an empty string.
 */
function affectedKey(affectedClass: string): string {
  const scope = scopeOf(affectedClass)
  return scope ? `RISK.AFFECTED_SCOPE.${scope === 'EVERYONE' ? 'ALL_EMPLOYEES' : scope}` : ''
}

export default defineModule({
  definition: {
    moduleName: 'risk',
    primaryEntity: { class: riskClass },
    ui: {
      icon: 'fa-sword',
      translations: { import: 'RISK.UPLOAD' },
      typeInfo: { href: 'risk', clazz: 'text-danger', name: 'RISK.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, userQueryField: 'supervisedByUser' },
      menu: {
        list: { id: 'risk-multiple_name', parent: 'risk-management' },
        import: { label: 'RISK.IMPORT.TITLE', parent: 'MENU.IMPORT.IMPORT/RISK.MANAGEMENT' },
        customItems: [
          {
            label: 'RISK.NEW',
            ...companyPage('company.new-risk'),
            icon: 'fa-sword',
            class: 'title',
            module: 'RISK_MANAGEMENT',
            permission: 'RISK_CREATE',
            hiddenOnMenu: true,
          },
        ],
      },
      statDefs: [
        {
          statKey: 'RISK_STAT_COUNT_USER',
          context: 'DASHBOARD',
          type: 'count',
          class: 'lblue',
          countPath: { address: 'RISK/AUTHORIZED', addRelatedUser: true, includeDurationScope: false },
          beforeStat: 'EMPLOYEE.NAME',
        },
      ],
    },
  },
  pages: {
    // Each import sits in a function, so the code of a page is fetched only when that page is
    // asked for.
    list: () => import('./RiskList.vue'),
    record: () => import('./RiskPage.vue'),
    import: () => import('./RiskImport.vue'),
    // A risk names its employee groups in `riskAffected`.
    newRecord: () => ({ requirementStrategy: undefined }),
    states: {
      edit: {
        // A risk without a name still gets its breadcrumb, with an empty text.
        onEnter: ({ record }) =>
          breadcrumbService
            .addRootItem('RISK.MULTIPLE_NAME', 'risks')
            .addCustomItem(record.name ?? '', 'risk', { riskId: record._id }),
      },
      new: {
        name: 'company.new-risk',
        url: '/risk/new',
        // The calls run from the widest to the narrowest: all risks, those of the company, then
        // the new one. The last has only a label, as there is no stored risk to link to yet.
        onEnter: ({ company }) =>
          breadcrumbService
            .addRootItem('RISK.ALL', 'risks')
            .addCompanyList(company, 'RISK.MULTIPLE_NAME', 'company.list.risks')
            .addCustomItem('RISK.NEW'),
      },
      import: importing,
      companyImport: importing,
    },
  },
  renderers: {
    RISK: recordLink({ maxLength: 500 }),
    RISK_STATE: label('RISK.STATE', {
      tones: { IDENTIFIED: 'warning', RESOLUTION_DEFINED: 'info', RESOLVED: 'success' },
    }),
  },
  labels: {
    riskAffectedScope: { prefix: 'RISK.AFFECTED_SCOPE' },
    riskAffectedClass: { keyOf: affectedKey, empty: '' },
  },
  sections: [
    section('employee.sections', () => import('./EmployeeRisks.vue'), {
      module: 'RISK_MANAGEMENT',
      permission: 'RISK_LIST',
    }),
  ],
})
