/*
 * Plays scenes one after another against the running server and sorts what went wrong by kind.
 * Each scene has its own line and browser context, cuts the line at one chosen POST, changes the
 * stored records directly and lets a second page of the same context take up what the first has
 * kept. It then judges by the store alone whether corrections, typed notes and the number of
 * records are right. The caller gets `faults` at once, but the lists are complete only when `run`
 * has settled.
 */
import type { Browser, Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { randomNumbers } from '../../demo-server/seed/random.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { openLine } from '../../demo-server/testing/line.ts'
import { signIn } from '../../tests/session.ts'
import { letKeep, openContext, until } from './phone.ts'

const day = 86_400_000
/**
 * Both names serve as paths in the store and as the ends of the request paths whose answer can be
 * lost.
 */
const examinations = 'examination'
const sickLeaves = 'examinationReport'

export const draftFaults = () => ({
  'undid what was corrected at the desk': [] as string[],
  'examinations or sick leaves made twice, or missing': [] as string[],
  'lost what was typed after a lost answer': [] as string[],
  'offered as unsaved though the server has all of it': [] as string[],
})

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first()
const text = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name })
const dayIn = (days: number) => new Date(Date.now() + days * day).toLocaleDateString('en-GB')

async function enterExamination(page: Page, complaint: string): Promise<void> {
  await text(page, 'Complaint').fill(complaint)
  await page.getByRole('combobox', { name: /^Diagnosis/ }).fill('R51')
  await page.getByRole('option', { name: 'R51' }).first().click()
  await page.keyboard.press('Escape')
  await page.getByRole('region', { name: 'Sick-leave report' }).getByRole('switch').click()
  for (const [field, date] of [
    [/^End/, dayIn(0)],
    [/^Back to work/, dayIn(1)],
  ] as const) {
    await text(page, field).fill(date)
    await page.keyboard.press('Tab')
  }
}

interface DraftOptions {
  server: RunningServer
  browser: Browser
  seed: number
  /** Asked before each scene but the first. */
  isOver(): boolean
  count(event: string): void
}

/**
 * A physician saves an examination with a sick leave, whose answer is lost, and the phone closes the page. Both are
 * corrected at a desk before the next page offers what the phone has kept.
 */
export function playDrafts({ server: { store, url }, browser, seed, isOver, count }: DraftOptions) {
  const faults = draftFaults()
  // The draws depend on their order: first which answer is lost, then whether typing goes on.
  // Another draw in between would change what a seed plays.
  const random = randomNumbers(seed + 2)
  const employees = store
    .all('employee')
    .filter(({ companyRef, archived }) => !archived && (companyRef as Reference)._id === companyId('metal'))

  async function play(number: number): Promise<void> {
    const name = `draft ${seed}-${number}`
    // The number wraps round, so with 50 employees scene 50 takes the first one again.
    const { _id: employeeId } = employees[number % employees.length]!
    const ofEmployee = (path: string) =>
      store.all(path).filter(({ employeeRef }) => (employeeRef as Reference | undefined)?._id === employeeId)
    // Taken before anything is entered, because the employee may have records from the seed or an
    // earlier scene. Only what is new counts as made.
    const before = new Set([examinations, sickLeaves].flatMap(ofEmployee).map(({ _id }) => _id))
    const made = (path: string) => ofEmployee(path).filter(({ _id }) => !before.has(_id))
    const correct = (path: string, fields: Partial<StoredRecord>) => {
      for (const record of made(path)) store.put(path, { ...record, ...fields })
    }
    // True also when nothing was made; the check of the counts at the end catches that.
    const has = (path: string, fields: Partial<StoredRecord>) =>
      made(path).every((record) => Object.entries(fields).every(([field, value]) => record[field] === value))

    const line = await openLine(url)
    const context = await openContext(browser, line.url)
    context.setDefaultTimeout(180_000)
    try {
      await signIn({ request: context.request }, 'doctor')
      const address = `/main#/employee/${employeeId}/examination//policlinic`
      const page = await context.newPage()
      await page.goto(address)
      await enterExamination(page, 'First text')
      const lost = random() < 0.3 ? examinations : sickLeaves
      let isDead = false
      // The first POST to the chosen path goes unanswered, and from then on all requests below
      // `/rest/` are lost, while other files still load. The slash before the name matters: a path
      // that ends in `/examinationReport` doesn't end in `/examination`.
      line.disturb = ({ method, path }) => {
        if (isDead) return path.startsWith('/rest/') ? 'lost' : undefined
        isDead = method === 'POST' && path.endsWith(`/${lost}`)
        return isDead ? 'unanswered' : undefined
      }
      await page.keyboard.press('Control+Enter')
      // The page can't tell that the record arrived, so the store is asked.
      await until(`${lost} is stored`, async () => made(lost).length)
      await page
        .getByText(/could not be saved|may have been stored/)
        .first()
        .waitFor()
      const isTypedOn = random() < 0.5
      if (isTypedOn) await text(page, 'Notes').fill('Typed afterwards')
      await letKeep(page)
      await page.close()
      // The line has to work again before the next page loads.
      line.disturb = () => undefined

      const complaint = 'Corrected at the desk'
      // The phone entered today as the end, so three days ahead shows whether the correction
      // survives.
      const endDate = Date.now() + 3 * day
      // Noted before the draft goes on. A sick leave that is first stored later rightly has the
      // date typed on the phone, and is not held to the desk's.
      const hasLeave = made(sickLeaves).length > 0
      correct(examinations, { complaint, state: 'COMPLETED' })
      correct(sickLeaves, { endDate, workStartDate: endDate + day })

      const next = await context.newPage()
      await next.goto(address)
      const goesOn = button(next, 'Continue where I left off')
      // Waits for whichever comes first, the offer or the form, since a page without a draft shows
      // no offer.
      await goesOn.or(text(next, 'Complaint')).first().waitFor()
      if (await goesOn.isVisible()) {
        count('drafts continued')
        // With the sick leave stored and nothing typed since, the offer itself is the fault.
        if (hasLeave && !isTypedOn) faults['offered as unsaved though the server has all of it'].push(name)
        await goesOn.click()
        await text(next, 'Complaint').waitFor()
        await letKeep(next)
        await next.keyboard.press('Control+Enter')
        await button(next, 'Edit').waitFor()
      }
      if (
        !has(examinations, { complaint, state: 'COMPLETED' }) ||
        (hasLeave && !has(sickLeaves, { endDate }))
      )
        faults['undid what was corrected at the desk'].push(name)
      if (made(examinations).length !== 1 || made(sickLeaves).length !== 1)
        faults['examinations or sick leaves made twice, or missing'].push(name)
      if (isTypedOn && !has(examinations, { notes: 'Typed afterwards' }))
        faults['lost what was typed after a lost answer'].push(name)
    } finally {
      // A context that fails to close must neither keep the line open nor hide the failure of the
      // scene.
      await context.close().catch(() => {})
      await line.close()
    }
  }

  async function playAll(): Promise<void> {
    let played = 0
    // The first scene plays even if the time is already over. A scene that throws ends the whole
    // run, with its failure as the cause.
    do {
      count('examinations whose answer was lost')
      await play(played++).catch((failure: unknown) => {
        throw new Error('Stopped at a draft', { cause: failure })
      })
    } while (!isOver())
  }
  return { faults, run: playAll() }
}
