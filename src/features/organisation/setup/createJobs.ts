/*
 * Sends a finished contract setup to the server in up to three stages: the service contract if the
 * tenant is outsourced, then the jobs side by side, then the contract again with references to
 * those jobs. Progress is kept in the setup itself, in indenture and in each draft's created, and
 * that is what lets a later call resume. The order is fixed, because jobs refer to the contract
 * and the contract's references need the created jobs.
 */
import type { Job } from '@/core/companies/job'
import { jobService } from '@/core/companies/jobService'
import { createReference } from '@/core/records/references'
import { post, put } from '@/core/records/requests'
import { ownerKindOf } from '../job/jobOwner'
import {
  assignmentsOf,
  type ContractSetup,
  type Indenture,
  isOutsourced,
  type ScopeDraft,
  type SetupTarget,
} from './contractSetup'

/**
 * The start date is asserted, not checked, so the dates must have been validated before.
 */
const periodOf = ({ startDate, endDate }: ContractSetup) =>
  ({ _class: '.TimeFramed', startDate: startDate!, endDate }) as const

/**
 * The prepared id stands before the spread, so the id of a stored contract wins. The fields after
 * the spread are taken from the setup anew and replace stored values.
 */
const indentureOf = (setup: ContractSetup, { company }: SetupTarget): Indenture => ({
  _id: setup.indentureId,
  ...setup.indenture,
  name: setup.scopes.map(({ scope }) => scope.name).join(' & '),
  companyRef: createReference(company),
  jobScopes: setup.scopes.map(({ scope: { _id, name }, weight }) => ({ _id, name, weight })),
  contractAmount: { recurral: setup.recurral, amount: setup.amount },
  durationScope: periodOf(setup),
})

function jobOf(draft: ScopeDraft, setup: ContractSetup, target: SetupTarget): Job {
  const job = { jobAssignments: assignmentsOf(draft), requiredVisits: draft.requiredVisits }
  const accountability = { _class: target.accountability }
  // Without a service contract the job has no end and starts at preparedAt, which was set when the
  // scope was switched on and so stays the same on another try.
  if (!setup.indenture) {
    const durationScope = { _class: '.NonTimeFramed', startDate: draft.preparedAt } as const
    return { ...job, durationScope, jobAccountabilityScope: accountability }
  }
  const indentureRef = { _id: setup.indenture._id!, name: setup.indenture.name, type: 'INDENTURE' }
  // The job's own amount is zero; the entered amount stands in the service contract, to which
  // indentureRef points.
  return {
    ...job,
    durationScope: periodOf(setup),
    jobAccountabilityScope: { ...accountability, contractAmount: { amount: 0 }, indentureRef },
  }
}

async function createJob(draft: ScopeDraft, setup: ContractSetup, target: SetupTarget): Promise<void> {
  const { company, owner } = target
  const place = { kind: ownerKindOf(owner.type), ownerId: owner._id, contractId: draft.contractId }
  // A failed request throws before created is set, so the draft still counts as missing next time.
  draft.created = await jobService.initiate(place, jobOf(draft, setup, target))
  if (place.kind === 'company') company.jobs = [...(company.jobs ?? []), draft.created]
}

/** Stores the service contract of a provider and a job for each scope; another try sends only what is missing. */
export async function createJobs(setup: ContractSetup, target: SetupTarget): Promise<void> {
  if (!setup.scopes.length) return
  if (isOutsourced(target) && !setup.indenture) {
    const data = indentureOf(setup, target)
    // The answer is laid over what was sent, so fields it leaves out keep their values.
    setup.indenture = { ...data, ...(await post<Indenture>('indenture', { data })) }
  }

  const missing = setup.scopes.filter(({ created }) => !created)
  // Every answer is awaited, or another try could send a job that is still on its way.
  const results = await Promise.allSettled(missing.map((draft) => createJob(draft, setup, target)))
  // allSettled itself doesn't reject, so the first failure is thrown on here. This also stops the
  // final update, which needs all the jobs.
  for (const result of results) if (result.status === 'rejected') throw result.reason

  if (!setup.indenture) return
  const indentureJobRefs = setup.scopes.map(({ created, weight }) => ({
    jobRef: created!,
    weightPercentage: weight,
  }))
  const data = { ...indentureOf(setup, target), indentureJobRefs }
  setup.indenture = { ...data, ...(await put<Indenture>('indenture', { data })) }
}
