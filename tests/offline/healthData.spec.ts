/*
 * Checks how health data is treated on a phone that loses its connection. The first test lets a
 * physician open records, makes one save fail and another wait on the device, then searches
 * storage and error reports for medical text. The second saves an examination offline and checks
 * that the emptied form carries nothing over to the next one. Both switch the connection through
 * `line` and compare with the records in `store`, and both wait for the worker before they rely on
 * the device.
 */
import type { Page } from '@playwright/test'
import { addSampleDocument } from '../../demo-server/areas/documents/resources.ts'
import type { Reference } from '../../demo-server/context.ts'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { button, offlineSign, reconnect, test, workerIsReady } from './phone.ts'

/**
 * One shape for employees, examinations and examination reports, so nearly all fields are optional
 * and a test filters for the ones it needs.
 */
interface Person extends StoredRecord {
  _class?: string
  companyRef?: Reference
  employeeRef?: Reference
  relatedAbstractExaminationRef?: Reference
  bloodType?: string
  chronicDiseaseRefs?: Reference[]
  diagnosisList?: { diagnosisRef: Reference }[]
}

/** Everything that the device keeps, as text. The lists of all diagnoses that there are tell of nobody. */
const keptOnDevice = (page: Page) =>
  page.evaluate(async () => {
    // This function runs in the browser, so it can use nothing from the test's own scope.
    const kept = [JSON.stringify(localStorage), JSON.stringify(sessionStorage)]
    for (const name of await caches.keys()) {
      const cache = await caches.open(name)
      for (const request of await cache.keys()) {
        // Leaves out the cached files of the client itself and the reference lists, which name
        // diagnoses but no patient.
        if (!request.url.includes('/rest/') || request.url.includes('/reference/')) continue
        const answer = (await cache.match(request))!
        // Addresses and headers count too. They are decoded first, because a file name such as
        // "Akciğer" would stand there as "Akci%C4%9Fer" and slip through the search.
        kept.push(decodeURIComponent(request.url + JSON.stringify([...answer.headers])), await answer.text())
      }
    }
    // Turns the event of a database request into a promise.
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) =>
        request.addEventListener('success', () => resolve(request.result), { once: true }),
      )
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await resultOf(indexedDB.open(name))
      for (const store of database.objectStoreNames)
        for (const entry of await resultOf(database.transaction(store).objectStore(store).getAll()))
          if (!String(entry.url).includes('/reference/')) kept.push(JSON.stringify(entry))
      // An open connection could block the client from upgrading or deleting the database later.
      database.close()
    }
    return kept
  })

