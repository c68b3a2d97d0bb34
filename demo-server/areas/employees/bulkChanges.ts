/*
 * Changes many employees in one request: creates them from a list, moves them to another company
 * or replaces their identity numbers. The upload routes read a sheet and report on it, and
 * separate routes take a list and save it within records.together. Both identity routes use
 * identityCheck, whose state changes with each accepted row, so rows must go through in order,
 * first employeeWith and then reserve. The completing route checks everything anew, because the
 * data may have changed since the sheet was read.
 */
import type { Context } from 'hono'
import { isIdentityNumber } from '../../../src/framework/fields/inputs/identityNumber.ts'
import { isEmptyCell } from '../../../src/framework/imports/workbook/cells.ts'
import { defineArea } from '../../areas.ts'
import type { Env, Reference, Services } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { answerTrial, cellError, type CellReaders, Fault, uploadedSheet } from '../general/imports.ts'
import { occupationsIn } from '../organisation/workLists.ts'

type Fields = Record<string, unknown>

interface IdentityChange {
  oldUniqueId: string
  newUniqueId: string
}

const turkey = '792'
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
const refTo = ({ _id, name }: StoredRecord) => ({ type: 'COMPANY', _id, name })

async function listIn<Item = Fields>(c: Context<Env>): Promise<Item[]> {
  const body: unknown = await c.req.json()
  // Only the list itself is checked. The type of its items is a mere cast, so callers must cope
  // with missing fields.
  if (!Array.isArray(body)) throw new Refusal(400, 'MALFORMED_REQUEST')
  return body as Item[]
}

/** Only Turkish numbers have check digits. */
function identityReader({ store }: Services, { ownerId }: StoredRecord) {
  // The country comes from the tenant that owns the company; an unknown tenant or one without a
  // country counts as Turkish.
  const isTurkish = (store.get('managing-entity', String(ownerId))?.countryOfOriginId ?? turkey) === turkey
  return (text: string): string => {
    // Empty text is refused everywhere. Outside Turkey whatever else is written passes as it is.
    if (text && (!isTurkish || isIdentityNumber(text))) return text
    throw new Fault([
      `“${text}” geçerli bir kimlik numarası değil.`,
      `“${text}” is no valid identity number.`,
    ])
  }
}

function readersFor(services: Services, company: StoredRecord, { user }: Records): CellReaders {
  const occupations = occupationsIn(user.languageId.toLowerCase())
  // A reader gives back the value for its field or throws a Fault with the message in Turkish and
  // English.
  return {
    uniqueName: identityReader(services, company),
    internalUniqueName: String,
    cellPhone: String,
    occupationCode(text) {
      // The cell may hold the code or the exact name; either way the reader gives the whole
      // occupation, not the text.
      const found = occupations.find(({ _id, name }) => _id === text || name === text)
      if (found) return found
      throw new Fault([`“${text}” bir meslek kodu değil.`, `“${text}” is no occupation code.`])
    },
    email(text) {
      if (/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)) return text
      throw new Fault([`“${text}” bir e-posta adresi değil.`, `“${text}” is no e-mail address.`])
    },
  }
}

function ageOf(dateOfBirth: unknown): number | undefined {
  if (typeof dateOfBirth !== 'number') return undefined
  const years = new Date().getFullYear() - new Date(dateOfBirth).getFullYear()
  // Whoever was born in December 1990 is 35 by the years in June 2025, but the birthday is still
  // ahead, so the age is 34. A birthday on 29 February moves to 1 March in common years.
  const birthday = new Date(dateOfBirth).setFullYear(new Date().getFullYear())
  return birthday > Date.now() ? years - 1 : years
}

function createAll(records: Records, company: StoredRecord, employees: Fields[]): StoredRecord[] {
  // The set starts with the numbers already stored and grows with the list, so two rows of one
  // request can't share a number either. Employees without a number aren't compared.
  const taken = new Set(records.all('employee').map(({ uniqueName }) => uniqueName))
  return employees.map((employee) => {
    const { givenName, surname, uniqueName, dateOfBirth } = employee
    if (!givenName || !surname) throw new Refusal(400, 'EMPLOYEE_NAME_MISSING')
    if (uniqueName && taken.has(uniqueName)) throw new Refusal(409, 'IDENTITY_NUMBER_TAKEN')
    taken.add(uniqueName)
    // Order matters here: the sent fields may override the two defaults above them, but name, age
    // and companyRef come last and win over whatever was sent.
    return records.create('employee', {
      registrationType: 'EMPLOYEE',
      archived: false,
      ...employee,
      name: `${givenName} ${surname}`,
      age: ageOf(dateOfBirth),
      companyRef: refTo(company),
    })
  })
}

