/*
 * Browser tests that build, revise, import and use checklist templates, and check the outcome in
 * the demo server's store and request log. A template and its questions are separate records: the
 * sections hold references, which questionsOf follows to the questions themselves. Questions are
 * written before the template that refers to them, so several tests compare the order of the
 * logged writes. Revisions share a name, and the template helper returns the one that is not
 * archived, so the same call gives another record once a revision has been made.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../../demo-server/server.ts'
import type { ChecklistSpec } from '../../src/features/inspections/checklistSpec/checklistSpec.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
/**
 * The label has to begin with the given name, but may go on after it.
 */
const field = (within: Page | Locator, name: string) =>
  within.getByRole('textbox', { name: new RegExp(`^${name}`) })
const pick = (within: Page | Locator, name: string) =>
  within.getByRole('radio', { name, exact: true }).check()
const row = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text })
const question = (page: Page) => field(page, 'Question')
const edit = (page: Page) => button(page, 'Edit').click()

const template = ({ store }: RunningServer, name: string): ChecklistSpec =>
  store.all('checklist-spec').find((one) => one.name === name && !one.archived)!
/**
 * The result is nested by section, so [1][0] is the first question of the second section.
 */
const questionsOf = ({ store }: RunningServer, { sections }: ChecklistSpec) =>
  sections!.map(({ itemRefs }) => itemRefs!.map(({ _id }) => store.get('checklist-spec-item', _id)))
/**
 * Lists writes in the order they were sent, in the form 'PUT checklist-spec-item'. The pattern is
 * tied to the end of the path, which keeps out calls that go on after the record type, such as
 * those ending in /query.
 */
const writes = ({ control }: RunningServer) =>
  control!.requests
    .filter(({ method, path }) => method !== 'GET' && /checklist-spec(-item)?$/.test(path))
    .map(({ method, path }) => `${method} ${path.split('/').at(-1)}`)

async function open(page: Page, server: RunningServer, name: string): Promise<void> {
  await signIn(page, 'admin')
  await page.goto(`/main#/checklist-spec/${template(server, name)._id}`)
}

/**
 * Meant for a template that already exists, where Save asks for a description of the change. The
 * wait for the inspection button at the end lets callers read the store straight away.
 */
async function saveChange(page: Page): Promise<void> {
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Sorular güncellendi')
  await button(page.getByRole('dialog'), 'Save').click()
  await expect(button(page, 'Start an inspection')).toBeVisible()
}

