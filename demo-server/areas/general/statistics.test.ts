// @vitest-environment node
import { expect, test } from 'vitest'
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { baseStats } from '../../../src/catalog/tiles/index.ts'
import { companyId } from '../../seed/companies.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('every tile that the client knows has a figure', async () => {
  const admin = await server.signIn('admin')
  // An address can be named by both sources; the set asks for it once.
  const addresses = new Set([
    ...baseStats.flatMap(({ countPath }) => countPath?.address ?? []),
    ...[...entityRegistry.values()].flatMap(({ registry }) => registry.stats.map((stat) => stat.countPath)),
  ])
  const answers = await Promise.all(
    [...addresses].map(async (address) => {
      // Only the type of the count matters here, so it does no harm if nothing belongs to the
      // related user: zero is a number too.
      const { data } = await admin.post(`tulan/stats/${address}/CURRENT_YEAR?relatedUserId=x`, {})
      return [address, typeof (data as { count: unknown }).count] as const
    }),
  )
  // Comparing the list itself, not its length, makes a failure show which addresses lack a figure.
  expect(answers.filter(([, type]) => type !== 'number')).toEqual([])
})

test.each([
  ['safety', 'CERTIFICATE', 200],
  ['doctor', 'MANDATORYEXAM', 200],
  ['safety', 'MANDATORYEXAM', 403],
])('%s asks for the %s of a company, and never for the whole tenant’s', async (account, name, status) => {
  const client = await server.signIn(account)
  // With a company in the query, the right to the AUTHORIZED figure is enough, even though the
  // address asks for ALL. Without one, these names need the right to ALL itself, which none of the
  // accounts has.
  const ofCompany = await client.get(`tulan/stats/${name}/ALL?companyId=${companyId('shipyard')}`)
  const ofTenant = await client.get(`tulan/stats/${name}/ALL`)
  expect([ofCompany.status, ofTenant.status]).toEqual([status, 403])
})

test('alerts of several companies are added up, those of others left out', async () => {
  const due = async (account: string, companyIds: string[]) => {
    const client = await server.signIn(account)
    const { data } = await client.post('tulan/summary/query-consolidated', { companyIds })
    const { DAILY } = data as { DAILY: { summaryGroupRef: { _id: string }; count: number }[] }
    const alerts = DAILY.filter(({ summaryGroupRef }) => summaryGroupRef._id === 'EXAMINATION')
    // Each group may appear once at most. Two entries would mean that the companies were listed
    // side by side and not added up, and the line below would read just the first.
    expect(alerts.length).toBeLessThan(2)
    return alerts[0]?.count ?? 0
  }
  const [shipyard, motors] = [companyId('shipyard'), companyId('motors')]
  const [first, second] = [await due('admin', [shipyard]), await due('admin', [motors])]
  // Were either figure zero, the sum would equal the other one and the next check would prove
  // little.
  expect([first, second]).not.toContain(0)
  expect(await due('admin', [shipyard, motors])).toBe(first + second)
  // The company that this account may not see is dropped without an error, so the sum shrinks to
  // the shipyard's share.
  expect(await due('safety', [shipyard, motors])).toBe(first)
})
