/*
 * Drives the task pages in a browser against a demo server whose store the tests read and write
 * directly. A test puts a suitable task into the store, or picks a seeded one, signs in, works
 * through the pages and compares what they show, and in several tests what the store holds, with
 * the expected outcome. Errors are staged by adding a rule to server.control just before the click
 * that is to meet it, and such a rule holds for one request, so the same click succeeds when
 * repeated.
 */
import type { Page } from '@playwright/test'
import { jobContracts } from '../../demo-server/areas/organisation/workLists.ts'
import type { Task } from '../../demo-server/areas/tasks/processes.ts'
import type { Store } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * The locators rely on this name too: the list of steps and the header region are both found by
 * it. A test that puts another name into fields can't use pills.
 */
const name = 'Tanışma toplantısı'

/** The first task of one of the specialist's processes, under a name that no other has. */
function prepareTask(store: Store, fields: object = {}): Task {
  // Only the first assignee is compared. It is the specialist, so a test signed in as safety finds
  // the task among its own, while one signed in as admin has to look beyond them.
  const task = store
    .all<Task>('simple-task')
    .find(
      (one) => one.step === 0 && one.state === 'Open' && one.assigneeRefs?.[0]?._id === userRef('safety')._id,
    )!
  // The fields are spread last, so they win over the name and the seeded values. A key given as
  // undefined counts as well: dueDate: undefined takes the date away.
  return store.put('simple-task', { ...task, name, ...fields })
}

/**
 * By default a name matches in part and regardless of case, so "Complete" would also find
 * "Completed". Exact matching rules that out.
 */
const button = (page: Page, label: string) => page.getByRole('button', { name: label, exact: true })
const next = (page: Page) => button(page, 'Complete step and continue')
/**
 * There is one item for each step of the wizard, so count and texts tell which steps a kind of
 * task has.
 */
const pills = (page: Page) => page.getByRole('list', { name }).getByRole('listitem')

test('a task is reassigned, given another date, worked through and leaves the open tasks', async ({
  page,
  server,
}) => {
  const { _id } = prepareTask(server.store)
  const doctor = userRef('doctor')
  await signIn(page, 'admin')
  // The task belongs to the specialist while the admin is signed in, so the list has to be opened
  // for all users.
  await page.goto('/main#/tasks?showAllUsers=true')
  await page.getByRole('main').getByRole('searchbox').fill(name)
  await page.getByRole('link', { name, exact: true }).click()
  await expect(page).toHaveURL(/wiz\/simpletask$/)
  // The four steps are the form, the documents, the preventive actions and the end, in the order
  // in which they are walked through below.
  await expect(pills(page)).toHaveCount(4)
  const header = page.getByRole('region', { name })

  await button(page, 'Reassign').click()
  // Nobody has been chosen yet, so there is nothing to assign.
  await expect(button(page, 'Assign task')).toBeDisabled()
  await page.getByRole('combobox', { name: 'Person responsible' }).fill(doctor.name!)
  await page.getByRole('option', { name: doctor.name }).click()
  await button(page, 'Assign task').click()
  await expect(header).toContainText(doctor.name!)

  await button(page, 'Change due date').click()
  // Other elements can carry the same label. The intersection with input leaves the one that can
  // be filled.
  const due = page.getByRole('dialog').getByLabel('Due date').and(page.locator('input'))
  await due.fill('15/03/2021 10:30')
  // Leaving the field ends the entry, so the button is judged by the whole date. One in 2021 has
  // passed and keeps it disabled, one in 2041 enables it.
  await page.keyboard.press('Tab')
  await expect(button(page, 'Set due date')).toBeDisabled()
  await due.fill('15/03/2041 10:30')
  await page.keyboard.press('Tab')
  await button(page, 'Set due date').click()
  await expect(header).toContainText('15/03/2041')

  await next(page).click()
  await expect(page.getByRole('heading', { name: 'Attach documents if needed' })).toBeVisible()
  await button(page, 'Previous step').click()
  await expect(page).toHaveURL(/simpletask$/)
  // The first click leads to the documents, the second to the preventive actions. Waiting for each
  // address keeps the second click from landing on the step before.
  for (const step of [/resource/, /preventive/]) {
    await next(page).click()
    await expect(page).toHaveURL(step)
  }
  // The first attempt gets a 500 and the rule is then used up, so "Try again" reaches the real
  // handler.
  server.control.addRule({ path: `tulan/simple-task/${_id}/complete`, status: 500, times: 1 })
  await next(page).click()
  await expect(page.getByText('could not be completed and is still open')).toBeVisible()
  // A check for something hidden passes at once when it isn't there yet. It says something here
  // because the error message has been awaited first.
  await expect(page.getByRole('heading', { name: 'Task completed' })).toBeHidden()
  await button(page, 'Try again').click()
  await expect(page.getByRole('heading', { name: 'Task completed' })).toBeVisible()
  await expect(page.getByRole('row', { name: 'İşyeri krokisinin temini' })).toContainText('Open')
  // Arrays must agree in length here, so this also proves that the doctor has replaced the
  // specialist instead of being added.
  expect(server.store.get<Task>('simple-task', _id)).toMatchObject({
    state: 'Completed',
    assigneeRefs: [{ _id: doctor._id }],
  })

  await page.getByRole('link', { name: 'Go to my tasks' }).click()
  await page.getByRole('combobox', { name: 'Person responsible' }).fill(doctor.name!)
  await page.getByRole('option', { name: doctor.name }).click()
  // The doctor's rows must have arrived before the search. In a list still loading, the link would
  // be missing for the wrong reason.
  await expect(page.getByRole('row', { name: doctor.name }).first()).toBeVisible()
  await page.getByRole('main').getByRole('searchbox').fill(name)
  await expect(page.getByRole('link', { name, exact: true })).toBeHidden()
  await page.getByRole('tab', { name: 'Completed', exact: true }).click()
  await page.getByRole('link', { name, exact: true }).click()
  // A completed task opens in its view and not in the wizard.
  await expect(page).toHaveURL(/\/view\/?$/)

  // The list is found again as it was left.
  await page.goBack()
  await expect(page.getByRole('tab', { name: 'Completed', exact: true })).toHaveAttribute(
    'aria-selected',
    'true',
  )
  await expect(page.getByRole('combobox', { name: 'Person responsible' })).toHaveValue(doctor.name!)
  await expect(page.getByRole('main').getByRole('searchbox')).toHaveValue(name)
})