test("a physician's day leaves no diagnosis or X-ray in clear text on the phone, nor in an error report", async ({
  page,
  server: { store, control },
  line,
}) => {
  // Keeps records of one company that hold something medical: a blood type or at least one
  // diagnosis.
  const ofShipyard = (path: string) =>
    store
      .all<Person>(path)
      .filter(
        ({ companyRef, bloodType, diagnosisList }) =>
          companyRef?._id === companyId('shipyard') && (bloodType || diagnosisList?.length),
      )
  const ill = ofShipyard('employee').find(({ chronicDiseaseRefs }) => chronicDiseaseRefs?.length)!
  const examination = ofShipyard('examination').find(({ _class }) => _class?.includes('AdHoc'))!
  // The names to search for later: the employee's chronic diseases first, then the diagnoses of
  // the examination.
  const diagnoses = [
    ...ill.chronicDiseaseRefs!,
    ...examination.diagnosisList!.map(({ diagnosisRef }) => diagnosisRef),
  ].map(({ name }) => name!)

  // Gives the examination a picture whose name and content can both be recognised in storage.
  addSampleDocument(store, {
    owner: examination,
    name: 'Akciğer grafisi.png',
    category: 'RC10',
    age: 1,
    companyRef: examination.companyRef,
    createdByRef: userRef('doctor'),
    file: { mimeType: 'image/png', data: samplePhoto(1) },
  })
  const xray = page.getByRole('img', { name: 'Akciğer grafisi.png' })

  await signIn(page, 'doctor')
  await page.goto('/main#/list/chronics')
  await workerIsReady(page)
  // Loaded once more with the worker ready, so that the list is read while it is in place.
  await page.reload()
  await expect(page.getByRole('main').getByRole('listitem').getByRole('link').first()).toBeVisible()
  const examinationPage = `/main#/employee/${examination.employeeRef!._id}/examination/${examination._id}/policlinic`
  await page.goto(examinationPage)
  // The last name comes from the examination, so its page has really loaded its diagnoses.
  await expect(page.getByText(diagnoses.at(-1)!).first()).toBeVisible()
  // An image that failed to load has a natural width of 0.
  await expect(xray).not.toHaveJSProperty('naturalWidth', 0)
  // Also opens the ill employee, so that chronic diseases reach the device before it is searched.
  await page.goto(`/main#/employee/${ill._id}`)
  // Its name is in the reader's language.
  await expect(page.getByText(`${ill.chronicDiseaseRefs![0]!._id} - `).first()).toBeVisible()

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Job title' }).fill('Usta')
  // The first save meets a server error, which the client reports. The rule is then used up, and
  // the second save meets a lost connection and is kept on the device.
  control.addRule({ path: 'tulan/employee', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Save').first().click()
  const reports = () => control.requests.filter(({ path }) => path === 'tulan/error')
  await expect.poll(() => reports().length).toBe(1)
  line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
  await button(page, 'Save').first().click()
  await expect(offlineSign(page)).toBeVisible()
  await expect(page.getByText('Your entry is kept on this device')).toBeVisible()

  // The report has to name the failed request, or the check that it holds no medical fields would
  // prove little.
  expect(JSON.stringify(reports())).toContain('tulan/employee')
  expect(JSON.stringify(reports())).not.toMatch(/bloodType|chronicDisease/)
  // The search must first find something harmless, otherwise empty storage would pass as well.
  // Hits are cut to 300 characters, so a failure shows which entry holds the text without printing
  // all of it.
  const kept = await keptOnDevice(page)
  expect(kept.join('')).toContain('tulan/employee/employee-chronic/query')
  // Every picture of this format has "IHDR" at its beginning.
  for (const text of [...diagnoses, 'bloodType', 'chronicDiseaseRefs', 'diagnosisList', 'Akciğer', 'IHDR'])
    expect(kept.filter((one) => one.includes(text)).map((one) => one.slice(0, 300))).toEqual([])
  // Requests to "/rest/" are still lost here, and the picture must show all the same.
  await page.goto(examinationPage)
  await expect(xray).not.toHaveJSProperty('naturalWidth', 0)
})

test('after a save without a connection the next examination begins without the sick leave of the first', async ({
  page,
  server: { store },
  line,
  pageErrors,
}) => {
  // A part of stored examinations, which the device hasn't read yet.
  pageErrors.expect(/dynamically imported/)
  const patient = store
    .all<Person>('employee')
    .find(({ companyRef, archived }) => companyRef?._id === companyId('metal') && !archived)!
  await signIn(page, 'doctor')
  await page.goto('/main')
  await workerIsReady(page)
  // The empty part between the slashes stands where an examination's id would be, so a new one is
  // begun.
  await page.goto(`/main#/employee/${patient._id}/examination//policlinic`)
  const complaint = page.getByRole('textbox', { name: 'Complaint' })
  await complaint.fill('Dizzy')
  await page.getByRole('combobox', { name: /^Diagnosis/ }).fill('R51')
  await page.getByRole('option', { name: 'R51' }).first().click()
  await page.keyboard.press('Escape')
  const leave = page.getByRole('region', { name: 'Sick-leave report' }).first().getByRole('switch')
  await leave.click()
  // Day first, as in 05/03/2025 for the fifth of March.
  const today = new Date().toLocaleDateString('en-GB')
  for (const name of [/^End/, /^Back to work/]) {
    await page.getByRole('textbox', { name }).fill(today)
    // Leaves the field, as a user would after typing.
    await page.keyboard.press('Tab')
  }
  line.cut()
  // Dispatched by hand, so the page learns of the cut at once and not from its next failed
  // request.
  await page.evaluate(() => window.dispatchEvent(new Event('offline')))
  await expect(offlineSign(page)).toBeVisible()
  await button(page, 'Save and complete').first().click()
  await expect(page.getByText('Your entry is kept on this device')).toBeVisible()
  // Saving empties the form for the next examination. A sick leave still switched on would end up
  // with another patient.
  await expect(complaint).toHaveValue('')
  await expect(leave).not.toBeChecked()
  await reconnect(page, line)
  // Exactly one: the entry must neither get lost nor be sent twice.
  await expect.poll(() => store.all('examination').filter((one) => one.complaint === 'Dizzy')).toHaveLength(1)
  // A list would show the sick leave itself in place of an examination without a name.
  const examined = () =>
    store.all<Person>('examinationReport').map((report) => report.relatedAbstractExaminationRef?.name)
  await expect.poll(examined).toContain('Walk-in examination')
})
