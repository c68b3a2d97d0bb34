/*
 * Describes the two kinds of record that can follow from a measurement, each with the class,
 * address, module, right and title by which it is listed.
 */
import { ncrClass } from '@/features/incidents'
import { preventiveClass } from '@/features/risk'
import type { FollowUpKind } from '@/framework/related/useFollowUps'

/** The findings and corrective actions that are raised from a measurement. */
export const followUpKinds: readonly FollowUpKind[] = [
  {
    recordClass: ncrClass,
    address: 'non-conformity',
    module: 'NCR',
    right: 'NCR_LIST',
    title: 'MEASUREMENT.RELATED_NCRS',
  },
  {
    recordClass: preventiveClass,
    address: 'preventive',
    module: 'PREVENTIVE',
    right: 'PREVENTIVE_LIST',
    title: 'PREVENTIVE.RELATED',
  },
]

/**
 * Derived from the list, so a kind added there is included here.
 */
export const followUpClasses = followUpKinds.map(({ recordClass }) => recordClass)
