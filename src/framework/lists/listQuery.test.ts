/*
 * Checks how buildListQuery folds a root query, the filters in their order and a company query
 * into one query. Each case names the rule it holds, gives only the parts that matter and lists
 * the complete result.
 */
import { expect, test } from 'vitest'
import type { EntityQuery } from '@/core/records/types'
import { buildListQuery, type QueryParts } from './listQuery'

/**
 * The texts stay blank because only the query of a filter counts here.
 */
const filters = (...queries: EntityQuery[]) => queries.map((query) => ({ chart: '', name: '', query }))
/**
 * Without a company query both lists are present even when empty; spread first, so that a case can
 * replace either.
 */
const none = { zoneIds: [], companyIds: [] }

/**
 * Filters are applied one by one. Groups start as [c], become [a, c] and then [b, a, c]. For
 * ranges the later From and the earlier To win: dateFrom is max(10, 1) = 10, dateTo is min(60, 30)
 * = 30. A creator that replaces another returns early, which is why `completed` is lost there.
 */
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
      rootQuery: { companyIds: ['A'], completed: true },
      filters: filters({ companyIds: ['B'] }, { companyIds: ['C'] }),
    },
    { ...none, completed: true, companyIds: ['B', 'C'] },
  ],
  [
    'another creator takes the place of the first, and brings nothing else',
    {
      rootQuery: { createdByActorIds: ['v'] },
      filters: filters({ createdByActorIds: ['u'], completed: true }),
    },
    { ...none, createdByActorIds: ['u'] },
  ],
  [
    'hierarchy groups come together, the last chosen first',
    {
      rootQuery: { hierarchyGroupIds: ['c'] },
      filters: filters({ hierarchyGroupIds: ['a'] }, { hierarchyGroupIds: ['b'], completed: true }),
    },
    { ...none, hierarchyGroupIds: ['b', 'a', 'c'], completed: true },
  ],
  [
    'later filters replace the fields of earlier ones',
    {
      rootQuery: { pageSize: 1, currentPage: 1 },
      filters: filters({ currentPage: 2, creationDateFrom: 2 }, { creationDateFrom: 3 }),
    },
    { ...none, pageSize: 1, currentPage: 2, creationDateFrom: 3 },
  ],
  [
    'of two ranges counts what both have in common',
    {
      filters: filters(
        { creationDateFrom: 15, dateFrom: 1, dateTo: 30 },
        { creationDateFrom: 1, creationDateTo: 31, dateFrom: 10, dateTo: 60 },
      ),
    },
    { ...none, creationDateFrom: 15, creationDateTo: 31, dateFrom: 10, dateTo: 30 },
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
  // Cases may omit `filters`, which buildListQuery requires.
  expect(buildListQuery({ filters: [], ...parts })).toEqual(expected)
})
