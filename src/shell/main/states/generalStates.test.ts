/*
 * Calls the `companyQuery` resolve of single states directly, without a router, and checks which
 * companies the address parameters select.
 */
import { expect, test } from 'vitest'
import { generalStates } from './generalStates'

// An explicit query wins over the region, `regionCode` counts only together with
// `retrieveCompanyQuery`, and broken JSON gives an empty query.
test.each([
  ['unit-home', { retrieveCompanyQuery: 'true', regionCode: '42' }, { orgUnitIds: ['42'] }],
  [
    'unit-home',
    { retrieveCompanyQuery: 'true', regionCode: '42', companyQuery: '{"ids":["a"]}' },
    { ids: ['a'] },
  ],
  ['unit-home', { regionCode: '42' }, {}],
  ['list', { companyQuery: '{"ids":["a"]}' }, { ids: ['a'] }],
  ['list', { companyQuery: '{"ids":' }, {}],
])('%s with %o is about the companies of %o', (name, params, query) => {
  const state = generalStates.find((state) => state.name === name)!
  expect(state.resolve!.companyQuery!({ params } as never)).toEqual(query)
})