/** Checks one change after the other; no number may be used twice. */
function identityCheck(services: Services, records: Records, companyId: string) {
  records.demand('SENSITIVEINFO_EMPLOYEE_UNIQUEID')
  const readIdentity = identityReader(services, records.get('company', companyId))
  const all = records.all('employee').filter(({ uniqueName }) => uniqueName)
  // A new number is compared with the employees of other companies too, while an old number has to
  // belong to this company.
  const taken = new Set(all.map(({ uniqueName }) => uniqueName))
  const own = all.filter(({ companyRef }) => idOf(companyRef) === companyId)
  // Holds the employees whose number may still be changed. Each accepted change takes one out, so
  // a second row with the same old number finds nobody.
  const waiting = new Map(own.map((employee) => [employee.uniqueName, employee]))
  return {
    employeeWith(number: string): StoredRecord {
      const employee = waiting.get(number)
      if (employee) return employee
      throw new Fault([
        `“${number}” bu firmada kimsenin numarası değil ya da dosyada daha önce geçiyor.`,
        `“${number}” is nobody's number in this company, or an earlier row has it.`,
      ])
    },
    reserve({ oldUniqueId, newUniqueId }: IdentityChange): void {
      // Both checks come before the sets change, so a refused row uses up neither number. The old
      // number stays taken: after a change from A to B, another row can't hand A to someone else,
      // and a change from A to A is refused too.
      if (taken.has(readIdentity(newUniqueId)))
        throw new Fault([`“${newUniqueId}” zaten kullanılıyor.`, `“${newUniqueId}” is in use already.`])
      taken.add(newUniqueId)
      waiting.delete(oldUniqueId)
    },
  }
}

export default defineArea({
  routes(app, services) {
    app.post('/tulan/company/:id/employees/upload', async (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_CREATE')
      const company = records.get('company', c.req.param('id'))
      return c.json(await answerTrial(c, 'employee', company._id, readersFor(services, company, records)))
    })

    app.post('/tulan/company/:id/employees', async (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_CREATE')
      const company = records.get('company', c.req.param('id'))
      const employees = await listIn(c)
      return c.json(records.together(() => createAll(records, company, employees)))
    })

    app.on(['POST', 'PUT'], '/tulan/employee/companyref', async (c) => {
      const { records } = c.var
      const sent = await listIn(c)
      // An employee may only move between companies of the same owner. One who is already there
      // comes back unchanged and so keeps department, location, zones and contract.
      const moved = records.together(() =>
        sent.map(({ _id, companyRef }) => {
          const employee = records.get('employee', String(_id))
          const company = records.get('company', String(idOf(companyRef)))
          if (company.ownerId !== employee.ownerId) throw new Refusal(400, 'COMPANY_NOT_FOUND')
          if (company._id === idOf(employee.companyRef)) return employee
          // These belong to the former company.
          const { departmentRef: _1, locationRef: _2, zoneRefs: _3, contractRef: _4, ...kept } = employee
          // The sensitive records carry a company reference of their own, which has to follow the
          // employee or it would still point to the former company.
          for (const data of services.store.all('sensitive-info'))
            if (idOf(data.employeeRef) === _id)
              services.store.put('sensitive-info', { ...data, companyRef: refTo(company) })
          return records.update('employee', { ...kept, companyRef: refTo(company) })
        }),
      )
      return c.json(moved.map(({ _id, name, companyRef }) => ({ _id, name, companyRef })))
    })

    app.post('/tulan/employee/tckimlik-import-populate/:id', async (c) => {
      const { records } = c.var
      const check = identityCheck(services, records, c.req.param('id'))
      const { conf, rows, sheetName } = await uploadedSheet(c, 'importedRows')
      const [oldColumn, newColumn] = ['oldUniqueId', 'newUniqueId'].map(
        (name) => conf.fields.find(({ fieldName }) => fieldName === name)?.index,
      )
      // The comparison is with undefined because 0 is a valid index, that of the first column.
      if (oldColumn === undefined || newColumn === undefined) throw new Refusal(400, 'MALFORMED_REQUEST')
      const objects: Fields[] = []
      const errors: Fields[] = []
      // dataEndIndex is inclusive, so 9 gives an end of 10 and row 9 is still read. A negative one
      // means up to the last row.
      const end = conf.dataEndIndex < 0 ? rows.length : conf.dataEndIndex + 1
      for (let row = conf.dataStartIndex; row < end; row++) {
        const cells = rows[row] ?? []
        // Blank rows are neither a change nor an error; a row missing from the sheet counts as
        // blank.
        if (cells.every(isEmptyCell)) continue
        const textAt = (column: number) => String(cells[column] ?? '').trim()
        const change = { oldUniqueId: textAt(oldColumn), newUniqueId: textAt(newColumn) }
        // Declared outside the try block so that the catch can tell which cell is at fault. If it
        // is still unset, the old number wasn't found; if it is set, reserve refused the new one.
        let employee: StoredRecord | undefined
        try {
          employee = check.employeeWith(change.oldUniqueId)
          check.reserve(change)
          objects.push({ ...change, employeeNameSurname: employee.name })
        } catch (fault) {
          // Only a Fault belongs to a row and lets the loop go on; other errors end the request.
          if (!(fault instanceof Fault)) throw fault
          errors.push({ ...cellError(records, fault, row, employee ? newColumn : oldColumn), sheetName })
        }
      }
      return c.json({ objects, errors })
    })

    app.post('/tulan/employee/tckimlik-import-complete/:id', async (c) => {
      const { records } = c.var
      const changes = await listIn<IdentityChange>(c)
      // One check serves the whole list, so that later changes see the numbers that earlier ones
      // took.
      const check = identityCheck(services, records, c.req.param('id'))
      try {
        records.together(() => {
          for (const change of changes) {
            const employee = check.employeeWith(change.oldUniqueId)
            check.reserve(change)
            records.update('employee', { ...employee, uniqueName: change.newUniqueId })
          }
        })
      } catch (fault) {
        // Unlike the upload, a single bad row ends the whole request here, with a conflict instead
        // of a list of errors.
        throw fault instanceof Fault ? new Refusal(409, 'IDENTITY_CHANGES_OUTDATED') : fault
      }
      return c.json({ count: changes.length })
    })
  },
})
