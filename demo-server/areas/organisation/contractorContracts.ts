/*
 * Handles contracts in which the tenant's companies work for another tenant. Its routes let a user
 * choose that other tenant, its companies and departments, and try out a sheet of such contracts.
 * Since those records belong to someone else, they are read from the store directly and cut down
 * by `named` before they are sent. The sheet's cell readers build on each other, from tenant to
 * company to department. The seed creates a client tenant first and then contracts that refer to
 * it.
 */
import { createTenant, type Tenant } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { answerTrial, type CellReaders, Fault } from '../general/imports.ts'

const path = 'contractor-contract'
const clientName = 'Akçabük Petrokimya A.Ş.'
const clientId = namedRecordId('tenant petrochemicals')
/**
 * Companies of the client with their departments. The contracts seeded below find them by these
 * exact names.
 */
const clientCompanies = {
  'Akçabük Aliağa Rafinerisi': ['Proses', 'Tank Sahası', 'Bakım Planlama'],
  'Akçabük Yarımca Terminali': ['Dolum', 'İskele'],
}

/** A tenant for which the provider's companies work, without accounts of its own. */
function addClient(store: Store): void {
  createTenant(store, { _id: clientId, name: clientName, creationDate: at(1200) })
  const model = 'com.halvestor.tulan.model.company'
  const common = { ownerId: clientId, creationDate: at(1100), archived: false }
  for (const [index, [name, departments]] of Object.entries(clientCompanies).entries()) {
    // The ids are derived from the names, so they stay the same as long as the names do. The index
    // makes the numbers differ; 22 digits are written and the padding adds one zero to reach 23.
    const company = store.put<StoredRecord>('company', {
      ...common,
      _id: namedRecordId(`company ${name}`),
      _class: `${model}.HseCompany`,
      name,
      sgkNo: `2192001010${index + 1}27453035061`.padEnd(23, '0'),
    })
    for (const department of departments)
      store.put('department', {
        ...common,
        _id: namedRecordId(`department ${name} ${department}`),
        _class: `${model}.Department`,
        name: department,
        companyRef: { type: 'COMPANY', _id: company._id, name },
      })
  }
}

/** Of other tenants no more is told than a contract has to name. */
const named = ({ _id, _class, name, ownerId, sgkNo }: StoredRecord) => ({ _id, _class, name, ownerId, sgkNo })

/**
 * Passive tenants are left out, so they can be neither chosen nor named in a sheet.
 */
const tenants = (store: Store) => store.all<Tenant>('managing-entity').filter(({ passive }) => !passive)
const same = (name: unknown, text: string) =>
  String(name).toLocaleLowerCase('tr') === text.toLocaleLowerCase('tr')
const missing = (text: string) =>
  new Fault([`“${text}” adında bir kayıt yok.`, `There is no record named “${text}”.`])

/**
 * Takes the first record of that name, so callers narrow the list beforehand where a name may
 * occur more than once.
 */
function findNamed(all: StoredRecord[], text: string): StoredRecord {
  const found = all.find(({ name }) => same(name, text))
  if (!found) throw missing(text)
  return found
}

/**
 * Each reference reader uses what the one before it put into the row, so the columns must be read
 * in the order tenant, company, department.
 */
const readersFor = (store: Store): CellReaders => ({
  contractingEntityRef(text) {
    const { _id, name } = findNamed(tenants(store), text)
    return { _id, name, type: 'MANAGING_ENTITY' }
  },
  contractingCompanyRef(text, { contractingEntityRef }) {
    // What is wrong already is told once.
    const owner = (contractingEntityRef as Reference | undefined)?._id
    if (!owner) return undefined
    // Searches only the companies of the tenant named in the row; another tenant's company of that
    // name is not found.
    return named(
      findNamed(
        store.all('company').filter(({ ownerId }) => ownerId === owner),
        text,
      ),
    )
  },
  contractingDepartmentRef(text, { contractingCompanyRef }) {
    const company = (contractingCompanyRef as Reference | undefined)?._id
    // As with the company, a missing parent gives no second fault.
    if (!company) return undefined
    const isThere = ({ companyRef }: StoredRecord) => (companyRef as Reference)._id === company
    return refTo('department', findNamed(store.all('department').filter(isThere), text))
  },
  numberOfEmployees(text) {
    // Digits only, four at most: “0012” gives 12, while “-1”, “12.5” and “10000” are refused.
    if (/^\d{1,4}$/.test(text)) return Number(text)
    throw new Fault([
      `“${text}” 0 ile 9999 arasında bir sayı değil.`,
      `“${text}” is no number from 0 to 9999.`,
    ])
  },
})

