import type { ModuleCondition, ModuleId, RecordAddress } from '@/catalog'
import type { SessionUser } from '@/core/session/sessionUser'
import { suggestionClass } from '../suggestion/suggestionClass'

/** What employees can report, in the order in which it is offered. */
export interface SubmissionType {
  /** The record's class. */
  _id: string
  module: ModuleId
  /** Key of what the choice says; its explanation is the text of the class. */
  label: string
  icon: string
  address: RecordAddress
  /** The page of a record, with the parameter that names it. */
  state: 'nonConformity.main' | 'near-miss' | 'suggestion'
  param: string
  /** The field that says when something was noticed. */
  date?: 'findingDate' | 'date'
}

export const submissionTypes: readonly SubmissionType[] = [
  {
    _id: 'com.halvestor.tulan.model.ncr.NonConformity',
    module: 'VELSHARE_NCR',
    label: 'NCR.ACTIONS.NEW',
    icon: 'fa-triangle-exclamation',
    address: 'non-conformity',
    state: 'nonConformity.main',
    param: 'nonConformityId',
    date: 'findingDate',
  },
  {
    _id: 'com.halvestor.tulan.model.nearmiss.NearMiss',
    module: 'VELSHARE_NEARMISS',
    label: 'NEARMISS.ACTIONS.NEW',
    icon: 'fa-person-falling',
    address: 'near-miss',
    state: 'near-miss',
    param: 'nearMissId',
    date: 'date',
  },
  {
    _id: suggestionClass,
    module: 'VELSHARE_SUGGESTION',
    label: 'SUGGESTION.NEW',
    icon: 'fa-lightbulb',
    address: 'suggestion',
    state: 'suggestion',
    param: 'suggestionId',
  },
]

/** Any of them lets employees report something. */
export const anySubmission = {
  anyOf: ['VELSHARE_NCR', 'VELSHARE_NEARMISS', 'VELSHARE_SUGGESTION'],
} satisfies ModuleCondition

export const offeredTypes = (user: Pick<SessionUser, 'isModuleEnabled'>): SubmissionType[] =>
  submissionTypes.filter(({ module }) => user.isModuleEnabled(module))
