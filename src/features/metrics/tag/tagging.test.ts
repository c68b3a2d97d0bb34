/*
 * Checks how typed text becomes tag choices, how tags are stored and which of them a record is
 * offered. The choosing tests are pure calls, while those for storing and for the tenant look at
 * requests to, or answers from, the test server.
 */
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { choicesFor, referencesTo, storeTag, tagsFor, tenantOf } from './tagging'
import { tagClass } from './tag'

/**
 * This name contains the other one, so typing the short name finds both tags and the order shows
 * which counts as the exact match.
 */
const long = { _id: 'a', name: 'Gece işi planı' }
const short = { _id: 'b', name: 'Gece işi' }
const server = testServer(() => ({ body: { _id: 'c1', ownerId: 'of company' } }))

// Case and outer spaces don't matter, but "isi" for "işi" is a different name in Turkish, so it is
// added as a new choice after the tags that the looser search still finds.
test.each([
  ['nothing', '', [], [long, short]],
  ['a name in other case', 'GECE İŞİ ', [], [short, long]],
  ['another word, in Turkish', 'Gece isi', [], [long, short, { name: 'Gece isi' }]],
  ['a new name', ' Gece ', [], [long, short, { name: 'Gece' }]],
  ['the name of a chosen tag', 'gece işi', [short], [long]],
])('typing %s', (_, text, chosen, choices) => {
  expect(choicesFor(text, [long, short], chosen)).toEqual(choices)
})

test('25 tags are offered at most, and the one of the typed name is among them', () => {
  // The exact match stands last of 41 tags here. It survives the cut to 25 only because the
  // sorting comes before the slice.
  const many = Array.from({ length: 40 }, (_, index) => ({ _id: `${index}`, name: `Gece işi ${index}` }))
  const choices = choicesFor('Gece işi', [...many, short], [])
  expect([choices.length, choices[0]]).toEqual([25, short])
})

test('a record holds references, each name once', () => {
  expect(referencesTo([short, { ...short, _id: 'twin' }])).toEqual([{ ...short, type: tagClass }])
})

// The first name matches in upper case, so the known tag keeps Incident and gains Risk. The second
// has no namesake and becomes a new tag for Risk alone.
test.each([
  ['gece işi', 'PUT', { _id: 'b', restrictToClasses: ['Incident', 'Risk'] }],
  ['Gece isi', 'POST', { name: 'Gece isi', ownerId: 't1', restrictToClasses: ['Risk'] }],
])('"%s" beside a tag of another record type is a %s', async (name, method, body) => {
  await storeTag(name, 't1', { type: 'Risk' }, [{ ...short, restrictToClasses: ['Incident'] }])
  expect(server.seen.at(-1)).toMatchObject({ method, path: 'tulan/tag', body })
})

test.each([
  [{ ownerId: 'own', companyRef: { _id: 'c1' } }, 'own'],
  [{ companyRefs: [{ _id: 'c1' }] }, 'of company'],
  [{}, undefined],
])('the tenant of %j', async (record, tenant) => {
  expect(await tenantOf(record)).toBe(tenant)
})

// The two names differ only in case but belong to different tenants. Without a known tenant the
// filter compares with undefined, which neither tag's owner equals, so nothing is offered.
test.each([
  ['one tenant', ['own'], {}, 'ab'],
  ['several', ['own', 'other'], { ownerId: 'own' }, 'a'],
  ['several, for a record whose tenant is not known yet', ['own', 'other'], {}, ''],
])('the tags offered to a user of %s', async (_, tenants, record, offered) => {
  page.user = new SessionUser({ _id: 'u1', account: { _id: 'a1' } })
  page.user.setManagingEntities(
    tenants.map((_id) => ({ _id, name: _id })),
    {},
  )
  const tags = [
    { _id: 'a', name: 'Later', ownerId: 'own' },
    { _id: 'b', name: 'later', ownerId: 'other' },
  ]
  expect((await tagsFor(record, tags)).map(({ _id }) => _id).join('')).toBe(offered)
})
