/*
 * Calls the reference service against a test server and checks both what comes back and which
 * requests went out. The answer, the language and the release version are set before each test, so
 * requests can be compared as whole strings. The first tests settle what is kept: a list that was
 * read, but no failure. The later ones cover how paths are built and how an answer is filtered,
 * joined, sorted or named.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { offline } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { useRealTexts } from '@/ui/testTexts'
import { referenceService } from './referenceService'

// What is read stays for the page's life, so each test asks for lists of its own.
const a = { _id: '1', name: 'A' }
const b = { _id: '2', name: 'B' }

let server: ReturnType<typeof testServer>
beforeEach(() => {
  clearCache()
  page.releaseVersion = '5.1'
  sharedConstants.setConstants('tr', 'tr-TR')
  // The default answer stands out of name order, so a list that was sorted on the way shows.
  server = testServer(() => ({ body: [b, a] }))
})
// A test that fails halfway would otherwise leave its spy behind, and the next ones would run
// offline.
afterEach(() => vi.restoreAllMocks())

/**
 * A request without a query keeps its trailing `?`, as the expected `tulan-status/info?` does.
 */
const sent = () => server.seen.map(({ path, query }) => `${path}?${query}`)
const language = 'language=TR&releaseVersion=5.1'

it('reads a list once, and gives everyone a copy', async () => {
  const together = await Promise.all([referenceService.getVaccines(), referenceService.getList('vaccines')])
  // Sorting works in place: the first caller now holds A, B, and the second must still see B, A.
  together[0].sort((one, other) => one.name.localeCompare(other.name))
  expect(together[1]).toEqual([b, a])
  // With the HTTP cache emptied, only a list kept by the service itself can spare the next call a
  // request.
  clearCache()
  expect(await referenceService.getVaccines()).toEqual([b, a])
  expect(sent()).toEqual([`tulan/reference/vaccines?${language}`])
})

it('reads a list again for other parameters, and after a failure', async () => {
  await referenceService.getList('machinery-types')
  // The failed answer carries a list too, which must not be taken for a result.
  server.answer = () => ({ status: 500, body: [a] })
  const press = () => referenceService.getList('machinery-types', { group: 'press' })
  await expect(press()).rejects.toMatchObject({ _ignorable: true })
  server.answer = () => ({ body: [a] })
  expect(await press()).toEqual([a])
  // One request without parameters, one for `press` that failed, and one for `press` again.
  expect(server.seen).toHaveLength(3)
})

it('keeps nothing of a list that an offline device lacks', async () => {
  server.answer = () => ({ status: 404, body: { error: 'OFFLINE_NOT_CACHED' } })
  const isOffline = vi.spyOn(offline, 'isOffline').mockReturnValue(true)
  await expect(referenceService.getPCodes()).rejects.toMatchObject({ offlineNotCached: true })
  // The same call has to reach the server now; a kept rejection would fail here again.
  isOffline.mockReturnValue(false)
  clearCache()
  server.answer = () => ({ body: [a] })
  expect(await referenceService.getPCodes()).toEqual([a])
})

// Each row pairs the expected request with the call that makes it. Values are encoded as one path
// segment, so the slash in `A/B` becomes `%2F` and doesn't split the path.
it.each<[string, () => Promise<unknown>]>([
  [`tulan/reference/employee-titles/A%2FB?${language}`, () => referenceService.getEmployeeTitles('A/B')],
  [`tulan/reference/dynagroups/RISK_GROUPS?${language}`, () => referenceService.getRiskGroups()],
  [`tulan/reference/root-cause-categories/?${language}`, () => referenceService.getRootCauseCategoryLists()],
  [`tulan/reference/loinclist?${language}&frequent=true`, () => referenceService.getFrequentLoincs()],
  [
    `tulan/reference/occupationcodes-similar/kaynak%C3%A7%C4%B1%20%2F%20%3F?${language}`,
    () => referenceService.findSimilarOccupationCodes('kaynakçı / ?'),
  ],
  [`tulan/reference/video/137?${language}`, () => referenceService.getVideoById('137')],
  [
    `tulan/reference/zone-all-children/owner/zone?${language}`,
    () => referenceService.getAllChildrenOfZone('zone', 'owner'),
  ],
  [
    `tulan/reference/enum/com.halvestor.tulan.model.pharma.adverse.SubmitterType?${language}`,
    () => referenceService.getSubmitterTypes(),
  ],
  ['admin/list-authentication-services?', () => referenceService.getAuthenticationServices()],
  ['tulan-status/info?', () => referenceService.getJsonFromUrl('tulan-status/info')],
])('asks %s', async (request, call) => {
  expect(await call()).toEqual([b, a])
  expect(sent()).toEqual([request])
})

