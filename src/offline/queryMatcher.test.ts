/*
 * Holds one record against many queries and states for each whether it matches. The third column
 * names the rule that the row stands for. Together the rows fix the order in which a name is
 * tried: skipped names, `ids`, dotted paths, reference fields and at last the field itself.
 */
import { expect, test } from 'vitest'
import { matchesQuery, type EntityQuery } from './queryMatcher'

/**
 * Carries references in several shapes: an object, a list of objects and a bare id. `specRef` and
 * `specIds` disagree on purpose, to show which of them counts.
 */
const record = {
  _id: 'b',
  state: 'OPEN',
  priority: '5',
  tags: ['steel', { _id: 't2' }],
  nothing: null,
  companyRef: { _id: 'c1', name: 'A' },
  assigneeRefs: [{ _id: 'u1' }, { _id: 'u2' }],
  zone: 'z1',
  specRef: { _id: 's1' },
  specIds: ['s9'],
}

/**
 * Two rows are easily misread. `pageSize` fails because the record has no such field, and paging
 * words are not skipped at this level. `specIds` yields the base `spec`, finds `specRef` with `s1`
 * and so never looks at the record's own `specIds`.
 */
const cases: [query: EntityQuery | null | undefined, matches: boolean, why: string][] = [
  [undefined, true, 'no query'],
  [{}, true, 'an empty query'],
  [
    { companyIds: ['x'], companyId: 'x', sort: { field: 'name' }, excludedTaskStates: ['Done'] },
    true,
    'fields that choose nothing here',
  ],
  [{ state: null, zoneId: undefined }, true, 'fields without a value'],
  [{ ids: ['a', 'b'] }, true, 'one of several ids'],
  [{ ids: ['a', 'c'] }, false, 'none of several ids'],
  [{ ids: 'b' }, true, 'a single id'],
  [{ state: 'OPEN' }, true, 'a plain value'],
  [{ state: ['NEW', 'OPEN'] }, true, 'one of several plain values'],
  [{ state: 'OPEN', priority: 6 }, false, 'one field that fails'],
  [{ priority: 5 }, true, 'a number against its text'],
  [{ nothing: 'null' }, false, 'a text that reads like an absent value'],
  [{ pageSize: -1 }, false, 'an option that records do not carry'],
  [{ tags: ['t2'] }, true, 'a list against ids in a list'],
  [{ tags: { _id: 't2' } }, true, 'a reference against a list'],
  [{ companyRef: { _id: 'x' } }, true, 'the company, which is skipped'],
  [{ specRef: { _id: 's1' } }, true, 'a reference against a reference'],
  [{ specRef: { name: 'x' } }, true, 'an object without an id'],
  [{ 'companyRef.name': 'A' }, true, 'a path'],
  [{ 'locationRef.name': 'A' }, false, 'a path that ends early'],
  [{ assigneeIds: ['u2'] }, true, 'ids against references'],
  [{ assigneeRefIds: 'u1' }, true, 'an id against references'],
  [{ assigneeIds: ['u3'] }, false, 'ids that no reference has'],
  [{ zoneId: 'z1' }, true, 'an id against a bare id'],
  [{ zoneIds: ['z2'] }, false, 'ids against another bare id'],
  [{ specIds: ['s9'] }, false, 'a reference field, which counts before the field of the same name'],
  [{ locationId: 'l1' }, false, 'a reference that the record lacks'],
]

test.each(cases)('%j: %s (%s)', (query, matches) => {
  expect(matchesQuery(record, query)).toBe(matches)
})
