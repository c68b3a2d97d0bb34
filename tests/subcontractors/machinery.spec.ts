/*
 * Takes a subcontractor's machine through a browser session: it is created by form, banned, and
 * looked up in the firm's list; two more then come from a workbook, and one of those is put on a
 * job. A single test does all of this, so each stage relies on the records left by the stage
 * before it. The screen is checked through roles and names, while `server.store` is read directly
 * to see what was saved.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

/**
 * `exact` keeps a short label from matching a longer one that contains it. `box` leaves it out, so
 * its name matches any part of a label, whatever the case.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const box = (page: Page, name: string) => page.getByRole('textbox', { name })

test("a firm's machine is added, banned and let in again; more come from a sheet", async ({
  page,
  server,
}) => {
  // The first seeded firm must employ Tomasz Wilk and Marek Zielonka, who are chosen as operators
  // below.
  const firm = server.store.all('subcontractor')[0]!
  const machineNamed = (name: string) =>
    server.store.all('subcontractor-machinery').find((machine) => machine.name === name)
  await signIn(page, 'admin')
  await page.goto(`/main#/subcontractor/${firm._id}/new-machinery`)
  await button(page, 'Save').click()
  await expect(box(page, 'Name')).toHaveAttribute('aria-invalid', 'true')
  await box(page, 'Name').fill('Teleskopik forklift')
  await page.getByRole('combobox', { name: 'Equipment type' }).fill('lifting tower')
  await page.getByRole('option', { name: 'Lifting and conveying > Tower crane' }).click()
  await box(page, 'Make and model').fill('MT 1440')
  await box(page, 'Serial number').fill('MT-77')
  await page.getByRole('combobox', { name: 'Operators' }).fill('Tomasz')
  await page.getByRole('option', { name: 'Tomasz Wilk' }).click()
  await page.keyboard.press('Escape')
  // 01/02/2024 lies before the manufacture date entered next, 10/03/2024. Leaving that field with
  // Tab moves the inspection up to 10/03/2024.
  await box(page, 'Last inspection date').fill('01/02/2024')
  await box(page, 'Date of manufacture').fill('10/03/2024')
  await box(page, 'Date of manufacture').press('Tab')
  // Nothing is checked before it is made.
  await expect(box(page, 'Last inspection date')).toHaveValue('10/03/2024')
  await box(page, 'Next inspection date').fill('10/03/2099')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The equipment has been created' })).toBeVisible()
  expect(machineNamed('Teleskopik forklift')).toMatchObject({
    ownerId: firm.ownerId,
    subcontractorRef: { _id: firm._id },
    state: 'NOT_PROHIBITED',
    machineryTypeRef: { _id: '203' },
    employeeRefs: [{ name: 'Tomasz Wilk' }],
  })

  await button(page, 'Ban from the sites').click()
  // The button inside the dialog has the same name as the one that opened it, so the search is
  // limited to the dialog.
  const ban = page.getByRole('dialog')
  await ban.getByRole('textbox', { name: 'Reason for the ban' }).fill('Fren arızası')
  await ban.getByRole('button', { name: 'Ban from the sites' }).click()
  await expect(page.getByRole('region', { name: 'General information' })).toContainText('Fren arızası')
  await expect(page.getByRole('region', { name: 'History' })).toContainText('Banned')
  await page.goto(`/main#/subcontractor/${firm._id}`)
  const machines = page.getByRole('region', { name: /^Work equipment/ })
  // The banned machine is expected to be missing from the region's rows but still reachable
  // through a link there.
  await expect(machines.getByRole('row', { name: 'Teleskopik forklift' })).toBeHidden()
  await machines.getByRole('link', { name: 'Teleskopik forklift' }).click()
  await expect(button(page, 'Lift the ban')).toBeVisible()

  await page.goto(`/main#/subcontractor/${firm._id}/machinery-import`)
  await expect(page.getByText('202 - Fork-lift truck')).toBeVisible()
  const dates = ['14.03.2020', '14.03.2025', '14.03.2099']
  // The equipment type is given by its number, 202, which the page has just listed as a fork-lift
  // truck. Both names in the first Operators cell are separated by a comma and become two
  // references.
  await chooseWorkbook(page, [
    [
      ...['Equipment name', 'Equipment type', 'Serial number', 'Make and model', 'Operators'],
      ...['Date of manufacture', 'Last inspection date', 'Next inspection date'],
    ],
    ['İstif 1', 202, 'IST-1', 'RX 60', 'Marek Zielonka, Tomasz Wilk', ...dates],
    ['İstif 2', 202, 'IST-2', 'RX 60', 'Bekir Aksu', ...dates],
  ])
  await button(page, 'Check the file').click()
  // Of another firm.
  await expect(page.getByText('The firm has no employee named “Bekir Aksu”.')).toBeVisible()
  // The header is row 1 and İstif 1 is row 2, so the unknown operator of İstif 2 is corrected
  // under row 3.
  await box(page, 'Row 3').fill('Marek Zielonka')
  await page.keyboard.press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('row', { name: 'İstif 2' })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The equipment has been imported' })).toBeVisible()
  expect(machineNamed('İstif 1')).toMatchObject({
    subcontractorRef: { _id: firm._id },
    employeeRefs: [{ name: 'Marek Zielonka' }, { name: 'Tomasz Wilk' }],
  })

  await page.goto('/main#/list/subcontractor-machineries')
  await expect(page.getByRole('row', { name: 'Teleskopik forklift' })).toContainText('Fren arızası')
  await expect(page.getByRole('row', { name: 'İstif 2' })).toContainText(String(firm.name))

  const job = server.store
    .all('subcontractor-job')
    .find(({ name }) => name === 'Üretim Holü A çatı takviyesi')!
  await page.goto(`/main#/subcontractor-job/${job._id}`)
  await button(page, 'Add or remove').click()
  const choice = page.getByRole('dialog', { name: 'Choice of equipment' })
  await choice.getByRole('checkbox', { name: /İstif 2/ }).click()
  await choice.getByRole('button', { name: 'Save' }).click()
  await expect(choice).toBeHidden()
  await expect(
    page.getByRole('table', { name: 'Equipment' }).getByRole('row', { name: /İstif 2/ }),
  ).toBeVisible()
  // One machine was ticked and two references are expected, so the seeded job must start with one.
  expect(server.store.get('subcontractor-job', job._id)!.relatedMachineryRefs).toHaveLength(2)
})
