/*
 * Drives the work equipment pages in a browser as the signed-in admin and compares what they show
 * with what the demo server stored. Tests take their starting records from the seeded store, act
 * through locators found by role and name, then read the store again. `server.control` delays an
 * answer or lists the requests made, so a slow reply can be set against a click. A visible sign
 * that a save is done, such as a heading, is awaited before the store is read, since an earlier
 * read could meet the old record.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { decodeQR } from 'qr/decode.js'
import type { Reference } from '../../demo-server/context.ts'
import { allCompanies, companyId, zoneRef } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'
import { fillMachine } from './machineryForm.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const box = (page: Page, name: string) => page.getByRole('textbox', { name })
/**
 * Returns the first record of that name, so where companies share a name the store's order
 * decides. The `!` only quiets the type checker: a missing record comes back as undefined and
 * fails at its first use.
 */
const named = ({ store }: RunningServer, path: string, name: string) =>
  store.all(path).find((record) => record.name === name)!
/**
 * Looks the press up anew on each call, which lets an assertion after a save see the stored state
 * and not a copy taken before it.
 */
const pressOf = (server: RunningServer) => named(server, 'machinery', '800 Ton Pres')
const companyOf = ({ companyRef }: Record<string, unknown>) => (companyRef as Reference)._id

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('a new machine gets its next check date, and a periodic inspection moves it', async ({
  page,
  server,
}) => {
  await page.goto(`/main#/company/${companyId('metal')}/list/machineries`)
  await button(page, 'New work equipment').click()
  // Saving the empty form must mark the name as invalid; the same form is then filled in and used
  // further.
  await button(page, 'Save').click()
  await expect(box(page, 'Equipment name')).toHaveAttribute('aria-invalid', 'true')
  await fillMachine(page, 'Vinç 9')
  // The date follows from the last inspection on 31/08/2024. Six months later would be 31
  // February, so the last day of that month is expected: 28/02/2025.
  await expect(box(page, 'Next inspection date')).toHaveValue('28/02/2025')
  // The save waits for the date that belongs to the new cycle.
  server.control.addRule({ path: '*/getNextMachineryCheckDate/18', delay: 500 })
  await page.getByLabel('Inspection cycle').fill('18')
  // Clicked while the answer for 18 months is still held back by 500 ms. A save that did not wait
  // would store 28/02/2025; 31/08/2024 plus 18 months gives the 28/02/2026 expected below.
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The work equipment has been created' })).toBeVisible()
  const periodic = page.getByRole('region', { name: 'Periodic inspection' })
  await expect(periodic).toContainText('28/02/2026')
  const code = page.getByRole('img', { name: 'QR code of the equipment' })
  // An image that failed to load can still count as visible, but its natural width stays 0.
  // Polling gives the picture time to be decoded.
  await expect.poll(() => code.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  const machine = named(server, 'machinery', 'Vinç 9')
  expect(machine).toMatchObject({
    type: 'MACHINERY',
    state: 'GOOD',
    operable: true,
    machineryTypeRef: { _id: '203' },
    reportedBy: { type: 'MANAGING_USER' },
  })

  const dialog = page.getByRole('dialog', { name: 'New periodic inspection' })
  await button(page, 'New periodic inspection').click()
  // Escape in the date field has to close the whole dialog, which is why it is opened a second
  // time before being filled.
  await box(page, 'Start date').press('Escape')
  await expect(dialog).toBeHidden()
  await button(page, 'New periodic inspection').click()
  await box(page, 'Start date').fill('10/03/2025')
  await box(page, 'End date').fill('12/03/2025')
  await box(page, 'Inspection body').fill('Ölçüt')
  await box(page, 'Inspector').fill('Melike Otağ')
  // No result has been chosen yet, so this first save must be refused with a message and leave the
  // dialog open.
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('This field must be filled in')).toBeVisible()
  await dialog.getByRole('radio', { name: 'Minor defect' }).check()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()
  // Counted from the end of the inspection, not its start: 12/03/2025 plus the cycle of 18 months
  // is 12/09/2026.
  await expect(periodic).toContainText('12/09/2026')
  await expect(page.getByRole('region', { name: 'General information' })).toContainText('Minor defect')

  await page.getByRole('link', { name: 'Vinç 9 periyodik kontrolü' }).click()
  // Both end days count, so 10 to 12 March makes 3 days.
  await expect(page.getByText(/^Duration \(days\)\s*3$/)).toBeVisible()
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page).toHaveURL(new RegExp(`#/machinery/${machine._id}$`))
  await page.getByRole('region', { name: 'General information' }).waitFor()
  // The next confirmation has a button of the same name. Without waiting for the first dialog to
  // go, the second Delete could be sought in the one that is closing.
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page).toHaveURL(new RegExp(`company/${companyId('metal')}/list/machineries`))
})