export default defineArea({
  routes(app, { store }) {
    // An object from id to name, not a list.
    app.get(`/tulan/${path}/query-active-managing-entity-names`, (c) =>
      c.json(Object.fromEntries(tenants(store).map(({ _id, name }) => [_id, name]))),
    )
    app.get(`/tulan/${path}/query-companies-for-other-entity/:id`, (c) =>
      c.json(
        store
          .all('company')
          .filter(({ ownerId }) => ownerId === c.req.param('id'))
          .map(named),
      ),
    )
    // The department that a contract names belongs to the other tenant too.
    app.post('/tulan/department/query', async (c, next) => {
      const { companyIds = [] } = await c.req.json<{ companyIds?: string[] }>()
      const companies = companyIds.map((id) => store.get('company', id))
      // Goes on to the next handler when no company is asked for, when one is unknown or when one
      // is the user's own. The answer below is therefore given only if every company belongs to
      // another tenant.
      if (!companies.length || companies.some((company) => !company || c.var.records.owns(company)))
        return next()
      // Stands in for ownership, which these companies fail by definition: the right to list
      // contracts opens the departments.
      c.var.records.demand('CONTRACTOR_CONTRACT_LIST')
      const isWanted = ({ companyRef }: StoredRecord) => companyIds.includes((companyRef as Reference)._id)
      return c.json({ list: store.all('department').filter(isWanted).map(named) })
    })
    // So do the workplaces that a sheet names.
    app.post(`/tulan/${path}/import/upload/:companyId`, async (c) => {
      c.var.records.demand('CONTRACTOR_CONTRACT_CREATE')
      return c.json(await answerTrial(c, path, c.req.param('companyId'), readersFor(store)))
    })
  },
  seeds: {
    contractorContracts: {
      fill({ samples, sites, store }) {
        // Has to run first, as the loop looks up the client's companies and departments in the
        // store.
        addClient(store)
        // Key of the working company, name, the client's company, its department if there is one,
        // start, end and number of employees.
        const contracts = [
          ['metal', 'Eşanjör Bakım Hizmetleri', 'Akçabük Aliağa Rafinerisi', 'Bakım Planlama', 320, -45, 24],
          ['haulage', 'Akaryakıt Taşıma', 'Akçabük Yarımca Terminali', 'Dolum', 210, -155, 36],
          ['construction', 'Tank Sahası Beton Onarımı', 'Akçabük Aliağa Rafinerisi', undefined, 90, -20, 58],
          ['motors', 'Pompa Motorlarının Sarımı', 'Akçabük Yarımca Terminali', undefined, 400, 35, 9],
        ] as const
        for (const [key, name, companyName, departmentName, start, end, count] of contracts) {
          // The key must be among the sample sites, as the result is used without a check.
          const site = sites.find(({ company }) => company.key === key)!
          const company = findNamed(store.all('company'), companyName)
          // Narrowed to the one company, so that a department of the same name elsewhere is not
          // taken.
          const departments = store
            .all('department')
            .filter(({ companyRef }) => (companyRef as Reference)._id === company._id)
          samples.of(path, site, {
            name,
            contractingEntityRef: { _id: clientId, name: clientName, type: 'MANAGING_ENTITY' },
            contractingCompanyRef: named(company),
            ...(departmentName && {
              contractingDepartmentRef: refTo('department', findNamed(departments, departmentName)),
            }),
            startDate: at(start),
            endDate: at(end),
            numberOfEmployees: count,
            creationDate: at(start + 12),
          })
        }
      },
    },
  },
})
