import type { Page } from '@playwright/test'
import { userRef } from '../demo-server/seed/accounts.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { test as sampleTest } from './samples/sampleClient.ts'
import { signIn } from './session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const title = (page: Page, name: string) => page.getByRole('heading', { name, level: 1, exact: true })
const dialogButton = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name })

test('a record is made, changed and deleted, and survives what goes wrong on the way', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/location-new`)
  await button(page, 'Kaydet').click()
  await page.getByRole('alert').getByRole('button', { name: 'Açık adres' }).click()
  await expect(field(page, 'Açık adres')).toBeFocused()
  await page.keyboard.type('İpek Yolu No: 12')
  await field(page, 'Lokasyon adı').fill('Merkez Depo')
  const written = () =>
    server.control.requests.flatMap(({ method, path }) =>
      /^tulan\/location(\/[0-9a-f]{24})?$/.test(path) ? method : [],
    )
  expect(written()).toEqual([])
  server.control.addRule({ path: 'tulan/location', method: 'POST', status: 500, times: 1 })
  await button(page, 'Kaydet').click()
  await expect(button(page, 'Kaydet')).toBeEnabled()
  await expect(field(page, 'Lokasyon adı')).toHaveValue('Merkez Depo')
  await button(page, 'Kaydet').click()
  await expect(page.getByText('Lokasyon oluşturuldu')).toBeVisible()

  await button(page, 'Düzenle').click()
  await field(page, 'Lokasyon adı').fill('Yanlış Depo')
  await button(page, 'Vazgeç').click()
  await expect(field(page, 'Lokasyon adı')).toBeHidden()
  await expect(page.getByText('Yanlış Depo')).toBeHidden()

  await button(page, 'Düzenle').click()
  await field(page, 'Lokasyon adı').fill('Ana Depo')
  server.control.addRule({ path: 'tulan/location', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Kaydet').click()
  await expect(button(page, 'Kaydet')).toBeEnabled()
  await expect(title(page, 'Merkez Depo')).toBeVisible()
  await button(page, 'Kaydet').click()
  await expect(title(page, 'Ana Depo')).toBeVisible()
  expect(server.store.all('location').filter(({ name }) => name === 'Ana Depo')).toHaveLength(1)
  await page.reload()
  await expect(title(page, 'Ana Depo')).toBeVisible()
  await expect(page.getByText('Lokasyon oluşturuldu')).toBeHidden()

  await button(page, 'Sil').click()
  await dialogButton(page, 'Vazgeç').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, 'Sil').click()
  await dialogButton(page, 'Sil').click()
  await expect(page).toHaveURL(new RegExp(`company/${companyId('textile')}/list/locations`))
  expect(written().filter((method) => method !== 'GET')).toEqual(['POST', 'POST', 'PUT', 'PUT', 'DELETE'])
})

test('whoever may not delete a record asks somebody who may', async ({ page, server }) => {
  const [location] = server.store.all('location')
  const approversWithOr = [userRef('admin'), userRef('doctor')]
  server.control.addRule({
    path: `tulan/location/${location!._id}`,
    method: 'DELETE',
    status: 200,
    body: { removed: false, resolution: 'ApprovalNeeded', approversWithOr },
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/location/${location!._id}`)
  await button(page, 'Sil').click()
  await dialogButton(page, 'Sil').click()
  await field(page, 'Gerekçe').fill('İki kez girilmiş')
  await expect(dialogButton(page, 'Onay iste')).toBeDisabled()
  await page.getByRole('combobox', { name: 'Onaylayacak kişi' }).press('ArrowDown')
  await page.getByRole('option', { name: approversWithOr[1]!.name }).click()
  await dialogButton(page, 'Onay iste').click()
  await expect(page.getByText('İsteğiniz iletildi')).toBeVisible()
  const sent = server.control.requests.find(({ path }) => path === 'tulan/command-request')
  expect(sent?.body).toMatchObject({
    requestReason: 'İki kez girilmiş',
    contextEntityRef: { _id: location!._id },
    approvalStrategy: { approverRefs: [approversWithOr[1]] },
  })
  await expect(page).toHaveURL(new RegExp(location!._id))
})

sampleTest('a record in use is revised, says what changed, and can go back', async ({ page, server }) => {
  const [checklist] = server.store.all('checklist-spec')
  const { name = '' } = checklist as { name?: string }
  await signIn(page, 'admin')
  await page.goto(`/main#/checklist-spec/${checklist!._id}`)
  await button(page, 'Düzenle').click()
  await dialogButton(page, 'Oluştur').click()
  await field(page, 'Liste adı').fill('Yeni kontrol')
  await button(page, 'Kaydet').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Fren eklendi')
  await dialogButton(page, 'Kaydet').click()
  const history = page.getByRole('region', { name: 'Geçmiş' })
  await expect(history.getByRole('cell', { name: 'Fren eklendi' })).toBeVisible()
  await page.reload()
  await expect(title(page, 'Yeni kontrol')).toBeVisible()
  await expect(field(page, 'Liste adı')).toBeHidden()

  await page.goto(`/main#/checklist-spec/${checklist!._id}`)
  await button(page, 'Bu revizyona geri dön').click()
  await dialogButton(page, 'Bu revizyona geri dön').click()
  await expect(button(page, 'Düzenle')).toBeVisible()
  await expect(title(page, name)).toBeVisible()
  expect(server.store.all('checklist-spec').some((one) => one.name === 'Yeni kontrol')).toBe(false)
})
