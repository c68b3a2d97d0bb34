/*
 * Runs the service against a test server and checks what it keeps between calls, what it asks for
 * again and how failures reach the caller. The service holds the risk policy, the available
 * methods and the methods set by a screen in module state, beneath which the request layer has a
 * cache of its own. Both have to be emptied before each test, or an earlier answer would stand in
 * for the one a test sets up.
 */
import { beforeEach, expect, it } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { managingEntityService as service, type RiskScoringMethodPolicy } from './managingEntityService'

const classOf = (name: string) => `com.halvestor.tulan.model.managingentity.config.${name}`
const risk = { _class: 'com.halvestor.tulan.model.risk.Risk' }
const policy: RiskScoringMethodPolicy = {
  _class: classOf('RiskScoringMethodPolicyConfigStrategy'),
  applicableRiskScoringMethods: ['MATRIX', 'FINE_KINNEY'],
  entityTypeApplicableRiskScoringMethods: { [risk._class]: ['SIMPLIFIED'] },
}
/**
 * With the restriction on, only the list of the record's own class counts, and the general list is
 * ignored.
 */
const restricted = { ...policy, entityTypeRiskScoringMethodRestrictionEnabled: true }

const server = testServer()
/** False for a server that fails. */
function answerWith(body: unknown): void {
  server.answer = () => (body === false ? { status: 500, body: { Def: 'DOWN' } } : { body })
}

page.releaseVersion = '5.1'
// `getConstants` stays pending until a language is set, so whatever awaits it would never go on.
sharedConstants.setConstants('tr', 'tr-TR')
beforeEach(() => {
  clearCache()
  // This drops the policy and also the methods that a screen has set.
  service.invalidateApplicableRiskScoringMethods()
  service.invalidateAvailableRiskScoringMethods()
  answerWith(policy)
  server.seen.length = 0
})

// Without a record there is no class to look up, so the restricted policy gives the tenant an
// empty list, not the general one. A missing list or a missing policy gives an empty list too.
it.each([
  [policy, ['MATRIX', 'FINE_KINNEY'], ['MATRIX', 'FINE_KINNEY']],
  [restricted, ['SIMPLIFIED'], []],
  [{ _class: policy._class }, [], []],
  [null, [], []],
])('under the policy %j risks have the methods %j, and the tenant %j', async (answer, ofRisks, ofTenant) => {
  answerWith(answer)
  expect(await service.getApplicableRiskScoringMethods(risk)).toEqual(ofRisks)
  expect(await service.getApplicableRiskScoringMethods()).toEqual(ofTenant)
})

it('reads the policy once for all who ask, and again when it has to', async () => {
  const both = await Promise.all([
    service.getApplicableRiskScoringMethods(),
    service.getApplicableRiskScoringMethods(),
  ])
  // Each caller gets a copy, so taking a method out of one answer must not change the other.
  both[0].pop()
  expect(both[1]).toEqual(['MATRIX', 'FINE_KINNEY'])
  await service.getApplicableRiskScoringMethods(risk)
  expect(server.seen.map(({ path }) => path)).toEqual([
    `tulan/managing-entity-config-strategy/present-or-default/class/${policy._class}`,
  ])
  answerWith(restricted)
  expect(await service.getApplicableRiskScoringMethods(risk, true)).toEqual(['SIMPLIFIED'])
  // Methods set by a screen replace the general list only. A forced general read drops them, and
  // the restricted policy read before then yields `[]`.
  service.setApplicableRiskScoringMethods(['PEAR'])
  expect(await service.getApplicableRiskScoringMethods()).toEqual(['PEAR'])
  expect(await service.getApplicableRiskScoringMethods(null, true)).toEqual([])
})

it('tells that the policy can not be read, and asks again the next time', async () => {
  answerWith(false)
  const asked = [service.getApplicableRiskScoringMethods(risk), service.getApplicableRiskScoringMethods()]
  // Both callers wait for the same request, so both are rejected. The failure isn't kept, which
  // lets the next call ask anew.
  for (const answer of asked) await expect(answer).rejects.toMatchObject({ status: 500 })
  answerWith(policy)
  expect(await service.getApplicableRiskScoringMethods(risk)).toEqual(['MATRIX', 'FINE_KINNEY'])
})

