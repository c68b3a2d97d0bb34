/*
 * Lists the kinds of records that can follow from a drill, each with its class, address, module,
 * right and title.
 */
import { ncrClass } from '@/features/incidents'
import { preventiveClass } from '@/features/risk'
import type { FollowUpKind } from '@/framework/related/useFollowUps'

/** What is made from a drill. */
export const followUpKinds: readonly FollowUpKind[] = [
  {
    recordClass: 'com.halvestor.tulan.model.incentive.Incentive',
    address: 'incentive',
    module: 'INCENTIVE',
    right: 'INCENTIVE_LIST',
    title: 'INCENTIVE.RELATED',
  },
  {
    recordClass: preventiveClass,
    address: 'preventive',
    module: 'PREVENTIVE',
    right: 'PREVENTIVE_LIST',
    title: 'PREVENTIVE.RELATED',
  },
  {
    recordClass: ncrClass,
    address: 'non-conformity',
    module: 'NCR',
    right: 'NCR_LIST',
    title: 'NCR.RELATED',
  },
]

/**
 * Derived from the list above, so a kind added there is included here too, in the same order.
 */
export const followUpClasses = followUpKinds.map(({ recordClass }) => recordClass)
