import { expect } from './fixtures.ts'
import { test } from './samples/sampleClient.ts'
import { signIn } from './session.ts'

test('a list is narrowed by a value of its chart, and by a comparison while that is shown', async ({
  page,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/incidents')
  const shows = (text: string) => expect(page.getByText(text, { exact: true })).toBeVisible()
  await shows('75 kayıttan 1–10')
  const companies = page.getByRole('figure', { name: 'Firmalar' })
  await companies.locator('canvas').click({ position: { x: 40, y: 10 } })
  await shows('34 kayıttan 1–10')
  await shows('Firmalar: Mavikum Tersanecilik')

  const compare = page.getByRole('button', { name: 'Firmaları karşılaştır' })
  const dialog = page.getByRole('dialog', { name: 'Firmaları karşılaştır' })
  const close = async () => {
    await dialog.getByRole('contentinfo').getByRole('button', { name: 'Kapat' }).click()
    await expect(dialog).toBeHidden()
  }
  await compare.click()
  await dialog.getByText('Mavikum Tersanecilik', { exact: true }).click()
  await dialog.getByText('Karasu Döküm Torbalı', { exact: true }).click()
  await dialog.getByRole('button', { name: 'Şablon olarak kaydet' }).click()
  const naming = page.getByRole('dialog', { name: 'Rapor şablonu olarak kaydet' })
  await naming.getByRole('textbox').fill('Tersane ve döküm')
  await naming.getByRole('button', { name: 'Kaydet' }).click()
  await expect(naming).toBeHidden()
  await close()
  await page.getByRole('button', { name: '“Firmalar: Mavikum Tersanecilik” filtresini kaldır' }).click()
  await shows('75 kayıttan 1–10')

  await page.getByRole('button', { name: 'Rapor şablonları' }).click()
  await dialog.getByText('Tersane ve döküm').click()
  const compared = dialog.getByRole('figure', { name: 'Oluşturulma tarihine göre' })
  await expect(compared.getByRole('columnheader')).toHaveText([
    /./,
    'Mavikum Tersanecilik',
    'Karasu Döküm Torbalı',
  ])
  await shows('34 kayıttan 1–10')
  await close()
  await shows('75 kayıttan 1–10')
})

test('a report of a record is sent by e-mail', async ({ page, server }) => {
  await signIn(page, 'admin')
  const [checklist] = server.store.all('checklist-spec')
  await page.goto(`/main#/checklist-spec/${checklist!._id}`)
  await page.getByRole('button', { name: 'Rapor' }).click()
  await page.getByText('E-posta ile gönder').click()
  const mail = page.getByRole('dialog')
  await mail.getByRole('combobox', { name: 'Alıcılar' }).fill('ayse@ornek.example')
  await page.keyboard.press('Enter')
  await mail.getByRole('button', { name: 'Gönder' }).click()
  await expect(page.getByText('Rapor gönderildi.')).toBeVisible()
  const secret = `/rest/tulan/checklist-spec/pdf/${checklist!._id}`
  expect(server.outbox).toMatchObject([{ to: 'ayse@ornek.example', secret }])
})
