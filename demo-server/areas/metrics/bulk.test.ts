/*
 * Checks the monthly metrics of one company from both ends: which values are still asked for, and
 * what a bulk import takes or refuses. The list of missing specs is read before and after the
 * import, and the difference must be exactly the one accepted value.
 */
import { expect, test } from 'vitest'
import { companyId } from '../../seed/companies.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
const metal = companyId('metal')
const now = new Date()
/**
 * Local midnight on the first of the month. Date carries over the year, so in December month(1) is
 * January.
 */
const month = (ahead = 0) => new Date(now.getFullYear(), now.getMonth() + ahead).getTime()

interface Requirement {
  requiredAndNotPresentMetricSpecsPerCompany: Record<string, { _id: string }[]>
  alreadyInputtedMetrics: { name: string }[]
}

test('a month asks for what is missing, takes it once, and says what it refuses', async () => {
  const admin = await server.signIn('admin')
  const ask = async () => {
    const asked = { companyIds: [metal], validOnDate: month() }
    return (await admin.post('tulan/metric/get-required-specs?respectRoleRights=true', asked))
      .data as Requirement
  }
  const missing = async () =>
    (await ask()).requiredAndNotPresentMetricSpecsPerCompany[metal]!.map(({ _id }) => _id)
  const before = await missing()
  expect(before).toContain('near_miss_count')
  expect((await ask()).alreadyInputtedMetrics.map(({ name }) => name)).toEqual([
    'employee_count',
    'worked_hours',
  ])

  // Twelve hours are added, so values are dated noon on the first while the question asks for
  // midnight; both have to count as the same month.
  const value = (code: string, text: string, validOnDate = month()) => ({
    companyRef: { _id: metal, name: 'Metal', type: 'COMPANY' },
    specRef: { _id: code, name: code },
    validOnDate: validOnDate + 12 * 3_600_000,
    value: text,
  })
  // Only the first can be taken. The others repeat it, give a value already present, are not a
  // number, or lie in the next month, which makes four warnings.
  const newEntities = [
    value('near_miss_count', '2.125'),
    value('near_miss_count', '3'),
    value('employee_count', '70'),
    value('lost_days', 'many'),
    value('lost_days', '1', month(1)),
  ]
  const sent = { newEntities, _class: '.BulkImport' }
  // Sent first by an account that must be refused; had it stored anything, the administrator's
  // import would find near_miss_count already taken.
  expect((await (await server.signIn('security')).post('tulan/metric/import/bulk', sent)).status).toBe(403)
  const { data } = await admin.post('tulan/metric/import/bulk', sent)
  expect(data).toMatchObject({
    newEntities: [{ name: 'near_miss_count', value: 2.125 }],
    warnings: [{}, {}, {}, {}],
  })
  expect(await missing()).toEqual(before.filter((id) => id !== 'near_miss_count'))
})
