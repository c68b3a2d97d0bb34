/*
 * Values and redirects for the routes of jobs. `newJob` makes the record that a new job's form
 * begins with, and `pageOfJob` finds the firm of a job known by its id alone, because the job's
 * page lies below its firm's.
 */
import type { Transition } from '@uirouter/core'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { PendingValues } from '@/framework/router/stateDef'
import { subcontractorClass } from '../subcontractor/subcontractor'
import type { SubcontractorJob } from './subcontractorJob'

export async function newJob({ subcontractor }: PendingValues): Promise<SubcontractorJob> {
  // The firm is still being read at this point; owner and reference can't be set before it has
  // arrived.
  const firm = await subcontractor
  return {
    _class: '.SubcontractorJob',
    ownerId: firm.ownerId,
    subcontractorRef: createReference(firm, subcontractorClass),
    requiredDocumentCategories: [],
  }
}

/** The job's page is one of its firm's; a job that is gone, or has no firm, leads to the list. */
export async function pageOfJob(transition: Transition) {
  const { subcontractorJobId } = transition.params()
  // A failed read becomes null, so the user ends up at the list instead of in a failed transition.
  const job = await entityService
    .findById<SubcontractorJob>('subcontractor-job', subcontractorJobId)
    .catch(() => null)
  const subcontractorId = job?.subcontractorRef?._id
  return subcontractorId
    ? { state: 'subcontractor.job', params: { subcontractorId, subcontractorJobId } }
    : { state: 'subcontractor-jobs', params: {} }
}
