/*
 * Runs the company service against a test server whose answers each test can change or take away.
 * The tests follow a company from the request through its jobs and contract scopes to the
 * questions it answers, then cover lists of companies, approvals, places and the types that own
 * jobs. Request cache, seen requests and answers start afresh before each test, but the contract
 * scopes stay in the company module once loaded, so the order of the tests matters.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { offline } from '@/core/http/hooks'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { referenceService } from '@/core/records/referenceService'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { companyService } from './companyService'

/** Answers about real ids are cached. */
const mill = 'c'.repeat(24)
const deniz = { _id: 'u1', name: 'Deniz' }
const can = { _id: 'u2', name: 'Can' }
/**
 * The id is made of scope and number of users, which keeps the two SAFETY jobs below apart: "job
 * SAFETY 2" and "job SAFETY 1".
 */
const job = (scope: string, ...users: object[]) => ({
  _id: `job ${scope} ${users.length}`,
  jobContract: { contractScopeRef: { _id: scope } },
  jobAssignments: users.map((userRef) => ({ userRef, approvalInfo: { approved: true } })),
})
const jobs = [
  { ...job('SAFETY', deniz, can), properties: { visitOverrideInMins: '45' } },
  job('HEALTH', { _id: 'u3' }),
  job('SAFETY', deniz),
]

let answers: Record<string, unknown>
const server = testServer(({ path }) => {
  // Both "tulan/company/authorized" and "tulan/reference/countries" lose their prefix, so the keys
  // of the answers are short. A path without a key fails with 500, whereas a key that holds null
  // is answered with null.
  const body = answers[path.replace(/^tulan\/(reference\/)?/, '')]
  return body === undefined ? { status: 500, body: { Def: 'DOWN' } } : { body }
})

page.releaseVersion = '5.1'
sharedConstants.setConstants('tr', 'tr-TR')
// The tests change the answers, so these are built anew each time; without clearing the cache, a
// read could be served from an earlier test.
beforeEach(() => {
  clearCache()
  server.seen.length = 0
  answers = {
    [`company/${mill}`]: { _id: mill, name: 'Mill', ownerId: 't1' },
    'job/query': { list: jobs },
    'job-contract-scopes': [
      { _id: 'SAFETY', relatedConcepts: ['ACCIDENT', 'RISK'] },
      { _id: 'HEALTH', relatedConcepts: ['EXAMINATION'] },
    ],
  }
})

// Has to run before a test that loads the scopes. loadScopes ignores an empty list and tries again
// at the next company, but keeps the first filled one, after which RISK would count as contracted
// from the start.
it('knows what contracts are about as soon as the device has a connection again', async () => {
  const scopes = answers['job-contract-scopes']
  answers['job-contract-scopes'] = []
  const isOffline = vi.spyOn(offline, 'isOffline').mockReturnValue(true)
  expect((await companyService.getCompany(mill)).hasConceptContracted('RISK')).toBe(false)
  await referenceService.getJobContractScopes()
  isOffline.mockRestore()
  // Makes the next read go to the server again, where the scopes are now to be had.
  clearCache()
  answers['job-contract-scopes'] = scopes
  expect((await companyService.getCompany(mill)).hasConceptContracted('RISK')).toBe(true)
})

it('reads a company with its jobs, and answers questions about them', async () => {
  const company = await companyService.getCompany(mill)
  expect(server.seen.find(({ path }) => path === 'tulan/job/query')?.body).toEqual({
    jobOwningEntityIds: [mill],
  })
  // The server sent the text "45"; instrumentCompany turns it into a number.
  expect(company.jobs?.[0]?.properties).toEqual({ visitOverrideInMins: 45 })
  expect(company.getJobsRelatedToConcept('ACCIDENT')).toEqual([company.jobs?.[0], company.jobs?.[2]])
  // RISK belongs to the SAFETY scope, whose two jobs name Deniz, Can and Deniz again; each user is
  // told once.
  expect(company.getUsersAssignedToConcept('RISK')).toEqual([deniz, can])
  expect(company.hasConceptContracted('EXAMINATION')).toBe(true)
  expect(company.hasContractScope('PHARMA')).toBe(false)
  expect(company.hasJobs()).toBe(true)
  // Records are copied before they are edited.
  expect(structuredClone(company)).toEqual({ _id: mill, name: 'Mill', ownerId: 't1', jobs: company.jobs })
})

it('gives every reader a company of its own', async () => {
  const [one, other] = await Promise.all([companyService.getCompany(mill), companyService.getCompany(mill)])
  one.name = 'Changed'
  // Emptying the list reaches into the jobs, so this fails if only the company itself were copied.
  one.jobs!.length = 0
  expect(other).toMatchObject({ name: 'Mill', jobs: [{}, {}, {}] })
  // One request for the company and one for its jobs serve both readers. The scopes are already
  // loaded by the tests above and add none.
  expect(server.seen).toHaveLength(2)
})

