import type { EntityReference, TulanRecord } from '@/core/records/types'
import { examinationPackage } from '../healthRecord/healthRecord'
import { type TestCode, testName } from '../testItem/testItem'

export const testItemSpecClass = `${examinationPackage}.ExaminationTestItemSpec` as const

/** Tests that the members of some employee groups need, and how long a result counts. */
export interface ExaminationTestItemSpec extends TulanRecord {
  /** The server leaves an empty list out. */
  codes?: TestCode[]
  validForMonths?: number
  description?: string
  requirementStrategy?: { _class: string; dynamicGroupRefs?: EntityReference[] }
}

/** People know a requirement by its tests; few have a name of their own. */
export const specName = ({ name, codes = [] }: ExaminationTestItemSpec): string =>
  name || codes.map(testName).join(', ')
