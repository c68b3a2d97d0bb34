/*
 * Checks when "New" has to ask whom or what a record is for. One test per question goes through
 * lists of all companies and employees, visiting a record before each that could wrongly be taken
 * as the answer. The last test covers the opposite case, where the page belongs to a company or an
 * employee and no question is wanted, and then sees that leaving the page ends this.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../demo-server/records/store.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

/** What "New" asks on the lists of all companies and employees, by the lists' addresses. */
const questions: Record<string, string[]> = {
  'For which employee?': [
    'examination-policlinics',
    'examination-test-items',
    'examinationReferrals',
    'examinationReports',
    'examinations-mandatory',
    'health-vitals',
    'interventions',
    'jobtransfer-examinations',
    'occupational-diseases',
    'ppe-items',
    'prescriptions',
    'psychotechnic-examinations',
    'returntowork-assessments',
    'vaccinations',
  ],
  'For which company?': [
    'actionItems',
    'blueprints',
    'company-vehicles',
    'contractorContracts',
    'departments',
    'drills',
    'emergencyPlans',
    'employees',
    'forms',
    'incentives',
    'incidents',
    'inspections',
    'locations',
    'machineries',
    'measurements',
    'meetings',
    'metrics',
    'near-misses',
    'nonConformities',
    'nonConformitySets',
    'preventives',
    'risks',
    'stock-items',
    'suggestions',
    'trainings',
    'workStops',
    'zones',
  ],
  'For which piece of equipment?': ['equipmentMaintenances'],
}

/**
 * Describes the one method the tests use of the router found on the window. The cast below is not
 * checked when the test runs.
 */
interface Router {
  go(state: string, params?: object): Promise<boolean>
}
/**
 * Changes the page by the name of a router state and returns what the router answers. The callback
 * runs in the browser and can't see the test's variables, so the name and the parameters are
 * handed over as one argument.
 */
const open = (page: Page, state: string, params = {}) =>
  page.evaluate(
    ([name, values]) => (window as unknown as { tulanRouter: Router }).tulanRouter.go(name, values),
    [state, params] as const,
  )

for (const [question, lists] of Object.entries(questions))
  test(`${question} "New" asks it on a list of all, whoever was looked at before`, async ({
    page,
    server,
  }) => {
    // Triples the time allowed, since the company question alone goes through 27 lists, with two
    // changes of page for each.
    test.slow()
    const ofShipyard = ({ companyRef }: StoredRecord) =>
      (companyRef as { _id?: string } | undefined)?._id === companyId('shipyard')
    // Takes an employee and a machine of the same company, so that either would also offer a
    // company to a list that wrongly looks back.
    const [employee, machine] = ['employee', 'machinery'].map((path) =>
      server.store.all(path).find(ofShipyard)!,
    )
    await signIn(page, 'admin')
    await page.goto(`/main#/employee/${employee!._id}`)
    // Waiting for the name makes sure that the app is running before its router is called.
    await page
      .getByRole('heading', { name: String(employee!.name) })
      .first()
      .waitFor()
    for (const list of lists)
      await test.step(list, async () => {
        // Visits a record that would answer the question: a machine for maintenance, and for the
        // rest an employee, who also stands for a company. This is repeated for each list, since
        // the one before may have changed what is remembered.
        if (list === 'equipmentMaintenances')
          await open(page, 'machinery.main', { machineryId: machine!._id })
        else await open(page, 'employee.main', { employeeId: employee!._id })
        // Unless the router confirms the move, the button clicked next could belong to the page
        // before. The dialog a step opens is left as it is, and the next step moves on through the
        // router.
        expect(await open(page, list)).toBe(true)
        await page.getByTestId('create-button').first().click()
        await expect(page.getByRole('dialog', { name: question })).toBeVisible()
      })
  })

test('on their own pages a company and an employee are taken without a question', async ({
  page,
  server,
}) => {
  const employee = server.store
    .all('employee')
    .find(({ companyRef }) => (companyRef as { _id?: string } | undefined)?._id === companyId('shipyard'))!
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('shipyard')}/list/machineries/`)
  await page.getByTestId('create-button').first().click()
  // The form opens at once, with the company in its address.
  await expect(page).toHaveURL(new RegExp(`#/company/${companyId('shipyard')}/machinery-new`))

  // Opens the menu's search by its key and follows a result. The focus must not be in a text
  // field, where the slash would simply be typed.
  const search = async (text: string, name: string) => {
    await page.keyboard.press('/')
    await page.keyboard.type(text)
    await page.getByRole('link', { name }).click()
  }
  await page.goto(`/main#/employee/${employee._id}`)
  await page
    .getByRole('heading', { name: String(employee.name) })
    .first()
    .waitFor()
  // The same words are used again after leaving the employee, where they must lead to a question
  // instead.
  await search('new vaccination', 'New vaccination')
  await expect(page).toHaveURL(new RegExp(`#/employee/${employee._id}/new-vaccination`))

  // The menu knows them no longer once they are left.
  await page.goto('/main#/list/vaccinations')
  // Without this wait the search could start while the employee's page is still there, and take
  // that employee.
  await page.getByRole('heading', { name: 'Vaccinations', level: 1 }).waitFor()
  await search('new vaccination', 'New vaccination')
  const chooser = page.getByRole('dialog', { name: 'For which employee?' })
  // An empty company shows that nothing was carried over, and the employee must be found without
  // choosing one.
  await expect(chooser.getByRole('combobox', { name: 'Company' })).toHaveValue('')
  await chooser.getByRole('combobox', { name: 'Employee' }).fill(String(employee.name))
  await expect(page.getByRole('option', { name: 'Mavikum Tersanecilik' }).first()).toBeVisible()
  // Escape should close the list of options but not the dialog, whose button is needed next.
  await page.keyboard.press('Escape')

  // Nor is a new employee put into just any company.
  await chooser.getByRole('button', { name: 'New employee' }).click()
  await expect(page.getByRole('dialog', { name: 'For which company?' })).toBeVisible()
})
