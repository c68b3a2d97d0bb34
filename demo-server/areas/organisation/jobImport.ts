/*
 * Compares an uploaded sheet of assignments with the stored companies, users and jobs, and later
 * applies the differences that the client chose. The upload route reads the rows and hands them to
 * compare, whose answer says what stands on both sides and what on one. The bulk route takes such
 * an answer back as JSON and works through its lists within one records.together call. Companies
 * and users are made before assignments, because createJob looks both up again; archiving comes
 * last. The new users' passwords go out after all of that.
 */
import { defineArea } from '../../areas.ts'
import type { Services, User } from '../../context.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import { Refusal } from '../../refusal.ts'
import {
  addUser,
  isEmail,
  ownerOfEmail,
  sendFirstPassword,
  withoutSecret,
} from '../administration/userAccounts.ts'
import { Fault, readDate, readMapped, uploadedSheet } from '../general/imports.ts'
import { startProcess } from '../tasks/processes.ts'
import { type Company, withHazardClass } from './companies.ts'
import { rolesOfScope } from './companyImport.ts'
import { initiate, type Job } from './jobs.ts'
import { provinces } from './placeLists.ts'
import { findUser, isSameText, type ReadCell, readRows, textOf } from './sheetRows.ts'
import { applicableContracts, naceCodes } from './workLists.ts'

/**
 * The two switches for creating companies and users act twice: compare uses them to decide which
 * assignments are offered, and the bulk route to decide what it makes. The other three matter in
 * the bulk route alone.
 */
type Preference =
  | 'createCompaniesInExcel'
  | 'archiveCompaniesIfNotInExcel'
  | 'createAssignmentsInExcel'
  | 'archiveAssignmentsIfNotInExcel'
  | 'createUsersInExcel'

/**
 * One assignment in the sheet: a person who serves a company for a scope from a start date on. A
 * company with several people therefore has several rows that repeat its data.
 */
interface Row {
  assigneeUniqueName: string
  assigneeNameSurname: string
  /** An id of a scope. */
  assigneeCertificateType: string
  companyName?: string
  companySgkNo: string
  companyProvince?: string
  companyEmployeeCount?: number
  companyNaceCode?: string
  contractStartDate: number
  contractEndDate?: number
  assigneeEmail?: string
  assigneePhone?: string
  assigneeRole?: string
}

/**
 * The fields of compare's answer that the bulk route reads back. Rows describe what has to be
 * made, while bare ids are enough for what has to be archived.
 */
interface Comparison {
  userPreferences: Record<Preference, boolean>
  companiesInExcelButNotSystem: Row[]
  companiesInSystemButNotExcel: { _id: string }[]
  usersInExcelButNotSystem: Row[]
  jobsInExcelButNotSystem: Row[]
  jobsInSystemButNotExcel: { _id: string }[]
}

/**
 * The number decides before the name, and a stored company without a number can't match by it. A
 * row with an unknown number still finds its company if the names agree.
 */
const findCompany = (companies: Company[], { companySgkNo, companyName }: Row) =>
  companies.find(({ sgkNo }) => sgkNo && sgkNo === companySgkNo) ??
  companies.find(({ name }) => companyName && isSameText(name, companyName))
/**
 * The full name is tried only when the unique name finds nobody.
 */
const findAssignee = (users: User[], { assigneeUniqueName, assigneeNameSurname }: Row) =>
  findUser(users, assigneeUniqueName) ?? findUser(users, assigneeNameSurname)

/**
 * Undefined for a job without a contract or without a scope, so such a job fits no row that has a
 * certificate type.
 */
const scopeOf = ({ jobContract }: Job) =>
  (jobContract as { contractScopeRef?: { _id?: string } } | undefined)?.contractScopeRef?._id

/** The first row of each company, or of each person. */
const firstOfEach = (rows: Row[], keyOf: (row: Row) => string) => [
  ...new Map(rows.toReversed().map((row) => [keyOf(row), row])).values(),
]

/**
 * Users with an inactive account are left out, so a row that names one counts as a row of an
 * unknown person.
 */
const peopleOf = ({ store }: Services, records: Records) =>
  store.all<User>('user').filter((user) => records.owns(user) && user.account.active)

/**
 * Readable rows fill the lists; faulty ones only hold companies and jobs back from the lists of
 * what the sheet lacks, since those lists lead to archiving.
 */
