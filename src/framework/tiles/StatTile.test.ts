/*
 * Mounts the statistics tile for a user with and without one right, and checks that the text stays
 * the same while the link appears or is missing.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import type { ListSettings } from '@/framework/lists/listSettings'
import { registerStates } from '@/framework/router/router'
import { vuetify } from '@/ui/theme/vuetify'
import StatTile from './StatTile.vue'

// The expected address comes from this `url`, and `rightId` names the same permission that the
// cases below switch, so both have to change together.
registerStates([
  { name: 'incidents', url: '/incidents', data: { list: { rightId: 'INCIDENT_LIST' } as ListSettings } },
])

it.each([
  [true, '#/incidents'],
  [false, undefined],
])('leads to the list of what it counts if the user may see that: %s', (INCIDENT_LIST, address) => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap: { INCIDENT_LIST } } })
  const props = { name: 'Incidents', figure: { count: 7 }, state: { name: 'incidents' } }
  const tile = mount(StatTile, { props, global: { plugins: [vuetify] } })
  expect(tile.text()).toBe('Incidents 7')
  expect(tile.attributes('href')).toBe(address)
})
