/*
 * Defines the router state of the help page and the three lists it is resolved with: videos, ids
 * of guided tours, and users with the coordinator role. The first two go through one helper that
 * builds the address from the list's name, so "videos" is read from "videos/applicable", and that
 * turns a failed request into an empty list.
 */
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import { otherwise } from '@/core/records/requests'
import type { ReferenceItem } from '@/core/records/types'
import type { TenantUser } from '@/core/tenants/managingEntity'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { StateDef } from '@/framework/router/stateDef'

export interface HelpVideo extends ReferenceItem {
  description?: string
  /** Its address on the video platform. */
  path: string
}

/** The page opens without what can't be read. */
const applicable = <Item>(name: string): Promise<Item[]> =>
  referenceService.getList<Item[]>(`${name}/applicable`).catch(() => [])

export const helpState: StateDef = {
  name: 'help',
  parent: 'root',
  url: '/help?resourceId',
  component: () => import('./HelpPage.vue'),
  resolve: {
    videos: () => applicable<HelpVideo>('videos'),
    // Only the ids are passed on; after a failed request the mapping runs over an empty list and
    // gives no ids.
    applicableTourIds: async () => (await applicable<ReferenceItem>('guided-tours')).map(({ _id }) => _id),
    coordinatorUsers: () =>
      entityService.queryList<TenantUser>('user', { roles: ['COORDINATOR'] }).catch(otherwise([])),
  },
  data: {
    pageHeader: { title: 'PAGE_HEADER.HELP.TITLE', titleSmall: 'PAGE_HEADER.HELP.DESCRIPTION' },
  },
  onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.HELP', 'help'),
}