function compare(
  services: Services,
  records: Records,
  { rows, faulty }: { rows: Row[]; faulty: Row[] },
  userPreferences: Comparison['userPreferences'],
) {
  // A row whose company is archived counts as one of a company that the system doesn't have.
  const companies = records.all<Company>('company').filter(({ archived }) => !archived)
  const users = peopleOf(services, records)
  // Sheets say nothing of those that a department or a zone has.
  const jobs = records
    .all<Job>('job')
    .filter(
      ({ archived, jobOwningEntity: owner }) => !archived && companies.some(({ _id }) => _id === owner?._id),
    )
  // Scope, company and one of the assignees must all agree. A job with two assignees can therefore
  // fit two rows, one for each person.
  const fits = (job: Job, row: Row) =>
    scopeOf(job) === row.assigneeCertificateType &&
    job.jobOwningEntity?._id === findCompany(companies, row)?._id &&
    !!job.jobAssignments?.some(({ userRef }) => userRef?._id === findAssignee(users, row)?._id)
  // The first row wins because the map keeps the last value set for a key and the rows go in
  // reversed. Rows A1, B1, A2 go in as A2, B1, A1, which leaves A1 and B1.
  const inSheet = firstOfEach(rows, ({ companySgkNo }) => companySgkNo)
  const people = firstOfEach(rows, ({ assigneeUniqueName }) => assigneeUniqueName)
  // A row whose company isn't known adds undefined to the set, which equals no company's id.
  const namedBy = (some: Row[]) => new Set(some.map((row) => findCompany(companies, row)?._id))
  // Faulty rows count here too. Otherwise a single bad cell could put a company that the sheet
  // does name on the list for archiving.
  const named = namedBy([...rows, ...faulty])
  // A row that can't be read leaves open which assignments of its company the sheet has.
  const unclear = namedBy(faulty)
  // A row can be in one list and missing from another. If its person is unknown and
  // createUsersInExcel is off, it appears in usersInExcelButNotSystem but not in
  // jobsInExcelButNotSystem.
  return {
    userPreferences,
    companiesInBothSystemAndExcel: inSheet.filter((row) => findCompany(companies, row)),
    companiesInExcelButNotSystem: inSheet.filter((row) => !findCompany(companies, row)),
    companiesInSystemButNotExcel: companies
      .filter(({ _id }) => !named.has(_id))
      .map(({ _id, name, sgkNo, naceCode, totalEmployeeCount }) => ({
        _id,
        name,
        sgkNo,
        naceCodeId: naceCode?._id,
        totalEmployeeCount,
      })),
    usersBothInSystemAndExcel: people.flatMap((row) => findAssignee(users, row) ?? []).map(withoutSecret),
    usersInExcelButNotSystem: people.filter((row) => !findAssignee(users, row)),
    jobsInBothSystemAndExcel: jobs.filter((job) => rows.some((row) => fits(job, row))),
    // Without its company or its user an assignment can't be made.
    jobsInExcelButNotSystem: rows
      .filter((row) => !jobs.some((job) => fits(job, row)))
      .filter((row) => userPreferences.createCompaniesInExcel || findCompany(companies, row))
      .filter((row) => userPreferences.createUsersInExcel || findAssignee(users, row)),
    jobsInSystemButNotExcel: jobs
      .filter(({ jobOwningEntity }) => !unclear.has(jobOwningEntity?._id))
      .filter((job) => !rows.some((row) => fits(job, row))),
  }
}

/**
 * The order of the checks matters: a column with value mappings is read by them whatever its name
 * is, and the rest go by field name. A Fault carries its message in Turkish first, then in
 * English.
 */
const readCell: ReadCell = (value, column) => {
  if (column.valueMappings) return readMapped(value, column)
  // Covers contractStartDate and contractEndDate, and would also cover a later field whose name
  // ends this way.
  if (column.fieldName.endsWith('Date')) return readDate(value, column)
  // Text that is no number becomes 0 instead of a fault: "12" gives 12, "about 12" gives 0.
  if (column.fieldName === 'companyEmployeeCount') return Number(value) || 0
  const text = textOf(value)
  // The code must equal a listed id exactly, as createCompany looks it up again in the same way.
  if (column.fieldName === 'companyNaceCode' && !naceCodes.some(({ _id }) => _id === text))
    throw new Fault([`“${text}” bir NACE kodu değil.`, `“${text}” is no NACE code.`])
  if (column.fieldName === 'assigneeEmail' && !isEmail(text))
    throw new Fault([`“${text}” bir e-posta adresi değil.`, `“${text}” is no e-mail address.`])
  return text
}

/**
 * A province or NACE code that isn't found leaves its field undefined and doesn't stop the company
 * from being made.
 */
function createCompany(records: Records, row: Row): void {
  const province = provinces.find(({ name }) => isSameText(name, row.companyProvince))
  const naceCode = naceCodes.find(({ _id }) => _id === row.companyNaceCode)
  records.create(
    'company',
    withHazardClass({
      _class: 'com.halvestor.tulan.model.company.HseCompany',
      name: row.companyName,
      sgkNo: row.companySgkNo,
      totalEmployeeCount: row.companyEmployeeCount,
      naceCode: naceCode && { _id: naceCode._id, name: naceCode.name },
      address: { countryId: '792', provinceId: province?._id },
    } as unknown as Company),
  )
}

/**
 * Throws if the e-mail address already has an owner, which ends the bulk run before any assignment
 * is made.
 */
