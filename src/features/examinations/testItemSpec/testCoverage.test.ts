/*
 * Checks the tiles and the latest result with three employees who have both, one and none of two
 * needed tests.
 */
import { expect, test } from 'vitest'
import type { ExaminationTestItem } from '../testItem/testItem'
import { resultOf, testTiles } from './testCoverage'

const [urine, blood] = [
  { _id: '24356-8', name: 'Urinalysis' },
  { _id: '58410-2', name: 'Complete blood count' },
]
const result = (testCode: typeof urine, completionDate: number): ExaminationTestItem => ({
  testCode,
  completionDate,
})
const rowOf = (_id: string, records: ExaminationTestItem[]) => ({
  _id,
  employee: { _id, name: _id },
  records,
})

test('who has every test, and how many are missing; a repeated test covers once', () => {
  const rows = [
    rowOf('all', [result(urine!, 1), result(urine!, 2), result(blood!, 1)]),
    rowOf('one', [result(blood!, 1)]),
    rowOf('none', []),
  ]
  const records = rows.flatMap((row) => row.records)
  const counts = testTiles({ employees: [], records, rows }, [urine!, blood!]).map(({ count }) => count)
  // Three employees, 1 with both tests and 2 without; 4 results, 3 × 2 = 6 needed, and 0 + 1 + 2 =
  // 3 missing. The repeated urinalysis is among the 4, so results and missing tests don't add up
  // to 6.
  expect(counts).toEqual([3, 1, 2, 4, 6, 3])
  expect(resultOf(rows[0]!, urine!)?.completionDate).toBe(2)
})
