// Opens every state of the router. `WALK` limits that to the states whose name or folder matches it.
import type { BrowserContext } from '@playwright/test'
import type { PageState } from '../../scripts/names/client.ts'
import { recordsOnlyRole } from '../../demo-server/access/roles.ts'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { expect, markAllRead, test as base } from '../fixtures.ts'
import { PageErrors } from '../pageErrors.ts'
import { declinePermissionPrompt } from '../session.ts'
import { loadHints, type Samples, type WalkHint } from './hints.ts'
import { fillParams, NotForAccount, samplesOf } from './parameters.ts'
import { readStates } from './states.ts'
import { Visitor } from './visitor.ts'

/** A state is inspected as the first of these who may open it. */
const accounts = ['admin', 'doctor', 'safety', 'plant', 'subcontractor', 'security', 'employee']
/** One of these, with fewer rights, opens it as well; always the same one for a state. */
const secondAccounts = ['safety', 'doctor']
/** The walk ends a run: with long tests at last, most workers would wait for one of them. */
const statesPerTest = 8
/** Gets so few rights that most of what a page reads beside its own record is refused. */
const visitorWithFewRights = 'turkish'
/** Sees records and lists, and may make or change nothing. */
const reader = 'nurse'
/** No right is needed to make these records, or to do a task. */
const openToEverybody = /^(crawlBuckets$|task\.wizard\.)/
/** A tab serves several tests, but the client signs out who does nothing for twenty minutes. */
const tabLifetime = 8 * 60_000

const states = readStates()
const hints = await loadHints()

/** The pages of an edition have records for its own tenant only. */
const hintFor = ({ name, folder }: PageState): WalkHint => ({
  ...(folder.includes('literature-scan') && { accounts: ['pharma'] }),
  ...hints[name],
})

interface Tab {
  opened: number
  context: BrowserContext
  visitor: Visitor
  errors: PageErrors
  samples: Samples
}

const test = base.extend<object, { tabOf: (account: string) => Promise<Tab> }>({
  // A worker fixture of its own also keeps these tests off the workers whose records other tests have changed.
  tabOf: [
    async ({ browser, workerServer }, use) => {
      markAllRead(workerServer)
      const { store } = workerServer
      const roles = { [visitorWithFewRights]: recordsOnlyRole._id, [reader]: 'LIMITED_USER' }
      for (const [account, role] of Object.entries(roles))
        store.put('user', {
          ...store.get('user', sampleUserId(account))!,
          managingRoles: [role],
          companyRefs: store.all('company').map(({ _id, name }) => ({ _id, name, type: 'COMPANY' })),
          languageId: 'en',
        })
      const tabs = new Map<string, Tab>()
      await use(async (account) => {
        const known = tabs.get(account)
        if (known && Date.now() - known.opened < tabLifetime) return known
        await known?.context.close()
        const context = await browser.newContext({ baseURL: workerServer.url })
        await declinePermissionPrompt(context)
        const errors = new PageErrors(context)
        const visitor = await Visitor.signIn(context, account).catch((cause: unknown) => {
          throw new Error([`The page doesn't start for ${account}.`, ...errors.take()].join('\n'), { cause })
        })
        const samples = samplesOf(context.request, workerServer.store)
        const tab = { opened: Date.now(), context, errors, visitor, samples }
        tabs.set(account, tab)
        return tab
      })
      for (const { context } of tabs.values()) await context.close()
    },
    { scope: 'worker', auto: true },
  ],
  // Between tests the tabs stay signed in.
  server: ({ workerServer }, use) => use(workerServer),
})

// It would show only the last of several pages.
test.use({ screenshot: 'off' })

/** The page's faults, and whether the account was refused it. */
async function visit({ visitor, errors, samples }: Tab, state: PageState, hint: WalkHint, inspect: boolean) {
  const params = await fillParams(state, hint, samples)
  const shown = await visitor.open(state.name, params)
  const refusals = visitor.takeRefusals()
  const forbidden = refusals.find(({ status }) => status === 403)
  const isShown = shown === (hint.leadsTo ?? state.name) || (shown && state.isAlias)

  let refusal: string | undefined
  const faults: string[] = []
  if (forbidden) refusal = `is refused ${forbidden.call}`
  else if (!isShown) refusal = shown ? `is led to "${shown}"` : 'stays on the page before'
  else {
    if (inspect) faults.push(...(await visitor.inspect()))
    const isEdited = await visitor.edit()
    if (isEdited === 'lost') faults.push('a double click on "Edit" leaves the page as it was')
    else if (isEdited) {
      const inForm = inspect ? await visitor.inspect() : []
      faults.push(...inForm.filter((fault) => !faults.includes(fault)).map((fault) => `editing: ${fault}`))
    }
    if (inspect && (await visitor.isNewForm())) faults.push(...(await visitor.openLists()))
  }
  for (const { status, call } of [...refusals, ...visitor.takeRefusals()])
    if (status === 404 || status >= 500) faults.push(`${call} is answered ${status}`)
  return { refusal, faults: [...faults, ...errors.take()] }
}