test('a row goes only when the server has completed or reopened its task', async ({ page, server }) => {
  // Without a due date the task stands under "No due date", which is the tab opened below.
  const { _id, processInstanceId } = prepareTask(server.store, { name: 'Kroki', dueDate: undefined })
  await signIn(page, 'safety')
  await page.goto('/main#/tasks')
  await page.getByRole('tab', { name: 'No due date' }).click()
  // The choice of a person that the admin has is not offered to the specialist.
  await expect(page.getByRole('combobox', { name: 'Person responsible' })).toBeHidden()
  await page.getByRole('main').getByRole('searchbox').fill('Kroki')
  // The locator is evaluated anew at each use, so it follows the row from tab to tab.
  const row = page.getByRole('row').filter({ has: page.getByRole('link', { name: 'Kroki', exact: true }) })

  server.control.addRule({ path: `tulan/simple-task/${_id}/complete`, status: 500, times: 1 })
  // The wait begins before the click, as a quick answer could otherwise be missed.
  const refused = page.waitForResponse(/\/complete$/)
  await row.getByRole('button', { name: 'Complete' }).click()
  await refused
  // Alert regions may stand empty on the page, so only one with text counts.
  await expect(page.getByRole('alert').filter({ hasText: /\w/ }).first()).toBeVisible()

  // What was there before would stand under the wrong tab.
  server.control.addRule({ path: 'tulan/simple-task/query', status: 500, times: 1 })
  await page.getByRole('tab', { name: 'Not completed' }).click()
  await page.getByRole('main').getByRole('button', { name: 'Try again' }).waitFor()
  // The row is looked for only after the failed query has brought its button, so the old list had
  // its chance to stay.
  await expect(row).toBeHidden()
  await page.getByRole('main').getByRole('button', { name: 'Try again' }).click()
  // Each pair is an action and the tab where the row turns up afterwards. From "Not completed" the
  // row goes to "Completed", back again, and to "Completed" once more.
  for (const [action, tab] of [
    ['Complete', 'Completed'],
    ['Reopen', 'Not completed'],
    ['Complete', 'Completed'],
  ]) {
    // The second click of the pair must not start the action again.
    await row.getByRole('button', { name: action }).dblclick()
    await expect(row).toBeHidden()
    await page.getByRole('tab', { name: tab, exact: true }).click()
  }
  const tasks = server.store
    .all<Task>('simple-task')
    .filter((task) => task.processInstanceId === processInstanceId)
  // The task was completed twice with a reopening between, yet its process holds two tasks: this
  // one and a single open one. A follower created twice would make three.
  expect(tasks.map(({ state }) => state).toSorted()).toEqual(['Completed', 'Open'])
})