test('a template with all types of answers is stored after its questions, none of them twice', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/checklist-specs')
  await button(page, 'New template').click()
  await field(page, 'Name').fill('Kazan dairesi')
  await page.getByRole('switch', { name: 'Answers are scored' }).check()
  await button(page, 'Add section').click()
  // These keys go to whatever has the focus, so the test also relies on a new section putting the
  // cursor in its name field.
  await page.keyboard.type('Genel')
  // The section has a name by now but no question yet.
  await expect(button(page, 'Save')).toBeDisabled()

  await button(page, 'Add question').click()
  await page.keyboard.type('Havalandırma açık mı?')
  // A question that has only its text does not allow another one; the button is back once an
  // answer type has been picked.
  await expect(button(page, 'Add question')).toBeHidden()
  await pick(page, 'Choice')
  await pick(page, 'Pass / Fail')
  await field(page, 'Weight').fill('4')
  await button(page, 'Add question').click()
  // A new question takes over the settings of the one before it. The weight of 4 is typed once,
  // yet the stored check further down expects it on both of the first two questions.
  await expect(page.getByRole('radio', { name: 'Pass / Fail' })).toBeChecked()
  await question(page).fill('Emniyet ventili')
  await pick(page, 'Own choices')
  await button(page, 'Add').click()
  await field(page, 'Choice 1').fill('Sızdırıyor')
  await pick(page, 'Negative')
  await field(page, 'Score').fill('0')
  await page.getByRole('switch', { name: 'Photo' }).check()

  await button(page, 'Add section').click()
  await page.keyboard.type('Ölçümler')
  // The fields that each type needs before the question is complete. Date needs none, so its inner
  // loop does not run; for Text both lengths become 5, which makes the lower and upper bound
  // equal.
  const bounds = { Number: ['Lowest value'], Text: ['Minimum length', 'Maximum length'], Date: [] }
  for (const [type, required] of Object.entries(bounds)) {
    // The last such button belongs to the newest section, so all three questions start out under
    // Ölçümler.
    await button(page, 'Add question').last().click()
    await question(page).fill(`${type}?`)
    await pick(page, type)
    for (const name of required) await field(page, name).fill('5')
  }
  // Number? is the first question of section 2, so moving it up carries it over the border to the
  // end of section 1, where two questions make it 1.3. The focus has to travel with the row.
  await button(row(page, 'Number?'), 'Move up').click()
  await expect(row(page, 'Number?')).toContainText('1.3')
  await expect(button(row(page, 'Number?'), 'Move up')).toBeFocused()

  await button(page, 'Preview').click()
  const preview = page.getByRole('dialog')
  // The s flag lets the pattern run across line breaks. Number? has to come before the heading
  // Ölçümler, which shows the move in the preview too.
  await expect(preview).toContainText(/Havalandırma açık mı.*Sızdırıyor.*Number\?.*Ölçümler.*Text\?.*Date\?/s)
  await button(preview, 'Close').last().click()

  // This rule fails the first question that is sent, and the save must stop there: the log then
  // holds a single POST and nothing for the template.
  server.control.addRule({ path: '*/checklist-spec-item', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByRole('alert').filter({ hasText: 'Questions' })).toBeVisible()
  expect(writes(server)).toEqual(['POST checklist-spec-item'])
  // The second save stores all five questions and then fails on the template, so the third has
  // only the template left to send. Without the very first failed POST that makes 5 question
  // writes and 2 template writes; a question stored again would raise the 5.
  server.control.addRule({ path: '*/checklist-spec', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect.poll(() => writes(server)).toContain('POST checklist-spec')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The template has been created' })).toBeVisible()
  expect(writes(server).slice(1)).toEqual([
    ...Array(5).fill('POST checklist-spec-item'),
    'POST checklist-spec',
    'POST checklist-spec',
  ])

  // The score of 0 has to be stored as a number and not be taken for an empty field.
  const leaking = { choiceName: 'Sızdırıyor', choiceEffect: 'NEGATIVE', score: 0, requiresPhoto: true }
  expect(questionsOf(server, template(server, 'Kazan dairesi'))).toMatchObject([
    [
      { itemWeight: 4, fieldDataType: { standardListId: 'FAIL_PASS' } },
      { itemWeight: 4, fieldDataType: { choicesWithValues: [leaking] } },
      { fieldDataType: { _class: '.NumberFieldDataType', minValue: 5 } },
    ],
    [
      { fieldDataType: { _class: '.TextFieldDataType' } },
      { fieldDataType: { _class: '.DateFieldDataType' } },
    ],
  ])
  await expect(row(page, 'Emniyet ventili')).toContainText('Sızdırıyor')
})

test('an inspection starts from a template, in the company that the user chooses', async ({
  page,
  server,
}) => {
  await open(page, server, 'Ofis')
  await button(page, 'Start an inspection').click()
  await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
  await expect(page).toHaveURL(/inspection-new/)
  await expect(page.getByText('Masa aydınlatması')).toBeVisible()
})

test('cancel restores the questions, and a closed question that lacks something holds up the save', async ({
  page,
  server,
}) => {
  await open(page, server, 'Ofis')
  await edit(page)
  await button(row(page, 'Ekranın'), 'Edit').click()
  await question(page).fill('Başka bir soru')
  // Number needs a lowest value, which is left out here. Opening the Masa row closes this
  // question, so Save has to open it again to show what is lacking.
  await pick(page, 'Number')
  await button(row(page, 'Masa'), 'Edit').click()
  await button(row(page, 'Sandalye'), 'Delete').click()
  await button(page, 'Save').click()
  await expect(question(page)).toHaveValue('Başka bir soru')
  await button(page, 'Cancel').click()
  await expect(row(page, 'Ekranın')).toContainText('Yes / No')
  await expect(row(page, 'Sandalye')).toBeVisible()
  // The deletion and the new text lived only in the form, so cancelling leaves nothing to undo on
  // the server.
  expect(writes(server)).toEqual([])
})

test('a revision has questions of its own, and once it is in use there is no way back', async ({
  page,
  server,
}) => {
  const name = 'İskele kontrol listesi'
  // Read before the revision exists, because the same lookup returns the newer record later on.
  const first = template(server, name)
  await open(page, server, name)
  await edit(page)
  // Editing a template that is in use brings up this dialog, and Create makes the revision to work
  // on.
  await button(page.getByRole('dialog'), 'Create').click()
  await button(row(page, 'Yeşil etiket'), 'Edit').click()
  await question(page).fill('Etiket bu hafta imzalanmış mı?')
  await saveChange(page)
  const second = template(server, name)
  expect([first, second].map((one) => questionsOf(server, one)[1]![0]!.name)).toEqual([
    'Yeşil etiket güncel mi?',
    'Etiket bu hafta imzalanmış mı?',
  ])
  // Only the question that was changed is written, followed by the template; the others are not
  // sent again.
  expect(writes(server)).toEqual(['PUT checklist-spec-item', 'PUT checklist-spec'])

  // Only the older revision has inspections.
  await edit(page)
  await button(page, 'Cancel').click()

  // Points a copy of an existing inspection at the second revision, which puts that revision in
  // use without a walk through the inspection form.
  server.store.put('inspection', {
    ...server.store.all('inspection')[0]!,
    specRef: { _id: second._id, name },
  })
  await page.goto(`/main#/checklist-spec/${first._id}`)
  await expect(row(page, 'Yeşil etiket')).toContainText('Yes / No')
  await expect(page.getByText('A newer revision has replaced this one.')).toBeVisible()
  await expect(button(page, 'Preview')).toBeHidden()
  await button(page, 'Go back to this revision').click()
  await expect(page.getByRole('dialog')).toContainText('A later revision is already in use.')
})

test('after failed reads a template counts as in use, and is not saved without its questions', async ({
  page,
  server,
}) => {
  // With this query failing, the page cannot tell whether inspections exist. Ofis opens for
  // editing directly in the test on cancelling, but here the same click leads to the dialog that
  // creates a revision.
  server.control.addRule({ path: '*/inspection/query', status: 500 })
  await open(page, server, 'Ofis')
  await edit(page)
  // A single failure, so that Try again can succeed and Save becomes available.
  server.control.addRule({ path: '*/checklist-spec-item/query', status: 500, times: 1 })
  await button(page.getByRole('dialog'), 'Create').click()
  await expect(page.getByText('The questions could not be loaded.')).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()
  await button(page, 'Try again').click()
  await expect(button(page, 'Save')).toBeEnabled()
})

test('without the extended module questions keep their types and choices', async ({ page, server }) => {
  const name = 'Aylık yangın güvenliği turu'
  const tenant = server.store.get('managing-entity', template(server, name).ownerId!)!
  const activeModules = (tenant.activeModules as unknown[]).filter(
    (one) => !JSON.stringify(one).includes('"CHECKLIST_EXTENDED"'),
  )
  // The module has to be gone before the page is opened, so that the form starts without it.
  server.store.put('managing-entity', { ...tenant, activeModules })
  const before = questionsOf(server, template(server, name))
  await open(page, server, name)
  await edit(page)
  await button(row(page, 'Hidrant'), 'Edit').click()
  // A question that is already a Number keeps that type, while Date is not on offer.
  await expect(page.getByRole('radio', { name: 'Number' })).toBeChecked()
  await expect(page.getByRole('radio', { name: 'Date' })).toBeHidden()
  await button(row(page, 'Yangın söndürücülerin'), 'Edit').click()
  await expect(page.getByText('Details of the choices')).toBeHidden()
  await saveChange(page)
  // Both questions were opened but not altered, so saving must bring back the same records,
  // including details that the form no longer shows.
  expect(questionsOf(server, template(server, name))).toEqual(before)
})

test('a sheet becomes one template, once that has a name and a scale', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/checklist-specs')
  await button(page, 'Import from Excel').click()
  // The two Raflar rows are separated by a Zemin row and still form one section, so the last row
  // becomes question 1.2. Rows without a third cell have no hint.
  await chooseWorkbook(page, [
    ['Section', 'Question', 'Hint'],
    ['Raflar', 'Yük levhası var mı?', 'Her koridor başında'],
    ['Zemin', 'Çizgiler görünüyor mu?'],
    ['Raflar', 'Ayak koruyucuları takılı mı?'],
  ])
  const check = page.locator('.import-actions').getByRole('button').last()
  const store = button(page, 'Save')
  // The first round lacks both name and scale, so Save ends in a dialog that is dismissed with OK.
  // After both are filled in, the check is run again before saving.
  await check.click()
  await store.click()
  await button(page.getByRole('dialog'), 'OK').click()
  await field(page, 'Name of the template').fill('Depo turu')
  await pick(page, 'Present / Missing')
  await check.click()
  await store.click()
  await page.getByText('Go to List').click()
  await expect(page.getByRole('heading', { name: 'Depo turu', level: 1, exact: true })).toBeVisible()
  await expect(row(page, 'Ayak koruyucuları')).toContainText(/1\.2.*Present \/ Missing/)
  expect(questionsOf(server, template(server, 'Depo turu'))[0]![0]).toMatchObject({
    hint: 'Her koridor başında',
  })
})