it('answers from a saved policy, also when an older one arrives after it', async () => {
  let arrive = () => {}
  const older = new Promise<void>((resolve) => (arrive = resolve))
  server.answer = async ({ method }) => {
    if (method === 'GET') await older
    return { body: method === 'GET' ? policy : restricted }
  }
  // The read is under way but held back on the server until `arrive` is called, after the update
  // has been saved.
  const early = service.getApplicableRiskScoringMethods(risk)
  await service.updateConfigStrategy(restricted)
  arrive()
  // Whoever asked early still gets the older answer, but it no longer replaces the saved policy.
  // The next call therefore gives `SIMPLIFIED` without a third request.
  expect(await early).toEqual(['MATRIX', 'FINE_KINNEY'])
  expect(await service.getApplicableRiskScoringMethods(risk)).toEqual(['SIMPLIFIED'])
  expect(server.seen).toHaveLength(2)
})

it('keeps the available methods when they can not be read again', async () => {
  // A failure and an empty list are treated alike: the last known methods stay, and at first there
  // are none.
  for (const nothing of [false, []]) {
    clearCache()
    answerWith(nothing)
    expect(await service.getAvailableRiskScoringMethods()).toEqual([])
  }
  clearCache()
  answerWith(['MATRIX'])
  expect(await service.getAvailableRiskScoringMethods()).toEqual(['MATRIX'])
  clearCache()
  answerWith(false)
  expect(await service.getAvailableRiskScoringMethods(true)).toEqual(['MATRIX'])
})

it('tells what became of a strategy', async () => {
  // The id is checked before a request is made, so `server.seen` stays empty.
  await expect(service.getConfigStrategyByClass('Score' as never)).rejects.toThrow(
    'Unknown strategy ID: Score',
  )
  expect(server.seen).toEqual([])
  answerWith(false)
  await expect(service.getConfigStrategyByClass('ScoreCard')).rejects.toMatchObject({ status: 500 })
  const strategy = { _class: classOf('ScoreCardConfigStrategy') }
  // A failed write gets a message of its own and `_ignorable`, whereas the failed read above keeps
  // the server's status.
  const failures: [Promise<unknown>, string][] = [
    [service.insertConfigStrategy(strategy), 'Failed to insert config strategy'],
    [service.updateConfigStrategy(strategy), 'Failed to update config strategy'],
    [service.deleteConfigStrategyById('s1'), 'Failed to delete config strategy'],
  ]
  for (const [call, message] of failures)
    await expect(call).rejects.toMatchObject({ message, _ignorable: true })
})

it('names the tenants of a user who has several', async () => {
  const userOf = (...ownerIds: string[]) => new SessionUser({ _id: 'u1', account: { _id: 'a1' }, ownerIds })
  answerWith({ t2: 'Second', t3: 'Third', t1: 'First' })
  // With fewer than two tenants there is nothing to choose from, so no request goes out.
  expect(await service.queryOnlyActiveManagingEntityNames(userOf('t1'))).toEqual([])
  expect(server.seen).toEqual([])
  // The result follows the order of the user's ids, not the server's. `t9` is left out for want of
  // a name, and `t3` because it isn't the user's.
  expect(await service.queryOnlyActiveManagingEntityNames(userOf('t1', 't9', 't2'))).toEqual([
    { _id: 't1', name: 'First' },
    { _id: 't2', name: 'Second' },
  ])
})

it('offers a contractor contract the tenants that have a name, and never takes a failure for none', async () => {
  answerWith({ t2: 'Second', t3: '' })
  expect(await service.queryAllActiveManagingEntityNamesForContractorContract()).toEqual([
    { _id: 't2', name: 'Second', type: 'MANAGING_ENTITY' },
  ])
  // The server still answers with the object of names; as that is no array, it counts as no
  // companies.
  expect(await service.retrieveCompaniesOfOtherEntity({ _id: 't2' })).toEqual([])
  answerWith(false)
  // A failure rejects, so callers can tell it from an empty list.
  await expect(service.queryAllActiveManagingEntityNamesForContractorContract()).rejects.toThrow()
  await expect(service.retrieveCompaniesOfOtherEntity({ _id: 't2' }, { showError: false })).rejects.toThrow()
})