test('a document task keeps its file and is completed', async ({ page, server }) => {
  const { _id } = prepareTask(server.store, { taskFormKey: 'DOC.SKETCH' })
  await signIn(page, 'safety')
  await page.goto(`/main#/task/${_id}`)
  // The file belongs to the form itself, so this kind has three steps and none of its own for
  // documents. The array also fixes their number and order.
  await expect(pills(page)).toHaveText([/1\s*Task form/, /2\s*Add corrective actions/, /3\s*Finish/])
  await expect(page.getByText('To be attached: Site plan')).toBeVisible()
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles({ name: 'kroki.txt', mimeType: 'text/plain', buffer: Buffer.from('A') })
  await page.getByRole('combobox', { name: 'Category' }).click()
  await page.getByRole('option').first().click()
  // Moving on sends it; a file that fails keeps the user here.
  server.control.addRule({ path: 'tulan/resource/binary-resource', status: 500, times: 1 })
  await next(page).click()
  await expect(page.getByText('Not uploaded').first()).toBeVisible()
  await expect(page).toHaveURL(/doc\/sketch$/)
  // The rule is used up, so the same click now sends the file and moves on.
  await next(page).click()
  await expect(page).toHaveURL(/preventive/)
  await next(page).click()
  await expect(page.getByRole('heading', { name: 'Task completed' })).toBeVisible()
  // After a reload the page can know of the completion only from the server.
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Task completed' })).toBeVisible()
  // There is no way back into the steps of a completed task.
  await expect(button(page, 'Previous step')).toBeHidden()
  await page.goto(`/main#/task/${_id}`)
  await expect(page.getByRole('row', { name: 'kroki.txt' })).toBeVisible()
})

test('a deletion waits for a decision, which the server carries out', async ({ page, server }) => {
  const task = server.store.all<Task>('simple-task').find((one) => one.taskFormKey === 'DELETEENTITY')!
  const { entityId } = task.processVariables as { entityId: string }
  await signIn(page, 'admin')
  await page.goto('/main#/tasks')
  await page.getByRole('main').getByRole('searchbox').fill(task.name)
  // It can't be completed past its decision.
  const row = page.getByRole('row', { name: task.name })
  await expect(row).toBeVisible()
  await expect(row.getByRole('button', { name: 'Complete' })).toBeHidden()
  // The request shares the cookies of the page and so its session. The 409 shows that the server
  // refuses too, not just that the list lacks a button.
  expect((await page.request.get(`/rest/tulan/simple-task/${task._id}/complete`)).status()).toBe(409)
  await row.getByRole('link', { name: task.name }).click()
  await expect(page.getByText('Emre Taşdelen has asked for the deletion of the process')).toBeVisible()
  // The step stays closed until a decision has been made.
  await expect(next(page)).toBeDisabled()
  await button(page, 'Approve').click()
  await expect(page.getByText('The deletion has been approved.')).toBeVisible()
  // Approving only records the decision. The job is still there and goes when the task is
  // completed.
  expect(server.store.get('job', entityId)).toBeDefined()
  // The task itself says that it was completed.
  server.control.addRule({ path: '*/complete', vanish: true, done: true, times: 1 })
  await next(page).click()
  await expect(page.getByRole('heading', { name: 'Task completed' })).toBeVisible()
  expect(server.store.get('job', entityId)).toBeUndefined()
  // The last notification goes to the specialist's account, not to the admin who decided.
  expect(server.store.all('message/notification').at(-1)).toMatchObject({
    userId: userRef('safety')._id,
    subject: 'Your request to delete',
  })
})

