/*
 * Finds out which needed tests each employee has a result for and hands the numbers to
 * `coverageTiles`. `resultOf` answers for one employee and one test, `missingTests` keeps the
 * codes for which it finds nothing, and `testTiles` counts those for each row.
 */
import { type Coverage, type CoverageRow, type CoverageTile, coverageTiles } from '@/features/employees'
import type { ExaminationTestItem, TestCode } from '../testItem/testItem'

type Row = CoverageRow<ExaminationTestItem>

/** The employee's latest result of a test. */
export const resultOf = ({ records }: Row, code: TestCode): ExaminationTestItem | undefined =>
  records
    .filter(({ testCode }) => testCode?._id === code._id)
    .toSorted((one, other) => Number(other.completionDate) - Number(one.completionDate))[0]

/**
 * The age of a result doesn't matter here, and an employee without records lacks every code.
 */
export const missingTests = (row: Row, codes: readonly TestCode[]): TestCode[] =>
  codes.filter((code) => !resultOf(row, code))

export const testTiles = (
  coverage: Coverage<ExaminationTestItem>,
  codes: readonly TestCode[],
): CoverageTile[] =>
  coverageTiles(coverage, {
    needed: codes.length,
    // Counts codes, not records: two results of one test cover one code, though they add 2 to
    // `present`.
    lacking: (row) => missingTests(row, codes).length,
    present: coverage.records.length,
    labels: [
      'EXAMINATION_TEST_ITEM.TOTAL_EMPLOYEES',
      'EXAMINATION_TEST_ITEM.TESTED_EMPLOYEES',
      'EXAMINATION_TEST_ITEM.MISSING_EMPLOYEES',
      'EXAMINATION_TEST_ITEM.TOTAL_TESTS_DONE',
      'EXAMINATION_TEST_ITEM.TOTAL_TESTS_REQUIRED',
      'EXAMINATION_TEST_ITEM.TOTAL_MISSING_TESTS',
    ],
  })