function createUser({ store }: Services, records: Records, row: Row): User | undefined {
  const { assigneeNameSurname, assigneeEmail: email = '', assigneePhone: phone, assigneeRole } = row
  if (ownerOfEmail(store, email)) throw new Refusal(409, 'ACCOUNT_ALREADY_PRESENT')
  // The last word is the surname: "Ayşe Nur Kaya" gives "Ayşe Nur" and "Kaya". A single word
  // serves as both given name and surname.
  const names = assigneeNameSurname.split(/\s+/)
  return addUser(store, records, {
    account: { givenName: names.slice(0, -1).join(' ') || names[0], surname: names.at(-1), email, phone },
    managingRoles: assigneeRole ? [assigneeRole] : [],
    properties: { tckimlik: row.assigneeUniqueName },
  })
}

/**
 * Looks company and person up afresh rather than by an id from the comparison, because they may
 * have been made a moment ago in the same run. If one of them or the contract is missing, the run
 * ends with a refusal.
 */
function createJob(services: Services, records: Records, row: Row): void {
  const company = findCompany(records.all<Company>('company'), row)
  const user = findAssignee(peopleOf(services, records), row)
  const contract = applicableContracts.find(
    ({ primary, contractScopeRef }) => primary && contractScopeRef._id === row.assigneeCertificateType,
  )
  if (!company || !user || !contract) throw new Refusal(409, 'ASSIGNMENTS_OUTDATED')
  // If the company already has a job of this scope, its id makes initiate add the person there
  // instead of making a second job.
  const known = records
    .all<Job>('job')
    .find((job) => job.jobOwningEntity?._id === company._id && scopeOf(job) === row.assigneeCertificateType)
  // The role in the assignment follows from the scope. The row's own assigneeRole goes to the
  // user's managingRoles in createUser.
  const managingRole = rolesOfScope[row.assigneeCertificateType]?.[0]
  const { contractStartDate: startDate, contractEndDate: endDate } = row
  // The duration counts only for a new job, since initiate takes nothing but the assignments when
  // it extends one. Without an end date the job is not time framed.
  const job = initiate(records, 'company', company._id, contract._id, {
    _id: known?._id,
    jobAssignments: [{ userRef: referenceTo(user), managingRole }],
    durationScope: { _class: endDate ? '.TimeFramed' : '.NonTimeFramed', startDate, endDate },
  } as never)
  startProcess(services.store, job)
}

export default defineArea({
  routes(app, services) {
    const { store } = services

    app.post('/tulan/job/import/upload', async (c) => {
      const { records } = c.var
      records.demand('JOB_CREATE')
      const sheet = await uploadedSheet(c, 'file')
      const preferences = (await c.req.formData()).get('userPreferences')
      // A missing form field is null, which becomes the text "null" and parses back to null, so
      // the check below answers it as a malformed request.
      const userPreferences = JSON.parse(String(preferences)) as Comparison['userPreferences'] | null
      if (!userPreferences) throw new Refusal(400, 'MALFORMED_REQUEST')
      // It is the presence of the disabled setting that counts, so a column with disabled set to
      // false is optional as well.
      const isOptional = ({ disabled }: { disabled?: boolean }) => disabled !== undefined
      const { errors, ...read } = readRows(records, sheet, isOptional, readCell)
      const found = read as unknown as Record<keyof typeof read, Row[]>
      return c.json({ ...compare(services, records, found, userPreferences), errors })
    })

    app.post('/tulan/job/import/bulk', async (c) => {
      const { records } = c.var
      records.demand('JOB_CREATE')
      const sent = await c.req.json<Comparison>()
      const { userPreferences: wanted } = sent
      if (!wanted || !Array.isArray(sent.jobsInExcelButNotSystem)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // The callback returns the users it made, so that they can be written to once it has ended.
      const users = records.together(() => {
        if (wanted.createCompaniesInExcel)
          for (const row of sent.companiesInExcelButNotSystem) createCompany(records, row)
        const created = wanted.createUsersInExcel
          ? sent.usersInExcelButNotSystem.flatMap((row) => createUser(services, records, row) ?? [])
          : []
        if (wanted.createAssignmentsInExcel)
          for (const row of sent.jobsInExcelButNotSystem) createJob(services, records, row)
        // Archived jobs and companies stay in the store with a flag, and compare skips them from
        // then on.
        if (wanted.archiveAssignmentsIfNotInExcel)
          for (const { _id } of sent.jobsInSystemButNotExcel)
            store.put('job', { ...records.get('job', _id), archived: true })
        if (wanted.archiveCompaniesIfNotInExcel)
          for (const { _id } of sent.companiesInSystemButNotExcel) {
            const company = records.get('company', _id)
            // Archiving a company asks for the right to delete it, checked one company at a time
            // before its change is stored.
            records.demandChange('company', company, 'delete')
            store.put('company', { ...company, archived: true })
          }
        return created
      })
      // Stands after the group on purpose: if a later row throws, this line isn't reached and
      // nobody gets a password for an account from a failed run.
      await Promise.all(users.map((user) => sendFirstPassword(services, user)))
      return c.json({ value: true })
    })
  },
})
