/*
 * Drives useImport through opening a file, the trial run and storing, with the worker, the stored
 * settings and the server replaced by fakes. Uploads wait in a list until a test answers them,
 * while storing goes through a mocked myrest. The sheet, the uploads, the effect scope and the
 * answers of myrest are set anew before each test, so that none sees what another left.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type EffectScope, effectScope, reactive, ref } from 'vue'
import { fakeUploads, type SentFile } from '@/core/uploads/fakeUploads'
import * as dialogs from '@/ui/dialogs/dialogs'
import { hasUnsavedWork } from '../records/lifeCycle/unsavedWork'
import type { ExcelImportField } from './excelImportField'
import { sentRows } from './sentRows'
import { type ImportOptions, useImport } from './useImport'
import type { SheetRows } from './workbook/cells'

/**
 * Row 0 has the headings. The lower-case "iyi" is there to be corrected to the mapped word, the
 * other spelling to be left alone.
 */
const usual: SheetRows = [
  ['Ad', 'Durum', 'Yer'],
  ['Pres', 'iyi', 'Depo'],
  ['Torna', 'İyi', undefined],
]
/**
 * Read whenever a file is opened, so a test can swap the sheet between two openings. The worker's
 * fake clones it, which keeps changes out of the shared rows.
 */
let rows = usual
const changed = vi.fn<(changes: unknown) => void>()
vi.mock('./workbook/inWorker', () => ({
  readFile: async () => ({ sheets: [{ index: 0, name: 'Sayfa' }], sheet: 0, rows: structuredClone(rows) }),
  changeFile: async (file: File, _sheet: number, changes: unknown) => (changed(changes), file),
}))
// Nothing is remembered, so columns are found by their headings or by order.
vi.mock('./storedSettings', () => ({
  storedSettings: async () => undefined,
  rememberSettings: vi.fn<() => void>(),
}))
/**
 * Mocks are hoisted above ordinary constants, and the factory below needs this function as soon as
 * it runs; a plain const would not be initialized yet.
 */
const myrest = vi.hoisted(() => vi.fn<(call: { data: unknown }) => Promise<unknown>>())
vi.mock('@/core/http/myrest', async (original) => ({ ...(await original<object>()), myrest }))

/**
 * Besides two usable columns there is one of each kind that must not be sent: hidden, repeated,
 * and disabled without a heading in the sheet.
 */
const fields: ExcelImportField[] = [
  { fieldName: 'name', name: 'Ad' },
  { fieldName: 'state', name: 'Durum', disabled: false, valueMappings: { GOOD: 'İyi' } },
  { fieldName: 'secret', name: 'Yer', hidden: true },
  { fieldName: 'name', name: 'Ad' },
  { fieldName: 'zone', name: 'Alan', disabled: true },
]

let sent: SentFile[]
let scope: EffectScope
beforeEach(() => {
  rows = usual
  scope = effectScope()
  sent = fakeUploads()
  myrest.mockReset().mockResolvedValue({ ok: true, data: {} })
})
afterEach(() => {
  scope.stop()
  vi.restoreAllMocks()
})

/**
 * Runs useImport inside the scope, so that its effects end with the test. The file is opened on
 * the sheet itself, past the question that importing.open may ask. With a single company, that one
 * is the target without being chosen.
 */
async function opened(options: Partial<ImportOptions<object, object>> = {}) {
  const importing = scope.run(() =>
    useImport<object, object>({
      kind: 'MACHINERY',
      address: 'healthcare/intervention',
      title: 'Ekipmanlar',
      fields: () => fields,
      companies: () => [{ _id: 'company' }],
      ...options,
    }),
  )!
  await importing.sheet.open(new File(['x'], 'a.xlsx'))
  return importing
}

/**
 * The upload starts only after the corrected file is ready, so it is waited for, answered, and
 * only then is the trial run awaited; awaiting it earlier would never end. Taking the upload off
 * the list leaves the next call its own.
 */
async function check(importing: Awaited<ReturnType<typeof opened>>, status = 200, body: object = {}) {
  const checking = importing.check()
  await vi.waitFor(() => expect(sent.length).toBeGreaterThan(0))
  const file = sent.shift()!
  file.answer(status, body)
  await checking
  return { address: file.address, conf: JSON.parse(String(file.form.get('conf'))), form: file.form }
}

