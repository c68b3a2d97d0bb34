import { thisMinute } from '@/core/days'
import { createReference } from '@/core/records/references'
import { isScored } from '@/features/risk'
import type { LifeCycle } from '@/framework/records/buttons/stateMachine'
import {
  addSubcontractorJob,
  guestTypeOf,
  personTypeChoice,
  subcontractorJobOf,
} from '../people/affectedPerson'
import type { NearMiss } from './nearMiss'

/** Derives what the form shows and the server doesn't keep. */
export function prepareNearMiss(record: NearMiss): void {
  const { predefinedPerson: person, relatedSubcontractorJob: lastChosen, stemmingEntityRefs = [] } = record
  if (!record._id) record.date ??= thisMinute()
  if (person) record.affectedPersonType = guestTypeOf(person) ?? person.type
  record.affectedPersonType = personTypeChoice().preset ?? record.affectedPersonType
  // A job that was replaced stays among the origins, before the one that counts.
  const chosen = stemmingEntityRefs.filter(({ _id }) => _id === lastChosen?._id)
  record.relatedSubcontractorJob = subcontractorJobOf({
    stemmingEntityRefs: [...chosen, ...stemmingEntityRefs],
  })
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
