/*
 * Registers the list of mandatory examinations with the framework: its pages, menu entries, table,
 * type label and two dashboard tiles. The same lazily loaded list serves as the page and as the
 * table of two examination classes. Labels turn a class name into a translation key through a
 * small map, and both tiles are built by spreading a common base and adding what differs by
 * context.
 */
import type { StatDef } from '@/catalog/tiles/statDef'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { namedLabel } from '@/framework/renderers/factories'
import { admittanceExaminationClass, periodicExaminationClass } from '../examination/examination'
import { examinationPackage } from '../healthRecord/healthRecord'

/**
 * For the type checker alone: it lets `EXAMINATION_TYPE` be used as a key, and the entry under
 * `renderers` below supplies what it shows.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    EXAMINATION_TYPE: true
  }
}

const title = 'EXAMINATION_MANDATORY.MULTIPLE_NAME'
const branch = 'menu-healthcare-healthcare'
/**
 * Used as the list page and for both the periodic and the admittance class under `tables`, so a
 * change to the component shows in all three places.
 */
const list = () => import('./MandatoryList.vue')

/**
 * What both tiles have in common. `satisfies` checks the fields against `StatDef` but lets them
 * keep their own narrower types; `Partial` is needed because the context, count and permissions
 * are added where it is spread.
 */
const tile = {
  name: 'EXAMINATION_MANDATORY.NAME',
  module: 'HEALTHCARE',
  type: 'ratio',
  class: 'green',
  icon: 'fa-stethoscope',
} satisfies Partial<StatDef>

/**
 * Both the general and the company import state get this same object, so a change to the header
 * applies to the two of them.
 */
const importPage = {
  data: {
    pageHeader: {
      title: 'EXAMINATION_MANDATORY.IMPORT',
      titleSmall: 'EXAMINATION_MANDATORY.IMPORT_FROM_EXCEL',
    },
  },
}

/**
 * Keyed by the last part of a class name: a name ending in `.PeriodicExamination` is split at the
 * dots, its last piece is looked up here and gives the `PERIODIC` key. A name without dots is
 * looked up whole. Whatever has no entry is labelled `UNDEFINED`, so a new kind of examination
 * needs a line here.
 */
const kinds: Partial<Record<string, string>> = {
  AdHocExamination: 'EXAMINATION_POLICLINIC.TYPE',
  PeriodicExamination: 'REPORT.EXAMINATION.EXAM_TYPES.PERIODIC',
  AdmittanceExamination: 'REPORT.EXAMINATION.EXAM_TYPES.ADMITTANCE',
}

export default defineModule({
  definition: {
    moduleName: 'mandatory-examination',
    primaryEntity: {
      class: `${examinationPackage}.AbstractExamination`,
      entityPath: 'mandatory-examination',
      entityName: 'MANDATORY_EXAMINATION',
      sref: 'examinations-mandatory',
      listState: 'examinations-mandatory',
      editState: 'examination-proxy-state',
    },
    ui: {
      icon: 'fa-stethoscope',
      translationBaseKey: 'EXAMINATION_MANDATORY',
      translations: { import: 'EXAMINATION_MANDATORY.IMPORT' },
      overrides: { isExcelImportable: true, hasCompanyImport: true },
      list: { userQueryField: 'createdByActorIds', dateIntervalEnabled: true },
      typeInfo: { href: 'examination-proxy-state', clazz: 'text-primary' },
      menu: {
        list: {
          id: 'examination_mandatory-name',
          label: 'EXAMINATION_MANDATORY.NAME',
          parent: `${branch}/menu-healthcare-examination-examination`,
        },
        companyList: {
          id: 'examination_mandatory-company',
          label: 'EXAMINATION_MANDATORY.COMPANY',
          parent: `export-company-name/${branch}`,
          after: 'examination_report-company',
        },
        customItems: [
          {
            id: 'examination_mandatory-new',
            label: 'EXAMINATION_MANDATORY.NEW',
            sref: 'employee.examination.mandatory.admittance',
            // The menu may ask without an employee at hand; `employeeId` is then undefined instead
            // of the call failing.
            params: ({ employee }) => ({ employeeId: employee?._id }),
            permission: 'MANDATORY_EXAMINATION_CREATE',
            class: 'title',
            hiddenOnMenu: true,
          },
          {
            id: 'examination_mandatory-upload',
            label: 'EXAMINATION_MANDATORY.UPLOAD',
            sref: 'redirect.import',
            // The path equals the `entityPath` of the primary entity above; the two have to stay
            // the same for the redirect to name this entity.
            params: () => ({ redirectEntityPath: 'mandatory-examination' }),
            permission: { allOf: ['UI_GENERAL_CREATE', 'MANDATORY_EXAMINATION_CREATE'] },
            class: 'title',
            index: 0,
            parent: 'menu-import-import/menu-import-healthcare',
          },
        ],
      },
    },
  },
  pages: {
    list,
    import: () => import('./MandatoryImport.vue'),
    states: {
      list: { onEnter: () => void breadcrumbService.addRootItem(title, 'examinations-mandatory') },
      import: importPage,
      companyImport: importPage,
    },
  },
  tables: { [periodicExaminationClass]: list, [admittanceExaminationClass]: list },
  labels: { examinationType: { keyOf: (name) => kinds[name.split('.').at(-1)!] ?? 'UNDEFINED' } },
  renderers: {
    EXAMINATION_TYPE: namedLabel('examinationType'),
  },
  tiles: [
    {
      ...tile,
      context: 'DASHBOARD',
      countPath: { address: 'MANDATORYEXAM/AUTHORIZED', addRelatedUser: true, includeDurationScope: true },
      description: 'EXAMINATION_MANDATORY.DONE_VS_ALL',
      hideLinkName: true,
      state: { name: 'examinations-mandatory' },
      beforeStat: 'OCCUPATIONAL_DISEASE',
      permissions: [{ name: 'MANDATORY_EXAMINATION_STAT_COUNT_TENANT', condition: true }],
    },
    {
      ...tile,
      context: 'COMPANY',
      countPath: { address: 'MANDATORYEXAM/ALL' },
      visible: { contractedConcept: 'EXAMINATION' },
      state: { name: 'company.list.examinations-mandatory' },
      beforeStat: 'ALMOST_INCIDENT.NAME_OF',
      permissions: [{ name: 'MANDATORY_EXAMINATION_STAT_COUNT_USER', condition: true }],
    },
  ],
})
