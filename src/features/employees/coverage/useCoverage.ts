import { type Read, useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { fieldsToTellApart } from '@/framework/fields/picker/apart'
import type { Employee } from '../employee/employee'

/** What an employee has to show for a requirement: a handover, a test, a permit, an immunity. */
export interface Proof {
  employeeRef?: EntityReference
}

export interface CoverageRow<Kind extends Proof> {
  /** The employee's. */
  _id: string
  employee: Employee
  /** In the server's order. */
  records: Kind[]
}

export interface Coverage<Kind extends Proof> {
  /** As the server lists them, which may name somebody twice. */
  employees: Employee[]
  /** Also those of people whom the requirement doesn't cover. */
  records: Kind[]
  /** One for each employee. */
  rows: CoverageRow<Kind>[]
}

export interface CoverageTile {
  /** Key of a text. */
  label: string
  count: number
  /** Whether it counts what is needed, what is there, or what is lacking. */
  kind: 'required' | 'present' | 'missing'
  /** Stands after the number. */
  remark?: string
}

export interface CoverageOptions<Kind extends Proof> {
  /** Everything is read anew each time this becomes true; without it, once. */
  when?(): boolean
  /** The requirement strategy; without one the requirement is for everybody. */
  strategy(): object | undefined
  /** Not called when nobody is covered: an empty list of ids would not narrow a query. */
  records(employeeIds: string[]): Promise<Kind[]>
}

export function coverageOf<Kind extends Proof>(employees: Employee[], records: Kind[]): Coverage<Kind> {
  const rows = new Map<string | undefined, CoverageRow<Kind>>()
  for (const employee of employees)
    if (!rows.has(employee._id)) rows.set(employee._id, { _id: employee._id!, employee, records: [] })
  for (const record of records) rows.get(record.employeeRef?._id)?.records.push(record)
  return { employees, records, rows: [...rows.values()] }
}

async function requiredEmployees(strategy: object | undefined): Promise<Employee[]> {
  if (strategy) return (await post<Employee[] | null>('employee/show-required', { data: strategy })) ?? []
  const fields = ['occupation', 'name', ...fieldsToTellApart('EMPLOYEE')]
  return entityService.queryList<Employee>('employee', { notPaged: true, pageSize: -1, fields })
}

/**
 * Reads whom a requirement covers and what each of them has; if either fails, the whole read has failed.
 *
 * @example
 * const coverage = useCoverage({
 *   when: () => screen.isViewed,
 *   strategy: () => record.requirementStrategy,
 *   records: (employeeIds) => entityService.queryList<Permit>('activity-permission', { employeeIds }),
 * })
 */
export function useCoverage<Kind extends Proof>(options: CoverageOptions<Kind>): Read<Coverage<Kind>> {
  return useRead(options.when ?? (() => true), async () => {
    const employees = await requiredEmployees(options.strategy())
    const records = employees.length ? await options.records(employees.map(({ _id }) => _id!)) : []
    return coverageOf(employees, records)
  })
}
