import { areas } from '../areas.ts'
import type { Parts, Reference } from '../context.ts'
import { seedAccounts } from './accounts.ts'
import { seedCompanies } from './companies.ts'
import { addCooperation, addPolicies } from './cooperation.ts'
import { seedEmployees } from './employees.ts'
import { addCatalogues, addChecklists, addEquipmentRecords, addProtectiveEquipment } from './equipment.ts'
import { addAudit, addMetrics, addSummaries } from './figures.ts'
import { addHealthRecords } from './health.ts'
import { addSafetyRecords } from './safety.ts'
import { Samples, sitesOf, type Site } from './samples.ts'
import { addSubcontractors } from './subcontractors.ts'
import { seedTenants } from './tenants.ts'
import { addTrainings, addTrainingSpecs } from './training.ts'

interface Options {
  /** People of the largest company. */
  employees?: number
}

type Seeds = Record<string, (parts: Parts, options: Options) => void | Promise<void>>

/** A year of records for every company. */
function seedRecords({ store }: Parts): void {
  const samples = new Samples(store)
  const sites = sitesOf(store)
  const [provider] = sites as [Site]
  const jobs = store.all('job')
  const trainings = addTrainingSpecs(samples, provider)
  const catalogue = {
    templates: addChecklists(samples, provider),
    protection: addProtectiveEquipment(samples, provider),
  }
  addCatalogues(samples, provider)
  addPolicies(samples, provider)
  addSubcontractors(samples, sites, store)
  for (const site of sites) {
    addSafetyRecords(samples, site)
    addEquipmentRecords(samples, site, catalogue)
    addHealthRecords(samples, site)
    addTrainings(samples, site, trainings)
    addCooperation(
      samples,
      site,
      jobs.filter(({ companyRef }) => (companyRef as Reference)._id === site.companyRef._id),
    )
    addMetrics(samples, site)
    addSummaries(samples, site)
    addAudit(samples, site)
  }
  samples.save()
}

const basis: Seeds = {
  tenants: ({ store }) => seedTenants(store),
  accounts: seedAccounts,
  companies: seedCompanies,
  employees: (parts, { employees }) => seedEmployees(parts, employees),
  records: seedRecords,
}

/** Fills in the sample data that the store does not have yet. */
export async function seed(parts: Parts, options: Options = {}): Promise<void> {
  const seeds = Object.assign({}, basis, ...areas.all.map((area) => area.seeds)) as Seeds
  for (const [name, plant] of Object.entries(seeds)) {
    if (parts.store.get('#seeds', name)) continue
    await plant(parts, options)
    parts.store.put('#seeds', { _id: name })
  }
  await parts.store.saved()
  parts.store.refresh()
}
