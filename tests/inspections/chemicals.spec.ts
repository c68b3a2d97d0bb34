/*
 * Browser tests for chemical products: entering substances by hand or from ECHA, showing their
 * hazards, and linking products to employee groups and protective equipment. The sign-in runs
 * before each test, so a test can go straight to its page. Saved results are read from the demo
 * server's store by name, and the first record with that name counts.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const field = (within: Page | Locator, name: string) => within.getByRole('textbox', { name })
const named = ({ store }: RunningServer, path: string, name: string) =>
  store.all(path).find((record) => record.name === name)!

/**
 * Takes the first option that contains the typed text and then leaves the box. The page is passed
 * separately because the options are sought in the whole page, not just inside the given part of
 * the form.
 */
async function choose(within: Page | Locator, page: Page, name: string, typed: string): Promise<void> {
  const box = within.getByRole('combobox', { name })
  await box.fill(typed)
  await page.getByRole('option', { name: typed }).first().click()
  await box.blur()
}

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('a product gets one substance by look-up and one by hand, and shows their hazards', async ({
  page,
  server,
}) => {
  const substance = (number: number) => page.getByRole('group', { name: `Substance ${number}` })
  await page.goto('/main#/list/chemical-products')
  await button(page, 'New chemical').click()
  await field(page, 'Name').fill('Yağ çözücü')
  // Three empty substances, of which the middle one is removed later.
  for (let count = 0; count < 3; count++) await button(page, 'Add').click()

  const echaId = field(substance(1), 'ECHA substance ID')
  await echaId.fill('999999999')
  // The button is sought on the whole page, so the click works only while a single substance
  // offers it.
  await button(page, 'Look up at ECHA').click()
  await expect(page.getByText('ECHA has no substance with this ID.')).toBeVisible()
  await echaId.fill('100000599')
  await button(page, 'Look up at ECHA').click()
  await expect(field(substance(1), 'Name')).toHaveValue('Methanol')
  await expect(field(substance(1), 'EC number')).toHaveValue('200-659-6')
  // The digits typed as 100000599 come back in groups.
  await expect(echaId).toHaveValue('100.000.599')
  await expect(button(page, 'Look up at ECHA')).toBeHidden()

  await field(substance(3), 'Name').fill('Zinc')
  await field(substance(3), 'EC number').fill('2311753')
  // Substances are numbered by position: with the second gone, Zinc moves from 3 to 2, and the
  // same locator now finds it.
  await button(substance(2), 'Remove').click()
  await choose(substance(2), page, 'GHS classifications', 'H225')
  // The first part of a CAS number has at least two digits, so 6-17-5 must hold up the save and
  // put the cursor back in this field.
  await field(substance(2), 'CAS number').fill('6-17-5')
  await button(page, 'Save').click()
  await expect(field(substance(2), 'CAS number')).toBeFocused()
  await field(substance(2), 'CAS number').fill('64-17-5')
  await button(page, 'Save').click()

  await expect(page.getByRole('heading', { name: 'The chemical has been created' })).toBeVisible()
  // One H225 comes from the data fetched for methanol, the other was chosen by hand for Zinc.
  await expect(page.getByRole('article', { name: 'H225' })).toHaveCount(2)
  const toxic = page.getByRole('article', { name: 'H301' })
  await expect(toxic).toContainText('P405 : Store locked up')
  // An image that failed to load has a natural width of 0, so this shows that the pictogram itself
  // arrived and not just its text.
  await expect(toxic.getByRole('img', { name: 'Acute toxicity' })).not.toHaveJSProperty('naturalWidth', 0)
  const product = named(server, 'chemical-product', 'Yağ çözücü')
  expect(product).not.toHaveProperty('requirementStrategy')
  expect(product.chemicalSubstances).toMatchObject([
    { echaSubstanceId: '100.000.599', ecListNo: '200-659-6' },
    { name: 'Zinc', ecListNo: '231-175-3' },
  ])

  await button(page, 'Edit').click()
  await expect(button(page, 'Look up at ECHA')).toBeHidden()
  await choose(page, page, 'Chosen employee groups', 'Kadın çalışanlar')
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  expect(named(server, 'chemical-product', 'Yağ çözücü').requirementStrategy).toMatchObject({
    _class: '.CustomEmployeeGroupBasedRequirementStrategy',
    dynamicGroupRefs: [{ name: 'Kadın çalışanlar' }],
  })

  await page.goto(
    `/main#/custom-employee-group/${named(server, 'custom-employee-group', 'Kadın çalışanlar')._id}`,
  )
  // Both substances carry H225, yet the exact text names it once.
  await expect(
    page.getByRole('row', { name: 'Yağ çözücü' }).getByText('H225, H301, H331', { exact: true }),
  ).toBeVisible()
})

test('safety data that arrives after the save is not shown as stored', async ({ page, server }) => {
  // The promise runs its callback at once, so release is the real resolver before anything calls
  // it; the empty function is just a starting value.
  let release = () => {}
  const saved = new Promise<void>((resolve) => (release = resolve))
  // Holds back the look-up until release is called, which lets the save finish first.
  await page.route('**/retrieve-echa', async (route) => saved.then(() => route.continue()))
  await page.goto(
    `/main#/chemical-product/${named(server, 'chemical-product', 'Antifriz')._id}?beingEdited=true`,
  )
  await button(page, 'Add').click()
  const substance = page.getByRole('group', { name: 'Substance 1' })
  await field(substance, 'Name').fill('Metil alkol')
  await choose(substance, page, 'GHS classifications', 'H225')
  await field(substance, 'ECHA substance ID').pressSequentially('100000599')
  await button(page, 'Look up at ECHA').click()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // The wait is set up before the release, or the answer could pass before anyone listens.
  const answer = page.waitForResponse('**/retrieve-echa')
  release()
  await answer
  await button(page, 'Edit').click()
  // Had the late answer been applied, the name typed by hand could have given way to ECHA's
  // Methanol.
  await expect(field(substance, 'Name')).toHaveValue('Metil alkol')
  expect(named(server, 'chemical-product', 'Antifriz').chemicalSubstances).toMatchObject([
    { echaSubstanceId: '100.000.599', name: 'Metil alkol' },
  ])
})

test('a product is found by its reference number, and counts what names it', async ({ page, server }) => {
  const { _id, uniqueName } = named(server, 'chemical-product', 'Antifriz')
  await page.goto(`/main#/ppe-spec/${named(server, 'ppe-spec', 'Baret')._id}?beingEdited=true`)
  // The option has to contain the reference number, since choose looks for the text it typed.
  await choose(page, page, 'Related chemicals', String(uniqueName))
  await button(page, 'Save').click()
  await page.getByRole('link', { name: 'Antifriz' }).click()
  await expect(page).toHaveURL(new RegExp(_id))
  // The count of 1 is the PPE definition that was linked and saved just before.
  await expect(page.locator('.usage-tiles')).toContainText(/PPE definitions\s*1/)
})
