import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'

const dayLength = 86_400_000
const month = 30 * dayLength

interface Session extends StoredRecord {
  completed?: boolean
  endDate?: number
  specRefs?: Reference[]
  result?: { successfulEmployeeRefs?: Reference[] }
}

/** A training that nobody says more about has to be repeated after so long. */
const validity = 12 * month

/** By the id of a training: the employees who have passed it and need not repeat it on that day. */
export function trainedBySpec(records: Records, date = Date.now()): Map<string, Set<string>> {
  const trained = new Map<string, Set<string>>()
  for (const { completed, endDate = 0, specRefs = [], result } of records.all<Session>('training')) {
    if (!completed || endDate > date || endDate + validity < date) continue
    for (const { _id } of specRefs) {
      const employees = trained.get(_id) ?? new Set()
      trained.set(_id, employees)
      for (const employee of result?.successfulEmployeeRefs ?? []) employees.add(employee._id)
    }
  }
  return trained
}

export const specsOf = (records: Records): StoredRecord[] =>
  records.query('custom-training-spec', { notPaged: true })

export const isNecessary = ({ necessityStrategy }: StoredRecord): boolean =>
  (necessityStrategy as { _class?: string } | undefined)?._class === '.AlwaysNecessaryNecessityStrategy'

export const employeesOf = (records: Records, companyIds: string[]): StoredRecord[] =>
  companyIds.length ? records.query('employee', { companyIds, notPaged: true }) : []

/** What the trainings mean to the employees of the companies. */
export function classify(records: Records, companyIds: string[], specIds: string[], date: number) {
  const allEmployees = employeesOf(records, companyIds)
  const trained = trainedBySpec(records, date)
  const necessary = specsOf(records).filter((spec) => specIds.includes(spec._id) && isNecessary(spec))
  const hasPassed = (employee: StoredRecord, ids: string[]) =>
    ids.length > 0 && ids.every((id) => trained.get(id)?.has(employee._id))
  return {
    allEmployees,
    restrictToRequired: allEmployees.filter((employee) =>
      necessary.some(({ _id }) => !hasPassed(employee, [_id])),
    ),
    restrictToNonTrained: allEmployees.filter((employee) => !hasPassed(employee, specIds)),
    restrictToTrained: allEmployees.filter((employee) => hasPassed(employee, specIds)),
  }
}

/** How many employees of the companies still need each training, by its id. */
export function missingCounts(records: Records, companyIds: string[]): Record<string, number> {
  const employees = employeesOf(records, companyIds)
  const trained = trainedBySpec(records)
  const counts = specsOf(records)
    .filter(isNecessary)
    .map(({ _id }): [string, number] => [
      _id,
      employees.filter((employee) => !trained.get(_id)?.has(employee._id)).length,
    ])
  return Object.fromEntries(counts.filter(([, count]) => count > 0))
}
