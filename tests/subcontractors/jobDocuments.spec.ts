/*
 * Checks how a job's required documents are filed and judged, with the specialist and the firm
 * taking turns on the same job. The first test passes one document through missing, denied,
 * replaced and approved, signing in anew at each change of hands. The second changes what a
 * requirement stands for and checks which files stay with it. The third measures positions on the
 * screen, so that approving several documents in a row does not move the next button away from the
 * pointer.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Builds the upload in memory, so no file is needed on disk. The content is no more than a PDF
 * header.
 */
const pdf = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') })

test('a required document is handed in, denied with a note, replaced and approved', async ({
  page,
  server,
}) => {
  const job = server.store
    .all('subcontractor-job')
    .find(({ name }) => name === 'Üretim Holü A çatı takviyesi')!
  const section = page.getByRole('region', { name: 'Required documents' })
  // Resolved at each use, so the same locator stays valid across reloads and accounts.
  const document = section.getByRole('row', { name: 'Start-of-work report' })
  const dialog = page.getByRole('dialog')
  const press = (name: string) => document.getByRole('button', { name, exact: true }).click()

  async function openAs(account: string): Promise<void> {
    await signIn(page, account)
    // The job's address differs only after the "#", and going there from the same page would not
    // reload it. The blank page in between forces a fresh load for the new account.
    await page.goto('about:blank')
    await page.goto(`/main#/subcontractor-job/${job._id}`)
  }
  async function openGroup(): Promise<void> {
    const group = section.getByRole('button', { name: 'The job', exact: false }).last()
    await expect(group).toBeVisible()
    // Clicking toggles the group, so it is clicked only when closed; a group that is already open
    // would be shut.
    if ((await group.getAttribute('aria-expanded')) === 'false') await group.click()
    await expect(document).toBeVisible()
  }
  async function upload(name: string): Promise<void> {
    await press('Upload')
    await dialog.locator('input[type=file]').setInputFiles(pdf(name))
    await dialog.getByRole('button', { name: 'Upload', exact: true }).click()
    await expect(dialog).toBeHidden()
    // Waiting for the file's name means that callers can go on knowing the upload has reached the
    // row.
    await expect(document).toContainText(name)
  }

  // The specialist asks for another document of a job that is running already.
  await openAs('safety')
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await section.getByRole('button', { name: 'Add required document' }).click()
  const form = page.getByRole('dialog', { name: 'Required documents' })
  await form.getByRole('radio', { name: 'The job' }).check()
  // Changing the scope opens a second dialog over the form, and last() picks the one on top.
  await page.getByRole('dialog').last().getByRole('button', { name: 'Continue' }).click()
  const category = form.getByRole('combobox', { name: 'Document category' })
  await category.fill('Subcontract')
  await page.getByRole('option', { name: 'Subcontract', exact: true }).click()
  await expect(form.getByText('This document is already required.')).toBeVisible()
  // A document that the job already requires can be chosen but not saved. Picking another category
  // below makes the form usable again.
  await expect(form.getByRole('button', { name: 'Save' })).toBeDisabled()
  await category.fill('Start')
  await page.getByRole('option', { name: 'Start-of-work report' }).click()
  // Submits the form from the keyboard instead of with its Save button.
  await page.keyboard.press('Control+Enter')
  await expect(document).toBeVisible()
  // Closing the form only changed the job being edited. This Save stores it, after a note.
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await dialog.getByRole('textbox').fill('İşe başlama tutanağı da isteniyor')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await openGroup()
  await expect(document).toContainText('Missing')

  await openAs('subcontractor')
  await openGroup()
  await upload('tutanak.pdf')
  // The upload is already visible in the row, so the missing button is due to the account and not
  // to a missing file.
  await expect(document.getByRole('button', { name: 'Approve' })).toBeHidden()

  await openAs('safety')
  await openGroup()
  await press('Reject')
  await dialog.getByRole('textbox').fill('İmza eksik')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(document).toContainText('Denied')
  await expect(document).toContainText('İmza eksik')

  // The firm replaces it: the old file goes first.
  await openAs('subcontractor')
  await openGroup()
  await press('Delete or remove')
  await dialog.getByRole('button', { name: 'Delete', exact: true }).click()
  // The dialog has two steps that both have a "Delete" button: first the choice between deleting
  // and removing, then the confirmation. Waiting for "Remove" to vanish keeps the second click
  // from landing on the first step.
  await expect(dialog.getByRole('button', { name: 'Remove', exact: true })).toBeHidden()
  await dialog.getByRole('button', { name: 'Delete', exact: true }).click()
  // Only the file is gone; the requirement stays and waits for a new one.
  await expect(document).toContainText('Missing')
  await upload('imzalı tutanak.pdf')

  await openAs('safety')
  await openGroup()
  await press('Approve')
  await expect(document).toContainText('Approved')
  await expect(document.getByRole('button', { name: 'Undo' })).toBeVisible()
})

