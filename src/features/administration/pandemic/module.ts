import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import type { StateDef } from '@/framework/router/stateDef'
import { label } from '@/framework/renderers/factories'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    WORK_STATE: true
  }
}

const dashboard = 'managing-entity.pandemy-dashboard'
const panel = () => import('./PandemicPanelOfPage.vue')
const module = 'PANDEMY_DASHBOARD'

const listOf = (name: string, component: StateDef['component']): StateDef => ({
  name: `${dashboard}.section.${name}`,
  url: `/${name}`,
  component,
  // Going from one list to another builds the trail anew without entering the dashboard again.
  onEnter: () =>
    breadcrumbService.addRootItem(
      'BREADCRUMB.PANDEMIC_DASHBOARD',
      'managing-entity.pandemy-dashboard.section.journal',
    ),
})

export default defineModule({
  states: [
    {
      name: dashboard,
      abstract: true,
      url: '/pandemy-dashboard',
      component: () => import('./PandemicDashboard.vue'),
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.PANDEMY_DASHBOARD.TITLE',
          titleSmall: 'PAGE_HEADER.PANDEMY_DASHBOARD.DESCRIPTION',
        },
      },
    },
    { name: `${dashboard}.section`, abstract: true, url: '' },
    listOf('employee', () => import('./sections/PandemicEmployees.vue')),
    listOf('company-vehicle', () => import('./sections/PandemicVehicles.vue')),
    listOf('journal', () => import('./PandemicJournalEntryList.vue')),
    listOf('company', () => import('./sections/PandemicCompanies.vue')),
    listOf('zone', () => import('./sections/PandemicZones.vue')),
  ],
  typeInfo: [
    {
      keys: ['com.halvestor.tulan.model.health.pandemic.journal.PandemicJournalEntry'],
      info: { name: 'PANDEMIC.JOURNAL.ENTRY' },
    },
  ],
  tables: {
    'com.halvestor.tulan.model.health.pandemic.journal.PandemicJournalEntry': () =>
      import('./PandemicJournalEntryList.vue'),
  },
  sections: [
    section('company.top', panel, { module, permission: everybody }),
    section('record.fields', panel, {
      module,
      permission: everybody,
      when: ({ screen, record }) =>
        screen.place === 'page' && screen.isViewed && /\.company\.(Location|Zone)$/.test(record._class ?? ''),
    }),
  ],
  renderers: { WORK_STATE: label('PANDEMIC.WORK_STATES') },
  labels: {
    pandemicState: { prefix: 'PANDEMIC.STATES' },
    pandemicJournalEntryClass: {
      keyOf: (kind) => (/^(CASE|CONTACT|MEASURE|NOTE)$/.test(kind) ? `PANDEMIC.JOURNAL.${kind}` : undefined),
    },
  },
})
