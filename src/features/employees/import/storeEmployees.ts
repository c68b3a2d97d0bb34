/*
 * Groups employees by company and posts the groups one after another, stopping at the first that
 * fails. Stored rows are remembered by object identity, so a repeated call must pass the same
 * objects for them to be left out.
 */
import { findImported, inform, sendRows, t } from '@/framework/importScreen'
import type { Employee } from '../employee/employee'

const stored = new WeakSet<Employee>()

/** The server takes one company's employees a request. A second try leaves out those that it has taken. */
export async function storeEmployees(employees: readonly Employee[], fallbackId: string): Promise<boolean> {
  const waiting = new Map<string, Employee[]>()
  for (const employee of employees) {
    if (stored.has(employee)) continue
    const companyId = employee.companyRef?._id ?? fallbackId
    if (!waiting.has(companyId)) waiting.set(companyId, [])
    waiting.get(companyId)!.push(employee)
  }
  for (const [companyId, data] of waiting) {
    const segments = ['company', companyId, 'employees']
    const findOutcome = () => findImported('employee', data)
    const { ok } = await sendRows(data, { method: 'POST', root: 'tulan', segments, data, findOutcome })
    if (!ok) {
      tellOfStored(employees)
      return false
    }
    for (const employee of data) stored.add(employee)
  }
  return true
}

function tellOfStored(employees: readonly Employee[]): void {
  const done = employees.filter((employee) => stored.has(employee)).length
  // The count includes rows from earlier tries. When nothing has been stored yet, no message about
  // a partly done import is shown.
  if (done) void inform({ message: t('EMPLOYEE_IMPORT.PARTLY_STORED', { done, total: employees.length }) })
}