test('a required document begins without files when it becomes another one, and gets its own back', async ({
  page,
  server: { store },
}) => {
  const { _id } = store.all('subcontractor-job').find(({ name }) => name === 'Üretim Holü A çatı takviyesi')!
  await signIn(page, 'safety')
  await page.goto(`/main#/subcontractor-job/${_id}`)
  const form = page.getByRole('dialog', { name: 'Required documents' })
  const section = page.getByRole('region', { name: 'Required documents' })
  async function change(from: string, to: string): Promise<void> {
    await section.getByRole('row', { name: from }).getByRole('button', { name: 'Edit' }).click()
    await form.getByRole('combobox', { name: 'Document category' }).fill(to)
    await page.getByRole('option', { name: to, exact: true }).click()
    await form.getByRole('button', { name: 'Save' }).click()
    await expect(form).toBeHidden()
  }
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await change('Subcontract', 'Start-of-work report')
  // Going back before anything is saved has to return the file. It also frees the name, so that
  // "Risk assessment" can become the start-of-work report next.
  await change('Start-of-work report', 'Subcontract')
  await change('Risk assessment', 'Start-of-work report')
  // A sub-category makes it another document, too.
  const inspection = section.getByRole('row', { name: 'Machine inspection report' })
  await inspection.getByRole('button', { name: 'Edit' }).click()
  await form.getByRole('button', { name: 'New sub-category' }).click()
  const subCategory = page.getByRole('dialog', { name: 'New sub-category' })
  await subCategory.getByRole('textbox').fill('Crane')
  await subCategory.getByRole('button', { name: 'Save' }).click()
  await form.getByRole('button', { name: 'Save' }).click()
  await expect(form).toBeHidden()
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await page.getByRole('dialog').getByRole('textbox').fill('Another document')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  // Gives name and number of documents in stored order, leaving out what is required per employee.
  // Object() merely makes the loosely typed field usable as a list.
  const files = () =>
    Object(store.get('subcontractor-job', _id)!.requiredDocumentCategories)
      .filter((one: { requiredDocumentScope: string }) => one.requiredDocumentScope !== 'PER_EMPLOYEE')
      .map((one: { category: { name: string }; documents: unknown[] }) => [
        one.category.name,
        one.documents.length,
      ])
  // Polled because the store may be written a moment after the click. "Subcontract" has its 1
  // document back, while the former risk assessment starts with 0.
  await expect.poll(files).toEqual([
    ['Machine inspection report', 0],
    ['Subcontract', 1],
    ['Start-of-work report', 0],
  ])
})

test('who approves what waits finds the next document where it was seen', async ({ page, server }) => {
  const { store, control } = server
  const job = store.all('subcontractor-job').find(({ name }) => name === 'Üretim Holü A çatı takviyesi')!
  const requirements = Object(job.requiredDocumentCategories) as { documents: object[] }[]
  // Puts each document into the waiting state with one file. The two positions make the ids
  // distinct: the second document of the first requirement gets "file-0-1".
  const waiting = requirements.map((requirement, place) => ({
    ...requirement,
    documents: requirement.documents.map((document, index) => ({
      ...document,
      documentState: 'AWAITING_APPROVAL',
      stateChangedDate: undefined,
      relatedResources: [{ _id: `file-${place}-${index}`, name: 'belge.pdf' }],
    })),
  }))
  store.put('subcontractor-job', { ...job, requiredDocumentCategories: waiting })
  // Has the buttons of those who hand documents in, too.
  await signIn(page, 'admin')
  await page.goto(`/main#/subcontractor-job/${job._id}`)
  const section = page.getByRole('region', { name: 'Required documents' })
  await section.getByRole('radio', { name: 'Awaiting approval' }).check()
  await section.getByRole('button', { name: /^The job/ }).click()
  // Each document has a table body of its own, so counting these counts documents.
  const rows = section.locator('tbody')
  const seen = await rows.nth(1).getByRole('button', { name: 'Approve' }).boundingBox()
  // The slowed answer leaves time in which the list could jump, and the position is measured only
  // after it has arrived.
  control.addRule({ path: 'tulan/subcontractor-job/change-document-state/*', delay: 200 })
  await rows.nth(0).getByRole('button', { name: 'Approve' }).click()
  await expect(rows.nth(0)).toContainText('Approved')
  const now = await rows.nth(1).getByRole('button', { name: 'Approve' }).boundingBox()
  // With 0 digits the two heights may differ by less than half a pixel. The approved row therefore
  // has to stay in place, although the filter asks for waiting documents only.
  expect(now!.y).toBeCloseTo(seen!.y, 0)

  await section.getByRole('radio', { name: 'All' }).last().check()
  await section.getByRole('radio', { name: 'Awaiting approval' }).check()
  // Choosing the filter again applies it afresh: of the two rows, the approved one now drops out.
  await expect(rows).toHaveCount(1)
})
