/*
 * Queries the vital signs of one employee and wraps the result, sorted by start time, in a read
 * that components can share the handling of.
 */
import type { Read } from '@/core/read/useRead'
import type { TulanRecord } from '@/core/records/types'
import { entityService, useRead } from '@/framework/recordScreen'
import { type HealthVital, newestFirst } from './healthVital'

/** All vital signs of an employee, the newest first. */
export const readVitals = async (employeeId: string): Promise<HealthVital[]> =>
  newestFirst(await entityService.queryList<HealthVital>('health-vital', { employeeIds: [employeeId] }))

export const useEmployeeVitals = (employee: () => TulanRecord): Read<HealthVital[]> =>
  useRead(() => employee()._id, readVitals)
