/*
 * Approves a finding of a literature scan by recording an adverse reaction for it. The path has
 * two writes, first the reaction and then the finding it belongs to; the second is made to fail
 * once, so that the repeated attempt shows whether the reaction is reused.
 */
import type { Scan } from '../../demo-server/areas/literature-scan/scans.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a reaction is recorded from a finding, which is then approved without a question', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const scan = store.all<Scan>('pharma/literature-scan').find(({ revisionInfo }) => !revisionInfo)!
  const dialog = page.getByRole('dialog')
  await signIn(page, 'pharma')
  await page.goto(`/main#/literature-scan/${scan._id}`)
  const row = page.locator(`[data-finding="${scan.keywordScanResultItems[0]!._id}"]`)
  await row.getByRole('button', { name: 'Approve' }).click()
  await dialog.getByRole('button', { name: 'Yes' }).click()
  await dialog.getByRole('combobox', { name: 'Reactions (MedDRA)' }).fill('rash')
  await page.getByRole('option', { name: 'Skin rash' }).click()
  control.addRule({ path: '*/update-scan-item/*', status: 500, times: 1 })
  await dialog.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByText('could not complete the request')).toBeVisible()

  // The reaction is stored, so a second try only adds it to the finding.
  await row.getByRole('button', { name: 'Approve' }).click()
  await dialog.getByRole('button', { name: 'Yes' }).click()
  await expect(row.getByRole('link', { name: /Skin rash/ })).toBeVisible()
  // Only reactions that stem from another record count here. The expected array has one element,
  // so a reaction stored again by the second attempt would fail the check.
  const recorded = store.all('pharma/adverse-reaction').filter(({ stemmingEntityRefs }) => stemmingEntityRefs)
  expect(recorded).toMatchObject([
    {
      source: 'LITERATURE',
      stemmingEntityRefs: [{ _id: scan._id }],
      drugRef: { _id: scan.entityRef._id },
    },
  ])

  // The finding has its reaction by now, so this click approves it without opening the dialog.
  await row.getByRole('button', { name: 'Approve' }).click()
  await expect(page.getByRole('heading', { name: 'Approved (1)' })).toBeVisible()
})
