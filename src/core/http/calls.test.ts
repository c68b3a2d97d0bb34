/*
 * Checks how a call is sorted by its method and path, and how its address and keys are written.
 * The tables pair near-identical paths, so that a pattern which matches too much or too little
 * shows up at once. Some results rest on the path lists of the call catalog, so a change there can
 * fail a row here.
 */
import { describe, expect, it } from 'vitest'
import {
  addressPath,
  cacheKey,
  isAboutHealth,
  isCacheable,
  isQueueable,
  isRecordWrite,
  requestKey,
} from './calls'
import type { RestCall } from './types'

/**
 * 24 letters and digits, the exact length at which a path counts as that of a single record;
 * `${id}x` has 25 and is refused.
 */
const id = '65a1b2c3d4e5f60718293a4b'
/**
 * The first element becomes the root and the others the segments, so a path that ends in "/" gets
 * an empty last segment.
 */
const call = (method: RestCall['method'], path: string, more: Partial<RestCall> = {}): RestCall => {
  const [root = '', ...segments] = path.split('/')
  return { method, root, segments, ...more }
}

describe('which answers may be kept', () => {
  // A POST is judged by its last element alone, so `incident/query` passes and
  // `incident/query/report` doesn't. A GET needs a known ending, the reference path or a single
  // record directly below its type; `near2` fails because a type may hold no digit.
  it.each([
    ['POST', 'tulan/incident/query', true],
    ['POST', 'tulan/company/authorized', true],
    ['POST', 'tulan/incident/query/report', false],
    ['POST', 'tulan/incident', false],
    ['GET', 'tulan/reference/provinces', true],
    ['GET', `tulan/near-miss/${id}`, true],
    ['GET', `tulan/near-miss/${id}x`, false],
    ['GET', `tulan/near2/${id}`, false],
    ['GET', `admin/managingEntity/${id}`, false],
    ['GET', 'tulan/organizational-unit/cached', true],
    ['GET', `tulan/organizational-unit/cached/${id}`, false],
    ['GET', `tulan/simple-task/${id}/complete`, false],
    ['GET', `tulan/job/action/approve-assignment/${id}`, false],
    ['GET', `tulan/meeting/send-meeting-call/${id}`, false],
    ['PUT', 'tulan/incident/query', false],
    ['DELETE', `tulan/incident/${id}`, false],
  ] as const)('%s %s: %s', (method, path, expected) => {
    expect(isCacheable(call(method, path))).toBe(expected)
    // `cacheable: false` wins over whatever the path says.
    expect(isCacheable(call(method, path, { cacheable: false }))).toBe(false)
  })
})

// Only the part below `tulan/` counts, so "reports" in a server name is no hint, and
// `rest/account` without that part is no record write. Patterns have to match the whole path:
// `zone/query-and-merge` stays a write although it begins like a query.
it.each([
  ['PUT', 'https://reports.example/rest/tulan/zone', true],
  ['POST', 'https://server/rest/tulan/form/report', false],
  ['POST', 'https://server/rest/tulan/zone/query/with-companyquery', false],
  ['POST', 'https://server/rest/tulan/zone/query-and-merge', true],
  ['POST', 'https://server/rest/tulan/zone/query/merge', true],
  ['POST', 'https://server/rest/tulan/incident/excel-report/check-size', false],
  ['POST', 'https://server/rest/tulan/incident/list-pdf/OSHA300', false],
  ['POST', 'https://server/rest/tulan/incident/has-any-queried-items-to-download', false],
  ['POST', 'https://server/rest/tulan/pharma/periodic-report', true],
  ['POST', 'https://server/rest/tulan/report-spec', true],
  ['POST', 'https://server/rest/tulan/report-spec/query', false],
  ['POST', 'https://server/rest/tulan/name-like/with-implementor-info', false],
  ['POST', 'https://server/rest/account', false],
] as const)('%s %s changes records: %s', (method, address, expected) => {
  expect(isRecordWrite(method, address)).toBe(expected)
})

