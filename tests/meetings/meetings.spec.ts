/*
 * Takes a safety committee through a meeting: a finding goes on the agenda, the meeting is planned
 * and saved, items are postponed, concluded or decided on, an action follows, and the minutes are
 * printed. The long first test is one story, in which each step needs the state left by those
 * before it. Failures are set to strike once, just before the click that meets them, so that the
 * screen's retry can be watched. Checks go back and forth between the page and the server's store,
 * because a page may look right while the stored record is wrong. The two shorter tests cover the
 * printed documents and a save made while the committee can't be loaded.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const metal = companyId('metal')

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
/**
 * Matches by beginning, since a region's name may go on after its title. The name becomes part of
 * a pattern, so characters such as brackets would need escaping.
 */
const section = (page: Page, name: string) => page.getByRole('region', { name: new RegExp(`^${name}`) })
const row = (within: Locator, name: string | RegExp) => within.getByRole('row', { name })

test('a committee meets about a finding, and decides on an action', async ({ page, server }) => {
  // Triples the time allowed, as the whole story runs in one test.
  test.slow()
  const { store, control } = server
  const finding = store
    .all('non-conformity')
    .find(({ companyRef }) => (companyRef as { _id: string })._id === metal)!
  store.put('non-conformity', {
    ...finding,
    state: 'Open',
    name: 'Blocked exit',
    description: 'Pallets stand before the northern exit',
  })
  await signIn(page, 'safety')

  // The finding goes on the agenda, once, also when the first answer is lost.
  await page.goto(`/main#/non-conformity/${finding._id}`)
  control.addRule({
    path: 'tulan/meeting-content-item',
    method: 'POST',
    vanish: true,
    done: true,
    times: 1,
  })
  // The POST is carried out but its answer never arrives. The page must find out that the item
  // exists, and the store is checked below for a single one, since a blind repeat would leave two.
  await button(page, 'Put on a meeting agenda').click()
  await expect(page.getByText('This record is on a meeting agenda.')).toBeVisible()
  await expect(button(page, 'Put on a meeting agenda')).toHaveCount(0)

  // The committee is invited, and the finding awaits it.
  const itemName = `${String(finding.uniqueName)}:Blocked exit`
  expect(store.all('meeting-content-item').filter(({ name }) => name === itemName)).toHaveLength(1)
  await page.goto(`/main#/company/${metal}/meeting/new`)
  const agenda = section(page, 'Agenda')
  const attendees = section(page, 'Attendees')
  await expect(row(agenda, itemName)).toBeVisible()
  await expect(attendees.getByText('Chair')).toBeVisible()

  // The usual items come from a template; whatever can't be stored is named.
  control.addRule({ path: 'tulan/meeting-content-item', method: 'POST', status: 500, times: 1 })
  await button(page, 'Add from a template').click()
  const templates = page.getByRole('dialog', { name: 'Template' })
  await button(row(templates, /Kaza sonrası/), 'Choose').click()
  await expect(templates).toHaveCount(0)
  await expect(page.getByText('The template has been applied.')).toBeVisible()
  await expect(page.getByText(/Not added to the agenda: /)).toBeVisible()
  // The template brings two items and one of them is refused. The pattern takes either, as it
  // isn't fixed which request fails, and the count of one says that exactly the other was added.
  // The same locator follows that item from here on.
  const usual = row(agenda, /Önceki kararların durumu|İş kazası ve ramak kala olaylar/)
  await expect(usual).toHaveCount(1)

  await page.getByRole('textbox', { name: 'Start' }).fill('05/03/2027 14:30')
  await page.getByRole('textbox', { name: 'Start' }).press('Tab')
  // Dates are written day first: leaving the start field with 5 March proposes 5 April, one month
  // later.
  await expect(page.getByRole('textbox', { name: 'Next meeting due by' })).toHaveValue('05/04/2027')
  await button(page, '1 hour').click()

  // Whatever can't be stored with the meeting is named, and the rest is.
  control.addRule({ path: 'tulan/meeting-content-item', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Save').click()
  const question = page.getByRole('dialog', { name: 'The meeting is saved, but not all that belongs to it' })
  await expect(question).toBeVisible()
  // The address already ends in an id of 24 characters instead of "new": the meeting itself is
  // stored while the question is open, and only an agenda item is still to be saved.
  await expect(page).toHaveURL(/meeting\/\w{24}$/)
  await button(question, 'Try again').click()
  await expect(page.getByRole('heading', { name: '05-03-2027 14:30 meeting' })).toBeVisible()
  await expect(page.getByText('The meeting has been created')).toBeVisible()
  const meeting = store.all('meeting').find(({ name }) => name === '05-03-2027 14:30 meeting')!
  // Further fields in the reference are allowed; only these three are compared.
  const refToMeeting = expect.objectContaining({ _id: meeting._id, type: 'MEETING', name: meeting.name })
  // A function, not a value, because the item's state and meetings change several times and each
  // check needs the latest record.
  const storedItem = () => store.all('meeting-content-item').find(({ name }) => name === itemName)!

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Meeting number' }).fill('7')
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(row(agenda, itemName)).toContainText('To be discussed')
  // Compares the whole list, so saving the meeting a second time must not add a second reference
  // to it.
  expect(storedItem().relatedMeetingRefs).toEqual([refToMeeting])

  // What is postponed waits for a later meeting, or comes back; what is concluded can be dealt with once more.
  const answer = (title: string) => button(page.getByRole('dialog', { name: title }), 'Confirm').click()
  // Postponing takes the item off this agenda, and taking it back returns it as new.
  await button(usual, 'Postpone').click()
  await answer('Postpone to the next meeting?')
  await expect(usual).toHaveCount(0)
  await button(page, 'Take back postponed items').click()
  await expect(usual).toContainText('New')
  await button(usual, 'Conclude').click()
  await button(usual, 'Repeat').click()
  await answer('Repeat at the next meeting?')
  // Repeating works once for each item: the button goes, and the original stays concluded while a
  // copy is made for later.
  await expect(button(usual, 'Repeat')).toHaveCount(0)
  await expect(usual).toContainText('Concluded')
  // Gives the newest usual item in each of the two states: first the concluded original, then the
  // copy, which is still untouched. Both beginnings are tried because either item may have
  // survived the refused request. If one isn't found, the comparison below fails.
  const [repeated, copy] = ['CONCLUDED', 'CREATED'].map((state) =>
    store
      .all('meeting-content-item')
      .findLast((one) => one.state === state && /^(Önceki kararlar|İş kazası ve)/.test(String(one.name))),
  )
  expect(copy).toMatchObject({ name: repeated!.name, stemmingEntityRefs: [] })

  // The decision takes over the item's words and brings an action, which is stored before the dialog closes.
  await button(page, 'New decision').click()
  const dialog = page.getByRole('dialog', { name: 'Decision' })
  await dialog.getByRole('combobox', { name: 'Agenda item' }).click()
  await page.getByRole('option', { name: itemName }).click()
  await expect(dialog.getByRole('textbox', { name: 'Name *' })).toHaveValue(`Decision: ${itemName}`)
  await button(dialog, 'Create a corrective action').click()
  const planned = dialog.getByRole('region', { name: 'Corrective action from this decision' })
  await button(dialog, 'Leave out the action').click()
  await expect(planned).toBeHidden()
  await button(dialog, 'Create a corrective action').click()
  // It goes on following the decision.
  await dialog.getByRole('textbox', { name: 'Due' }).first().fill('20/04/2027')
  // The date was typed into the first Due field of the dialog, the decision's own, and must arrive
  // in that of the action.
  await expect(planned.getByRole('textbox', { name: /^Due/ })).toHaveValue('20/04/2027')
  await dialog.getByRole('combobox', { name: 'Person responsible' }).fill('Emre')
  await page.getByRole('option', { name: /Emre Taşdelen/ }).click()
  control.addRule({ path: 'tulan/preventive', method: 'POST', status: 500, times: 1 })
  await button(dialog, 'Save').click()
  // The decision can be stored while its action is refused, so the dialog has to stay open and
  // name what is left to save.
  await expect(dialog.getByRole('alert')).toContainText('Corrective action')
  await button(dialog, 'Save').click()
  await expect(dialog).toHaveCount(0)
  // One row after two saves: the second has stored the missing action and not a second decision.
  await expect(row(section(page, 'Decisions'), /Decision: /)).toHaveCount(1)
  await expect(row(agenda, itemName)).toContainText('Decided')
  await expect(row(section(page, 'Related corrective actions'), /Decision: /)).toBeVisible()
  const decision = store
    .all('meeting-content-item')
    .find(({ name }) => String(name).startsWith('Decision: '))!
  const action = store.all('preventive').find(({ name }) => name === decision.name)!
  // The order counts here: the meeting first, then the decision, then the item it was made on.
  expect((action.stemmingEntityRefs as { _id: string }[]).map(({ _id }) => _id)).toEqual([
    meeting._id,
    decision._id,
    storedItem()._id,
  ])

  // Somebody else is invited at once, and what was decided stays decided.
  await button(page, 'Add an attendee').click()
  const chooser = page.getByRole('dialog', { name: 'Choose a person' })
  await chooser.getByRole('combobox', { name: 'First and last name' }).fill('Defne')
  await page.getByRole('option', { name: /Defne Yalınkaya/ }).click()
  await button(chooser, 'Choose').click()
  await expect(chooser).toHaveCount(0)
  await expect(row(attendees, /Defne Yalınkaya/)).toBeVisible()
  await expect(button(page, 'Send the report')).toBeEnabled()
  // The row on the page may appear before the meeting has been saved, so the store is asked
  // repeatedly until the new person is last in its list.
  await expect
    .poll(() => (store.get('meeting', meeting._id)!.attendeeRefs as { name: string }[]).at(-1)!.name)
    .toBe('Defne Yalınkaya')
  await expect(row(agenda, itemName)).toContainText('Decided')
  // Inviting somebody saves the meeting again, and that must not write back the item as it was
  // before the decision.
  expect(storedItem().state).toBe('DECIDED')

  // Correcting the decision later leaves its item concluded.
  const decisions = section(page, 'Decisions')
  await button(row(agenda, itemName), 'Conclude').click()
  await expect(row(agenda, itemName)).toContainText('Concluded')
  // The first save of this decision moved its item to decided. This later one must not do so
  // again, and the store is read only after the dialog has closed, when the save is over.
  await button(decisions, String(decision.name)).click()
  await button(dialog, 'Edit').click()
  await dialog.getByRole('textbox', { name: 'Responsible' }).fill('Emre')
  await button(dialog, 'Save').click()
  await expect(dialog).toHaveCount(0)
  expect(storedItem().state).toBe('CONCLUDED')

  await button(page, 'Send the report').click()
  await button(page.getByRole('dialog'), 'Send').click()
  await expect(page.getByText('The participants have been informed about the meeting.')).toBeVisible()

  // The second attendee signs the minutes before the first, and the third doesn't sign.
  const signers = store.get('meeting', meeting._id)!.attendeeRefs as { _id: string; name: string }[]
  await button(page, 'Print the minutes').click()
  const minutes = page.getByRole('dialog', { name: 'Print the report' })
  await minutes.getByRole('checkbox', { name: 'Add fields for signatures' }).check()
  await button(minutes, `Move up: ${signers[1]!.name}`).click()
  await minutes.getByRole('checkbox', { name: `Signs: ${signers[2]!.name}` }).uncheck()
  // Listening has to begin before the click, or the request could be gone by then. The context is
  // watched instead of the page, which also covers a download opened in another tab.
  const printed = page
    .context()
    .waitForEvent('request', (request) => request.url().includes('meeting/decision'))
  await button(minutes, 'Download').click()
  // With attendees A, B, C and D, moving B up and leaving out C gives B, A, D. The address must
  // carry the ids in that order, joined by commas. At least three attendees are needed, as the
  // third is read without a check.
  const ids = [signers[1]!, signers[0]!, ...signers.slice(3)].map(({ _id }) => _id)
  expect((await printed).url()).toContain(`/${meeting._id}?signatureFieldsInfo=${ids.join()}`)

  // The item leaves this meeting and stays for others.
  await button(agenda, itemName).click()
  const item = page.getByRole('dialog', { name: 'Agenda item' })
  await expect(row(item, /Decision: /)).toBeVisible()
  await button(item, 'Delete').click()
  await button(
    page.getByRole('dialog', { name: 'Something has been decided' }),
    'Remove from this meeting',
  ).click()
  await expect(row(agenda, itemName)).toHaveCount(0)
  // An empty list shows two things: the item has left the meeting, and it still exists, since
  // reading from a deleted one would throw.
  expect(storedItem().relatedMeetingRefs).toEqual([])
})

test('the call, the attendance list and the minutes are printed', async ({ page, server }) => {
  await signIn(page, 'safety')
  const { _id, attendeeRefs } = server.store
    .all('meeting')
    .find(({ companyRef }) => (companyRef as { _id: string })._id === metal)!
  // An array put into a template string is joined by commas, so two ids become "a,b" in the
  // address of the minutes.
  const signers = (attendeeRefs as { _id: string }[]).slice(0, 2).map(({ _id }) => _id)
  for (const path of [
    `agenda-call/${_id}`,
    `attendee/${_id}`,
    `decision/${_id}?signatureFieldsInfo=${signers}`,
  ]) {
    const answer = await page.request.get(`/rest/tulan/meeting/${path}`)
    expect(answer.headers()['content-type']).toBe('application/pdf')
    // A PDF begins with these five bytes; an error page sent under the same content type would
    // not. Latin-1 turns each byte into one character.
    expect((await answer.body()).toString('latin1', 0, 5)).toBe('%PDF-')
  }
})

test('a meeting that is saved at once has its committee, or is not saved without it', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const committee = { path: 'tulan/predefined-employee-group-membership/query', method: 'POST' }
  // Without a number of times, the rule goes on failing until it is cleared, so both the first
  // save and the next one are refused.
  control.addRule({ ...committee, status: 500 })
  await signIn(page, 'safety')
  await page.goto(`/main#/company/${metal}/meeting/new`)
  await page.getByRole('textbox', { name: 'Start' }).fill('06/03/2027 14:30')
  await page.getByRole('textbox', { name: 'Start' }).press('Tab')
  await button(page, '1 hour').click()
  await button(page, 'Save').click()
  const refusal = page.getByRole('dialog', { name: 'Not saved' })
  await button(refusal, 'Cancel').click()
  await expect(refusal).toHaveCount(0)
  // Only a POST to this exact path would create a meeting. None may have been sent, not even one
  // removed again afterwards.
  expect(
    control.requests.filter(({ path, method }) => path === 'tulan/meeting' && method === 'POST'),
  ).toEqual([])

  await button(page, 'Save').click()
  control.clear()
  // The committee can be loaded now, but slowly. A save that didn't wait for it would store the
  // meeting without its members, which the count of attendees would show.
  control.addRule({ ...committee, delay: 1500 })
  await button(refusal, 'Try again').click()
  await expect(page.getByRole('heading', { name: '06-03-2027 14:30 meeting' })).toBeVisible()
  const meeting = store.all('meeting').find(({ name }) => name === '06-03-2027 14:30 meeting')!
  expect((meeting.attendeeRefs as unknown[]).length).toBeGreaterThan(1)
})
