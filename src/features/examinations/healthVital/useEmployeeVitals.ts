import type { TulanRecord } from '@/core/records/types'
import { entityService, useRead } from '@/framework/recordScreen'
import { type HealthVital, newestFirst } from './healthVital'

/** All vital signs of an employee, the newest first. */
export const useEmployeeVitals = (employee: () => TulanRecord) =>
  useRead(
    () => employee()._id,
    async (id) =>
      newestFirst(await entityService.queryList<HealthVital>('health-vital', { employeeIds: [id] })),
  )
