/*
 * Types into the app's choice fields as a user would, leaves them in various ways, and checks both
 * what the page shows and what the demo server has stored. Tables of fields, ways to leave and
 * preparing steps feed the loops; their steps are functions that take the page, so they run only
 * once a test has one. Rules on `server.control` delay chosen answers, to bring about the moments
 * when typing is ahead of the list. The form tests sign in first and then call `openForm`.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const shipyard = companyId('shipyard')

/** One choice and several, from a list and by a search; what is typed, and what is stored of it. */
const fields = {
  Department: { text: 'tekne montaj', stored: 'departmentRef', name: 'Tekne Montaj' },
  Zones: { text: 'Pompa', stored: 'zoneRefs', name: 'Pompa Dairesi' },
  'Person affected': { text: 'ahmet bozk', stored: 'predefinedPerson', name: 'Ahmet Bozkurt' },
  'Work equipment': { text: 'Yangın', stored: 'relatedMachineryRefs', name: 'Yangın Pompası' },
}
/**
 * Taken from the table, so a misspelt field name fails to compile. `Object.keys` returns plain
 * strings, hence the cast below.
 */
type Field = keyof typeof fields
const names = Object.keys(fields) as Field[]

const picker = (page: Page, name: Field) => page.getByRole('combobox', { name })
const description = (page: Page) => page.getByRole('textbox', { name: 'Description *' })
const saveButton = (page: Page) => page.getByRole('button', { name: 'Save', exact: true })

/**
 * Expects a signed-in page. It fills in the description and the kind of person, so that a test can
 * save after setting just the fields it is about, and it returns once the person's picker is
 * there.
 */
async function openForm(page: Page): Promise<void> {
  await page.goto(`/main#/company/${shipyard}/near-miss-new`)
  await description(page).fill('Kapak düştü')
  await page.getByRole('radio', { name: 'Employee', exact: true }).check()
  await picker(page, 'Person affected').waitFor()
}

/**
 * Returns a step instead of pressing at once, so that a key can stand in the tables beside clicks
 * and taps.
 */
const press = (key: string) => (page: Page) => page.keyboard.press(key)
/** What leaves the field, and whether it saves the form as well. */
const ways: Record<string, { leave(page: Page): Promise<void>; saves?: boolean; hasTouch?: boolean }> = {
  Tab: { leave: press('Tab') },
  Enter: { leave: press('Enter') },
  'a click into another field': { leave: (page) => description(page).click() },
  'a tap on another field': { leave: (page) => description(page).tap(), hasTouch: true },
  'a click on Save': { leave: (page) => saveButton(page).click(), saves: true },
  'Ctrl+Enter': { leave: press('Control+Enter'), saves: true },
}

// Six ways at two speeds make twelve tests.
for (const [way, { leave, saves, hasTouch }] of Object.entries(ways))
  for (const speed of ['quick', 'slow'])
    test.describe(`${way}, ${speed} answers`, () => {
      // Touch is a setting of the browser context, so it has to be given outside the test; `tap`
      // throws without it.
      test.use({ hasTouch })

      test('what is typed is what is stored', async ({ page, server }) => {
        await signIn(page, 'admin')
        // With 900 ms of delay the field is left before the answer to the typed text can be there.
        // The choice then has to be made after the focus has gone, or after Save was asked for.
        if (speed === 'slow')
          for (const path of ['tulan/employee/query', 'tulan/machinery/query'])
            server.control.addRule({ path, delay: 900 })
        // A way that saves ends the form with its first field, so each of the four names gets a
        // form of its own. The other ways fill all four in one form and save once.
        for (const round of saves ? names.map((name) => [name]) : [names]) {
          await openForm(page)
          for (const name of round) {
            await picker(page, name).focus()
            await page.keyboard.type(fields[name].text)
            await leave(page)
          }
          if (!saves) await saveButton(page).click()
          await expect(page.getByText('The near miss has been recorded.')).toBeVisible()
          const stored = server.store.all('near-miss').at(-1)!
          // `flat` makes a single reference and a list look alike: `{ name }` and `[{ name }]`
          // both become a list of one. Matching against a list of one also rules out a second
          // entry.
          for (const name of round)
            expect([stored[fields[name].stored]].flat(), name).toMatchObject([{ name: fields[name].name }])
        }
      })
    })

