import type { HealthPlaceProps } from '../healthRecord/health'
import type { ExaminationTestItem, TestCode } from '../testItem/testItem'

/** The tests of a health record, for what fills them in several at a time. */
export interface HealthTests {
  /** A test for this record that is not in its list yet: asked for, or with a result of today. */
  newItem(testCode: TestCode, as: 'request' | 'result'): ExaminationTestItem
  add(items: readonly ExaminationTestItem[]): void
}

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** Beside the button that adds a test, while the record is edited. */
    'health.quickTests': HealthPlaceProps & { tests: HealthTests }
  }
}
