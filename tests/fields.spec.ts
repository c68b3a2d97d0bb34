/*
 * Types into form fields as a person would and follows a value from the keys pressed to what is
 * shown, what is sent and what others read. The first group runs for three languages in two time
 * zones each, fed by the table of cases; the later tests cover the calendar, its keyboard focus
 * and a phone number. `retype` does the typing where leaving the field matters, and the server's
 * recorded requests or its store tell what arrived.
 */
import type { Locator } from '@playwright/test'
import type { Store } from '../demo-server/records/store.ts'
import { sampleUserId } from '../demo-server/seed/accounts.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

/** Letter by letter: what is set at once never meets a field that is half filled in. */
async function retype(field: Locator, text: string): Promise<void> {
  // Selecting the old text lets the first letter replace it. Tab then leaves the field, and only
  // after that do the tests expect the text in its final form.
  await field.focus()
  await field.press('Control+a')
  await field.pressSequentially(text)
  await field.press('Tab')
}

/** Without a time zone, as its reader sees it. */
const dayIn = (timeZone: string, moment: unknown) =>
  new Date(Number(moment)).toLocaleString('sv', { timeZone, dateStyle: 'short', timeStyle: 'short' })

const nearMissOf = (store: Store) => `/main#/near-miss/${store.all('near-miss')[0]!._id}`

interface Case {
  add: string
  save: string
  edit: string
  category: string
  /** Each is typed over the one before: the text, what stands there after leaving, and what is sent. */
  dates: [typed: string, shown: string, sent: string][]
  /**
   * The shown text has no thousands separators, and the sent value is a plain number whatever the
   * language: "1.234,5" in German is shown as "1234,5" and sent as 1234.5.
   */
  amounts: [typed: string, shown: string, sent: number][]
}

/**
 * The same keys can mean different things: "1.250" is 1.25 in `en-GB` but 1250 in `tr-TR`. Years
 * of two digits fall in either century, 85 in 1985 and 20 in 2020. The test reads entries 0 and 1,
 * so each list needs at least two.
 */
const cases: Record<string, Case> = {
  'en-GB': {
    add: 'Add cost',
    save: 'Save',
    edit: 'Edit',
    category: 'Legal',
    dates: [
      ['27.06.1964', '27/06/1964', '1964-06-27 00:00'],
      ['15.03.85', '15/03/1985', '1985-03-15 00:00'],
    ],
    amounts: [
      ['1,250', '1250', 1250],
      ['1.250', '1.25', 1.25],
    ],
  },
  'tr-TR': {
    add: 'Maliyet ekle',
    save: 'Kaydet',
    edit: 'Düzenle',
    category: 'Hukuki',
    dates: [
      ['270664', '27.06.1964', '1964-06-27 00:00'],
      ['1.2.20', '01.02.2020', '2020-02-01 00:00'],
    ],
    amounts: [
      ['1.250', '1250', 1250],
      ['12,375', '12,375', 12.375],
    ],
  },
  'de-DE': {
    add: 'Kosten hinzufügen',
    save: 'Speichern',
    edit: 'Bearbeiten',
    category: 'Legal',
    dates: [
      ['2020-01-31', '31.01.2020', '2020-01-31 00:00'],
      ['1.3.85', '01.03.1985', '1985-03-01 00:00'],
    ],
    amounts: [
      ['0,125', '0,125', 0.125],
      ['1.234,5', '1234,5', 1234.5],
    ],
  },
}
/**
 * The signs `<`, `=`, `&`-free punctuation and commas have to reach the server exactly as typed.
 */
const remark = 'SpO2 <normal, BP=120/80, pulse=88. Sent home.'

// Three languages and two pairs of zones make six groups. The second zone of a pair lies west of
// the first, where a local midnight still belongs to the day before.
for (const [locale, { add, save, edit, category, dates, amounts }] of Object.entries(cases))
  for (const [timezoneId, elsewhere] of [
    ['Europe/Istanbul', 'Europe/Berlin'],
    ['Europe/Berlin', 'America/New_York'],
  ] as const)
    test.describe(`${locale} in ${timezoneId}`, () => {
      test.use({ locale, timezoneId })

      test('what is typed, shown and sent is the same, and so is the day that others read', async ({
        page,
        server,
        openAs,
      }) => {
        const user = server.store.get('user', sampleUserId('admin'))!
        // The user's language is set before signing in, so that the buttons carry the labels of
        // the case: `tr-TR` becomes `tr`.
        server.store.put('user', { ...user, languageId: locale.slice(0, 2) })
        await signIn(page, 'admin')
        const address = nearMissOf(server.store)
        await page.goto(address)
        await page.getByRole('button', { name: add }).click()
        await retype(page.locator('[name=name]'), remark)
        // The only match is taken by leaving, too.
        const categories = page.locator('[role=dialog] input[role=combobox]').first()
        await retype(categories, category)
        // The pattern wants at least one character after the typed word. The word alone would mean
        // that no entry was taken from the list.
        await expect(categories).toHaveValue(new RegExp(`^${category}.+`))

        // The first round adds an entry and reopens it at the end; the second types over its
        // values. This way a field is tried both empty and filled.
        for (const index of [0, 1]) {
          const [[date, day, sentDay], [amount, number, sentNumber]] = [dates[index]!, amounts[index]!]
          await retype(page.locator('[name=date]'), date)
          await expect(page.locator('[name=date]')).toHaveValue(day)
          await retype(page.locator('[name=amount]'), amount)
          await expect(page.locator('[name=amount]')).toHaveValue(number)
          await page.getByRole('dialog').getByRole('button', { name: save, exact: true }).click()
          await expect(page.getByRole('dialog')).toHaveCount(0)
          // Both rounds send to the same path, so the latest request is the one that counts. The
          // dialog has closed by then, which keeps the first round's request from being taken for
          // the second's.
          const sent = server.control.requests.findLast(({ path }) => path === 'tulan/expenditure')!
          const { name, date: moment, amount: value } = sent.body as Record<string, unknown>
          // The moment is turned back into a day and time in the writer's zone, where it must be
          // midnight. The Swedish format puts the year first, as the table does.
          expect([name, dayIn(timezoneId, moment), value]).toEqual([remark, sentDay, sentNumber])
          if (!index) await page.getByRole('button', { name: edit, exact: true }).last().click()
        }

        const reader = await openAs('admin', address, { locale, timezoneId: elsewhere })
        // Midnight on 1 February 2020 in Istanbul is 23:00 on 31 January in Berlin. The reader
        // there must still see 01.02.2020, so the day can't simply be taken from the reader's own
        // zone.
        await expect(reader.getByRole('row', { name: remark })).toContainText(dates[1]![1])
      })
    })

