/*
 * Checks which capacity metrics a user gets for given rights, and how monthly minutes become chart
 * points.
 */
import { expect, test } from 'vitest'
import { capacitySeries, shownMetrics } from './capacityMetrics'

const all = ['VISIT_SAFETY/ALL', 'VISIT_MEDICAL/ALL']

test.each<[string, boolean, string[], string[]]>([
  [
    'all and the own one',
    true,
    ['ENTITYBASED_CAPACITY', 'USERBASED_CAPACITY_SAFETY'],
    [...all, 'VISIT_SAFETY/USERRELATED'],
  ],
  ['the own one', true, ['USERBASED_CAPACITY_MEDICAL'], ['VISIT_MEDICAL/USERRELATED']],
  ['nothing without the module', false, ['ENTITYBASED_CAPACITY'], []],
])('shows %s', (_name, hasModule, rights, expected) => {
  const user = {
    account: { _id: 'a1' },
    isModuleEnabled: () => hasModule,
    // Rights are listed without their prefix. The dashboard right that must be absent has no such
    // prefix and is in no list, so its condition holds in these cases.
    hasPermission: (id: string) => rights.includes(id.replace('UI_METRICS_', '')),
  }
  expect(shownMetrics(user).map(({ count }) => count)).toEqual(expected)
})

test('minutes are shown as hours of their month, wherever the server is', () => {
  // In UTC this is still 18:00 on 29 February, so formatting the raw moment there would give month
  // 02.
  const march = Date.parse('2024-03-01T00:00+06:00')
  const series = capacitySeries({ ratioStats: [{ date: march, total: 600, required: 240, count: 180 }] })
  expect(series.map(({ data }) => data)).toEqual([
    [['03 - 2024', 10]],
    [['03 - 2024', 4]],
    [['03 - 2024', 3]],
  ])
})
