/*
 * Imports companies from a sheet in two steps. The upload reads the rows into wrappers and stores
 * no company; the client may change these and sends them to the second route, which creates the
 * companies, their jobs and the processes of those jobs. Cells are read by the functions from
 * `cellReader`, which throw a `Fault` with a Turkish and an English text for a bad value. Columns
 * that belong to a contract carry its id in their field name, and `ofContract` takes that apart
 * for both the reader and `wrapperOf`.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import { Refusal } from '../../refusal.ts'
import { identityNumber } from '../../seed/employees.ts'
import { random } from '../../seed/random.ts'
import { sampleUserId } from '../../seed/accounts.ts'
import { Fault, readDate, uploadedSheet } from '../general/imports.ts'
import { startProcess } from '../tasks/processes.ts'
import { type Company, withHazardClass } from './companies.ts'
import { initiate } from './jobs.ts'
import { provinces } from './placeLists.ts'
import { findUser, isSameText, type ReadCell, readRows, textOf } from './sheetRows.ts'
import { jobContracts, naceCodes } from './workLists.ts'

type Fields = Record<string, unknown>

/** The roles that serve under the contracts of a scope; the first one is the usual. */
export const rolesOfScope: Record<string, string[]> = {
  OCCUPATIONALSAFETY: ['SAFETY_SPECIALIST', 'TECHNICIAN', 'COORDINATOR'],
  OCCUPATIONALHEALTH: ['DOCTOR'],
  HEALTHSUPPORT: ['HEALTH_SUPPORT', 'HEALTH_SUPPORT_WITH_EXAM'],
}

/**
 * One contract of a row: the person and role come from its `uniqueId` column, the dates from the
 * two columns beside it.
 */
interface ImportedJob {
  jobContractId: string
  userRef: Reference
  managingRole?: string
  startDate?: number
  endDate?: number
}

/** A company as the client may change it before it is stored, with the jobs of its row. */
interface Wrapper {
  company: Fields & { name?: string; naceCodeId?: string }
  jobs: ImportedJob[]
}

const unknown = (value: unknown) =>
  new Fault([`“${textOf(value)}” tanınmıyor.`, `“${textOf(value)}” is unknown.`])

/**
 * Accepts either the id or the name, so a sheet may hold a code or its label. The first match
 * wins, and no match is a fault.
 */
function oneOf<Item extends { _id: string; name: string }>(list: readonly Item[], value: unknown): Item {
  const found = list.find(({ _id, name }) => _id === textOf(value) || isSameText(name, value))
  if (found) return found
  throw unknown(value)
}

/** "ISG_SP_uniqueId" as the contract and what the column says of it. */
function ofContract(fieldName: string) {
  // The first group is greedy, so underscores within the id stay in it: "ISG_SP_contractStartDate"
  // gives "ISG_SP" and "contractStartDate". Other field names do not match and leave both parts
  // empty.
  const [, contractId = '', about = ''] =
    /^(.+)_(uniqueId|contractStartDate|contractEndDate)$/.exec(fieldName) ?? []
  return { contract: jobContracts.find(({ _id }) => _id === contractId), about }
}

/**
 * Call this once for each sheet: the readers share `names`, which grows as rows are read.
 */
function cellReader(records: Records, users: User[]): ReadCell {
  const names = records.all('company').map(({ name }) => name)
  const readers: Record<string, ReadCell> = {
    name(value) {
      if (names.some((name) => isSameText(name, value)))
        throw new Fault([
          `“${textOf(value)}” adında bir firma zaten var.`,
          `There is a company named “${textOf(value)}” already.`,
        ])
      // Remembering the name makes a second row with the same name fail, just as one that is
      // already stored does.
      names.push(textOf(value))
      return textOf(value)
    },
    naceCode: (value) => oneOf(naceCodes, value)._id,
    provinceId: (value) => oneOf(provinces, value)._id,
    // Looks only among the districts of the province already read into the row. Without a province
    // the list is empty, so the district is refused as unknown; the province has to be read first.
    districtId: (value, _column, { provinceId }) =>
      oneOf(provinces.find(({ _id }) => _id === provinceId)?.children ?? [], value)._id,
    totalNumberOfEmployees(value) {
      // Text that is no number becomes NaN, for which the comparison is false, so it is refused
      // along with negative numbers. Zero passes.
      if (Number(value) >= 0) return Number(value)
      throw new Fault([`“${textOf(value)}” bir sayı değil.`, `“${textOf(value)}” is no number.`])
    },
  }
  return function read(value, column, row) {
    const { contract, about } = ofContract(column.fieldName)
    // A field that names no contract goes to its own reader, and one without a reader is kept as
    // plain text.
    if (!contract) return readers[column.fieldName]?.(value, column, row) ?? textOf(value)
    if (about !== 'uniqueId') return readDate(value, column)
    const user = findUser(users, value)
    // The user's first managing role that fits the scope is taken. Someone with DOCTOR and then
    // TECHNICIAN serves a contract of OCCUPATIONALSAFETY as TECHNICIAN. A user with no fitting
    // role is refused like an unknown one.
    const role = user?.managingRoles.find((id) => rolesOfScope[contract.contractScopeRef._id!]!.includes(id))
    if (user && role) return { userRef: referenceTo(user), managingRole: role }
    throw new Fault([
      `“${textOf(value)}” bu iş kapsamında görevlendirilebilecek bir kullanıcı değil.`,
      `“${textOf(value)}” is no user who can be assigned for this service.`,
    ])
  }
}

