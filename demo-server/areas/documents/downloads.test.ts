// @vitest-environment node
import { beforeAll, expect, test } from 'vitest'
import { companyRef, sampleCompanies } from '../../seed/companies.ts'
import type { StoredRecord } from '../../records/store.ts'
import { useServer, type Client } from '../../testing/testServer.ts'

/**
 * The tests below share this one server, so records that one of them stores are still there for
 * the next.
 */
const server = useServer()
/**
 * The names follow the order of `sampleCompanies`, so its first two entries must stay the ones
 * meant here.
 */
const [metal, food] = sampleCompanies.map(companyRef)
let safety: Client
beforeAll(async () => {
  safety = await server.signIn('safety')
})

test('a list is exported as far as the user may see it', async () => {
  const of = (company: object | undefined) => ({ entityQuery: { companyIds: [company] }, notPaged: true })
  const none = { entityQuery: { ids: ['none'] } }
  const hasAny = 'tulan/zone/has-any-queried-items-to-download'
  expect((await safety.post(hasAny, of(metal))).data).toEqual({ value: true })
  expect((await safety.post(hasAny, none)).data).toEqual({ value: false })
  const sheet = await safety.post('tulan/zone/excel-report', of(food))
  expect(sheet.headers.get('Content-Type')).toContain('spreadsheetml')
  // A workbook is a zip archive, and those begin with the letters PK.
  expect(sheet.data).toMatch(/^PK/)
  const selfService = await server.signIn('employee')
  expect((await selfService.post('tulan/risk/excel-report', {})).status).toBe(403)
  expect((await safety.post('tulan/unicorn/excel-report', {})).status).toBe(404)
})

test('a list that is too long for a sheet comes in parts', async () => {
  const { store } = server.get()
  // A seeded zone of the metal company is the template for the copies. `Object()` lets a zone
  // without a company compare as undefined instead of throwing.
  const [zone] = store
    .all<StoredRecord>('zone')
    .filter(({ companyRef }) => Object(companyRef)._id === metal!._id)
  const day = 86_400_000
  // One more than the limit of 1000, each a day after the one before, so that no two share a
  // moment.
  const many = Array.from({ length: 1001 }, (_, index) => ({
    ...zone,
    _id: `many${index}`,
    creationDate: (index + 1) * day,
  }))
  store.putAll('zone', many)
  const ids = many.map(({ _id }) => _id)
  const check = (wanted: string[]) =>
    safety.post('tulan/zone/excel-report/check-size', { entityQuery: { ids: wanted } })
  // Without the first there are exactly 1000, which still fit.
  expect((await check(ids.slice(1))).data).toMatchObject({ withinLimit: true })
  // Days 1 to 1000 fill the first part. Day 1001 opens a second one, which starts and ends at the
  // same moment.
  expect((await check(ids)).data).toMatchObject({
    withinLimit: false,
    limit: 1000,
    totalCount: 1001,
    dateRangeChunks: [
      { from: day, to: 1000 * day, count: 1000 },
      { from: 1001 * day, to: 1001 * day, count: 1 },
    ],
  })
})
