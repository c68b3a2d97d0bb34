/*
 * Runs useCoverage against a test server and checks how records are matched to employees. Both
 * tests go through read, which waits until loading has ended.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { useCoverage } from './useCoverage'

/**
 * The server's handler looks at this variable when it answers, so a test has to fill it before it
 * calls read.
 */
let employees: { _id: string }[] = []
testServer(() => ({ status: 200, body: employees }))
beforeEach(() => void (employees = []))

async function read(records: () => Promise<{ _id: string; employeeRef?: { _id: string } }[]>) {
  const coverage = useCoverage({ strategy: () => ({ _class: '.Any' }), records })
  await vi.waitFor(() => expect(coverage.isLoading).toBe(false))
  return coverage
}

test('somebody listed twice has one row, and the records of others are only counted', async () => {
  employees = [{ _id: 'b' }, { _id: 'a' }, { _id: 'b' }]
  const of = (_id: string, employeeId: string) => ({ _id, employeeRef: { _id: employeeId } })
  // Record 2 belongs to somebody outside the list and record 3 to nobody, so neither lands in a
  // row, yet both stay among the 4 records.
  const { data } = await read(async () => [of('1', 'b'), of('2', 'gone'), { _id: '3' }, of('4', 'b')])
  expect(data!.rows.map(({ _id, records }) => [_id, records.map((one) => one._id)])).toEqual([
    ['b', ['1', '4']],
    ['a', []],
  ])
  expect([data!.employees.length, data!.records.length]).toEqual([3, 4])
})

// The list of employees is empty here because beforeEach resets it.
test("a requirement for nobody doesn't ask for everybody's records", async () => {
  const records = vi.fn(async () => [{ _id: '1' }])
  expect((await read(records)).data).toEqual({ employees: [], records: [], rows: [] })
  expect(records).not.toHaveBeenCalled()
})
