/*
 * Runs the download service against a fake server and checks three results: the requests sent, the
 * names of saved files and the messages in dialogs. It goes from exports of whole lists through
 * the size check and reports in parts to the viewing of single documents. Some cases first query a
 * list through `entityService`, because an export that isn't given a `listQuery` is expected to
 * follow what was last listed under its path.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { RecordAddress } from '@/catalog'
import type { Company } from '@/core/companies/company'
import { clearPageContext, pageContext } from '@/core/context'
import { testServer } from '@/core/http/testServer'
import { entityService } from '@/core/records/entityService'
import type { EntityQuery, ReportQuery } from '@/core/records/types'
import { clock } from '@/ui/clock'
import { openDialogs } from '@/ui/dialogs/dialogs'
import '@/ui/dialogs/QuestionDialog.vue'
import { useRealTexts } from '@/ui/testTexts'
import type { DateRangeChunk } from './dateRange'
import { downloadService } from './downloadService'

// The expected messages and file names below are Turkish, so the texts have to be there before a
// test runs.
await useRealTexts('tr')
/**
 * Takes the place of the list's own paging, so that an export isn't limited to the page on screen.
 */
const whole = { pageSize: -1, notPaged: true }

let answers: Record<string, unknown>
let server: ReturnType<typeof testServer>
let saved: string[]
const open = vi.fn<() => object | null>()

