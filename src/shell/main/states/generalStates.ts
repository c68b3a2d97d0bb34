/*
 * Gathers the shell's states that belong to no single feature, for `registerPages` to hand to the
 * router. Abstract states give their children an address prefix and resolved values, while the
 * single pages stand directly below `root`. Parameters from the address go through `resolve`,
 * which turns them into the tenant or the scanned record before the page opens. The types of these
 * values are merged into the router's own declarations, so other files can add theirs in the same
 * way.
 */
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { EntityReference } from '@/core/records/types'
import type { ManagingEntity } from '@/core/tenants/managingEntity'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { StateDef } from '@/framework/router/stateDef'
import { listParams, regionParams } from '@/framework/lists/listParams'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { companyQuery } from '@/framework/states/companyQuery'
import { dashboardStates } from '@/shell/dashboard/dashboardStates'
import { helpState } from '@/shell/help/helpState'

/**
 * Exists for the type checker alone: a `resolve` or `data` entry has to be declared here or in a
 * like block elsewhere.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The tenant that the page is about; missing for a user without one. */
    managingEntity: ManagingEntity | undefined
    /** The record that bears the scanned code. */
    qrResult: EntityReference
  }
  // Each flag is optional, so a state names just those that differ for it.
  interface StateData {
    hideHeaderSearch?: boolean
    showCalendar?: boolean
    dateIntervalEnabled?: boolean
    /** False offers the user filter. */
    showOnlyCurrentUser?: boolean
    /** "LOGGEDINUSER": the list opens with the user's own entries. */
    userSearchStartstate?: 'LOGGEDINUSER' | 'SCOPEDUSER'
  }
}

/**
 * Can't be opened itself. A child with the url "/x" is found at "/list/x" and inherits the
 * parameters and the company query.
 */
const listStates: StateDef[] = [
  {
    name: 'list',
    parent: 'root',
    abstract: true,
    url: '/list?regionName&regionCode&companyQuery',
    params: { ...listParams, ...regionParams },
    resolve: companyQuery,
  },
]

const tenantStates: StateDef[] = [
  {
    name: 'managing-entity',
    parent: 'root',
    abstract: true,
    url: '/managing-entity/:managingEntityId',
    resolve: {
      // A tenant named in the address wins. With an empty id, a user with one tenant gets that
      // one, a user with none gets undefined, and a user with two or more can't be decided for:
      // the error stops the transition instead of opening the page for an arbitrary tenant.
      managingEntity({ params }) {
        // The user is there by now: `comeIn` in the start rules awaits it before a transition from
        // outside gets this far.
        const user = page.user!
        if (params.managingEntityId) return user.getManagingEntity(params.managingEntityId)
        if (user.managingEntities.length > 1) throw new EntityNotSpecified('managing-entity')
        return user.managingEntities[0]
      },
    },
  },
]

const singlePages: StateDef[] = [
  helpState,
  {
    name: 'team-recorder',
    parent: 'root',
    url: '/team-recorder',
    // The import stands in a function, so the component isn't loaded along with this list of
    // states.
    component: () => import('../TeamRecorder.vue'),
    onEnter: () => breadcrumbService.addRootItem('VIDEORECORDER.TEAM.TITLE', 'team-recorder'),
  },
  {
    name: 'qr-code',
    parent: 'root',
    url: '/qr-code/:qrCode',
    // The code is looked up in `resolve`, so the page opens with its record at hand, and a failed
    // lookup fails the transition.
    component: () => import('../QrCodePage.vue'),
    resolve: { qrResult: ({ params }) => entityService.queryWithQr(params.qrCode) },
    data: { sidebar: { disabled: true } },
  },
  {
    name: 'kpi',
    parent: 'root',
    url: '/kpi',
    component: () => import('../KpiPage.vue'),
    data: { pageHeader: { title: 'KPI_CHART.TITLE' }, sidebar: { disabled: true } },
  },
  {
    name: 'password-change',
    parent: 'root',
    url: '/password-change?reason',
    views: {
      'content@': () => import('../passwordChange/PasswordChange.vue'),
      'breadcrumb@': null,
    },
    // The browser's tab shows it.
    onEnter: () => breadcrumbService.addRootItem('ACTIONS.CHANGE_PASSWORD'),
  },
]

export const generalStates: StateDef[] = [...dashboardStates, ...listStates, ...tenantStates, ...singlePages]