async function walk(state: PageState, tabOf: (account: string) => Promise<Tab>): Promise<string[]> {
  const hint = hintFor(state)
  const faults: string[] = []
  const refusals = new Map<string, string>()
  async function opensAs(account: string, inspect: boolean): Promise<boolean> {
    const outcome = await visit(await tabOf(account), state, hint, inspect).catch((error: unknown) => {
      if (error instanceof NotForAccount) return { refusal: error.message, faults: [] }
      throw error
    })
    faults.push(...outcome.faults.map((fault) => `${state.name} as ${account}: ${fault}`))
    if (outcome.refusal) refusals.set(account, outcome.refusal)
    return !outcome.refusal
  }

  for (const account of hint.accounts ?? accounts) {
    if (!(await opensAs(account, true))) continue
    const second = secondAccounts[state.name.length % secondAccounts.length]!
    const others = hint.accounts ?? [second]
    for (const other of others) if (other !== account && !refusals.has(other)) await opensAs(other, false)
    return faults
  }
  const reasons = [...refusals].map(([account, refusal]) => `${account} ${refusal}`).join('; ')
  return [
    ...faults,
    `${state.name}: no account can open it (${reasons}). Add a sample record, or a hint in tests/<area>/<area>.walk.ts.`,
  ]
}

const pattern = new RegExp(process.env.WALK ?? '')
const chosen = states.filter(({ name, folder }) => pattern.test(name) || pattern.test(folder))

for (const area of new Set(chosen.map((state) => state.area))) {
  const ofArea = chosen.filter((state) => state.area === area)
  for (let start = 0; start < ofArea.length; start += statesPerTest) {
    const group = ofArea.slice(start, start + statesPerTest)
    test(`${area}: ${group.map(({ name }) => name).join(', ')}`, async ({ tabOf }) => {
      test.setTimeout(group.length * 45_000 + 30_000)
      const faults: string[] = []
      for (const state of group) {
        const found = await test.step(state.name, () => walk(state, tabOf))
        // Printed at once, so that a run that is cut short still tells what it found.
        for (const fault of found) console.log(fault)
        faults.push(...found)
      }
      expect(faults).toEqual([])
    })
  }
}

/** Opens a state with records that another account has found, and looks for what was refused. */
async function visitWithFewRights(state: PageState, tabOf: (account: string) => Promise<Tab>) {
  const hint = hintFor(state)
  const [finder = accounts[0]!] = hint.accounts ?? []
  const { visitor, errors } = await tabOf(visitorWithFewRights)
  const params = await fillParams(state, hint, (await tabOf(finder)).samples).catch(() => undefined)
  if (!params || (await visitor.open(state.name, params)) !== state.name) return []
  const refused = visitor.takeRefusals().flatMap(({ status, call }) => (status === 403 ? [call] : []))
  const text = await visitor.page.locator('body').innerText()
  // Such a list is what its visitor came for.
  const isList = text.includes('The list could not be read')
  const faults = ['No permission', 'could not be loaded'].filter(
    (told) => !isList && refused.length && text.includes(told),
  )
  return [...faults.map((told) => `tells "${told}" of ${refused.join(', ')}`), ...errors.take()].map(
    (fault) => `${state.name} with few rights: ${fault}`,
  )
}

/** Opens a state as somebody who may change nothing, and looks for what only others may use. */
async function visitAsReader(state: PageState, tabOf: (account: string) => Promise<Tab>) {
  const hint = hintFor(state)
  const [finder = accounts[0]!] = hint.accounts ?? []
  const { visitor, errors } = await tabOf(reader)
  const params = await fillParams(state, hint, (await tabOf(finder)).samples).catch(() => undefined)
  if (!params) return []
  const isShown = (await visitor.open(state.name, params)) === state.name
  const faults = isShown ? await visitor.findOffers() : []
  return [...faults, ...errors.take()].map((fault) => `${state.name} as a reader: ${fault}`)
}

const ownPages = chosen.filter(({ isList, isAlias }) => !isList && !isAlias)
for (let start = 0; start < ownPages.length; start += statesPerTest) {
  const group = ownPages.slice(start, start + statesPerTest)
  test(`a refused read covers no page: ${group[0]!.name} to ${group.at(-1)!.name}`, async ({ tabOf }) => {
    test.setTimeout(group.length * 20_000 + 30_000)
    const faults: string[] = []
    for (const state of group) {
      const found = await test.step(state.name, () => visitWithFewRights(state, tabOf))
      for (const fault of found) console.log(fault)
      faults.push(...found)
    }
    expect(faults).toEqual([])
  })
}

// Derived forms ask for the right by themselves.
const pages = chosen.filter(
  ({ name, isList, isHandWritten, isAlias }) =>
    (isList || isHandWritten) && !isAlias && !openToEverybody.test(name),
)
for (let start = 0; start < pages.length; start += statesPerTest) {
  const group = pages.slice(start, start + statesPerTest)
  test(`nobody is offered what they may not do: ${group[0]!.name} to ${group.at(-1)!.name}`, async ({
    tabOf,
  }) => {
    test.setTimeout(group.length * 20_000 + 30_000)
    const faults: string[] = []
    for (const state of group) {
      const found = await test.step(state.name, () => visitAsReader(state, tabOf))
      for (const fault of found) console.log(fault)
      faults.push(...found)
    }
    expect(faults).toEqual([])
  })
}

test('every hint is for a state of the router', () => {
  expect(Object.keys(hints).filter((name) => !states.some((state) => state.name === name))).toEqual([])
})
