/*
 * Tests the documents a job requires and the templates that fill them, then a remote training with
 * its quiz and the list of employees' documents. The pages are driven through roles and names, and
 * the store is read afterwards for what was saved. The first test is one chain: filter and opened
 * group survive a reload, a template is made in spite of a failed save, and choosing it replaces
 * the job's requirements. The second deletes the training it made before it turns to the
 * documents.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('the documents of a job come from a template, and its table is found again as it was left', async ({
  page,
  server,
}) => {
  // Called once for the address and again at the end, when it has to return the job as saved by
  // then.
  const findJob = () =>
    server.store.all('subcontractor-job').find(({ name }) => name === 'Üretim Holü A çatı takviyesi')!
  const path = `/main#/subcontractor-job/${findJob()._id}`
  const section = page.getByRole('region', { name: /^Required documents/ })
  const dialog = page.getByRole('dialog', { name: 'Template' })
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click()
  const template = (name: string) => dialog.getByRole('row', { name })

  await signIn(page, 'safety')
  await page.goto(path)
  const group = section.getByRole('button', { name: 'Marek Zielonka' })
  await expect(group).toHaveAttribute('aria-expanded', 'false')
  await section.getByRole('radio', { name: 'Missing' }).check()
  // Under the filter a group with nothing missing disappears as a whole, not just its rows.
  await expect(group).toBeHidden()
  await section.getByRole('button', { name: 'Halil Sönmezer' }).click()
  await expect(section.getByRole('row', { name: 'OHS training certificate' })).toBeVisible()
  // Both the filter and the opened group must come back: Halil Sönmezer's group is expanded
  // without a click, and Marek Zielonka's is still filtered out.
  await page.reload()
  await expect(section.getByRole('button', { name: 'Halil Sönmezer' })).toHaveAttribute(
    'aria-expanded',
    'true',
  )
  await expect(group).toBeHidden()

  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await section.getByRole('button', { name: 'Use a template' }).click()
  // Whoever made a template may change it.
  await expect(template('Yüksekte çalışma').getByRole('button', { name: 'Edit' })).toBeHidden()
  // The categories are found by the names that are shown here.
  await dialog.getByRole('searchbox').fill('inspection report')
  await expect(template('Temizlik işleri')).toBeHidden()
  await expect(template('Yüksekte çalışma')).toBeVisible()
  // The search has hidden "Temizlik işleri", so it must be emptied before that template can be
  // edited.
  await dialog.getByRole('searchbox').fill('')
  await template('Temizlik işleri').getByRole('button', { name: 'Edit' }).click()
  await dialog.getByRole('textbox', { name: 'Template name' }).fill('Cam temizliği')
  await press('Cancel')
  // The list is opened again after cancelling. Finding the old name there shows that the typed one
  // was dropped.
  await section.getByRole('button', { name: 'Use a template' }).click()
  await expect(template('Temizlik işleri')).toBeVisible()

  await dialog.getByRole('radio', { name: 'New template' }).check()
  const save = dialog.getByRole('button', { name: 'Save' })
  await dialog.getByRole('textbox', { name: 'Template name' }).fill('Kısa işler')
  // A name alone doesn't make a template: saving stays impossible until a document category is
  // chosen.
  await expect(save).toBeDisabled()
  await dialog.getByRole('combobox', { name: 'Document category' }).fill('Start-of')
  await page.getByRole('option', { name: 'Start-of-work report' }).click()
  // A template may hold a document twice; a job requires it once.
  await press('Add')
  // "Add" has put a second category field below the first, and `last()` addresses the new one.
  await dialog.getByRole('combobox', { name: 'Document category' }).last().fill('Start-of')
  await page.getByRole('option', { name: 'Start-of-work report' }).click()
  // The next save fails once. The dialog must keep what was typed, so that pressing the same
  // button again is enough.
  server.control.addRule({ path: 'tulan/user-saved-info-template', status: 500, times: 1 })
  await save.click()
  await expect(page.getByText(/could not/i).first()).toBeVisible()
  await expect(dialog.getByRole('textbox', { name: 'Template name' })).toHaveValue('Kısa işler')
  await save.click()
  await expect(template('Kısa işler')).toContainText('Start-of-work report')

  await template('Kısa işler').getByRole('button', { name: 'Choose' }).click()
  // The confirmation opens on top of the template dialog, so it is the last of the two.
  await page.getByRole('dialog').last().getByRole('button', { name: 'Approve' }).click()
  await expect(dialog).toBeHidden()
  await expect(section.getByRole('row')).toHaveCount(2)
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  const reason = page.getByRole('dialog', { name: 'What are you changing, and why?' })
  await reason.getByRole('textbox').fill('Kısa iş')
  await reason.getByRole('button', { name: 'Save' }).click()
  // After saving, the groups are collapsed again and the document is out of sight until "The job"
  // is opened.
  await expect(section.getByText('Start-of-work report')).toBeHidden()
  await section.getByRole('button', { name: /^The job/ }).click()
  await expect(section.getByRole('row', { name: 'Start-of-work report' })).toContainText('Missing')
  // The template named the same category twice and replaced what was required before, so two equal
  // entries end as one requirement.
  expect(findJob().requiredDocumentCategories).toHaveLength(1)
})

test('a remote training for jobs has videos and a quiz; the documents of all employees are listed', async ({
  page,
  server,
}) => {
  const choose = async (field: string, option: string) => {
    await page.getByRole('combobox', { name: field }).click()
    await page.getByRole('option', { name: option }).click()
  }
  await signIn(page, 'admin')
  await page.goto('/main#/list/subcontractor-job-training-specs')
  await page.getByRole('button', { name: 'New remote training' }).click()
  await page.getByRole('textbox', { name: 'Description' }).fill('Kapalı alana giriş')
  await choose('Related videos', 'Emniyet kemeri nasıl takılır?')
  // The list of videos is closed with Escape before the next field is used.
  await page.keyboard.press('Escape')
  await page.getByRole('switch', { name: 'Quiz required' }).check()
  await choose('Quiz', 'Yüksekte çalışma sınavı')
  await page.getByRole('textbox', { name: 'Number of questions' }).fill('2')
  await page.getByRole('textbox', { name: 'Score to pass' }).fill('50')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(
    page.getByText('The remote training has been saved. It can now be chosen on jobs.'),
  ).toBeVisible()
  await expect(page.getByRole('link', { name: 'Emniyet kemeri nasıl takılır?' })).toBeVisible()
  const stored = server.store
    .all('subcontractor-job-training-spec')
    .find(({ name }) => name === 'Kapalı alana giriş')
  // The figures were typed as text but must be stored as numbers, since "2" would not match 2.
  // What was entered as the description is stored as `name`.
  expect(stored).toMatchObject({ quizRequired: true, quizInfo: { numberOfQuestion: 2, requiredScore: 50 } })
  await page.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  // Waiting for another training's link first proves that the list has loaded. On a page still
  // empty, the check that the deleted one is hidden would pass for nothing.
  await expect(page.getByRole('link', { name: 'Saha girişi' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Kapalı alana giriş' })).toBeHidden()

  await page.goto('/main#/list/subcontractor-employee-documents')
  await expect(page.getByRole('heading', { name: 'Employee documents' })).toBeVisible()
  await page.getByRole('searchbox').fill('okunmuyor')
  // Row 0 is the header, so index 1 is the first document found.
  const denied = page.getByRole('row').nth(1)
  await expect(denied).toContainText('Denied')
  // The file may be offered as a button or as a link, and either is accepted.
  await expect(
    denied.getByRole('button', { name: /\.pdf$/ }).or(denied.getByRole('link', { name: /\.pdf$/ })),
  ).toBeVisible()
  await page.getByRole('button', { name: 'Click to see them' }).click()
  const archived = page.getByRole('dialog', { name: 'Archived documents' })
  await expect(archived.getByText(/İSG eğitim belgesi \(eski\)/).first()).toBeVisible()
})
