/*
 * Answers POST requests for a list of records as a sheet or a PDF, and the questions that come
 * before one: whether there is anything to download and whether it fits. The route demands the
 * right to list the type, turns the body into a query and hands the found records to the matching
 * entry of `answers`. The size check and the sheet count photos with the same `photoCounter`. For
 * a list over the limits the check returns date ranges, by which it can be fetched in parts.
 */
import type { Context } from 'hono'
import writeSheet from 'write-excel-file/node'
import { areas, defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { readAddress, readQuery } from '../../records/recordRoutes.ts'
import { typeOf, type Records } from '../../records/records.ts'
import { samplePdf } from '../../seed/drawings.ts'
import type { StoredRecord } from '../../records/store.ts'

/** More would not fit into one sheet. */
const mostRecords = 1000
const mostPhotos = 250

const excel = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
const nameOf = (reference: unknown) => (reference as Reference | undefined)?.name ?? ''
/**
 * Records without a creation date count as the earliest, so they end up in the first part.
 */
const dateOf = (record: StoredRecord) => Number(record.creationDate ?? 0)

function photoCounter(records: Records): (record: StoredRecord) => number {
  // Counted once for all records, so that each later question is a mere lookup. A picture with two
  // owners counts for both of them.
  const counts = new Map<string, number>()
  for (const { image, ownerEntityRefs = [] } of records.all('resource/managed-resource'))
    if (image)
      for (const { _id } of ownerEntityRefs as Reference[]) counts.set(_id, (counts.get(_id) ?? 0) + 1)
  return ({ _id }) => counts.get(_id) ?? 0
}

interface Part {
  from: number
  to: number
  count: number
  photoCount: number
}

/** Parts that fit into a sheet each; records of the same moment stay together. */
function partsOf(found: StoredRecord[], photosOf: (record: StoredRecord) => number): Part[] {
  const parts: Part[] = []
  for (const record of found.toSorted((one, other) => dateOf(one) - dateOf(other))) {
    const date = dateOf(record)
    const photos = photosOf(record)
    const last = parts.at(-1)
    // With 200 photos in the last part, a record with 60 more doesn't fit, as 260 is over 250. A
    // record that has more than 250 by itself still gets a part, since opening one asks for no
    // limit.
    const fits = last && last.count < mostRecords && last.photoCount + photos <= mostPhotos
    // Two ranges that met at one moment would both fetch its records, so a record of the same date
    // joins the last part even beyond a limit.
    if (last && (fits || last.to === date))
      Object.assign(last, { to: date, count: last.count + 1, photoCount: last.photoCount + photos })
    else parts.push({ from: date, to: date, count: 1, photoCount: photos })
  }
  return parts
}

function checkSize(records: Records, found: StoredRecord[], withPhoto: boolean) {
  // Without photos in the sheet each record counts as 0, and just the number of records can be too
  // high.
  const photosOf = withPhoto ? photoCounter(records) : () => 0
  const totalPhotoCount = found.reduce((sum, record) => sum + photosOf(record), 0)
  const hasTooManyPhotos = totalPhotoCount > mostPhotos
  const withinLimit = !hasTooManyPhotos && found.length <= mostRecords
  // Exactly 1000 records or 250 photos are still within the limit. If both are exceeded, the
  // photos are reported.
  return {
    withinLimit,
    limit: hasTooManyPhotos ? mostPhotos : mostRecords,
    limitType: hasTooManyPhotos ? 'PHOTO' : 'RECORD',
    totalCount: found.length,
    totalPhotoCount,
    dateRangeChunks: withinLimit ? [] : partsOf(found, photosOf),
  }
}

const headings = {
  TR: ['Referans no.', 'Ad', 'Firma', 'Oluşturan', 'Oluşturulma tarihi', 'Fotoğraf sayısı'],
  EN: ['Reference no.', 'Name', 'Company', 'Created by', 'Creation date', 'Number of photos'],
}

function makeSheet(records: Records, found: StoredRecord[], withPhoto: boolean): Promise<Buffer> {
  const titles = headings[records.user.languageId.toUpperCase() === 'TR' ? 'TR' : 'EN']
  const photosOf = photoCounter(records)
  // The cells keep the order of `headings`. The photo count has to stay last, because the final
  // column is cut off when no photos are wanted.
  const rows = found.map((record) => [
    String(record.uniqueName ?? ''),
    String(record.name ?? ''),
    [record.companyRef ?? record.companyRefs ?? []].flat().map(nameOf).join(', '),
    nameOf(record.createdByRef),
    { value: new Date(dateOf(record)), format: 'dd.mm.yyyy' },
    photosOf(record),
  ])
  const cells = [titles.map((value) => ({ value, fontWeight: 'bold' as const })), ...rows]
  return writeSheet(withPhoto ? cells : cells.map((row) => row.slice(0, -1))).toBuffer()
}

interface Asked {
  c: Context<Env>
  records: Records
  path: string
  found: StoredRecord[]
  withPhoto: boolean
}
type Answer = (asked: Asked) => Response | Promise<Response>

const sheet: Answer = async ({ c, records, found, withPhoto }) =>
  c.body(new Uint8Array(await makeSheet(records, found, withPhoto)), 200, { 'Content-Type': excel })

const pdf: Answer = async ({ c, records, path, found }) => {
  // An area's own print of the list comes first. Without one, a sample page gives the full count
  // and the first 30 records.
  const own = await areas.print('listPrints', path)?.({ records, found, params: c.req.query() })
  const lines = found.map(({ uniqueName, name }) => `${uniqueName ?? ''}  ${name ?? ''}`)
  return c.body(new Uint8Array(own ?? samplePdf(`${found.length} kayıt`, lines.slice(0, 30))), 200, {
    'Content-Type': 'application/pdf',
  })
}

const answers: Record<string, Answer> = {
  'has-any-queried-items-to-download': ({ c, found }) => c.json({ value: found.length > 0 }),
  'excel-report/check-size': ({ c, records, found, withPhoto }) =>
    c.json(checkSize(records, found, withPhoto)),
  'excel-report': sheet,
  'detailed-excel-report': sheet,
  'pdf-report': pdf,
  'report/pdf': pdf,
}

export default defineArea({
  routes(app) {
    app.post('/tulan/*', async (c, next) => {
      // A look at the end of the address lets other requests pass on before it is taken apart.
      const isKnown = Object.keys(answers).some((name) => c.req.path.endsWith(`/${name}`))
      if (!isKnown) return next()
      const { path, rest } = readAddress(c.req.path.replace('/rest/tulan/', ''))
      // Here the whole rest after the record type has to match, as `excel-report/check-size` does
      // for `zone/excel-report/check-size`.
      const answer = answers[rest.join('/')]
      if (!answer) return next()
      const { records } = c.var
      // Demanded before the body is read, so nothing is looked up for users without the right.
      records.demand(typeOf(path).rights.list)
      // The report's options are repeated in the body, where they choose no records.
      const asked = Object.entries(await c.req.json<object>()).filter(([name]) => !(name in c.req.query()))
      const { whole, companyQuery } = readQuery(Object.fromEntries(asked))
      const found = records.query(path, whole, companyQuery)
      return answer({ c, records, path, found, withPhoto: c.req.query('withPhoto') === 'true' })
    })
  },
})
