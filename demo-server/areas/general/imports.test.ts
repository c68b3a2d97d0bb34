// @vitest-environment node
import writeSheet from 'write-excel-file/universal'
import { beforeAll, expect, test } from 'vitest'
import { companyRef, sampleCompanies } from '../../seed/companies.ts'
import { useServer, type Client } from '../../testing/testServer.ts'

/**
 * Shared by both tests, so what the first one commits stays stored for the second.
 */
const server = useServer()
const metal = companyRef(sampleCompanies[0]!)
let safety: Client
beforeAll(async () => {
  safety = await server.signIn('safety')
})

/**
 * Sends a real workbook as a form. Name and department have no `disabled` and must be filled; the
 * others may be empty, whether theirs is true or false. The heading takes row 0, hence the data
 * starts at 1, and `more` can override any part of the configuration.
 */
async function upload(client: Client, rows: (string | null)[][], more: object = {}) {
  const form = new FormData()
  const fields = [
    { fieldName: 'name', name: 'Ad', index: 0 },
    { fieldName: 'uniqueName', name: 'Kod', index: 1, disabled: false },
    { fieldName: 'department', name: 'Birim', index: 2 },
    { fieldName: 'checkedAt', name: 'Kontrol', index: 3, disabled: true },
    { fieldName: 'state', name: 'Durum', index: 4, disabled: true, valueMappings: { GOOD: 'İyi' } },
    { fieldName: 'zoneRef', name: 'Bölge', index: 5, disabled: true },
  ]
  const conf = { fields, sheets: [0], dataStartIndex: 1, dataEndIndex: -1, ...more }
  form.append('conf', JSON.stringify(conf))
  form.append('file', new File([await writeSheet([['Başlık'], ...rows]).toBlob()], 'a.xlsx'))
  const answer = await fetch(`${server.get().url}/rest/tulan/machinery/import/upload/${metal._id}`, {
    method: 'POST',
    headers: { cookie: client.cookie },
    body: form,
  })
  return { status: answer.status, data: (await answer.json()) as Record<string, Record<string, unknown>[]> }
}

test('a trial run says what is wrong with each cell and stores nothing; a commit stores the rest', async () => {
  const count = () => server.get().store.all('machinery').length
  const before = count()
  // Object() keeps a zone without a company from throwing: its _id is then undefined and doesn't
  // match.
  const zone = server
    .get()
    .store.all('zone')
    .find(({ companyRef }) => Object(companyRef)._id === metal._id)!
  const { data } = await upload(safety, [
    ['Pres', 'P-1', 'Bakım', '18.12.2026', 'İyi', String(zone.name)],
    [null, 'P-2', 'Uzay Üssü', '31.02.2026', 'Kötü'],
    ['Torna', 'p-1', 'Bakım', null, null],
  ])
  // The second data row is row 3 of the sheet: no name, an unknown department, 31 February and an
  // unmapped state. In row 4 'p-1' repeats 'P-1', as codes are compared without regard to case.
  expect(data.errors!.map(({ rowIndex, cellLetter }) => `${cellLetter}${rowIndex}`)).toEqual([
    'A3',
    'C3',
    'D3',
    'E3',
    'B4',
  ])
  // Only the faultless row comes back, with names turned into references and 'İyi' into its id.
  expect(data.newEntities).toEqual([
    expect.objectContaining({
      name: 'Pres',
      companyRef: expect.objectContaining({ _id: metal._id }),
      departmentRef: expect.objectContaining({ name: 'Bakım' }),
      checkedAt: new Date(2026, 11, 18).getTime(),
      state: 'GOOD',
      zoneRef: expect.objectContaining({ _id: zone._id }),
    }),
  ])
  expect(count()).toBe(before)
  // What the trial returned is sent back unchanged, as the commit expects whole records and not
  // the sheet.
  const bulk = { newEntities: data.newEntities, _class: '.BulkImport' }
  expect((await safety.post('tulan/machinery/import/bulk', bulk)).status).toBe(200)
  expect(count()).toBe(before + 1)
})

// The right is asked for before the form is read. A path that is no record type is passed on and
// ends as not found.
test('only those who may create such records import them', async () => {
  expect((await upload(await server.signIn('employee'), [['Pres', null, 'Bakım']])).status).toBe(403)
  expect((await safety.post('tulan/unicorn/import/bulk', { newEntities: [] })).status).toBe(404)
})
