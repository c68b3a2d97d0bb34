import { expect, test } from 'vitest'
import type { EntityQuery } from '@/core/records/types'
import { buildListQuery, type QueryParts } from './listQuery'

const filters = (...queries: EntityQuery[]) => queries.map((query) => ({ chart: '', name: '', query }))
const none = { zoneIds: [], companyIds: [] }

const cases: [about: string, parts: Partial<QueryParts>, expected: object][] = [
  ['nothing chosen', {}, none],
  [
    "a company's own list has no records of others",
    { companyId: 'A', filters: filters({ companyIds: ['B'] }) },
    { ...none, companyIds: ['A'] },
  ],
  [
    'companies of the root query give way',
    {
      rootQuery: { companyIds: ['A'], type: 1 },
      filters: filters({ companyIds: ['B'] }, { companyIds: ['C'] }),
    },
    { ...none, type: 1, companyIds: ['B', 'C'] },
  ],
  [
    'another creator takes the place of the first, and brings nothing else',
    { rootQuery: { createdByActorIds: ['v'] }, filters: filters({ createdByActorIds: ['u'], x: 1 }) },
    { ...none, createdByActorIds: ['u'] },
  ],
  [
    'hierarchy groups come together, the last chosen first',
    {
      rootQuery: { hierarchyGroupIds: ['c'] },
      filters: filters({ hierarchyGroupIds: ['a'] }, { hierarchyGroupIds: ['b'], x: 1 }),
    },
    { ...none, hierarchyGroupIds: ['b', 'a', 'c'], x: 1 },
  ],
  [
    'later filters replace the fields of earlier ones',
    { rootQuery: { a: 1, b: 1 }, filters: filters({ b: 2, c: 2 }, { c: 3 }) },
    { ...none, a: 1, b: 2, c: 3 },
  ],
  ['an empty company query', { companyQuery: {} }, none],
  [
    'a company query stands beside the rest',
    { companyQuery: { ownerIds: ['t'] }, rootQuery: { companyIds: ['A'] } },
    { companyQuery: { ownerIds: ['t'] }, entityQuery: { zoneIds: [], companyIds: ['A'] } },
  ],
  [
    'a company query and chosen companies',
    { companyQuery: { ownerIds: ['t'] }, filters: filters({ companyIds: ['B'] }, { companyIds: ['C'] }) },
    { companyQuery: { ownerIds: ['t'] }, entityQuery: { zoneIds: [], companyIds: ['B', 'C'] } },
  ],
]

test.each(cases)('%s', (_, parts, expected) => {
  expect(buildListQuery({ filters: [], ...parts })).toEqual(expected)
})
