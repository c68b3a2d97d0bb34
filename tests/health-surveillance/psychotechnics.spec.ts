/*
 * Takes the psychotechnical examination and the requirement behind it through the browser, then
 * compares the outcome with the demo server's store. The first test, as a doctor, leads an
 * employee from the due list to a saved record and back to the list; the second, as an
 * administrator, deletes the requirement and saves another with a chosen group. Reads of the store
 * don't retry, so they stand after an awaited sign on the page that the change has gone through.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const path = 'psychological-exam'

test('somebody who is due is examined, and is not due any more', async ({ page, server }) => {
  await signIn(page, 'doctor')
  await page.goto('/main#/list/psychotechnic-examinations')
  const due = page.locator('section', { has: page.getByRole('heading', { name: 'Employees due' }) })
  const first = due.getByRole('row').nth(1)
  // A locator is looked up anew at each use, so the name is kept as text: after the save, the same
  // row may belong to somebody else.
  const name = await first.getByRole('link').first().innerText()
  await first.getByRole('button', { name: 'Examine' }).click()

  const date = page.getByRole('textbox', { name: /^Examination date/ })
  await date.fill('01/12/2026')
  await date.press('Tab')
  const next = page.getByRole('textbox', { name: /^Next examination/ })
  await expect(next).toHaveValue('01/12/2031')
  // No correction replaces what was entered by hand, before it or since; the save waits for its answer.
  const lookup = 'tulan/psychological-exam/next-mandatory-date/*/*'
  // Slows the lookup for the two date changes that follow. The first answer arrives when
  // 01/06/2030 has already been typed by hand, the second can still be under way when Save is
  // pressed. The hand-typed date has to survive both.
  server.control.addRule({ path: lookup, delay: 1500, times: 2 })
  const answer = page.waitForResponse(/next-mandatory-date/)
  await date.fill('02/12/2026')
  await date.press('Tab')
  await next.fill('01/06/2030')
  await next.press('Tab')
  await answer
  await date.fill('03/12/2026')
  await date.press('Tab')
  await page.getByRole('textbox', { name: /^Psychological/ }).fill('Calm and attentive')
  await page.getByRole('textbox', { name: /^Psychotechnical/ }).fill('Quick reactions')
  await button(page, 'Save').click()
  await page
    .getByRole('alert')
    .getByRole('button', { name: /^Result/ })
    .click()
  // The keys go to whatever has the focus, so the press on the alert's button must have moved it
  // to the result field.
  await page.keyboard.type('May work at height')
  await button(page, 'Save').click()
  await expect(
    page.getByRole('heading', { name: 'The psychotechnical examination has been saved' }),
  ).toBeVisible()
  const [made] = server.store.all(path).filter(({ decision }) => decision === 'May work at height')
  expect(made).toMatchObject({ passedExam: true, nextMandatoryDateReason: 'At least every 5 years' })

  await page.getByRole('link', { name: 'Go to the list of examinations' }).click()
  await expect(page.getByRole('row', { name: /01\/06\/2030/ }).first()).toBeVisible()
  await expect(due.getByRole('link', { name, exact: true })).toBeHidden()

  // An address that names somebody else leads to whoever was examined.
  const idOf = ({ employeeRef }: StoredRecord) => (employeeRef as { _id: string })._id
  // Another employee's id is joined with the id of the new record. The page has to show that
  // record and put the examined employee's id back into the address.
  const other = server.store.all(path).find((exam) => idOf(exam) !== idOf(made!))!
  await page.goto(`/main#/employee/${idOf(other)}/psychotechnic-examination/${made!._id}`)
  await expect(page.getByText('May work at height')).toBeVisible()
  await expect(page).toHaveURL(new RegExp(`/employee/${idOf(made!)}/psychotechnic-examination/`))
})

test('the groups that need the examination are chosen anew', async ({ page, server }) => {
  const specs = () => server.store.all('psychological-exam-spec')
  await signIn(page, 'admin')
  await page.goto('/main#/psychotechnic-examination-spec')
  await button(page, 'Show').click()
  const members = page.getByRole('dialog', { name: 'Employees of the chosen groups' })
  await expect(members.getByRole('row').nth(1)).toBeVisible()
  await members.getByRole('button', { name: 'Close' }).last().click()

  await button(page, 'Delete').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Yes|Delete)$/ })
    .click()
  const groups = page.getByRole('combobox', { name: /^Chosen employee groups/ })
  await expect(groups).toBeVisible()
  // The store is read once here, without waiting; the combobox awaited above shows that the
  // deletion is through.
  expect(specs()).toEqual([])
  await groups.fill('Kadın')
  await page.getByRole('option', { name: 'Kadın çalışanlar' }).click()
  await page.keyboard.press('Escape')
  await button(page, 'Save').click()
  await expect(page.getByText('The requirement has been saved')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Kadın çalışanlar' })).toBeVisible()
  expect(specs()).toMatchObject([
    { requirementStrategy: { dynamicGroupRefs: [{ name: 'Kadın çalışanlar' }] } },
  ])
})