// Being a write isn't enough here: calls whose answer is needed at once and anything below
// `tokened-content` are refused too. No body is passed, so the password check sees the address
// alone.
it.each([
  ['POST', 'zone', true],
  ['POST', 'custom-employee-group/update-relationships', true],
  ['POST', `user/${id}/remove-job-assignments-for-roles`, true],
  ['POST', 'custom-employee-group/relationships', false],
  ['POST', 'employee/show-required', false],
  ['POST', 'sustainability/sustainability-standard-owners', false],
  ['POST', 'form-templates', false],
  ['PUT', 'zone/revision', false],
  ['POST', 'zone/import/bulk', false],
  ['POST', `company/${id}/employees`, false],
  ['POST', 'tokened-content/abc/quiz', false],
] as const)('%s %s may wait on the device: %s', (method, path, expected) => {
  expect(isQueueable(method, `tulan/${path}`)).toBe(expected)
})

// Whatever neither list names counts as health data, so a new path is protected until somebody
// lists it. The text after "?" is cut off first: "zone" in `?ids=zone` doesn't make that call
// harmless.
it.each([
  ['employee', true],
  ['employee/employee-chronic/query/report', true],
  ['company-vehicle/pandemy/query', true],
  [`company/${id}/employees`, true],
  [`entity/any-entity/EXAMINATION/${id}`, true],
  [`tokened-content/abc/vaccination/${id}`, true],
  ['something-new/query?ids=zone', true],
  ['company/authorized', false],
  [`zone/${id}`, false],
  ['reference/countries', false],
])('%s is about health: %s', (path, expected) => {
  expect(isAboutHealth(`https://server/rest/tulan/${path}`)).toBe(expected)
})

describe('the cache key', () => {
  const query = (data: unknown, more?: Partial<RestCall>) =>
    cacheKey(call('POST', 'tulan/incident/query', { data, ...more }))

  it('is the same for the same ids in another order', () => {
    expect(query({ ids: ['b', 'a'] })).toBe(query({ ids: ['a', 'b'] }))
  })
  // Only lists directly in the body are sorted, and by their text. Records all read "[object
  // Object]", so they compare as equal and keep their order, which leaves two sort orders with two
  // keys. Key order isn't evened out either; that costs a second request at most, never a wrong
  // answer.
  it.each([
    ['another key order', query({ a: 1, b: 2 }), query({ b: 2, a: 1 })],
    [
      'another order of records',
      query({ sort: [{ f: 1 }, { f: 2 }] }),
      query({ sort: [{ f: 2 }, { f: 1 }] }),
    ],
    ['other parameters', query({}), query({}, { params: { page: 1 } })],
    ['another kind of answer', query({}), query({}, { responseType: 'arraybuffer' })],
  ])('differs for %s', (_what, one, other) => expect(one).not.toBe(other))
})

describe('the address', () => {
  it('encodes every segment and writes a missing one as "."', () => {
    // The slash, "?" and "#" have to be encoded, or the value would split the path or end it.
    // Undefined and empty both become ".", which keeps later segments in their places.
    const segments = ['a/b?c#d', undefined, '', 'ö %']
    expect(addressPath({ method: 'GET', root: 'tulan', segments })).toBe(
      '/tulan/a%2Fb%3Fc%23d/././%C3%B6%20%25',
    )
  })
  it('refuses a segment that leads out of the path', () => {
    expect(() => addressPath(call('DELETE', 'tulan/company/..'))).toThrow(URIError)
  })
  // Unlike the sent address, the key keeps the space in "a b" unencoded. Of the parameters only
  // `byPassApproval` shows in it, by name and without its value.
  it('is matched against the patterns in plain form', () => {
    const remove = call('DELETE', 'tulan/non-conformity/a b', { params: { byPassApproval: true } })
    expect(requestKey(remove)).toBe('DELETE:/tulan/non-conformity/a b?byPassApproval')
    expect(requestKey(call('GET', 'tulan/company/'))).toBe('GET:/tulan/company/.')
  })
})
