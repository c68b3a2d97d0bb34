/*
 * Gives the router the dashboard's pages: inside home, after landing, and for a region. These
 * three share one component and differ in what their resolve functions hand to it, namely which
 * companies to count and over which period. A further state nests an onboarding panel in the home
 * dashboard.
 */
import { clearPageContext } from '@/core/context'
import type { EntityQuery } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { Params, StateData, StateDef } from '@/framework/router/stateDef'
import { readCompanyQuery } from '@/framework/states/companyQuery'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** "CURRENT_YEAR" or "ALL". */
    durationScope: string
  }
  interface StateData {
    /** The dashboard greets the user as after signing in. */
    landing?: boolean
  }
}

const component = () => import('./DashboardPage.vue')

/**
 * A link built from a missing value can carry the text "undefined", so that counts as no choice
 * and gives CURRENT_YEAR, while ALL passes unchanged.
 */
const durationScope = ({ params }: { params: Params }): string =>
  !params.durationScope || params.durationScope.includes('undefined') ? 'CURRENT_YEAR' : params.durationScope

/** Of all the companies that the user works for. */
const all = { companyQuery: () => ({}), durationScope }
const cockpit: StateData = {
  pageHeader: { title: 'PAGE_HEADER.COCKPIT.TITLE', titleSmall: 'PAGE_HEADER.COCKPIT.DESCRIPTION' },
  hideHeaderSearch: true,
}

/** A region's companies, unless the address asks for others. */
function unitQuery({ companyQuery, retrieveCompanyQuery, regionCode }: Params): EntityQuery {
  // A query in the address wins over the region.
  if (companyQuery) return readCompanyQuery(companyQuery)
  // With the flag set, regionCode 'R1' gives { orgUnitIds: ['R1'] }; without the flag nothing is
  // narrowed down.
  return retrieveCompanyQuery ? { orgUnitIds: [regionCode] } : {}
}

export const dashboardStates: StateDef[] = [
  { name: 'home.dashboard', url: 'dash', component, resolve: all, data: cockpit },
  { name: 'home.dashboard.saas', url: '/saas', component: () => import('./OnboardingPanel.vue') },
  {
    name: 'landing',
    parent: 'root',
    url: '/landing?durationScope',
    component,
    resolve: all,
    data: { ...cockpit, landing: true },
  },
  {
    name: 'unit-home',
    parent: 'root',
    url: '/unit-home?regionName&regionCode&companyQuery&retrieveCompanyQuery&durationScope',
    component,
    resolve: { companyQuery: ({ params }) => unitQuery(params), durationScope },
    // Both crumbs lead back here, and a missing region name becomes an empty label.
    onEnter({ params }) {
      clearPageContext()
      breadcrumbService
        .addRootItem('BREADCRUMB.REGIONS', 'unit-home')
        .addCustomItem(params.regionName ?? '', 'unit-home')
    },
  },
]
