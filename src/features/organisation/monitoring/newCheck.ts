import dayjs from 'dayjs'
import type { Company } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import { createReference } from '@/core/records/references'
import { clock } from '@/ui/clock'
import type { Monitorable } from './monitorable'

/** A check that is still to be described. It is planned to the end of the job, or for a year. */
export function newCheck(company: Company, job: Job): Monitorable {
  const fromDate = clock.now()
  const { _class, endDate } = job.durationScope ?? {}
  return {
    _class: '.Monitorable',
    ownerId: company.ownerId,
    fromDate,
    untilDate: _class === '.TimeFramed' ? endDate : dayjs(fromDate).add(1, 'year').valueOf(),
    jobId: job._id,
    companyRef: createReference(company),
    cronExpression: '',
  }
}
