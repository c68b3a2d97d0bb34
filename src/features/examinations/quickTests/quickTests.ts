import type { TulanRecord } from '@/core/records/types'
import type { TestCode } from '../testItem/testItem'

export const testSetClass = 'com.halvestor.tulan.model.template.examinationtest.CustomExaminationTestTemplate'

/** Tests that a user often asks for together. */
export interface TestSet extends TulanRecord {
  testCodes?: TestCode[]
}