test('a text that stands for no entry, or for several, is marked and nothing is stored over it', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await openForm(page)
  // Taken before the first attempt; the same number at the end proves that none of the four saves
  // got through.
  const count = server.store.all('near-miss').length
  for (const name of names) {
    // `a` fits several zones, while `Elektrikboya` fits no entry of the other fields.
    const [text, problem] =
      name === 'Zones' ? ['a', 'Choose from the list'] : ['Elektrikboya', 'Nothing found']
    // The search for the alert is limited to the box around this picker, so another field's alert
    // can't satisfy it.
    const field = page.locator('.form-field', { has: picker(page, name) })
    await picker(page, name).fill(text)
    await saveButton(page).click()
    await expect(field.getByRole('alert')).toHaveText(problem)
    await expect(picker(page, name)).toHaveValue(text)
    await expect(picker(page, name)).toBeFocused()

    // A click and typing replace it, and Escape gives up what is typed.
    await picker(page, name).press('Escape')
    await expect(picker(page, name)).toHaveValue('')
    await expect(field.getByRole('alert')).toBeHidden()
  }
  expect(server.store.all('near-miss')).toHaveLength(count)
})

const chips = (page: Page, name: Field) =>
  page.locator('.form-field', { has: picker(page, name) }).locator('.v-chip')
const click = (name: Field) => (page: Page) => picker(page, name).click()
/**
 * Goes out of the field and back in, so that the focus arrives by keyboard.
 */
const tabBack = [press('Shift+Tab'), press('Tab')]

/** How a field with a choice got the focus, and what is typed there. */
const typedOn: [way: string, name: Field, typed: string, before: ((page: Page) => Promise<void>)[]][] = [
  ['a name that Tab led to', 'Department', 'boru', tabBack],
  ['a name that was clicked on twice', 'Department', 'elektrik', [click('Department'), click('Department')]],
  ['a name that was just chosen', 'Department', 'blok montaj', []],
  [
    'a search’s name after Tab and a click',
    'Person affected',
    'ömer boz',
    [...tabBack, click('Person affected')],
  ],
  ['several that Tab led to', 'Zones', 'Vinç Yolu', tabBack],
  ['several, with one Backspace too many', 'Zones', 'Boya Hangarı', [press('Backspace')]],
  [
    'several, of which one was taken away',
    'Zones',
    'Kuru Havuz',
    [(page) => page.getByRole('button', { name: 'Remove Vinç Yolu' }).click()],
  ],
]
test('what is typed in a field is for that field', async ({ page }) => {
  await signIn(page, 'admin')
  await openForm(page)
  for (const name of ['Department', 'Person affected', 'Zones'] as const) {
    await picker(page, name).focus()
    await page.keyboard.type(fields[name].text)
    await page.keyboard.press('Enter')
    // The rows of a field build on each other: each starts from the choice that the one before has
    // left, so their order matters.
    for (const [way, , typed, before] of typedOn.filter((row) => row[1] === name)) {
      for (const step of before) await step(page)
      await page.keyboard.type(typed)
      // The whole value has to equal the typed text. If the earlier name were still in front of or
      // behind it, this would fail.
      await expect(picker(page, name), way).toHaveValue(typed)
      await page.keyboard.press('Enter')
      // Enter turns the text into a choice: a single field then shows the entry's own name, and
      // one for several is emptied.
      await expect(picker(page, name), way).not.toHaveValue(typed)
    }
  }
  // Pompa Dairesi comes from the first typing, then Vinç Yolu and Boya Hangarı are added. The last
  // row removes Vinç Yolu and adds Kuru Havuz, which leaves these three. The extra Backspace in an
  // empty field must not have taken any away.
  await expect(chips(page, 'Zones')).toHaveText(['Pompa Dairesi', 'Boya Hangarı', 'Kuru Havuz'])
})

test('a letter that is taken back leaves what was chosen, whoever else has that name', async ({
  page,
  server,
}) => {
  const name = fields['Person affected'].name
  const person = server.store.all('employee').find((one) => one.name === name)!
  // A second employee with the same name but another id, so the name alone no longer tells who was
  // chosen.
  const namesake = server.store.put('employee', { ...person, _id: '5f0000000000000000000077' })
  await signIn(page, 'admin')
  await openForm(page)
  const field = picker(page, 'Person affected')
  await field.fill(name)
  await page.getByRole('option').nth(1).click()
  // The first round adds a letter and deletes it. The second deletes the last letter of `Ahmet
  // Bozkurt` and types it again. Both end with the text they began with.
  for (const keys of [
    ['x', 'Backspace'],
    ['End', 'Backspace', 't'],
  ]) {
    for (const key of keys) await field.press(key)
    await field.press('Tab')
    await expect(field, keys.join(' ')).toHaveValue(name)
  }
  await saveButton(page).click()
  await expect(page.getByText('The near miss has been recorded.')).toBeVisible()
  const { predefinedPerson } = server.store.all('near-miss').at(-1)! as { predefinedPerson?: { _id: string } }
  // Which of the two comes second in the list is left open. A choice that was lost would give
  // undefined here and fail.
  expect([person._id, namesake._id]).toContain(predefinedPerson?._id)
})