test('a day and a time are chosen in the calendar', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(nearMissOf(server.store))
  await page.getByRole('button', { name: 'Add event' }).click()
  const field = page.getByRole('textbox', { name: 'Date and time' })
  const time = page.getByRole('textbox', { name: 'Time', exact: true })
  // Days of the neighbouring months are left out, since their numbers can occur twice in the grid.
  // The exact match keeps 3 from finding 13 or 23.
  const day = (number: number) =>
    page
      .locator('.v-date-picker-month__day:not(.v-date-picker-month__day--adjacent)')
      .getByText(`${number}`, { exact: true })
  await field.fill('')
  await field.press('ArrowDown')
  await expect(page.getByRole('gridcell').getByRole('button', { name: /28 December/ })).toBeFocused()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Open the calendar' }).click()

  // It is the moment that a typed day would be, until somebody types the time.
  await day(12).click()
  await expect(field).toHaveValue(/^12.* 09:00$/)
  await expect(time).toBeFocused()
  await time.pressSequentially('14:20')
  await expect(time).toHaveValue('14:20')
  await expect(field).toHaveValue(/^12.* 14:20$/)

  // Another day keeps the time already typed; it doesn't fall back to 09:00.
  await day(3).click()
  await expect(field).toHaveValue(/^03.* 14:20$/)
  await time.press('Control+a')
  // Four digits without a colon are enough: 0905 becomes 09:05. Enter also closes the calendar,
  // hence the missing time field.
  await time.pressSequentially('0905')
  await page.keyboard.press('Enter')
  await expect(time).toHaveCount(0)
  await expect(field).toHaveValue(/^03.* 09:05$/)

  // The day before a mistyped one takes its place, although the value stays.
  const known = await field.inputValue()
  // November has 30 days, so this text is no date and the field keeps its last good value.
  // Choosing that same day again changes no value, yet the wrong text and its message must go.
  await field.fill('31/11/2026 09:05')
  await field.press('Tab')
  await expect(page.getByText(/^Enter a value such as/)).toBeVisible()
  await page.getByRole('button', { name: 'Open the calendar' }).click()
  await day(3).click()
  await expect(field).toHaveValue(known)
  await expect(page.getByText(/^Enter a value such as/)).toHaveCount(0)
})

test('Tab stays in an open calendar, with and without a time, so that Enter closes no dialog around it', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('shipyard')}/machinery-new`)
  const day = page.getByRole('textbox', { name: 'Date of manufacture' })
  await day.press('ArrowDown')
  await expect(page.getByRole('button', { name: /28 December/ })).toBeFocused()
  // Focus goes round from the day to the first button instead of leaving for the form behind.
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: 'Previous month' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(day).toBeFocused()

  await page.goto(nearMissOf(server.store))
  await page.getByRole('button', { name: 'Add event' }).click()
  await page.getByRole('button', { name: 'Open the calendar' }).click()
  await page.getByRole('button', { name: /, 12 December/ }).click()
  // The keys below go to whatever has the focus, so the time field must have it before the typing
  // starts.
  await expect(page.getByRole('textbox', { name: 'Time', exact: true })).toBeFocused()
  await page.keyboard.type('14:30')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  const field = page.getByRole('dialog').getByRole('textbox', { name: 'Date and time' })
  // Enter has closed the calendar alone: the field is looked up inside the dialog, which must
  // therefore still be open.
  await expect(field).toBeFocused()
  await expect(field).toHaveValue(/^12.* 14:30$/)
})

test('a mobile number is shown as it is stored, and kept without what stands before it', async ({
  page,
  server,
}) => {
  const worker = server.store.all('subcontractor-employee')[0]!
  server.store.put('subcontractor-employee', { ...worker, cellPhone: '+905445501000' })
  await signIn(page, 'admin')
  await page.goto(`/main#/subcontractor-employee/${worker._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  const phone = page.locator('[name=cellPhone]')
  await expect(phone).toHaveValue('+905445501000')
  // After the leading 0 these are eleven digits, one too many, so the text stays as typed and the
  // message appears. The next attempt has ten and becomes 544-5501001.
  await retype(phone, '0544 550 10 012')
  await expect(phone).toHaveValue('0544 550 10 012')
  await expect(page.getByText('Fill in all digits (999-9999999)')).toBeVisible()
  await retype(phone, '0544 550 10 01')
  await expect(phone).toHaveValue('544-5501001')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  const reason = page.getByRole('dialog')
  await reason.getByRole('textbox', { name: 'Description' }).fill('New number')
  await reason.getByRole('button', { name: 'Save' }).click()
  // The click returns before the server has stored the change, so the store is polled. It keeps
  // the ten digits without the hyphen.
  await expect
    .poll(() => server.store.get('subcontractor-employee', worker._id)!.cellPhone)
    .toBe('5445501001')
})
