/*
 * Checks on three forms that a text filled in by a choice changes with the next choice, while a
 * typed one is kept. Each entry of `forms` prepares a record in the server's store and describes
 * its page, and the loop at the end turns it into a test of its own. The page is driven through
 * labels, and the outcome is read from the store under the same record's id.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../demo-server/context.ts'
import type { Store, StoredRecord } from '../demo-server/records/store.ts'
import { sampleUserId } from '../demo-server/seed/accounts.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

interface Form {
  account: string
  /** A stored record whose text was filled in by its choice. */
  record(store: Store): StoredRecord
  /**
   * The part after `/main#/`, built from the record that `record` returned.
   */
  address(record: StoredRecord): string
  /** The field to choose in. */
  choice: string | RegExp
  /** By a part of their names, with a part of what they fill in. */
  offered(record: StoredRecord, store: Store): [name: string, text: string | RegExp][]
  text: string
  /**
   * The collection in the store, which together with `field` locates the saved text.
   */
  path: string
  field: string
}

/**
 * Gives undefined for a missing reference, so records without one simply don't match in the
 * searches below.
 */
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

const forms: Record<string, Form> = {
  "an employee's occupation": {
    account: 'admin',
    path: 'employee',
    record: (store) =>
      store.all('employee').find(({ occupationCode }) => idOf(occupationCode) === '7212.01')!,
    address: ({ _id }) => `employee/${_id}`,
    choice: 'Occupation code',
    offered: () => [
      ['2144.02', 'Mechanical engineer'],
      ['2141.04', 'Industrial engineer'],
    ],
    text: 'Occupation',
    field: 'occupation',
  },
  'the notes of a return to work': {
    account: 'doctor',
    path: 'returntowork-assessment',
    // Links the doctor's own assessment to a sick-leave report of the same employee and copies
    // that report's description into the notes, so they start out as if the choice had filled them
    // in.
    record(store) {
      const isOwn = ({ createdByRef }: StoredRecord) => idOf(createdByRef) === sampleUserId('doctor')
      const assessment = store.all('returntowork-assessment').find(isOwn)!
      const leave = store
        .all('examinationReport')
        .find(({ employeeRef }) => idOf(employeeRef) === idOf(assessment.employeeRef))!
      // Two copies of the leave give the employee further reports to choose. Their ids are 23
      // times "f" and the index, their names IR-900 and IR-901, as `offered` expects.
      for (const [index, description] of ['Broken arm', 'Burnt hand'].entries())
        store.put('examinationReport', {
          ...leave,
          _id: String(index).padStart(24, 'f'),
          uniqueName: `IR-90${index}`,
          description,
          stemmingEntityRefs: [],
        })
      const stemmingEntityRefs = [{ _id: leave._id, type: leave._class, name: leave.name }]
      const notes = leave.description
      return store.put('returntowork-assessment', { ...assessment, stemmingEntityRefs, notes })
    },
    address: ({ _id }) => `returntowork-assessment/${_id}`,
    choice: 'Sick-leave report of the absence',
    offered: () => [
      ['IR-900', 'Broken arm'],
      ['IR-901', 'Burnt hand'],
    ],
    text: 'Notes on the cause',
    field: 'notes',
  },
  'the statement of a refused vaccination': {
    account: 'doctor',
    path: 'vaccination',
    record(store) {
      const refused = store
        .all('vaccination')
        .find(
          ({ approve, createdByRef }) => approve === false && idOf(createdByRef) === sampleUserId('doctor'),
        )!
      // Emptied, so that the text seen later can only come from the chosen reason.
      return store.put('vaccination', { ...refused, refuseText: null })
    },
    address: ({ _id, employeeRef }) => `employee/${idOf(employeeRef)}/vaccination/${_id}`,
    choice: 'Reason',
    offered: () => [
      ['Already immune', /is immune already/],
      ['Not in stock', /stock/],
    ],
    text: 'Statement of refusal',
    field: 'refuseText',
  },
}

/**
 * Typing narrows the list; the option is matched by a part of its name, hence the first one.
 */
async function choose(page: Page, field: Form['choice'], name: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).fill(name)
  await page.getByRole('option', { name }).first().click()
}

for (const [title, form] of Object.entries(forms))
  test(`${title}: what a choice has filled in follows it, and what was typed stays`, async ({
    page,
    server,
  }) => {
    // Comes before the page is opened, as it may change the stored record that the page then
    // shows.
    const record = form.record(server.store)
    const [first, second] = form.offered(record, server.store)
    await signIn(page, form.account)
    await page.goto(`/main#/${form.address(record)}`)
    await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
    const text = page.getByRole('textbox', { name: form.text, exact: true })
    // The second round matters most: the text must give way although the first choice has already
    // filled it.
    for (const [name, filledIn] of [first!, second!]) {
      await choose(page, form.choice, name)
      await expect(text).toHaveValue(filledIn)
    }
    await text.fill('As the employee told it')
    // The second option is the current one, so going back to the first is a real change that could
    // overwrite the typed text.
    await choose(page, form.choice, first![0])
    await page.getByRole('button', { name: 'Save', exact: true }).first().click()
    const stored = () => server.store.get(form.path, record._id)?.[form.field]
    // Polled, since the click returns before the save has necessarily reached the store.
    await expect.poll(stored).toBe('As the employee told it')
  })
