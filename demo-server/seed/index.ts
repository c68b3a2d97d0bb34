import { areas } from '../areas.ts'
import type { Parts } from '../context.ts'
import { seedAccounts } from './accounts.ts'
import { seedCompanies } from './companies.ts'
import { seedEmployees } from './employees.ts'
import { seedTenants } from './tenants.ts'

type Seeds = Record<string, (parts: Parts) => void | Promise<void>>

const basis: Seeds = {
  tenants: ({ store }) => seedTenants(store),
  accounts: seedAccounts,
  companies: seedCompanies,
  employees: seedEmployees,
}

/** Fills in the sample data that the store does not have yet. */
export async function seed(parts: Parts): Promise<void> {
  const seeds = Object.assign({}, basis, ...areas.all.map((area) => area.seeds)) as Seeds
  for (const [name, plant] of Object.entries(seeds)) {
    if (parts.store.get('#seeds', name)) continue
    await plant(parts)
    parts.store.put('#seeds', { _id: name })
  }
  await parts.store.saved()
}