it('has an empty list where the server has none, but no entry', async () => {
  // Lists turn null into an empty array, while the lookup of a single code passes null on.
  server.answer = () => ({ body: null })
  expect(await referenceService.getImmunizations()).toEqual([])
  expect(await referenceService.getEmployeeSkills('new tenant')).toEqual([])
  expect(await referenceService.getMedicalComplaints()).toEqual([])
  expect(await referenceService.getMedulaBranchCodeOf('0')).toBeNull()
})

it('leaves out entries that only group others', async () => {
  server.answer = () => ({
    body: [
      { ...a, nonSelectable: true },
      { ...b, nonSelectable: false },
    ],
  })
  // The flag's value decides, not its presence: B has the field as false and stays.
  expect(await referenceService.getInjuryBodyParts()).toEqual([{ ...b, nonSelectable: false }])
})

it('joins the categories of all sustainability standards', async () => {
  server.answer = () => ({ body: { GRI: [b, a], SASB: [a] } })
  // A belongs to both standards and comes twice, since joining drops no duplicates.
  expect(await referenceService.getSustainabilityCategories()).toEqual([b, a, a])
})

it('sorts resource categories as the language does, and keeps no failure', async () => {
  const category = (name: string, categoryScope = 'PERSON') => ({ _id: name, name, categoryScope })
  server.answer = () => ({ status: 500, body: [category('Failure')] })
  // Here a failure gives an empty list instead of a rejection, and the next call must ask again.
  expect(await referenceService.getResourceCategories()).toEqual([])
  page.currentLocale = 'tr-TR'
  server.answer = () => ({
    body: ['Vinç', 'Şantiye', 'Çizim', 'Sağlık', 'Diploma'].map((name) => category(name)),
  })
  const names = (await referenceService.getResourceCategoriesForCategoryScope('PERSON')).map(
    ({ name }) => name,
  )
  // Turkish puts Ç before D and Ş after S; compared by character codes, both would come after
  // Vinç.
  expect(names).toEqual(['Çizim', 'Diploma', 'Sağlık', 'Şantiye', 'Vinç'])
  expect(await referenceService.getResourceCategoriesForCategoryScope('EQUIPMENT')).toEqual([])
})

// `EMPLOYEE_RELATIVE` is in the answer but offered in neither row, and `STUDENT` only along with
// its module.
it.each([
  ['', ['STAFF']],
  ['STUDENT', ['STAFF', 'STUDENT']],
])('offers registration types with the module %j: %j', async (module, types) => {
  page.user = {
    _id: 'u1',
    isModuleEnabled: (id) => id === module,
    createRef: () => ({ _id: 'u1', type: 'MANAGING_USER' }),
  }
  server.answer = () => ({ body: ['STAFF', 'STUDENT', 'EMPLOYEE_RELATIVE'] })
  expect(await referenceService.getEmployeeRegistrationTypes()).toEqual(types)
})

it('keeps the first map that is built under a name', () => {
  expect(referenceService.getAsMap([a], 'zones')).toEqual({ 1: a })
  // The name alone decides: the second list is ignored because `zones` already has a map.
  expect(referenceService.getAsMap([b], 'zones')).toEqual({ 1: a })
})

it('names continents and the columns of a sheet in the language of the page', async () => {
  // The texts have to be loaded first, because continent names and column titles are taken from
  // them.
  await useRealTexts('en')
  const continents = await referenceService.getContinents()
  expect(continents.map(({ _id }) => _id)).toEqual(['OC', 'AS', 'EU', 'AF', 'NA', 'SA'])
  expect(continents[0]!.name).toBe('Oceania')
  expect(referenceService.getReferenceListAsIdNameExcel([a])).toEqual([{ 'Reference no.': '1', Name: 'A' }])
})
