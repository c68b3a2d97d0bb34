import { entityService } from '@/core/records/entityService'
import type { QueryAnswer } from '@/core/records/types'
import type { Risk } from './risk'

/** The risks that somebody's work brings. Employees may ask for their own. */
export async function queryEmployeeRisks(employeeId: string): Promise<Risk[]> {
  const path = `query/employee-risks/${employeeId}`
  const answer = await entityService.customQuery<QueryAnswer<Risk> | Risk[] | null>('risk', path, {})
  return Array.isArray(answer) ? answer : (answer?.list ?? [])
}
