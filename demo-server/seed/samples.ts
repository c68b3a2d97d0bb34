import type { Reference } from '../context.ts'
import { namedRecordId } from '../records/recordIds.ts'
import { recordTypes, typeCodes, uniqueNameOf } from '../records/recordTypes.ts'
import type { Store, StoredRecord } from '../records/store.ts'
import {
  allCompanies,
  companyRef,
  departmentRef,
  ownerOf,
  plant,
  staffOf,
  zoneRef,
  type SampleCompany,
} from './companies.ts'
import type { Employee } from './employees.ts'
import { random, type Random } from './random.ts'

/** A company with the people and places that its records name. */
export interface Site extends ReturnType<typeof staffOf> {
  company: SampleCompany
  companyRef: Reference
  ownerId: string
  language: 'tr' | 'en'
  employees: Employee[]
  zones: Reference[]
  chance: Random
  /** Somebody of a department, or of any when it is empty. */
  employeeOf(department?: string): Employee
}

/** Most employees of a site that have records of their own; a company of 50,000 would drown in them. */
const mostEmployees = 400

/** Every seed draws random numbers of its own, so that a new one leaves the others' records as they are. */
export function sitesOf(store: Store, seedName: string): [Site, ...Site[]] {
  const byCompany = new Map<string, Employee[]>()
  for (const employee of store.all<Employee>('employee')) {
    const list = byCompany.get(employee.companyRef._id) ?? []
    if (!list.length) byCompany.set(employee.companyRef._id, list)
    if (!employee.archived && list.length < mostEmployees) list.push(employee)
  }
  return allCompanies.map((company): Site => {
    const chance = random(Number.parseInt(namedRecordId(`${seedName} ${company.key}`).slice(0, 8), 16))
    const ref = companyRef(company)
    const employees = byCompany.get(ref._id)!
    return {
      ...staffOf(company),
      company,
      companyRef: ref,
      ownerId: ownerOf(company),
      language: company === plant ? 'en' : 'tr',
      employees,
      zones: Object.entries(company.zones).flatMap(([area, units]) =>
        [area, ...units].map((name) => zoneRef(company, name)),
      ),
      chance,
      employeeOf(department) {
        const wanted = department && departmentRef(company, department)._id
        const colleagues = employees.filter(({ departmentRef: { _id } }) => _id === wanted)
        return chance.pick(colleagues.length ? colleagues : employees)
      },
    }
  }) as [Site, ...Site[]]
}

export function refTo(path: string, record: StoredRecord): Reference {
  const { _id, _class, name, internalUniqueName } = record
  const className = () => (String(_class).startsWith('.') ? recordTypes.get(path)!.className : String(_class))
  return {
    type: typeCodes[path] ?? className(),
    _id,
    name: name as string,
    ...(internalUniqueName ? { internalUniqueName } : {}),
  }
}

type Fields = Record<string, unknown> & { creationDate: number }

/** A server is often newer than the client: the last sample of each type has a code that no text is made for. */
export const newCodes: Record<string, Record<string, string>> = {
  risk: { state: 'MONITORED' },
  incident: { state: 'UNDER_REVIEW' },
  'non-conformity': { ncrType: 'UNSAFE_DESIGN', origin: 'KIOSK' },
  'near-miss': { origin: 'KIOSK' },
  'work-stop': { sourceContext: 'AUDIT' },
  preventive: { cpaType: 'IMPROVEMENT' },
  zone: { zoneType: 'YARD' },
  machinery: { state: 'UNDER_REPAIR' },
  equipmentMaintenance: { state: 'UNDER_REPAIR' },
  examination: { examinationReason: 'SEASONAL_CHECK', ministerySendState: 'QUEUED' },
  'returntowork-assessment': { sourceType: 'HOLIDAY' },
  'activity-permission': { approvalStatus: 'CONDITIONAL' },
  training: { ministerySendState: 'QUEUED' },
  'subcontractor-job': { jobState: 'UNDER_REVIEW' },
  suggestion: { channel: 'KIOSK' },
  incentive: { incentiveType: 'LETTER' },
  'command-request': { approvalState: 'WITHDRAWN' },
  'integration-transaction': { status: 'QUEUED', channel: 'MESSAGE_QUEUE' },
  'user-communication-log': { messageType: 'CHAT_MESSAGE' },
}

/**
 * Collects the sample records of one seed, gives them what every record has, and stores them all at once. Leave out what
 * is empty: the server answers with `null` for it in every other record.
 *
 * @example samples.of('zone', site, { name: 'Paint shop', creationDate: daysAgo(30) })
 */
export class Samples {
  private readonly lists = new Map<string, StoredRecord[]>()

  constructor(
    private readonly store: Store,
    private readonly seedName: string,
  ) {}

  add(path: string, site: Pick<Site, 'ownerId' | 'administrator'>, fields: Fields): StoredRecord {
    const type = recordTypes.get(path)!
    const list = this.lists.get(path) ?? []
    this.lists.set(path, list)
    const record: StoredRecord = {
      _id: namedRecordId(`${this.seedName} ${path} ${list.length}`),
      _class: type.className,
      ownerId: site.ownerId,
      createdByRef: site.administrator,
      archived: false,
      ...fields,
    }
    list.push(record)
    return record
  }

  /** A record of one company. */
  of(path: string, site: Site, fields: Fields): StoredRecord {
    return this.add(path, site, { companyRef: site.companyRef, createdByRef: site.safety, ...fields })
  }

  /** Those of earlier seeds and of this one. */
  all = (path: string): StoredRecord[] => [...this.store.all(path), ...(this.lists.get(path) ?? [])]

  ofSite = (path: string, site: Site): StoredRecord[] =>
    this.all(path).filter(
      ({ companyRef: own }) => (own as Reference | undefined)?._id === site.companyRef._id,
    )

  save(): void {
    const numbers = new Map(this.store.all('#sequences').map(({ _id, value }) => [_id, Number(value)]))
    for (const [path, list] of this.lists) {
      Object.assign(list.at(-1)!, newCodes[path])
      if (recordTypes.get(path)!.numbered) giveNumbers(path, list, numbers)
      this.store.putAll(path, list)
    }
    // New records go on where the samples end.
    const sequences = [...numbers].map(([_id, value]) => ({ _id, value }))
    this.store.putAll('#sequences', sequences)
  }
}

/** Reference numbers follow the dates, whatever came first here. */
function giveNumbers(path: string, list: StoredRecord[], numbers: Map<string, number>): void {
  for (const record of list.toSorted((a, b) => Number(a.creationDate) - Number(b.creationDate))) {
    const year = new Date(Number(record.creationDate)).getFullYear()
    const sequence = `${String(record.ownerId)} ${path} ${year}`
    const number = (numbers.get(sequence) ?? 0) + 1
    numbers.set(sequence, number)
    record.uniqueName = uniqueNameOf(path, year, number)
  }
}
