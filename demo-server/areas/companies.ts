/*
 * Answers company queries, as full records, as short ones or as counts for a map, along with the
 * jobs of a user and a small organisation tree. The filters registered here add criteria for
 * companies and jobs to the record queries, and the routes read companies and jobs through the
 * request's records.
 */
import type { EntityQuery } from '../../src/offline/queryMatcher.ts'
import { registerArea } from '../areas.ts'
import type { Reference } from '../context.ts'
import { provinces } from '../references/places.ts'
import type { Records } from '../records.ts'
import { notFound } from '../refusal.ts'
import type { StoredRecord } from '../store.ts'

interface Company extends StoredRecord {
  name: string
  address?: { provinceId?: string; countryId?: string; continentId?: string }
}

/**
 * Builds a filter for one address field. A company without an address yields undefined, which a
 * list parsed from JSON can't contain, so it never matches.
 */
const addressHas =
  (field: keyof NonNullable<Company['address']>) => (wanted: unknown, company: StoredRecord) =>
    (wanted as unknown[]).includes((company as Company).address?.[field])

/**
 * An empty name becomes undefined, so that no name criterion is set.
 */
const nameLike = (records: Records, name = ''): Company[] =>
  records.query<Company>('company', { nameLike: name || undefined })

/** How many of the companies are in each province, under the province's code on the map. */
function countByProvince(companies: Company[]) {
  const codes = new Map(provinces.map(({ _id, hcCode }) => [_id, hcCode]))
  const counts = new Map<string, number>()
  for (const { address } of companies) {
    const code = codes.get(address?.provinceId ?? '')
    // Companies without a known province code are skipped, so the counts may add up to less than
    // the number of companies. Three companies, two of them in one province, give two pairs with
    // the counts 2 and 1.
    if (code) counts.set(code, (counts.get(code) ?? 0) + 1)
  }
  return [...counts]
}

registerArea({
  filters: {
    company: {
      ids: (wanted, company) => (wanted as unknown[]).includes(company._id),
      companyIds: (wanted, company) => (wanted as unknown[]).includes(company._id),
      provinceIds: addressHas('provinceId'),
      countryIds: addressHas('countryId'),
      continentIds: addressHas('continentId'),
    },
    job: {
      jobOwningEntityIds: (wanted, job) =>
        (wanted as unknown[]).includes((job.jobOwningEntity as Reference | undefined)?._id),
    },
  },
  routes(app, { store }) {
    // Query parameters are strings, hence the comparison with 'true'; any other value gives the
    // full records.
    const answer = (companies: Company[], onlyNameAndId?: string) =>
      onlyNameAndId === 'true'
        ? companies.map(({ _id, _class, name, ownerId }) => ({ _id, _class, name, ownerId }))
        : companies

    app.get('/tulan/company/authorized', (c) => {
      const { nameLikeness, onlyNameAndId } = c.req.query()
      return c.json(answer(nameLike(c.var.records, nameLikeness), onlyNameAndId))
    })
    app.post('/tulan/company/authorized', async (c) => {
      const companies = c.var.records.query<Company>('company', await c.req.json<EntityQuery>())
      // The criteria come from the body, but the short form is still chosen in the URL.
      return c.json(answer(companies, c.req.query('onlyNameAndId')))
    })
    app.post('/tulan/company/authorized/map-data', async (c) =>
      c.json(countByProvince(c.var.records.query<Company>('company', await c.req.json<EntityQuery>()))),
    )
    app.post('/tulan/company/authorized/org-units', (c) => c.json({}))
    app.post('/tulan/company-container/query', (c) => c.json({ list: [] }))
    app.get('/tulan/organizational-unit/cached', (c) => {
      const tenant = store.get('managing-entity', c.var.user.ownerIds[0]!)
      if (!tenant) throw notFound()
      return c.json({ _id: 'root', name: tenant.name, childParties: [] })
    })
    app.get('/tulan/job/of-user/:id', (c) => {
      const id = c.req.param('id')
      const jobs = c.var.records.all('job').filter((job) => {
        const assignments = (job.jobAssignments ?? []) as { userRef?: Reference }[]
        // One matching assignment is enough; a job without assignments is left out.
        return assignments.some(({ userRef }) => userRef?._id === id)
      })
      return c.json(jobs)
    })
  },
})
