/*
 * Checks through the HTTP routes that a calculated metric follows the value it depends on, and
 * that bulk deletion takes back only values entered in the current month. The steps build on each
 * other: the changed value is the one deleted at the end.
 */
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
const monthStart = (monthsAgo: number) => {
  const now = new Date()
  // `Date` carries negative months into the year before, so in January one month ago is December.
  return new Date(now.getFullYear(), now.getMonth() - monthsAgo).getTime()
}

test('a value changes what follows from it, and is deleted by the month only while it is new', async () => {
  const admin = await server.signIn('admin')
  const guard = await server.signIn('security')
  const [company] = ((await admin.post('tulan/company/query', {})).data as { list: StoredRecord[] }).list
  const ofMonth = (monthsAgo: number, ...specIds: string[]) => ({
    companyIds: [company!._id],
    specIds,
    validOnDateFrom: monthStart(monthsAgo),
    validOnDateTo: monthStart(monthsAgo - 1) - 1,
  })
  const find = async (monthsAgo: number, specId: string) => {
    const { data } = await admin.post('tulan/metric/query', ofMonth(monthsAgo, specId))
    return (data as { list: (StoredRecord & { value: number })[] }).list
  }
  const employees = (await find(1, 'employee_count'))[0]!.value
  const [nearMisses] = await find(1, 'near_miss_count')
  // Twice the number of employees makes the figure per employee exactly 2, whatever the seed
  // holds.
  await admin.put('tulan/metric', { ...nearMisses, value: employees * 2 })
  expect(await find(1, 'near_miss_per_employee')).toMatchObject([{ value: 2 }])

  const remove = (who: typeof admin, monthsAgo: number) =>
    who.post('tulan/metric/delete/bulk', ofMonth(monthsAgo, 'near_miss_count'))
  expect((await remove(guard, 1)).status).toBe(403)
  // These two calls must delete nothing: the first value was entered in an earlier month, and the
  // second query names neither a company nor a metric.
  await remove(admin, 5)
  await admin.post('tulan/metric/delete/bulk', { ...ofMonth(1), companyIds: [] })
  expect([await find(1, 'near_miss_count'), await find(5, 'near_miss_count')]).toMatchObject([[{}], [{}]])
  await remove(admin, 1)
  // With its input gone the calculated figure disappears too, though only the input was asked for.
  expect([await find(1, 'near_miss_count'), await find(1, 'near_miss_per_employee')]).toEqual([[], []])
})