beforeEach(() => {
  answers = {
    'has-any-queried-items-to-download': { value: true },
    'check-size': { withinLimit: true },
    'excel-report': 'a sheet',
    query: { list: [] },
  }
  // The key that ends the path picks the answer: `excel-report/check-size` gets that of
  // `check-size`, not that of `excel-report`. A path without a key fails with 500, so a test makes
  // a call fail by deleting its answer.
  server = testServer(({ path }) => {
    const answer = Object.entries(answers).find(([ending]) => path.endsWith(ending))
    return answer ? { body: answer[1] } : { status: 500, body: { Def: 'DOWN' } }
  })
  saved = []
  // A saved file shows as a click on a link; its `download` holds the name.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
  // Months count from 0, so this is 26 December, the date at the end of the expected file names.
  vi.spyOn(clock, 'now').mockReturnValue(new Date(2026, 11, 26, 10).getTime())
  // An object stands for a window that opened; null, in the last test, for one that didn't.
  vi.stubGlobal('open', open.mockReset().mockReturnValue({}))
  // The array is shared by the whole module, so it is emptied in place. Otherwise `at(-1)` could
  // find a dialog of an earlier test.
  openDialogs.splice(0)
  clearPageContext()
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

/** What was sent, without the queries of lists. */
const sent = () => server.seen.filter(({ path }) => !path.endsWith('/query'))
/**
 * Reading `props` throws while no dialog is open, and `waitFor` tries again until one is.
 */
const shownMessage = () => vi.waitFor(() => openDialogs.at(-1)!.props.message)

const excel = { subPath: 'excel-report', format: 'excel' }
const risks = { specIds: ['r1'] }
const companyQuery = { provinceIds: ['34'] }
// A plain list query, one that already has a `companyQuery` beside its `entityQuery`, and no list
// at all. The paging of the first two, `pageSize: 10` and `notPaged: false`, has to give way to
// `whole`; without a list, the export's own query fills `entityQuery`.
it.each<[string, EntityQuery | ReportQuery | undefined, object, object]>([
  ['incident', { ...risks, pageSize: 10 }, { ...risks, withPhoto: true }, risks],
  [
    'healthcare/examination-referral',
    { companyQuery, entityQuery: { ...risks, notPaged: false } },
    { companyQuery, withPhoto: true },
    risks,
  ],
  ['near-miss', undefined, { withPhoto: true }, { withPhoto: true }],
])('an export of %s covers the whole list of %j', async (path, listed, body, entityQuery) => {
  if (listed) await entityService.query(path as RecordAddress, listed)
  await downloadService.downloadQueriedItemsWithPost({ path, ...excel, query: { withPhoto: true } })
  const query = { ...entityQuery, ...whole }
  // The order counts: the question whether there is anything to export goes first, then the
  // request for the sheet.
  expect(sent()).toMatchObject([
    { path: `tulan/${path}/has-any-queried-items-to-download`, query: '', body: query },
    {
      path: `tulan/${path}/excel-report`,
      query: 'withPhoto=true',
      body: { ...body, ...whole, entityQuery: query },
    },
  ])
})

it('exports the list that it is told, and sends long lists of ids in the body alone', async () => {
  // A picker has queried the same path, but the `listQuery` handed over below is what counts.
  await entityService.query('zone', { ids: ['of a picker'] })
  const list = { path: 'zone', query: { ids: ['z1'], entityQuery: {} }, listQuery: { companyIds: ['c1'] } }
  await downloadService.downloadQueriedItemsWithPost({ ...list, ...excel, skipCheck: true })
  // The empty query shows that the ids stay out of the address, unlike the plain values in the
  // other tests.
  expect(sent()).toMatchObject([
    { query: '', body: { ids: ['z1'], companyIds: ['c1'], entityQuery: { companyIds: ['c1'], ...whole } } },
  ])
})

// `startDateTo` is in both queries: "tomorrow", which is asked for, wins over "December" from the
// filters. The ids that the search found go into `entityQuery`.
it('exports what a search has left, and what is asked for counts more than the filters of the list', async () => {
  const filters = { companyIds: ['c1'], startDateTo: 'December' }
  const list = {
    path: 'zone',
    query: { startDateTo: 'tomorrow' },
    foundIds: ['z1'],
    ...excel,
    skipCheck: true,
  }
  // Filters may come flat or already within `entityQuery`; both have to meet the same expectation.
  for (const listQuery of [filters, { entityQuery: filters }])
    await downloadService.downloadQueriedItemsWithPost({ ...list, listQuery })
  const expected = {
    query: 'startDateTo=tomorrow',
    body: { startDateTo: 'tomorrow', entityQuery: { companyIds: ['c1'], ids: ['z1'] } },
  }
  expect(sent()).toMatchObject([expected, expected])
})

// An ending in the given name is replaced, whatever its case, and the date goes before the new
// one. Without a name the type's own is used.
it.each([
  ['incident', 'Olaylar.XLSX', 'Olaylar-2026-12-26.xlsx'],
  ['healthcare/examination-referral', undefined, 'Detaylı Sevk Raporu-2026-12-26.xlsx'],
])('a sheet of %s called %s is saved as %s', async (path, fileName, expected) => {
  await downloadService.downloadQueriedItemsWithPost({ path, ...excel, fileName })
  expect(saved).toEqual([expected])
})

it('saves nothing when there is nothing, and when the server fails', async () => {
  const list = { path: 'incident', ...excel }
  answers['has-any-queried-items-to-download'] = { value: false }
  void downloadService.downloadQueriedItemsWithPost(list)
  expect(await shownMessage()).toBe('Uygun kayıt bulunamadı.')
  // Only the check was sent; no sheet was asked for.
  expect(sent()).toHaveLength(1)
  delete answers['excel-report']
  // `skipCheck` is needed because the check would still answer that there is nothing.
  const failing = downloadService.downloadQueriedItemsWithPost({ ...list, skipCheck: true })
  await expect(failing).rejects.toMatchObject({ _ignorable: true, status: 500 })
  openDialogs.splice(0)
  // This answer sets no error status: a body with a `stackTrace` has to count as a failure by
  // itself, and its `localizedMessage` is shown.
  answers['excel-report'] = { stackTrace: 'at', localizedMessage: 'Hata' }
  await expect(downloadService.downloadQueriedItemsWithPost({ ...list, skipCheck: true })).rejects.toThrow()
  expect(await shownMessage()).toBe('Hata')
  expect(saved).toEqual([])
})

// An answer that doesn't mention the limit allows the report. A refusal and a failure both forbid
// it, each with its own message.
it.each([
  [{}, true, undefined],
  [{ withinLimit: false, message: 'Daraltın' }, false, 'Daraltın'],
  [{ stackTrace: 'at', localizedMessage: 'Hata' }, false, 'Hata'],
])('a size check answered with %j allows the report: %s', async (answer, isAllowed, message) => {
  answers['check-size'] = answer
  expect(await downloadService.checkExcelReport({ path: 'incident' })).toBe(isAllowed)
  if (message) expect(await shownMessage()).toBe(message)
  expect(sent()).toHaveLength(1)
})

// Where nothing was listed, the company of the page narrows the check. A listed query is kept even
// when its `companyIds` are empty: they must not be filled with `c1`.
it.each([
  ['risk', undefined, { companyIds: ['c1'] }],
  ['preventive', { companyIds: [], pageSize: 10 }, { companyIds: [] }],
])('the size of %s listed by %j is checked for %j', async (path, listed, expected) => {
  pageContext.company = { _id: 'c1' } as Company
  if (listed) await entityService.query(path as RecordAddress, listed)
  await downloadService.checkExcelReport({ path })
  expect(sent().at(-1)?.body).toEqual({ entityQuery: { ...expected, ...whole } })
})

it('offers a report that is too large in parts', async () => {
  const time = (month: number, day: number, hour: number) => new Date(2026, month, day, hour).getTime()
  const [from, to] = [time(2, 1, 8), time(2, 31, 18)]
  // One end is a number and the other a text, as both are valid times. The request below has to
  // carry milliseconds for both.
  const part: DateRangeChunk = { from, to: new Date(to).toISOString(), count: 900, photoCount: 80 }
  answers['check-size'] = {
    withinLimit: false,
    limitType: 'PHOTO',
    limit: 100,
    totalPhotoCount: 170,
    dateRangeChunks: [part],
  }
  const listQuery = { companyQuery, entityQuery: risks }
  await downloadService.downloadExcelReport({ path: 'incident', withPhoto: true, listQuery })
  const { text, downloadPart } = openDialogs[0]!.props as {
    text: string
    downloadPart(part: DateRangeChunk): Promise<void>
  }
  expect(text).toMatch(/170 fotoğraf.*100 fotoğraf/)
  await downloadPart(part)
  // The part is downloaded without a second size check.
  expect(sent()).toMatchObject([
    { path: 'tulan/incident/excel-report/check-size', query: 'withPhoto=true' },
    {
      path: 'tulan/incident/excel-report',
      query: 'withPhoto=true',
      body: { companyQuery, entityQuery: { ...risks, ...whole, creationDateFrom: from, creationDateTo: to } },
    },
  ])
  expect(saved).toEqual(['Detaylı Olay Raporu-01.03.2026_31.03.2026-2026-12-26.xlsx'])
})

const stored = 'tulan/resource/binary-resource/d1'
// No name in the last place means that the document is opened in a window. Word files and HTML are
// saved instead, as "view" when no name is given. Base64 content needs no request, and the slash
// in `a/b` is encoded so that the token stays one segment.
it.each([
  [{ document: 'd1', extension: 'pdf' }, stored, undefined],
  [{ document: 'd1', extension: 'docx', fileName: 'Plan' }, stored, 'Plan.docx'],
  [
    { document: 'd1', tokenId: 'a/b', extension: 'png' },
    'tulan/tokened-content/a%2Fb/managed-resource/data/d1',
    undefined,
  ],
  [{ document: btoa('%PDF-1.4'), isBase64: true, fileName: 'Rapor' }, undefined, undefined],
  [
    { document: btoa('<script>'), isBase64: true, mimeType: 'text/html', extension: 'html' },
    undefined,
    'view',
  ],
])('%j is read from %s, and opened or saved as %s', async (file, path, name) => {
  answers.d1 = 'a document'
  await downloadService.viewDocument(file)
  expect(sent().map((request) => `${request.method} ${request.path}`)).toEqual(path ? [`GET ${path}`] : [])
  expect(saved).toEqual(name ? [name] : [])
  expect(open).toHaveBeenCalledTimes(name ? 0 : 1)
})

// A PDF would open in a window; when `open` gives null it is saved instead. With the bridge the
// file goes to `writeFile`, and the count of saved files stays at one.
it('saves what the browser does not open, and leaves files to the phone app', async () => {
  answers.d1 = 'a document'
  const file = { document: 'd1', extension: 'pdf', fileName: 'Plan' }
  open.mockReturnValue(null)
  await downloadService.viewDocument(file)
  expect(saved).toEqual(['Plan.pdf'])
  const writeFile = vi.fn()
  vi.stubGlobal('deviceBridge', { writeFile })
  await downloadService.viewDocument(file)
  expect(writeFile).toHaveBeenCalledExactlyOnceWith('Plan.pdf', expect.any(File), 'application/pdf')
  expect(saved).toHaveLength(1)
})