test('the list follows the text: its best match first, and the answer to what is typed now', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await openForm(page)
  const options = page.getByRole('option')
  await picker(page, 'Person affected').click()
  await options.first().waitFor()
  // Puts the first entries out of sight, so the check below passes only if typing brings the list
  // back to its top.
  await page.locator('.v-virtual-scroll').evaluate((list) => (list.scrollTop = 2000))
  // All names in sight there have this letter.
  await page.keyboard.type('r')
  await expect(options.first()).toContainText('Ahmet')
  await expect(options.first()).toBeInViewport()

  server.control.addRule({ path: 'tulan/employee/query', delay: 700 })
  await page.keyboard.type('x')
  // 400 ms are less than the delay of 700, so an answer for `rx` can still be under way when
  // Backspace restores `r`. Coming late, it must not replace the list for `r`.
  await page.waitForTimeout(400)
  await page.keyboard.press('Backspace')
  await expect(page.getByText('Searching…')).toBeHidden()
  await expect(options.first()).toContainText('Ahmet')
})

test('several names are typed one after the other while their list is on its way', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  // Set before the form opens, so that the zones are still missing while all three names are
  // typed.
  server.control.addRule({ path: 'tulan/zone/query', delay: 1500 })
  await openForm(page)
  await picker(page, 'Zones').focus()
  for (const name of ['Vinç Yolu', 'Kuru Havuz', 'Boya Hangarı']) {
    await page.keyboard.type(name)
    await page.keyboard.press('Enter')
  }
  await expect(chips(page, 'Zones')).toHaveText(['Vinç Yolu', 'Kuru Havuz', 'Boya Hangarı'])
  await expect(picker(page, 'Zones')).toHaveValue('')

  // A new tag is stored at once, and its list is read again then.
  server.control.addRule({ path: 'tulan/tag', method: 'POST', delay: 900 })
  const tags = page.getByRole('combobox', { name: 'Tags' })
  await tags.focus()
  for (const name of ['sis', 'kaygan zemin', 'gece vardiyası']) {
    await page.keyboard.type(name)
    await page.keyboard.press('Enter')
  }
  // The chips must keep the order of typing, although each new tag takes 900 ms to be stored and
  // the next is typed meanwhile.
  await expect(page.getByTestId('tagging-input').locator('.v-chip')).toHaveText([
    'sis',
    'kaygan zemin',
    'gece vardiyası',
  ])
})

test('a chosen name is replaced by typing, kept by Escape, and taken away with its text', async ({
  page,
}) => {
  await signIn(page, 'admin')
  await openForm(page)
  const person = picker(page, 'Person affected')
  const options = page.getByRole('option')
  await person.focus()
  // The click at the end of each round goes back into the filled field, so the second name is
  // typed over the first, and `Ayşe` below over the second.
  for (const name of ['Ahmet Akkuş', 'Ahmet Bozkurt']) {
    await page.keyboard.type(name)
    await page.keyboard.press('Tab')
    await expect(person).toHaveValue(name)
    await person.click()
  }
  await page.keyboard.type('Ayşe')
  await expect(options.first()).toContainText('Ayşe')
  // Escape has to do two things: bring back the chosen name and close the list.
  await page.keyboard.press('Escape')
  await expect(person).toHaveValue('Ahmet Bozkurt')
  await expect(options).toHaveCount(0)
  await page.keyboard.press('Tab')
  await expect(person).toHaveValue('Ahmet Bozkurt')
  await person.focus()
  // One Backspace after focusing must remove the whole name, not just its last letter.
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Tab')
  await expect(person).toHaveValue('')
})