test('a contract task makes its job once, also when its step is visited again', async ({ page, server }) => {
  const { _id, companyRef } = prepareTask(server.store, { taskFormKey: 'CONTRACTCR' })
  // The ids are collected before the form is sent, so added returns just what the test itself has
  // brought about.
  const earlier = new Set(
    [...server.store.all('job'), ...server.store.all('indenture')].map((one) => one._id),
  )
  const added = (path: string) => server.store.all(path).filter((one) => !earlier.has(one._id))
  const field = (label: string) => page.getByRole('textbox', { name: label })
  // Dates relative to the current year keep the contract running whenever the test is run.
  const year = new Date().getFullYear()
  await signIn(page, 'admin')
  await page.goto(`/main#/task/${_id}`)
  await expect(pills(page)).toHaveText([/Task form/, /Add documents/, /Finish/])
  await field('Start date').fill(`01/01/${year}`)
  await field('Valid until').fill(`01/01/${year + 2}`)
  await field('Valid until').blur()
  await page.getByLabel('Occupational health').check()
  await field('Amount').fill('0')
  await page.getByRole('combobox', { name: 'Workplace physician' }).fill('Sophie Hartmann')
  await page.getByRole('option', { name: 'Sophie Hartmann' }).click()
  await next(page).click()
  // Going back and on again passes the form a second time, which must not save a second contract.
  await button(page, 'Previous step').click()
  await expect(page.getByText('Already saved')).toBeVisible()
  await next(page).click()
  await expect(page).toHaveURL(/resource/)
  await next(page).click()
  await expect(page.getByRole('heading', { name: 'Task completed' })).toBeVisible()
  // Each inner array has one element and lengths must agree, so exactly one job and one indenture
  // were made, both for the task's company.
  const ofCompany = [{ companyRef: { _id: companyRef!._id } }]
  expect([added('job'), added('indenture')]).toMatchObject([ofCompany, ofCompany])
})

test('the header names the employee and the process of which a task has only the ids', async ({
  page,
  server,
}) => {
  const employee = server.store.all('employee')[0]!
  const contract = jobContracts.find(({ processDefinitionId }) => processDefinitionId)!
  // With the reference removed, the task no longer carries the name of its process. The header has
  // to find both names by the ids.
  const { _id } = prepareTask(server.store, {
    employeeId: employee._id,
    processDefinitionRef: undefined,
    processDefinitionId: contract.processDefinitionId,
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/task/${_id}`)
  for (const text of [String(employee.name), contract.name])
    await expect(page.getByRole('region', { name }).getByRole('link', { name: text })).toBeVisible()
})

test('a task without a form is not completed', async ({ page, server }) => {
  const { _id } = prepareTask(server.store, { taskFormKey: 'UNKNOWN' })
  await signIn(page, 'safety')
  await page.goto(`/main#/task/${_id}`)
  await expect(next(page)).toBeDisabled()

  // The first call changed neither step, state nor assignee, so the same search can find the task
  // again, this time to leave it without a form key.
  prepareTask(server.store, { _class: '.WorkflowTask', taskFormKey: undefined })
  // The list is opened in between, so the task's address is entered anew afterwards.
  await page.goto('/main#/tasks')
  await page.getByRole('tab', { name: 'Overdue' }).waitFor()
  await page.goto(`/main#/task/${_id}`)
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible()
  // The address still ends in the id, so no wizard step has been opened.
  await expect(page).toHaveURL(new RegExp(`${_id}$`))
})

test("the address of a process opens it among the company's", async ({ page, server }) => {
  const { companyRef, processInstanceId } = prepareTask(server.store)
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyRef!._id}/process/${processInstanceId}`)
  await expect(page.getByRole('link', { name, exact: true })).toBeVisible()
  // A click needs exactly one match, so this also shows that just one panel is closed. Opening it
  // closes the other, as the last line checks.
  await page.locator('.v-expansion-panel-title[aria-expanded=false]').click()
  await expect(page.getByRole('link', { name: 'Sağlık biriminin incelenmesi' })).toBeVisible()
  await expect(page.getByRole('link', { name, exact: true })).toBeHidden()
})
