/*
 * Serves companies and the tenant's chart: it answers company queries, counts companies by
 * province, builds the tree of units and companies, and stores, archives and restores companies.
 * Queries go through `records.query`, for which the `filters` here decide whether a company
 * matches a wanted list. Saving passes through `withHazardClass`, which the company import uses as
 * well, so both ways of storing a company derive the class alike. Deleting sets a flag that a
 * later unarchive call takes back.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import {
  childrenOf,
  companiesBelow,
  companiesOf,
  type CompanyContainer,
} from '../../records/companyGroups.ts'
import { provinces } from './placeLists.ts'
import { naceCodes } from './workLists.ts'
import type { Records } from '../../records/records.ts'
import { notFound } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'

export interface Company extends StoredRecord {
  name: string
  naceCode?: { _id?: string }
  address?: { provinceId?: string; countryId?: string; continentId?: string }
}

/**
 * Builds a filter for one address field. A company without an address yields undefined, which a
 * list of ids does not contain, so it does not match.
 */
const addressHas =
  (field: keyof NonNullable<Company['address']>) => (wanted: unknown, company: StoredRecord) =>
    (wanted as unknown[]).includes((company as Company).address?.[field])

/** It follows from what the company does. */
export function withHazardClass(company: Company): Company {
  // A known code overrides any class already on the company. Without a match the company comes
  // back unchanged, so a class that the client sent stays.
  const code = naceCodes.find(({ _id }) => _id === company.naceCode?._id)
  return code ? { ...company, warningClassification: code.warningClassification } : company
}

/**
 * An empty name is turned into undefined, so that a blank search box is not passed on as a text to
 * look for.
 */
const nameLike = (records: Records, name = ''): Company[] =>
  records.query<Company>('company', { nameLike: name || undefined })

/** How many of the companies are in each province, under the province's code on the map; null for those in none. */
function countByProvince(companies: Company[]) {
  const codes = new Map(provinces.map(({ _id, hcCode }) => [_id, hcCode]))
  const counts = new Map<string | null, number>()
  for (const { address } of companies) {
    // A missing address, a missing province and a province that is not in the list all end up
    // under null.
    const code = codes.get(address?.provinceId ?? '') ?? null
    counts.set(code, (counts.get(code) ?? 0) + 1)
  }
  // Given as pairs because a Map turns into an empty object in JSON. Two companies in a province
  // with code X and one without an address give [[X, 2], [null, 1]].
  return [...counts]
}

interface Node extends StoredRecord {
  childParties: Node[]
}

/** The tenant's chart: units and companies, each with what is below it. */
function chartOf(records: Records, name: unknown): Node {
  // Holds the parties not yet placed. It is built anew for each call, since `node` empties it
  // while it walks down.
  const parties = new Map(
    [...records.all('organizational-unit'), ...records.all('company')].map((party) => [party._id, party]),
  )
  const node = (party: StoredRecord): Node => {
    // A unit stands in one place, so that a loop ends.
    parties.delete(party._id)
    // References to parties that are already placed, or that the records do not give, are dropped.
    // If A lists B and B lists A, A is gone from the map when B looks for it, so B ends without
    // children.
    const children = childrenOf(party).flatMap(({ _id }) => parties.get(_id) ?? [])
    return { ...party, originType: party._class, childParties: children.map(node) }
  }
  // Units that are not marked `root` and that no placed unit refers to do not appear in the tree.
  const top = records.all('organizational-unit').filter(({ root }) => root)
  return { _id: 'root', name, childParties: top.map(node) }
}

export default defineArea({
  filters: {
    company: {
      orgUnitIds: (wanted, company, records) => companiesBelow(records, wanted as string[]).has(company._id),
      // One matching container is enough. An id for which no container is found matches nothing
      // instead of failing the query.
      companyContainerIds: (wanted, company, records) =>
        (wanted as string[]).some((id) => {
          const container = records.find<CompanyContainer>('company-container', id)
          return !!container && companiesOf(container, [company], records).has(company._id)
        }),
      ids: (wanted, company) => (wanted as unknown[]).includes(company._id),
      companyIds: (wanted, company) => (wanted as unknown[]).includes(company._id),
      provinceIds: addressHas('provinceId'),
      countryIds: addressHas('countryId'),
      continentIds: addressHas('continentId'),
    },
  },
  routes(app, { store }) {
    // Query parameters are text, so the short form is given for the exact word `true` and the full
    // records for anything else.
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
      return c.json(answer(companies, c.req.query('onlyNameAndId')))
    })
    app.post('/tulan/company/authorized/map-data', async (c) =>
      c.json(countByProvince(c.var.records.query<Company>('company', await c.req.json<EntityQuery>()))),
    )
    // Answers with one group of root units under a heading in the user's language. Without such
    // units the object is empty, so no heading stands above nothing.
    app.post('/tulan/company/authorized/org-units', (c) => {
      const units = c.var.records.all('organizational-unit').filter(({ root }) => root)
      const list = units.map(({ _id, _class, name }) => ({ _id, name, type: _class }))
      const kind = c.var.user.languageId.toLowerCase() === 'tr' ? 'Bölgeler' : 'Regions'
      return c.json(list.length ? { [kind]: list } : {})
    })
    app.get('/tulan/organizational-unit/cached/:tenant?', (c) => {
      const id = c.req.param('tenant') ?? c.var.user.ownerIds[0]!
      // A tenant that the user does not belong to is answered like one that does not exist, so the
      // two cannot be told apart.
      const tenant = c.var.user.ownerIds.includes(id) && store.get('managing-entity', id)
      if (!tenant) throw notFound()
      return c.json(chartOf(c.var.records, tenant.name))
    })
    app.on(['POST', 'PUT'], '/tulan/company', async (c) => {
      const company = withHazardClass(await c.req.json<Company>())
      // Both methods share this handler, and the method alone decides between creating and
      // updating; an `_id` in the body does not.
      const change = c.req.method === 'POST' ? 'create' : 'update'
      return c.json(c.var.records[change]('company', company))
    })
    // A company is never lost: its records would be too.
    app.delete('/tulan/company/:id', (c) => {
      const { records } = c.var
      const company = records.get<Company>('company', c.req.param('id'))
      // Has to come before the write: the next line goes straight to the store, so the right to
      // delete is demanded here.
      records.demandChange('company', company, 'delete')
      store.put('company', { ...company, archived: true })
      return c.json({ removed: true })
    })
    app.post('/tulan/company/:id/unarchive', (c) => {
      const company = c.var.records.get<Company>('company', c.req.param('id'))
      return c.json(c.var.records.update('company', { ...company, archived: false }))
    })
  },
})