test('an edit stores the chosen department and zone, and a typed date outlasts a late answer', async ({
  page,
  server,
}) => {
  const press = pressOf(server)
  // The stored press holds just a reference to its company, so the seed entry with the departments
  // and zones is found by comparing ids.
  const site = allCompanies.find(({ key }) => companyId(key) === companyOf(press))!
  // Takes a department other than the present one; otherwise the check after the save would pass
  // without any change.
  const department = site.departments.find((name) => name !== (press.departmentRef as Reference).name)!
  const [first, second] = Object.keys(site.zones).map((name) => zoneRef(site, name))
  // Starts the press off with the first zone and with an extra `department` field, which the save
  // is expected to remove.
  server.store.put('machinery', { ...press, zoneRef: first, department: press.departmentRef })
  // Listening starts before the cycle is typed, because a request sent before the wait began would
  // be missed.
  const asked = page.waitForRequest('**/getNextMachineryCheckDate/18')
  let answer = () => {}
  // The promise runs its callback at once, so `answer` is already the real resolver when the route
  // below starts to hold requests.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/getNextMachineryCheckDate/18', (route) => held.then(() => route.continue()))

  await page.goto(`/main#/machinery/${press._id}`)
  const risks = page.getByRole('region', { name: 'Risks of this equipment type' })
  await expect(risks.getByRole('link', { name: 'Preste el sıkışması' })).toHaveAttribute('href', /#\/risk\//)
  await button(page, 'Edit').click()
  await expect(button(page, 'New periodic inspection')).toBeHidden()
  await page.getByLabel('Inspection cycle').fill('18')
  // Fixes the order of the race: the request is out, the user types a date, and only then is the
  // answer let go. Waiting for the response makes sure that it has arrived before the form is used
  // further.
  const request = await asked
  await box(page, 'Next inspection date').fill('01/06/2045')
  answer()
  await request.response()

  await page.getByRole('combobox', { name: 'Department' }).last().fill(department)
  await page.getByRole('option', { name: department, exact: true }).click()
  // The zone stored at the start is taken away first, so that the second one is the zone left to
  // be saved.
  await page.getByRole('button', { name: `Remove ${first!.name}` }).click()
  await page.getByRole('combobox', { name: 'Zones' }).last().fill(second!.name!)
  await page.getByRole('option', { name: second!.name, exact: true }).click()
  await button(page, 'Save').click()
  await expect(page.getByRole('region', { name: 'Periodic inspection' })).toContainText('01/06/2045')
  await expect(button(page, 'Edit')).toBeVisible()
  expect(pressOf(server)).toMatchObject({
    departmentRef: { name: department },
    zoneRef: { _id: second!._id },
  })
  // `toMatchObject` ignores surplus fields, so the absence of `department` needs a check of its
  // own.
  expect(pressOf(server).department).toBeUndefined()
})

test('a photo among the documents shows beside the fields until it is deleted', async ({ page, server }) => {
  await page.goto(`/main#/machinery/${pressOf(server)._id}`)
  const documents = page.getByRole('region', { name: 'Documents' })
  // A locator is resolved at each use, so this one serves the upload dialog and later the
  // confirmation of the deletion.
  const dialog = page.getByRole('dialog')
  await documents.getByRole('button', { name: /^Add/ }).first().click()
  await dialog
    .locator('input[type=file]')
    .setInputFiles({ name: 'pres.png', mimeType: 'image/png', buffer: samplePhoto(1) })
  await dialog.getByRole('button', { name: 'Upload', exact: true }).click()
  // Sought in the general information and not among the documents, where the file was added: the
  // photo has to appear in both places from one upload.
  const photo = page
    .getByRole('region', { name: 'General information' })
    .getByRole('button', { name: 'pres.png' })
  await expect(photo).toBeVisible()
  await documents.getByRole('button', { name: 'Delete' }).click()
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(photo).toBeHidden()
})

test('a periodic inspection from the list first asks for its machine', async ({ page, server }) => {
  // Other companies have a forklift of this name too.
  await page.goto(`/main#/company/${companyId('metal')}/list/equipment-maintenances`)
  await button(page, 'New periodic inspection').click()
  // A count of exactly one shows that the choice is limited to the company whose list is open.
  await expect(page.getByRole('option', { name: 'Forklift 1' })).toHaveCount(1)

  await page.goto('/main#/list/equipment-maintenance')
  await button(page, 'New periodic inspection').click()
  await page.getByRole('dialog').getByRole('combobox').last().fill('800 Ton')
  // In the list of all companies the name may occur more than once. The check at the end relies on
  // the first option being the same machine that `pressOf` finds first in the store.
  await page.getByRole('option', { name: '800 Ton Pres' }).first().click()
  await box(page, 'Start date').fill('10/03/2020')
  // One day before the start, so the save must mark the end date. The same day as the start is
  // accepted afterwards.
  await box(page, 'End date').fill('09/03/2020')
  await box(page, 'Inspection body').fill('Ölçüt')
  await box(page, 'Inspector').fill('Deniz Ak')
  await box(page, 'EKIPNET').fill('4711')
  await button(page, 'Save').click()
  await expect(box(page, 'End date')).toHaveAttribute('aria-invalid', 'true')
  await box(page, 'End date').fill('10/03/2020')
  // Read before the save, to be compared after it: recording an inspection from 2020 must leave
  // the machine's own date of last check unchanged.
  const { checkedAt } = pressOf(server)
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The periodic inspection has been recorded' })).toBeVisible()
  // Matching against an array also compares its length, so exactly one record may carry this
  // inspector. The test chooses no result in the form and expects GOOD to be stored.
  expect(
    server.store.all('equipmentMaintenance').filter((one) => one.assessmentWorkerName === 'Deniz Ak'),
  ).toMatchObject([
    { state: 'GOOD', external: true, stemmingEntityRefs: [{ type: 'MACHINERY', _id: pressOf(server)._id }] },
  ])
  expect(pressOf(server).checkedAt).toBe(checkedAt)
})

/** Draws the squares of a PDF's first label, and reads them as a scanner would. */
function scanFirstLabel(pdf: string): string {
  // In a PDF `re` adds a rectangle to the path and `f` fills it. The text before the first fill
  // therefore holds the squares of the first label and none of the next.
  const drawing = pdf.slice(0, pdf.indexOf('\nf\n'))
  // The operands of `re` are x, y, width and height; the first three are kept as numbers.
  const squares = [...drawing.matchAll(/^(\S+) (\S+) (\S+) \S+ re$/gm)].map((found) =>
    found.slice(1).map(Number),
  )
  // The first square serves as the origin and its width as the size of one module. This needs the
  // drawing to begin at the top left corner, where a QR code has a dark module.
  const [left, top, dot] = squares[0] as [number, number, number]
  // A canvas of 400 pixels less two borders of 40 leaves 320, room for 53 modules of 6 pixels. The
  // white border is needed for the code to be found.
  const [side, scale, border] = [400, 6, 40]
  // Four bytes per pixel, all 255, make an opaque white picture.
  const data = new Uint8Array(side * side * 4).fill(255)
  for (const [x, y] of squares as [number, number][]) {
    // PDF heights grow upwards and image rows downwards, hence `top - y`. With a `dot` of 2, a
    // square 6 to the right of the first lands in column 40 + 3 * 6 = 58. Rounding absorbs small
    // inaccuracies of the printed coordinates.
    const [column, row] = [x - left, top - y].map((way) => border + Math.round(way / dot) * scale)
    for (let pixel = 0; pixel < scale * scale; pixel++) {
      // Walks through the 36 pixels of a module row by row. Pixel 8 lies one row down and two
      // columns right; for column 58 and row 40 that is (41 * 400 + 60) * 4 = 65840. Three bytes
      // are set to black, and the fourth, the opacity, stays 255.
      const start = ((row! + Math.floor(pixel / scale)) * side + column! + (pixel % scale)) * 4
      data.fill(0, start, start + 3)
    }
  }
  return decodeQR({ width: side, height: side, data })
}

test('a label of the QR sheet leads to its machine', async ({ page }) => {
  await page.goto(`/main#/company/${companyId('metal')}/list/machineries`)
  await button(page, 'Export').click()
  await page.getByText('QR code list').click()
  // The wait has to begin before the click that starts the download.
  const download = page.waitForEvent('download')
  await page.getByRole('dialog').getByRole('button', { name: 'QR code list' }).click()
  // Latin-1 turns each byte into one character, so binary parts of the PDF cannot upset the search
  // for its drawing commands.
  const pdf = readFileSync(await (await download).path(), 'latin1')
  await page.goto(scanFirstLabel(pdf))
  await expect(page).toHaveURL(/#\/machinery\//)
  // Text in a PDF stands in parentheses, and the first one after the first fill belongs to the
  // scanned label. `\w` stops at a space or a Turkish letter, so “(800 Ton Pres)” gives “800”,
  // which is enough to recognise the heading.
  const firstWord = /\((\w+)/.exec(pdf.slice(pdf.indexOf('\nf\n')))![1]!
  await expect(page.getByRole('heading', { level: 1 })).toContainText(firstWord)
})

test('findings and checklist inspections start from a machine; findings and groups choose machines', async ({
  page,
  server,
}) => {
  const press = pressOf(server)
  await page.goto(`/main#/machinery/${press._id}`)
  await page
    .getByRole('region', { name: 'Checklist inspections' })
    .getByRole('button', { name: /^New/ })
    .first()
    .click()
  // The address has to carry both the company and the machine, so that the new inspection knows
  // what it is about.
  await expect(page).toHaveURL(new RegExp(`${companyOf(press)}/inspection-new.*${press._id}`))

  await page.goto(`/main#/machinery/${press._id}`)
  await page.getByRole('region', { name: 'Related records' }).getByRole('button').first().click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('combobox', { name: 'Work equipment' }).last().fill('Ton')
  await page.getByRole('option', { name: '250 Ton Pres' }).click()
  // The press was never chosen here: it comes from the page where the dialog was opened, and
  // stands before the machine added by hand.
  await expect(dialog.getByRole('region', { name: 'Related records', exact: true })).toContainText(
    /800 Ton Pres.*250 Ton Pres/,
  )
  // The last query is the one to look at, as earlier ones may come from the page itself. Its list
  // of companies must hold the press's company and no other.
  const search = server.control.requests.findLast(({ path }) => path === 'tulan/machinery/query')
  expect(search?.body).toMatchObject({ companyIds: [companyOf(press)] })
  await dialog.getByRole('button', { name: 'Cancel' }).click()

  const group = named(server, 'custom-employee-group', 'Kadın çalışanlar')
  await page.goto(`/main#/custom-employee-group/${group._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('switch', { name: 'By work equipment' }).check()
  await page.getByRole('combobox', { name: 'Work equipment' }).last().fill('800')
  await page.getByRole('option', { name: '800 Ton Pres' }).click()
  await button(page, 'Save').click()
  await expect(page.getByRole('link', { name: '800 Ton Pres' })).toBeVisible()
  expect(server.store.get('custom-employee-group', group._id)).toMatchObject({
    query: { machineryIds: [press._id] },
  })
})

test('while the import of machines asks for a company, the menu marks that import alone', async ({
  page,
}) => {
  await page.goto('/main#/list/machineries')
  await button(page, 'Import work equipment').click()
  await expect(page).toHaveURL(/redirect\/.*machinery/)
  // An array of one text demands exactly one marked entry, so a second highlighted import would
  // fail the test.
  await expect(page.locator('#sidebar [aria-current]')).toHaveText(['Work equipment'])
})

test('machines and their periodic inspections are imported', async ({ page, server }) => {
  // The sheet names the operator, while the stored machine is checked by id; both come from this
  // reference.
  const [operator] = pressOf(server).employeeRefs as Reference[]
  await page.goto(`/main#/company/${companyOf(pressOf(server))}/machinery-import`)
  await expect(page.getByText('202 - Fork-lift truck')).toBeVisible()
  // The last three cells of both rows: next inspection, cycle and result. They must stay in the
  // order of the headings below.
  const usual = ['14.03.2025', 12, 'Minor defect']
  await chooseWorkbook(page, [
    [
      ...['Equipment name', 'Reference no.', 'Equipment type', 'Operators', 'Fit for use'],
      ...[
        'Last inspection date',
        'Next inspection date',
        'Inspection cycle (months)',
        'Result of the last inspection',
      ],
    ],
    ['İstif 1', 'IST-1', 202, operator!.name, 'No', '14.03.2042', ...usual],
    ['İstif 2', 'IST-2', 'Zeppelin', null, 'Yes', '14.03.2024', ...usual],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('There is no equipment type “Zeppelin”.')).toBeVisible()
  // Rows are counted as in the sheet, with the headings as row 1. Row 2 is therefore İstif 1,
  // whose last inspection in 2042 is corrected, and row 3 is İstif 2 with its unknown type.
  await box(page, 'Row 2').fill('14.03.2024')
  await page.keyboard.press('Enter')
  // The type is typed by its Turkish name and has to be recognised as the pallet truck shown after
  // the second check.
  await box(page, 'Row 3').fill('Transpalet')
  await page.keyboard.press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('row', { name: 'Pallet truck' })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The work equipment has been imported' })).toBeVisible()
  // Shows how cells become values: “No” turns into false, 202 into a type reference, and the
  // operator's name into an employee reference.
  expect(named(server, 'machinery', 'İstif 1')).toMatchObject({
    state: 'MINOR_DEFECT',
    operable: false,
    machineryTypeRef: { _id: '202' },
    employeeRefs: [{ _id: operator!._id }],
  })

  // Depends on the import above, since the row finds its machine by the reference number IST-1 and
  // is then moved to İstif 2.
  await page.goto(`/main#/company/${companyOf(pressOf(server))}/list/equipment-maintenances`)
  await page.getByRole('main').getByRole('button', { name: 'Import', exact: true }).click()
  await chooseWorkbook(page, [
    [
      ...['Reference no. of the equipment', 'Start of the inspection', 'End of the inspection'],
      ...['Inspector', 'Inspection body', 'Result', 'EKIPNET register no.'],
    ],
    ['IST-1', '03.04.2025', '02.04.2025', 'Deniz Ak', 'Ölçüt', 'Severe defect', 4711],
  ])
  await button(page, 'Check the file').click()
  const row = page.getByRole('row', { name: 'Deniz Ak' })
  await expect(row).toContainText('İstif 1')
  await row.getByRole('button', { name: /İstif 1/ }).click()
  await row.getByRole('combobox', { name: 'Work equipment' }).fill('İstif 2')
  await page.getByRole('option', { name: 'İstif 2' }).click()
  // Changing the machine does not complete the row: the inspection still ends on 2 April, a day
  // before it starts.
  await expect(button(page, 'Show 1 incomplete record')).toBeVisible()
  await row.getByRole('button', { name: /^End date/ }).click()
  await row.getByRole('textbox', { name: 'End date' }).fill('04/04/2025')
  // Opening another cell leaves the date field, after which the row has to count as complete.
  await row.getByRole('button', { name: /^Inspector/ }).click()
  await expect(button(page, 'Show 1 incomplete record')).toBeHidden()
  await button(page, 'Save').click()
  await expect(
    page.getByRole('heading', { name: 'The periodic inspections have been imported' }),
  ).toBeVisible()
  // The record is named after the machine chosen by hand, not the one in the sheet, and the
  // numeric register number is stored as text.
  expect(named(server, 'equipmentMaintenance', 'İstif 2 periyodik kontrolü')).toMatchObject({
    state: 'SEVERE_DEFECT',
    ekipnetRegisterNumber: '4711',
    stemmingEntityRefs: [{ _id: named(server, 'machinery', 'İstif 2')._id }],
  })
})