/**
 * Turns the flat row into the nested shape of a company and gathers its contract columns into
 * jobs.
 */
function wrapperOf(row: Fields): Wrapper {
  const { name, sgkNo, naceCode, uniqueName, provinceId, districtId, address, totalNumberOfEmployees } = row
  // A job hangs on its person column: dates in a row without that column lead to no job.
  const assigned = Object.keys(row).filter((fieldName) => ofContract(fieldName).about === 'uniqueId')
  return {
    company: {
      _class: 'com.halvestor.tulan.model.company.HseCompany',
      name: name as string,
      sgkNo,
      naceCodeId: naceCode as string | undefined,
      uniqueName,
      totalEmployeeCount: totalNumberOfEmployees,
      address: { ...(provinceId ? { countryId: '792' } : {}), provinceId, districtId, addressText: address },
    },
    jobs: assigned.map((fieldName) => {
      // The id is needed again to find the two date cells of the same contract; both may be
      // absent.
      const { _id } = ofContract(fieldName).contract!
      return {
        ...(row[fieldName] as Pick<ImportedJob, 'userRef' | 'managingRole'>),
        jobContractId: _id,
        startDate: row[`${_id}_contractStartDate`] as number | undefined,
        endDate: row[`${_id}_contractEndDate`] as number | undefined,
      }
    }),
  }
}

export default defineArea({
  seeds: {
    // Lists of assignments name people by these.
    professionalsNumbers: {
      fill({ store }) {
        const chance = random(71)
        for (const account of ['safety', 'doctor', 'gokhan', 'nehir', 'sophie', 'nurse']) {
          // The sample users must be seeded before this, as a missing one would make the next
          // steps throw.
          const user = store.get<User>('user', sampleUserId(account))!
          const tckimlik = identityNumber(chance)
          // Other properties are kept, and `Object` gives an empty object for a user who has none.
          store.put('user', { ...user, properties: { ...Object(user.properties), tckimlik } })
        }
      },
    },
  },
  routes(app, { store }) {
    app.post('/tulan/company/company-import', async (c) => {
      const { records } = c.var
      records.demand('COMPANY_CREATE')
      // Limits the people a sheet can name to active accounts that `records.owns` accepts.
      const users = store.all<User>('user').filter((user) => records.owns(user) && user.account.active)
      const sheet = await uploadedSheet(c, 'companies')
      // Only the name column is required.
      const isOptional = ({ fieldName }: { fieldName: string }) => fieldName !== 'name'
      const { rows, errors } = readRows(records, sheet, isOptional, cellReader(records, users))
      return c.json({ objects: rows.map(wrapperOf), errors })
    })

    app.put('/tulan/company/company-import/complete', async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Wrapper[]>()
      if (!Array.isArray(sent)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // The companies are created from what the client sends now, not from the earlier upload, so
      // the name and the code are looked at again.
      const created = records.together(() =>
        sent.map(({ company: { naceCodeId, ...company }, jobs = [] }) => {
          if (!company.name?.trim()) throw new Refusal(400, 'COMPANY_NAME_MISSING')
          // An unknown code leaves `naceCode` undefined, and `withHazardClass` then derives no
          // class.
          const code = naceCodes.find(({ _id }) => _id === naceCodeId)
          const naceCode = code && { _id: code._id, name: code.name }
          // The company comes first because its jobs refer to the stored `_id`.
          const stored = records.create(
            'company',
            withHazardClass({ ...company, naceCode } as unknown as Company),
          )
          // A job without a start date begins now. With an end date its duration is framed,
          // without one it is open.
          for (const { jobContractId, userRef, managingRole, startDate = Date.now(), endDate } of jobs) {
            const job = initiate(records, 'company', stored._id, jobContractId, {
              jobAssignments: [{ userRef, managingRole }],
              durationScope: { _class: endDate ? '.TimeFramed' : '.NonTimeFramed', startDate, endDate },
            } as never)
            startProcess(store, job)
          }
          return stored
        }),
      )
      return c.json(created)
    })
  },
})