it('gives a company without jobs when only these fail, and none when it fails itself', async () => {
  delete answers['job/query']
  const company = await companyService.getCompany(mill)
  expect(company.jobs).toBeUndefined()
  expect(company.hasJobs()).toBe(false)
  // A null answer becomes NoRecord in getCompany, while "gone" has no answer and meets the 500.
  answers['company/c2'] = null
  for (const id of ['c2', 'gone', undefined])
    await expect(companyService.getCompany(id)).rejects.toMatchObject({ _ignorable: true })
})

it('asks for the companies of a user, and rejects when they can not be read', async () => {
  const reads = [
    () => companyService.getAuthorizedCompanies({ onlyNameAndId: true, doNotStripFields: false }),
    () => companyService.getAuthorizedCompanies({ nameLikeness: 'mi', doNotStripFields: true }),
    () => companyService.getAuthorizedCompaniesByQuery({ ownerIds: ['t1'] }, { onlyNameAndId: true }),
  ]
  for (const read of reads) await expect(read()).rejects.toMatchObject({ status: 500 })
  // A false doNotStripFields is left out of the query altogether; only true is sent.
  expect(server.seen.map(({ method, query, body }) => [method, query, body])).toEqual([
    ['GET', 'onlyNameAndId=true', undefined],
    ['GET', 'nameLikeness=mi&doNotStripFields=true', undefined],
    ['POST', 'onlyNameAndId=true', { ownerIds: ['t1'] }],
  ])
  answers['company/authorized'] = [{ _id: 'c1' }]
  // The same reads now succeed, so the earlier failures were not kept.
  for (const read of reads) expect(await read()).toEqual([{ _id: 'c1' }])
})

// A missing approvalInfo counts as not approved, just like a false one. An open assignment of
// somebody else does not count.
it.each([
  [{ userRef: deniz }, true],
  [{ userRef: deniz, approvalInfo: { approved: false } }, true],
  [{ userRef: deniz, approvalInfo: { approved: true } }, false],
  [{ userRef: can }, false],
])('the assignment %j waits for the approval of Deniz: %s', async (assignment, expected) => {
  page.user = new SessionUser({ ...deniz, account: { _id: 'a1' } })
  // The first job has no assignments at all and must be passed over.
  const company = { jobs: [{}, { jobAssignments: [assignment] }] }
  expect(await companyService.isUnapprovedJobsForCurrentUserPresentWithinCompany(company)).toBe(expected)
})

it('tells the places of companies once each, in the order of the language', async () => {
  // Keys that are whole numbers come out in ascending order, so the list arrives as Çin, Almanya,
  // Türkiye, ABD and really has to be sorted. Almanya drops out because no company names 276.
  const names = { '792': 'Türkiye', '40': 'Çin', '840': 'ABD', '276': 'Almanya' }
  answers.countries = Object.entries(names).map(([_id, name]) => ({ _id, name }))
  const companies = ['792', '840', '40', '792'].map((countryId) => ({ address: { countryId } }))
  const countries = await companyService.getSelectableCountries([...companies, {}])
  expect(countries.map(({ name }) => name)).toEqual(['ABD', 'Çin', 'Türkiye'])
  await expect(companyService.getSelectableProvinces(companies)).rejects.toMatchObject({ status: 500 })
})

const classOf = (name: string) => `com.halvestor.tulan.model.company.${name}`
// A company adds its departments and zones where their modules are active. A department or zone
// counts only under its own module, so a zone with just DEPARTMENT_JOB gives nothing.
it.each([
  [classOf('HseCompany'), ['DEPARTMENT_JOB', 'ZONE_JOB'], ['HseCompany', 'Department', 'Zone']],
  [classOf('HseCompany'), [], ['HseCompany']],
  [classOf('Department'), ['DEPARTMENT_JOB', 'ZONE_JOB'], ['Department']],
  [classOf('Zone'), ['DEPARTMENT_JOB'], []],
  [classOf('PharmaCompany'), ['ZONE_JOB'], ['PharmaCompany']],
])('under %s with %j jobs belong to %j', (type, modules, expected) => {
  const user = new SessionUser({ ...deniz, account: { _id: 'a1' } })
  user.isModuleEnabled = (module) => modules.some((id) => id === module)
  expect(companyService.getJobOwningEntityTypes(user, { type })).toEqual(expected.map(classOf))
  // The short code owns jobs itself but brings no parts, since these are compared with the full
  // class name.
  expect(companyService.getJobOwningEntityTypes(user, { type: 'COMPANY' })).toEqual(['COMPANY'])
  expect(companyService.getJobOwningEntityTypes(user, null)).toEqual([])
})
