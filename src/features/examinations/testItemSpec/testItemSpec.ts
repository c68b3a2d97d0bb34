import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Coverage, CoverageRow, CoverageTile } from '@/features/employees'
import { examinationPackage } from '../healthRecord/healthRecord'
import { type ExaminationTestItem, type TestCode, testName } from '../testItem/testItem'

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

type Row = CoverageRow<ExaminationTestItem>

/** The employee's latest result of a test. */
export const resultOf = ({ records }: Row, code: TestCode): ExaminationTestItem | undefined =>
  records
    .filter(({ testCode }) => testCode?._id === code._id)
    .toSorted((one, other) => Number(other.completionDate) - Number(one.completionDate))[0]

export const missingTests = (row: Row, codes: readonly TestCode[]): TestCode[] =>
  codes.filter((code) => !resultOf(row, code))

export function coverageTiles(
  { rows, records }: Coverage<ExaminationTestItem>,
  codes: readonly TestCode[],
): CoverageTile[] {
  const missing = rows.map((row) => missingTests(row, codes).length)
  const incomplete = missing.filter(Boolean).length
  const tile = (name: string, kind: CoverageTile['kind'], count: number): CoverageTile => ({
    label: `EXAMINATION_TEST_ITEM.${name}`,
    kind,
    count,
  })
  return [
    tile('TOTAL_EMPLOYEES', 'required', rows.length),
    tile('TESTED_EMPLOYEES', 'present', rows.length - incomplete),
    tile('MISSING_EMPLOYEES', 'missing', incomplete),
    tile('TOTAL_TESTS_DONE', 'present', records.length),
    tile('TOTAL_TESTS_REQUIRED', 'required', rows.length * codes.length),
    tile(
      'TOTAL_MISSING_TESTS',
      'missing',
      missing.reduce((sum, count) => sum + count, 0),
    ),
  ]
}