test('a trial run says which columns hold what, counted from 0, and in the accepted words', async () => {
  const settings = reactive({ dataEndIndex: 3, riskScoringMethod: 'MATRIX' })
  const importing = await opened({
    settings,
    additionalFields: () => ({ userPreferences: { create: true } }),
  })
  const { address, conf, form } = await check(importing)
  expect(address).toMatch(/\/tulan\/healthcare\/intervention\/import\/upload\/company$/)
  // Rows are counted from 1 in the settings and from 0 here: the default start 2 becomes 1, the
  // end 3 becomes 2. The name falls back to the title, as none was set.
  expect(conf).toEqual({
    name: 'Ekipmanlar',
    riskScoringMethod: 'MATRIX',
    dataStartIndex: 1,
    dataEndIndex: 2,
    sheets: [0],
    wholeListOfEntities: true,
    fields: [
      { fieldName: 'name', name: 'Ad', index: 0 },
      { fieldName: 'state', name: 'Durum', index: 1, disabled: false, valueMappings: { GOOD: 'İyi' } },
    ],
  })
  expect(form.get('userPreferences')).toBe('{"create":true}')
  // Only the cell of the first record differs from the accepted word, so it is the one change.
  expect(changed).toHaveBeenLastCalledWith([{ row: 1, column: 1, value: 'İyi' }])
  expect(['name', 'state', 'secret', 'zone', 'other'].map(importing.isFieldEnabled)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
})

test('columns that arrive late are read, and a failed trial run leaves the last result', async () => {
  const late = ref<ExcelImportField[]>([])
  const importing = await opened({ fields: () => [...fields, ...late.value] })
  const result = { newEntities: [{ name: 'Pres' }] }
  await check(importing, 200, result)
  // Disabled at first, but its heading "Yer" is in column 2, which turns it on.
  late.value = [{ fieldName: 'place', name: 'Yer', disabled: true }]
  // An answer without a list of faults returns early, before the result or the step is touched.
  const { conf } = await check(importing, 500)
  expect(conf.fields.at(-1)).toMatchObject({ fieldName: 'place', index: 2, disabled: false })
  expect([importing.step, importing.bulkImport]).toMatchObject(['check', result])
  importing.restart()
  expect([importing.step, importing.bulkImport]).toEqual(['file', undefined])
})

// faultOf objects to both names. "Pres" is in row 2, counted from 1, where the server already
// names a fault for the same cell, so only "Torna" in row 3 adds one.
test('what the server takes although it is wrong is a fault of its cell, told once', async () => {
  const importing = await opened({
    faultOf: ({ fieldName }, value) => (fieldName === 'name' ? `No ${String(value)}` : undefined),
  })
  const known = { rowIndex: 2, cellIndex: 0, message: 'Taken' }
  await check(importing, 200, { newEntities: [{ name: 'Torna' }], errors: [known] })
  expect(importing.bulkImport).toMatchObject({
    errors: [known, { rowIndex: 3, cellIndex: 0, message: 'No Torna' }],
  })
})

// A refusal with a status proves that the server has nothing, so the rows may be corrected again.
// Without an answer they may be stored, so they stay fixed.
test.each([
  ['was refused', false, { ok: false, status: 400, data: null }],
  ['got no answer', true, { ok: false, status: 0, data: null, mayBeDone: true }],
])('a save that %s is unsaved work, whose rows are fixed: %s', async (_, isFixed, answer) => {
  const importing = await opened()
  const rows = [{ name: 'Pres' }]
  await check(importing, 200, { newEntities: rows })
  expect(hasUnsavedWork()).toBe(false)
  myrest.mockResolvedValueOnce(answer)
  const storing = importing.store()
  // True before the answer comes, because store marks the records as wanted before its first await
  // when there is no mayStore.
  expect(hasUnsavedWork()).toBe(true)
  await storing
  const { newEntities } = importing.bulkImport as { newEntities: object[] }
  expect([hasUnsavedWork(), sentRows.has(newEntities[0]!)]).toEqual([true, isFixed])
  // The single prepared answer is used up, so this try gets the default success.
  await importing.store()
  expect([importing.step, hasUnsavedWork()]).toEqual(['done', false])
})

type Opened = Awaited<ReturnType<typeof opened>>
test.each<[string, (importing: Opened) => unknown]>([
  ['sent records twice', (importing) => importing.store()],
  ['to lose corrected records', (importing) => (importing.isEdited = true)],
])('whoever doesn’t want %s is led back to them', async (_what, change) => {
  const importing = await opened()
  await check(importing, 200, { newEntities: [{ name: 'Pres' }] })
  myrest.mockResolvedValueOnce({ ok: false, status: 0, mayBeDone: true })
  await change(importing)
  // Moved away from the result first, so that being led back shows.
  importing.step = 'columns'
  vi.spyOn(dialogs, 'confirm').mockResolvedValue(false)
  await importing.check()
  // No upload was made, since the question is asked before the file is sent.
  expect([importing.step, sent]).toEqual(['check', []])
})

test.each<[string, (importing: Opened) => unknown]>([
  ['mended in a file', (importing) => importing.sheet.mend([1], 0, 'Pres 2')],
  ['changed in its records', (importing) => (importing.isEdited = true)],
])('what was %s is given up for another one only after a question', async (_what, change) => {
  const importing = await opened()
  change(importing)
  const confirm = vi.spyOn(dialogs, 'confirm').mockResolvedValueOnce(false).mockResolvedValue(true)
  const again = () => importing.open(new File(['x'], 'b.xlsx'))
  await again()
  // The refused question keeps the old file and its changes.
  expect([importing.sheet.file!.name, hasUnsavedWork()]).toEqual(['a.xlsx', true])
  await again()
  await again()
  expect([importing.sheet.file!.name, hasUnsavedWork()]).toEqual(['b.xlsx', false])
  // Three openings ask twice: after the second one nothing is left to lose.
  expect(confirm).toHaveBeenCalledTimes(2)
})

const title = ['Makineler']
const unknown = ['Makine', 'Hal', 'Konum']
const machines = [['Pres'], ['Torna'], ['Vinç'], ['Taşlama']]
// The settings in the third place are applied after the first file, as if the user had chosen
// them. The second sheet has its records elsewhere, and the start row must follow: with a title
// and known headings they begin in row 3, although 1 was chosen before. A wrong start would miss
// some of the four machines or count a heading as one.
test.each<[string, SheetRows, object, SheetRows]>([
  ['headings that nobody knows', [title, [], ...usual], {}, [unknown, ...machines]],
  ['none, like the last', [['Kriko', 'iyi']], { dataStartIndex: 1 }, machines],
  ['those of the last', [title, unknown, ['Kriko']], { dataStartIndex: 3 }, [title, unknown, ...machines]],
  ['known ones below a title', machines, { dataStartIndex: 1 }, [title, ['Ad', 'Durum'], ...machines]],
])('all records of a second sheet are read that has %s', async (_what, first, chosen, second) => {
  rows = first
  const importing = await opened()
  Object.assign(importing.settings, chosen)
  rows = second
  await importing.open(new File(['x'], 'b.xlsx'))
  expect(importing.sheet.count).toBe(machines.length)
})

test('a last row can be chosen before the file', async () => {
  const importing = await opened()
  // Counted from 1 with the heading row, so rows 2 to 2 leave one record.
  importing.settings.dataEndIndex = 2
  rows = [unknown, ...machines]
  await importing.open(new File(['x'], 'b.xlsx'))
  expect(importing.sheet.count).toBe(1)
})

// The target is kept when the trial run succeeds, and store uses that one instead of the current
// choice.
test('records go where their file was checked for, whatever is chosen since', async () => {
  const requests = { trialPath: () => ['trial'], store: vi.fn(async () => ({ ok: true, data: {} })) }
  const importing = await opened({ requests, companies: () => [{ _id: 'metal' }, { _id: 'food' }] })
  importing.companyId = 'metal'
  await check(importing)
  importing.companyId = 'food'
  await importing.store()
  expect(requests.store).toHaveBeenCalledWith({}, 'metal')
})

test('only what the page agrees to is stored, without faults and unwanted changes', async () => {
  let agrees = false
  const importing = await opened({ mayStore: async () => agrees })
  const found = {
    newEntities: [{ name: 'Pres' }],
    removedEntities: [{ _id: 'a' }],
    errors: [{ message: 'x' }],
  }
  await check(importing, 200, found)
  // Without consent store returns before anything is sent or the step changes.
  await importing.store()
  expect([importing.step, myrest.mock.calls]).toEqual(['check', []])
  agrees = true
  await importing.store()
  expect(importing.step).toBe('done')
  // The id was given after the trial run, so that a repeated save can find records that the server
  // already has. Removals are left out because the import doesn't set updates, and faults never
  // are part of the outcome.
  const newEntities = [{ name: 'Pres', _id: expect.any(String) }]
  expect(myrest.mock.calls[0]![0].data).toEqual({ newEntities, _class: '.BulkImport' })
})
