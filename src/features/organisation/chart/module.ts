/*
 * Declares the organizational chart: its page, two menu entries that lead there, the table for
 * units, and the renderer that links a unit to the chart. The page resolves the companies of the
 * managing entity before it is shown, and the link's address leads to the chart of the unit's
 * owner.
 */
import { companyService } from '@/core/companies/companyService'
import { deviceDetectorService } from '@/core/deviceDetector'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ORGANIZATIONAL_UNIT: true
  }
}

const title = 'ORGANIZATIONAL_CHART.MULTIPLE_NAME'

/**
 * Both entries share everything but their id and position, so a change of permission or target
 * here affects the two menus alike.
 */
const entry = (place: Pick<CustomMenuEntry, 'id' | 'parent' | 'after'>): CustomMenuEntry => ({
  ...place,
  label: title,
  sref: 'managing-entity.organizational-units',
  icon: 'fa-sitemap',
  class: 'title',
  module: 'HIERARCHY',
  permission: 'UI_HIERARCHY',
  // A function, so the device is checked when visibility is asked for and not when the module
  // loads.
  visible: () => !deviceDetectorService.isPhone,
})

export default defineModule({
  states: [
    {
      name: 'managing-entity.organizational-units',
      url: '/organizational-units',
      // The dynamic import loads the chart's code when the page is first needed.
      component: () => import('./OrganizationalChart.vue'),
      resolve: {
        // managingEntity is a promise here, so it has to be awaited before its id can go into the
        // query. The companies are fetched with just their names and ids.
        companies: async ({ managingEntity }) =>
          companyService.getAuthorizedCompaniesByQuery(
            { ownerIds: [(await managingEntity)?._id] },
            { onlyNameAndId: true },
          ),
      },
      data: {
        pageHeader: { title, titleSmall: 'ORGANIZATIONAL_CHART.DESCRIPTION' },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem(title, 'managing-entity.organizational-units'),
    },
  ],
  menuItems: [
    entry({
      id: 'organizational_chart-multiple_name',
      parent: 'menu-general-classification',
      after: 'custom_employee_group-multiple_name-classification',
    }),
    entry({
      id: 'organizational_chart-multiple_name-settings',
      parent: 'menu-settings-settings',
      after: 'menu-settings-ent_settings',
    }),
  ],
  tables: {
    'com.halvestor.tulan.model.managingentity.OrganizationalUnitWithQueryCompanyBucket': () =>
      import('./OrganizationalUnitList.vue'),
  },
  renderers: {
    // Units have no pages of their own: the chart shows them.
    ORGANIZATIONAL_UNIT: recordLink({
      // The unit's own id is not used: the address is built from the owner's id, with an empty
      // part when the value has none.
      address: (_id, { ownerId }: { name?: string; ownerId?: string }) => [
        'managing-entity',
        ownerId ?? '',
        'organizational-units',
      ],
      onlyNamed: true,
    }),
  },
})
