/*
 * Declares incidents to the framework: their pages, menu entries, dashboard tiles, renderers and
 * labels. The default export is mostly data, and the code behind it is reached through functions
 * that import it on demand. Opening a stored incident goes through storedIncident and starting one
 * through newIncident, both named as text in lazy(). The tiles are put together from small shared
 * pieces, where a later spread or property replaces an earlier one.
 */
import type { EntityReference } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { ofThisPage } from '@/framework/lists/listParams'
import type { TileDefinition } from '@/framework/modules/definition'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { incidentClass } from './incident'

/**
 * Merges the two renderer names into the framework's own interface. They have to match the keys
 * under `renderers` below.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    INCIDENT: true
    /**
     * Drawn as a coloured label whose tones are keyed by the states of investigationCycle, so a
     * state added there needs a tone here. The label incidentInvestigationState uses the same text
     * prefix.
     */
    INCIDENT_INVESTIGATION_STATE: true
  }
}

/**
 * The `new` state below declares this parameter as null. newIncident only tests whether it is
 * truthy, so null and undefined both give an incident without an affected person.
 */
declare module '@/framework/router/stateDef' {
  interface RichParams {
    /** The employee that a new record is about. */
    employeeRef?: EntityReference
  }
}

/**
 * Kept as a function so that the module's definition doesn't load the code for the values. The
 * names passed to lazy() with it must be exports of that file.
 */
const values = () => import('./incidentValues')

/**
 * Shared by the tenant's and the user's tile. A spread is shallow, so the countPath that the
 * user's tile gives replaces this one whole, which is why includeDurationScope: false is repeated
 * there.
 */
const daysWithout: TileDefinition = {
  name: 'INCIDENT.DAYS_WITHOUT',
  icon: 'fa-user-shield',
  class: 'green',
  countPath: { includeDurationScope: false },
}
/**
 * Has no countPath: the tenant's tile adds one with the duration scope, and the user's tile goes
 * without. For the latter, ofUser('INCIDENT_STAT_COUNT') makes the key INCIDENT_STAT_COUNT_USER
 * and the conditions on INCIDENT_STAT_COUNT_USER and INCIDENT_STAT_COUNT_TENANT.
 */
const count: TileDefinition = { name: 'INCIDENT.NAME_OF', class: 'red' }

/** The user's own figure, for those who get neither the tenant's nor one from entered metrics. */
const ofUser = (stat: 'INCIDENT_STAT_COUNT' | 'INCIDENT_STAT_DAYSWITHOUT'): TileDefinition => ({
  statKey: `${stat}_USER`,
  permissions: [
    { name: `${stat}_USER`, condition: true },
    { name: `${stat}_TENANT`, condition: false },
    { name: 'UI_METRICS_KPI_SUBSTITUTE_INCIDENT', condition: false },
  ],
})

export default defineModule({
  definition: {
    moduleName: 'incident',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: incidentClass },
    ui: {
      icon: 'fa-user-injured',
      translations: { new: 'INCIDENT.ACTIONS.NEW', import: 'INCIDENT.ACTIONS.IMPORT' },
      typeInfo: {
        href: 'incident',
        clazz: 'text-danger',
        name: 'INCIDENT.MULTIPLE_NAME',
        tellApart: ['uniqueName', 'companyRef'],
      },
      list: { userQueryField: 'createdByActorIds', dateQueryField: 'date', dateMonthFilter: 3 },
      menu: {
        list: {
          id: 'incident-multiple',
          label: 'INCIDENT.MULTIPLE',
          parent: 'menu-safety-safety',
          after: 'menu-safety-training-training',
        },
        companyList: {
          label: 'INCIDENT.COMPANY',
          icon: 'fa-bolt',
          parent: 'export-company-name/menu-safety-safety',
          after: 'machinery-periodic_company',
        },
        import: {
          label: 'INCIDENT.IMPORT',
          parent: 'menu-import-import/menu-safety-safety',
          after: 'nearmiss-import',
        },
        customItems: [
          {
            id: 'incident-multiple-management',
            label: 'INCIDENT.MULTIPLE',
            sref: 'incidents',
            parent: 'incident-management',
          },
        ],
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [
        {
          ...daysWithout,
          statKey: 'INCIDENT_STAT_DAYSWITHOUT_TENANT',
          beforeStat: 'INCIDENT_STAT_DAYSWITHOUT_USER',
        },
        {
          ...daysWithout,
          ...ofUser('INCIDENT_STAT_DAYSWITHOUT'),
          beforeStat: 'SUBCONTRACTOR.SUBCONTRACTOR_COUNT',
          countPath: { addRelatedUser: true, includeDurationScope: false },
        },
        {
          ...count,
          statKey: 'INCIDENT_STAT_COUNT_TENANT',
          beforeStat: 'INCIDENT_STAT_COUNT_USER',
          countPath: { includeDurationScope: true },
        },
        { ...count, ...ofUser('INCIDENT_STAT_COUNT'), beforeStat: 'ALMOST_INCIDENT.NAME_OF' },
      ],
    },
  },
  pages: {
    // The pages are given as functions, so that a component is imported when its function is
    // called and not along with this definition.
    list: () => import('./list/IncidentList.vue'),
    record: () => import('./IncidentPage.vue'),
    import: () => import('./import/IncidentImport.vue'),
    newRecord: lazy(values, 'newIncident'),
    states: {
      edit: { resolve: { record: lazy(values, 'storedIncident') } },
      new: { params: { employeeRef: null } },
    },
  },
  states: [
    {
      name: 'incidentExaminationReports',
      parent: 'list',
      url: '/incident-examination-reports?query',
      params: { query: ofThisPage },
      component: () => import('./list/IncidentReportList.vue'),
      data: {
        pageHeader: {
          title: 'EXAMINATION_REPORT.MULTIPLE_NAME',
          titleSmall: 'EXAMINATION_REPORT.DESCRIPTION',
        },
        dateIntervalEnabled: true,
      },
      // Wrapped in a function because the breadcrumb must change on entering the page, not when
      // the module is defined.
      onEnter: () => breadcrumbService.addRootItem('INCIDENT.EXAMINATION_REPORTS', 'examinationReports'),
    },
  ],
  renderers: {
    INCIDENT: recordLink({ maxLength: 200 }),
    INCIDENT_INVESTIGATION_STATE: label('INCIDENT.INVESTIGATION_STATES', {
      tones: { AWAITING_INVESTIGATION: 'warning', UNDER_INVESTIGATION: 'info', INVESTIGATED: 'success' },
    }),
  },
  labels: {
    incidentSeverity: { prefix: 'INCIDENT.SEVERITIES', empty: 'FORMS.UNSPECIFIED' },
    incidentInvestigationState: { prefix: 'INCIDENT.INVESTIGATION_STATES', empty: 'FORMS.UNKNOWN' },
    incidentIllness: { prefix: 'INCIDENT.ILLNESS', empty: 'FORMS.UNKNOWN' },
    harmType: { prefix: 'INCIDENT.HARM_TYPE', empty: 'FORMS.UNKNOWN' },
    bodyPartArea: { prefix: 'INCIDENT.BODY_PART_AREA', empty: 'FORMS.UNKNOWN' },
  },
})
