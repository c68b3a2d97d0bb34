import { areas } from '../areas.ts'
import type { Services } from '../context.ts'
import { seedAccounts } from './accounts.ts'
import { seedCompanies } from './companies.ts'
import { seedEmployees } from './employees.ts'
import { Samples, sitesOf } from './samples.ts'
import { seedTenants } from './tenants.ts'

interface Options {
  /** People of the largest company. */
  employees?: number
}

/** Fills in the sample data that the store does not have yet: first what all areas build on, then theirs. */
export async function seed(services: Services, options: Options = {}): Promise<void> {
  const { store } = services
  async function fillOnce(name: string, fill: () => unknown): Promise<void> {
    if (store.get('#seeds', name)) return
    await fill()
    store.put('#seeds', { _id: name })
    await store.saved()
  }

  await fillOnce('tenants', () => seedTenants(store))
  await fillOnce('accounts', () => seedAccounts(services))
  await fillOnce('companies', () => seedCompanies(services))
  await fillOnce('employees', () => seedEmployees(services, options.employees))
  for (const [name, { fill }] of areas.seeds())
    await fillOnce(`area ${name}`, async () => {
      const samples = new Samples(store, name)
      await fill({ ...services, samples, sites: sitesOf(store, name) })
      samples.save()
    })
  store.refresh()
}