test('what hangs on a choice outlives that it is emptied and chosen again, and goes once it is left empty', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  // Looks for a record that has both a department and at least one zone; an empty list of zones
  // has length 0 and doesn't count.
  const finding = server.store
    .all('non-conformity')
    .find(({ departmentRef, zoneRefs }) => departmentRef && (zoneRefs as unknown[] | undefined)?.length)!
  const { name } = finding.companyRef as { name: string }
  // Makes one change and saves it. The Edit button's return shows that the form is closed, and
  // only then is the record read from the store.
  const edited = async (edit: () => Promise<void>) => {
    await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
    await edit()
    await page.keyboard.press('Control+Enter')
    // It asks for a note.
    await page.getByRole('dialog').getByRole('button').last().click()
    await page.getByRole('button', { name: 'Edit', exact: true }).first().waitFor()
    return server.store.get('non-conformity', finding._id)
  }
  const clear = (field: string) => page.getByRole('button', { name: `Clear ${field}` }).click()

  await page.goto(`/main#/non-conformity/${finding._id}`)
  const { companyRef, departmentRef, zoneRefs } = finding
  // The name is typed without a click, so clearing must leave the focus in the field. The same
  // company is thus chosen again, and its department and zones have to be as before.
  const again = await edited(async () => {
    await clear('Company')
    await page.keyboard.type(name)
  })
  expect(again).toMatchObject({ companyRef, departmentRef, zoneRefs })
  expect((await edited(() => clear('Department')))?.departmentRef).toBeFalsy()
})

test('a choice leaves its field in its place, also where it adds a section and the list of them', async ({
  page,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${shipyard}/ncr/new`)
  const field = picker(page, 'Work equipment')
  await field.evaluate((input) => input.scrollIntoView({ block: 'center' }))
  await field.click()
  const before = await field.boundingBox()
  await page.getByRole('option').first().click()
  // The section must be there before the second measurement, or the field would be compared with a
  // page that hasn't changed yet.
  await expect(page.getByRole('button', { name: 'Related records' })).toBeVisible()
  // With 0 digits the two positions may differ by less than half a pixel.
  expect((await field.boundingBox())!.y).toBeCloseTo(before!.y, 0)
})

for (const [place, width] of [
  ['at a desk', 1440],
  ['on a phone', 360],
] as const)
  test(`entries are ticked where they stood as the list opened, ${place}`, async ({ page }) => {
    await page.setViewportSize({ width, height: 700 })
    await signIn(page, 'admin')
    await openForm(page)
    const field = picker(page, 'Zones')
    // So high that the list is below it.
    await field.evaluate((input) => scrollBy(0, input.getBoundingClientRect().top - 200))
    await field.click()
    const options = page.getByRole('option')
    await options.nth(3).waitFor()
    const lines = (await options.all()).slice(0, 4)
    const titles = await Promise.all(lines.map((line) => line.locator('.picker-list__text').innerText()))
    // All positions are measured before the first click. If a ticked entry moved to another place,
    // a later click would hit the wrong line and the chips would differ.
    for (const box of await Promise.all(lines.map((line) => line.boundingBox())))
      await page.mouse.click(box!.x + 60, box!.y + box!.height / 2)
    // An entry's text may have further lines; the chip is compared with the first.
    await expect(chips(page, 'Zones')).toHaveText(titles.map((title) => title.split('\n')[0]!))
  })

test('a list opens when it is asked for, and is closed by a choice and by leaving', async ({ page }) => {
  await signIn(page, 'admin')
  await openForm(page)
  const options = page.getByRole('option')
  for (const name of names) {
    await picker(page, name).focus()
    await page.keyboard.press('Shift+Tab')
    await page.keyboard.press('Tab')
    // As long as a search would take.
    await page.waitForTimeout(600)
    // Without the wait this would pass at once, before a list that opens late could appear.
    await expect(options, name).toHaveCount(0)
    await page.keyboard.press('ArrowDown')
    await options.first().waitFor()
    await page.keyboard.press('Enter')
    await expect(options, name).toHaveCount(0)
  }
  const zones = chips(page, 'Zones')
  // The loop above has chosen one zone with ArrowDown and Enter.
  await expect(zones).toHaveCount(1)

  // Several are ticked one after the other.
  await picker(page, 'Zones').click()
  await options.nth(1).click()
  await options.nth(2).click()
  await expect(zones).toHaveCount(3)
  // A second click on the same entry takes it away again: one chip, then three, now two.
  await options.nth(2).click()
  await expect(zones).toHaveCount(2)
  await page.keyboard.press('Tab')
  await expect(options).toHaveCount(0)
})
