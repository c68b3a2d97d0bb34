// @vitest-environment node
import { Window } from 'happy-dom'
import { beforeAll, expect, test, vi } from 'vitest'
import type { referenceService } from '../../../src/core/records/referenceService'
import { providerId } from '../../seed/tenants.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
/**
 * Filled in by beforeAll, as the module may only be loaded once the globals are in place; the
 * import above brings its type alone.
 */
let service: typeof referenceService

/** The client's own service asks, as a signed-in page would. */
beforeAll(async () => {
  const { cookie } = await server.signIn('admin')
  const send = fetch
  // The window gets the server's address, so its location is that of a page served from there.
  const window = new Window({ url: server.get().url })
  for (const name of ['document', 'navigator', 'localStorage', 'location'] as const)
    vi.stubGlobal(name, window[name])
  vi.stubGlobal('window', window)
  // Adds the session cookie, which a browser would send by itself. Headers may come in several
  // forms, so they are made into a plain object first.
  vi.stubGlobal('fetch', (address: string, { headers, ...init }: RequestInit) =>
    send(address, { ...init, headers: { ...Object.fromEntries(new Headers(headers)), cookie } }),
  )
  // Loaded only now, so that its code meets the stubbed globals; the language is set before the
  // service is loaded.
  const { sharedConstants } = await import('../../../src/core/sharedConstants')
  sharedConstants.setConstants('en', 'en-GB')
  ;({ referenceService: service } = await import('../../../src/core/records/referenceService'))
})

/** Not a list of the server's, or tested with what they need. */
const others = [
  'getList',
  'getJsonFromUrl',
  'getListElem',
  'getAsMap',
  'getReferenceListAsIdNameExcel',
  'getEmployeeRegistrationTypes',
  'getAllChildrenOfZone',
  'getAllChildrenOfDepartment',
]
/** Lists of a tenant are asked for with its id, the others with one of these. */
const askedWith: Record<string, unknown> = {
  getIcd10InjuryType: 'S61',
  getIcd10DiagnosisMainGroup: 'M54.5',
  getIcd10DiagnosisSubGroup: 'M54.5',
  getMedulaBranchCodeOf: '9999',
  getRootCauseCategoryList: 'ISHIKAWA',
  getSubDivisionsByCountryCode: '840',
  getSubDivisionByHcCode: 'tr-41',
  getSustainabilityCategoryMatch: '403-9',
  findSimilarOccupationCodes: 'kaynak ustası',
  getDrugUsageProcedure: { _id: 'HBV' },
  getVideoById: '137',
  getResourceCategoriesForCategoryScope: 'PERSON',
}

test('every list that the client can ask for has entries', async () => {
  // A function newly added to the service is tested without further ado unless `others` names it.
  const lists = Object.entries(service).filter(([name]) => !others.includes(name))
  const sizes = await Promise.all(
    lists.map(async ([name, ask]) => {
      // Functions missing from askedWith get the tenant's id, so one that needs another argument
      // must be entered there.
      const list = await (ask as (of: unknown) => Promise<object>)(askedWith[name] ?? providerId)
      // Object.keys counts the entries of arrays and of plain objects alike.
      return [name, Object.keys(list).length] as const
    }),
  )
  // Comparing the pairs instead of a count makes a failure show the names of all empty lists at
  // once.
  expect(sizes.filter(([, size]) => !size)).toEqual([])
})
