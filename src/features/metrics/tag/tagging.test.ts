import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { choicesFor, referencesTo, storeTag, tenantOf } from './tagging'
import { tagClass } from './tag'

const long = { _id: 'a', name: 'Gece işi planı' }
const short = { _id: 'b', name: 'Gece işi' }
const server = testServer(() => ({ body: { _id: 'c1', ownerId: 'of company' } }))

test.each([
  ['nothing', '', [], [long, short]],
  ['a name in other case and accents', 'GECE ISI ', [], [short, long]],
  ['a new name', ' Gece ', [], [long, short, { name: 'Gece' }]],
  ['the name of a chosen tag', 'gece işi', [short], [long]],
])('typing %s', (_, text, chosen, choices) => {
  expect(choicesFor(text, [long, short], chosen)).toEqual(choices)
})

test('25 tags are offered at most, and the one of the typed name is among them', () => {
  const many = Array.from({ length: 40 }, (_, index) => ({ _id: `${index}`, name: `Gece işi ${index}` }))
  const choices = choicesFor('Gece işi', [...many, short], [])
  expect([choices.length, choices[0]]).toEqual([25, short])
})

test('a record holds references, each name once', () => {
  expect(referencesTo([short, { ...short, _id: 'twin' }])).toEqual([{ ...short, type: tagClass }])
})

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
