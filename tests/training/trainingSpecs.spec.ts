/*
 * Walks the training template form from the list to the stored record in one run. Each rule of the
 * form is first broken and then met: a name in use, a minimum that is too short, topics that don't
 * add up to the training. The steps build on each other, since the code typed early prefixes the
 * topic codes checked later. The last checks read the created page and then the server's store.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Exact, because role names otherwise match by substring and a short one such as "Add" could hit
 * several buttons.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a training with topics is defined for a group, and read again', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/custom-training-specs')
  await expect(page.getByRole('heading', { name: 'Training templates', level: 1 })).toBeVisible()
  await page.getByRole('button', { name: 'New training template' }).first().click()

  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill('YÜKSEKTE ÇALIŞMA')
  await expect(page.getByText('There is already a training template with this name.')).toBeVisible()
  await name.fill('Kapalı alanda çalışma')
  // The trailing space is deliberate: the store is searched below for exactly `KAC`, so it must be
  // gone by then.
  await page.getByRole('textbox', { name: 'Code' }).fill('KAC ')

  const minimum = page.getByRole('textbox', { name: 'Minimum duration' })
  // 45 is below the 60 minutes that the chosen training asks for, and 90 is above, so the message
  // has to come and go.
  await minimum.fill('45')
  await page.getByRole('combobox', { name: 'Counts as' }).click()
  await expect(page.getByRole('option')).toHaveText(['Alt işveren oryantasyonu', 'Temel İSG eğitimi'])
  await page.getByRole('option', { name: 'Temel İSG eğitimi' }).click()
  await expect(page.getByText('takes at least 60 minutes')).toBeVisible()
  await minimum.fill('90')
  await expect(page.getByText('takes at least 60 minutes')).toBeHidden()

  await page.getByRole('radio', { name: 'Mandatory' }).check()
  await page.getByRole('radio', { name: 'Employee groups' }).check()
  await page.getByRole('combobox', { name: 'Chosen employee groups' }).fill('Yüksekte')
  await page.getByRole('option', { name: 'Yüksekte çalışanlar' }).click()
  await page.keyboard.press('Escape')

  await page.getByRole('switch', { name: 'The training has topics' }).check()
  for (const [index, [topic, minutes]] of [
    ['Gaz ölçümü', '30'],
    ['Çıkarılacak', '5'],
    ['Kurtarma', '30'],
  ].entries()) {
    await button(page, 'Add').click()
    // The keyboard types into whatever has the focus, so the new row's name must have it first.
    await expect(page.getByRole('textbox', { name: `${index + 1}. Name` })).toBeFocused()
    await page.keyboard.type(topic!)
    await page.getByRole('textbox', { name: `${index + 1}. Duration` }).fill(minutes!)
  }
  // With the second of three rows gone, "Kurtarma" moves up and takes the code KAC.2.
  await button(page, 'Remove: 2').click()
  await expect(page.getByRole('cell', { name: 'KAC.2' })).toBeVisible()
  await button(page, 'Save').click()
  // 30 + 30 = 60 doesn't fill the 90 minutes; raising the second topic to 60 gives 30 + 60 = 90.
  await expect(page.getByText('The topics take 60 minutes, the training 90.').first()).toBeVisible()
  await page.getByRole('textbox', { name: '2. Duration' }).fill('60')
  await expect(page.getByText('90 of 90 minutes')).toBeVisible()
  await button(page, 'Save').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Yes|Save|OK)$/ })
    .click()

  await expect(page.getByText('The training template has been created')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Kapalı alanda çalışma', level: 1 })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Yüksekte çalışanlar' })).toBeVisible()
  await expect(page.getByRole('row', { name: 'KAC.2 Kurtarma 60' })).toBeVisible()
  const made = server.store.all('custom-training-spec').find(({ code }) => code === 'KAC')
  // Extra fields are ignored, but arrays must agree in length, so a removed topic that was still
  // stored would fail here.
  expect(made).toMatchObject({
    _class: expect.stringContaining('CustomTrainingSpec'),
    satisfyingTrainingSpecRef: { _id: 'TDK' },
    defaultTrainingCategories: [
      { _id: 'KAC.1', name: 'Gaz ölçümü', defaultDurationMins: 30 },
      { _id: 'KAC.2', name: 'Kurtarma', defaultDurationMins: 60 },
    ],
  })
})
