import { thisMinute } from '@/core/days'
import { createReference } from '@/core/records/references'
import { isScored } from '@/features/risk'
import type { LifeCycle } from '@/framework/records/buttons/stateMachine'
import type { ChosenJob } from '@/features/subcontractors'
import {
  addSubcontractorJob,
  guestTypeOf,
  personTypeChoice,
  removeSubcontractorJob,
  subcontractorJobOf,
} from '../people/affectedPerson'
import type { NearMiss } from './nearMiss'

/** Derives what the form shows and the server doesn't keep. */
export function prepareNearMiss(record: NearMiss): void {
  const { predefinedPerson: person, relatedSubcontractorJob: lastChosen, stemmingEntityRefs = [] } = record
  if (!record._id) record.date ??= thisMinute()
  if (person) record.affectedPersonType = guestTypeOf(person) ?? person.type
  record.affectedPersonType = personTypeChoice().preset ?? record.affectedPersonType
  // Older records have a job that was replaced among their origins, before the one that counts.
  const chosen = stemmingEntityRefs.filter(({ _id }) => _id === lastChosen?._id)
  record.relatedSubcontractorJob = subcontractorJobOf({
    stemmingEntityRefs: [...chosen, ...stemmingEntityRefs],
  })
}

/** The form shows the job that is among the origins, so one that is replaced or taken away leaves them, too. */
export function chooseJob(record: NearMiss, job?: ChosenJob | null): void {
  if (job?._id !== record.relatedSubcontractorJob?._id)
    for (let former; (former = subcontractorJobOf(record));) removeSubcontractorJob(record, former._id!)
  record.relatedSubcontractorJob = job
}

export function completeForSave(record: NearMiss): void {
  const { predefinedPerson: person, relatedSubcontractorJob: job } = record
  record.name ||= record.description
  if (person) record.predefinedPerson = createReference(person)
  addSubcontractorJob(record, job)
  if (job) record.relatedSubcontractorJob = createReference(job)
}

export const needsScoreFor = ({ state, riskScoring }: NearMiss, target: string): boolean =>
  state === 'AwaitingApproval' && target === 'Open' && !isScored(riskScoring)

export const lifeCycleOf = ({ state }: NearMiss): LifeCycle => ({
  next: {
    AwaitingApproval: ['Refused', 'Open'],
    Open: ['Completed'],
    ActionPlanned: ['Completed'],
    Completed: ['Open'],
    Refused: ['AwaitingApproval'],
  },
  actions: {
    Open: state === 'AwaitingApproval' ? 'ACTIONS.APPROVE' : 'NEARMISS.ACTIONS.REOPEN',
    Refused: 'ACTIONS.DENY',
    Completed: 'ACTIONS.COMPLETE',
    AwaitingApproval: 'NEARMISS.ACTIONS.RECONSIDER',
  },
})
