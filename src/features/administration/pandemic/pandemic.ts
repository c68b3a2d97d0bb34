import { page } from '@/core/page'
import { type Read, useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import { pandemyCalculationsService } from './pandemyCalculationsService'

export const journalEntryClass = 'com.halvestor.tulan.model.health.pandemic.journal.PandemicJournalEntry'

export interface PandemicJournalEntry extends TulanRecord {
  journalEntryClass?: string
  description?: string
  employeeRef?: EntityReference
  zoneRef?: EntityReference
  locationRef?: EntityReference
}
export const journalEntryClasses = ['CASE', 'CONTACT', 'MEASURE', 'NOTE']

interface Context {
  /** Who and what belongs to the record. */
  query: EntityQuery
  /** What a new journal entry about it says. */
  entry: Partial<PandemicJournalEntry>
}

/** A tenant, a company, a location or a zone. */
export function contextOf(record: TulanRecord): Context {
  const { _id, _class = '', companyRef, companyRefs } = record
  const kind = /(Company|Location|Zone)$/.exec(_class)?.[1]
  const reference = createReference(record) ?? undefined
  const ofCompanies = { companyRefs: companyRefs ?? (companyRef ? [companyRef] : []) }
  if (kind === 'Company')
    return { query: { companyIds: [_id!] }, entry: { companyRefs: [createReference(record, 'COMPANY')!] } }
  if (kind === 'Location')
    return { query: { locationIds: [_id] }, entry: { ...ofCompanies, locationRef: reference } }
  if (kind === 'Zone') return { query: { zoneIds: [_id] }, entry: { ...ofCompanies, zoneRef: reference } }
  return { query: { ownerIds: [_id] }, entry: {} }
}

const fields = [
  'companyRef',
  'departmentRef',
  'locationRef',
  'zoneRefs',
  'occupation',
  'workState',
  'medicalInfo',
]

/** The employees that a query chooses, with how and where they work; nobody is read while there is no query. */
export const usePandemicEmployees = (query: () => EntityQuery | undefined | false): Read<Employee[]> =>
  useRead(query, (wanted) =>
    entityService.queryList<Employee>('employee/pandemy', {
      ...wanted,
      fields,
      notPaged: true,
      pageSize: -1,
    }),
  )

/** Who is ill is only told to those who may see such things of employees. */
export const seesHealth = (): boolean => !!page.user?.hasPermission('EMPLOYEE_HEALTHRELATEDINFO_LIST')

/** How many people with or near the disease belong to each place, by its id. */
export function affectedByPlace(employees: readonly Employee[]): Map<string, number> {
  const counts = new Map<string, number>()
  const { suspiciousAndPatientEmployees } = pandemyCalculationsService.createEmployeesMap(employees)
  for (const { companyRef, locationRef, zoneRefs = [] } of suspiciousAndPatientEmployees)
    for (const { _id } of [companyRef ?? [], locationRef ?? [], zoneRefs].flat())
      counts.set(_id, (counts.get(_id) ?? 0) + 1)
  return counts
}
