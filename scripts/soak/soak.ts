/*
 * Makes a given number of writes on one phone while the connection, the pages, the worker and the
 * session are disturbed, then compares them with what the server stored. A write's number is its
 * index in `made` and travels in its description, so the witness can match each stored request to
 * its entry. Requests pass through a line that may lose, fail or slow them, and the witness hears
 * of requests and answers there. Scenes and drafts run alongside until `isOver`. Once the steps
 * have begun, an error comes back as `failure`, together with the faults found.
 */
import { setTimeout as pause } from 'node:timers/promises'
import type { Browser, Page } from '@playwright/test'
import { namedRecordId } from '../../demo-server/records/recordIds.ts'
import { sampleEmail } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { randomNumbers } from '../../demo-server/seed/random.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { type Mishap, openLine } from '../../demo-server/testing/line.ts'
import { playDrafts } from './drafts.ts'
import { openPhone, until } from './phone.ts'
import { playScenes } from './play.ts'
import { createWitness, isWrite, type Made, markOf, readOf } from './witness.ts'

export interface SoakOptions {
  server: RunningServer
  browser: Browser
  writes: number
  seed: number
  /** Beside the one that makes these writes, for scenes with slow photos. */
  otherPhones: number
  /** Of those photos, in milliseconds. */
  longestPhoto: number
  /**
   * Called whenever the number of writes made reaches a multiple of 100.
   */
  log?(line: string): void
}

const accounts = ['admin', 'safety']
const companyRef = { _id: companyId('shipyard'), type: 'COMPANY' }

/**
 * Two users take turns on one phone and save findings and photos while all that can go wrong does. On other phones the
 * pages are closed while photos are on their way.
 */
export async function soak({ server, browser, writes, seed, log, ...slow }: SoakOptions) {
  // The line draws its own numbers: how many requests pass depends on timing, the user's steps don't.
  const [random, lineRandom] = [randomNumbers(seed), randomNumbers(seed + 1)]
  // The list must not be empty, or the result is undefined in spite of its type.
  const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]!
  const events: Record<string, number> = {}
  const count = (name: string) => (events[name] = (events[name] ?? 0) + 1)

  const witness = createWitness(server.store)
  const line = await openLine(server.url)
  // Set before the first sign-in, since the witness learns from the login's answers whose session
  // a cookie stands for.
  line.onAnswer = witness.see
  const phone = await openPhone(browser, line.url)
  const made: Made[] = []

  const mishaps: Partial<Record<Mishap, string>> = {
    lost: 'writes lost on the way',
    unanswered: 'writes cut after the server had stored them',
    busy: 'writes answered 503',
  }
  /** Records whose last write got no answer. The server fails when it is first asked for them. */
  const doubtful = new Set<string>()
  // A failed read returns before the witness hears of it, so the record doesn't count as read by
  // the phone. `delete` is true only once, so the next read of that path goes through.
  line.disturb = (request) => {
    if (request.method === 'GET' && doubtful.delete(request.path)) {
      count('records that the server failed to give')
      return 'failing'
    }
    witness.pass(request)
    // Draws 0 to 19, of which only 0 to 2 name a mishap: 0.07 gives 1, 'unanswered', while 0.5
    // gives 10 and the write passes.
    const mishap = isWrite(request) && (Object.keys(mishaps) as Mishap[])[Math.floor(lineRandom() * 20)]
    if (mishap) count(mishaps[mishap]!)
    if (mishap === 'unanswered') doubtful.add(readOf(request))
    return mishap || undefined
  }
  // Drawn from the line's numbers too; drawing from `random` here would make the user's steps
  // depend on timing.
  line.workFor = (request) => (isWrite(request) ? lineRandom() * 400 : 0)

  // The entry lands at index `made.length`, so it must be noted before another write takes its
  // number.
  function note(write: Made): void {
    made.push(write)
    if (made.length % 100 === 0) log?.(`${made.length} made`)
  }

  /** In place of a change of a record that can't be opened. */
  const asNew = (wanted: Made): Made =>
    wanted.kind === 'update'
      ? {
          ...wanted,
          kind: 'create',
          record: { ...wanted.record, _id: namedRecordId(`soak ${seed} ${made.length}`) },
        }
      : wanted

  async function comeBack(): Promise<void> {
    if (phone.isAtLogin()) await phone.signIn(phone.account)
    else await Promise.all(phone.tabs.map(phone.load))
  }

  // Takes the number that is next now but doesn't reserve it, so the finding must be written
  // before anything else is noted.
  function newFinding(): Made {
    const number = made.length
    const _id = namedRecordId(`soak ${seed} ${number}`)
    const record = { _id, name: `Entry ${number}`, description: markOf(number), companyRef }
    return { email: sampleEmail(phone.account), kind: 'create', record }
  }
  const changeOf = ({ email, record }: Made): Made => ({
    email,
    kind: 'update',
    record: { ...record, description: markOf(made.length) },
  })

  function nextWrite(): Made {
    const number = made.length
    const finding = newFinding()
    const { email, record } = finding
    // Near misses are left out because their ids come from the form and aren't known here.
    const own = made.filter((one) => one.email === email && one.kind === 'create' && !one.isNearMiss)
    // Every tenth write is a photo for the user's latest finding: write 19 sends sample 3.
    if (own.length && number % 10 === 9) {
      const photo = { findingId: own.at(-1)!.record._id, bytes: [...samplePhoto(number % 4)] }
      return { email, kind: 'photo', record, photo }
    }
    // About two in three are new findings; the rest change one of the user's five latest.
    return !own.length || random() > 0.35 ? finding : changeOf(pick(own.slice(-5)))
  }

  /** Told that it failed, the user saves again; a page that goes to the login meanwhile tells nothing. */
  async function write(tab = pick(phone.tabs), wanted = nextWrite()): Promise<void> {
    // Turns the rest of a step into nothing once the goal is reached. Near misses don't ask this,
    // so a run may end with a few more.
    if (made.length >= writes) return
    if (await phone.ask(tab, 'isOpen', wanted.record._id)) count('changes on a page that was still open')
    const next = (await phone.ask(tab, 'canOpen', wanted.record._id)) ? wanted : asNew(wanted)
    // False means that the page told of a failure, and the user saves again. Undefined means that
    // the page was gone: the write counts as taken but untold, so the witness won't call it lost.
    await until(`write ${made.length} is taken`, async () => {
      const isTaken = await phone.ask(tab, 'save', next)
      next.isUntold = isTaken === undefined
      return isTaken !== false
    })
    if (next.isUntold) {
      count('pages that went to the login')
      await comeBack()
    }
    note(next)
    if (next.photo) count('photos')
  }

  /** With its photo. The page may be closed while both are being saved. */
  async function enterNearMiss(tab: Page, { isClosed = false } = {}): Promise<void> {
    // A near miss takes two numbers: at 40 the text is `soak write 40` and the file `soak write
    // 41.png`. Both are noted in this order, as the witness looks for the photo one number later.
    const [name, photoName] = [markOf(made.length), markOf(made.length + 1)]
    const buffer = samplePhoto(made.length % 4)
    await phone.enterNearMiss(tab, name, { name: `${photoName}.png`, buffer })
    if (isClosed) {
      await phone.letKeep(tab)
      await phone.load(tab)
    } else await until(`near miss ${made.length} is taken`, () => phone.isDoneWith(tab))
    const all = { email: sampleEmail(phone.account), isUntold: isClosed }
    const record = { _id: '', name, description: name, companyRef }
    note({ ...all, kind: 'create', record, isNearMiss: true })
    note({ ...all, kind: 'photo', record, photo: { findingId: '', bytes: [...buffer] } })
    count('near misses')
  }

  // Makes 1 to `most` writes, one after another because each needs its number: with 8, a draw of
  // 0.5 gives 5.
  async function writeSome(most: number): Promise<void> {
    for (let left = 1 + Math.floor(random() * most); left > 0; left--) await write()
  }

  const hurry = () => Promise.all(phone.tabs.map((tab) => phone.ask(tab, 'hurry')))
  // A page that gives no answer counts as not drained, since undefined isn't 0.
  async function isDrained(): Promise<boolean> {
    if (phone.isAtLogin()) await comeBack()
    await hurry()
    return (await phone.ask(phone.tabs[0], 'countUnsent')) === 0
  }
  // When the wait fails, the error also tells what each tab still holds.
  const drain = () =>
    until('the queue is empty', isDrained, 180).catch(async (failure: Error) => {
      const left = await Promise.all(phone.tabs.map((tab) => phone.ask(tab, 'describeUnsent')))
      throw new Error(`${failure.message}: ${JSON.stringify(left)}`)
    })
  const otherAccount = () => accounts.find((account) => account !== phone.account)!

  /** Leaves a run under way, for the next step to break into. */
  async function buildBacklog(): Promise<void> {
    line.cut()
    await writeSome(8)
    line.restore()
    await hurry()
    // A random wait, so that the next step breaks into the run at differing points.
    await pause(random() * 150)
  }

  // The order matters: after the first pass, the first two steps have 6 chances in 23 each, the
  // next four 2 and the last three 1.
  const steps: Record<string, () => Promise<unknown>> = {
    'quiet times': () => drain().then(() => writeSome(12)),
    'cuts of the connection': () => buildBacklog().then(buildBacklog),
    'reloads while sending': () => buildBacklog().then(() => phone.load(pick(phone.tabs))),
    /** A colleague goes on with the finding meanwhile, which this page never shows. */
    async 'pages that stay open from cut to cut'() {
      const tab = pick(phone.tabs)
      const finding = newFinding()
      // Round 0 creates the finding and rounds 1 to 4 change it. Each is sent before the next cut,
      // so the colleague can edit in between.
      for (let round = 0; round < 5; round++) {
        line.cut()
        await write(tab, round ? changeOf(finding) : finding)
        line.restore()
        await drain()
      }
    },
    async 'near misses from one open form'() {
      const tab = pick(phone.tabs)
      await drain()
      await phone.openNearMissForm(tab)
      line.cut()
      await enterNearMiss(tab)
      await enterNearMiss(tab)
      line.restore()
      await enterNearMiss(tab)
      await enterNearMiss(tab, { isClosed: true })
    },
    async 'reloads without a connection'() {
      line.cut()
      await writeSome(4)
      await phone.load(pick(phone.tabs))
      // This also ends the cut from above, as the backlog restores the line.
      await buildBacklog()
    },
    async 'stops of the worker'() {
      await buildBacklog()
      await Promise.all([phone.stopWorker(), write()])
    },
    async 'expired sessions'() {
      line.cut()
      // Ended during the cut, so the phone goes on writing and finds out only when the line is
      // back.
      await phone.endSession(server.store)
      await writeSome(6)
      line.restore()
      await hurry()
      await until('the phone asks for the login', async () => phone.isAtLogin())
      await phone.signIn(pick(accounts))
    },
    'sign-ins of the other user': () => buildBacklog().then(() => phone.signIn(otherAccount())),
  }
  const names = Object.keys(steps)
  // Signing in takes long, so it comes less often.
  const frequent = [
    ...names,
    ...names.slice(0, 6),
    ...Array.from({ length: 4 }, () => names.slice(0, 2)).flat(),
  ]

  let isAllSent = false
  let failure: unknown
  // A failure ends the scenes and drafts too, as the missing writes will never come.
  const isOver = () => made.length >= writes || !!failure
  const { run: scenes, faults: faultsOfScenes } = playScenes({
    ...{ server, browser, seed, count, isOver },
    phones: slow.otherPhones,
    longestPhoto: slow.longestPhoto,
  })
  const { run: drafts, faults: faultsOfDrafts } = playDrafts({ server, browser, seed, count, isOver })
  // They are awaited only after the writes.
  for (const run of [scenes, drafts]) run.catch(() => {})

  try {
    await phone.signIn(accounts[0]!)
    await until('the worker has its files', phone.hasWorker, 300)
    // Each step comes once, also in a short run.
    for (let round = 0; made.length < writes; round++) {
      // Rounds 0 to 8 take the steps in order; from round 9 on the lookup is empty and a step is
      // drawn.
      const name = names[round] ?? pick(frequent)
      count(name)
      await steps[name]!()
    }
    await drain()
    // Writes must reach the server in their own user's session, so each account gets a turn to
    // empty the queue.
    await phone.signIn(otherAccount())
    await drain()
    isAllSent = true
    // The empty catch above only keeps a rejection from going unhandled; awaited here, it still
    // ends up in `failure`.
    await scenes
    await drafts
  } catch (error) {
    failure = error
  }
  // The browser may be gone.
  await phone.close().catch(() => {})
  await line.close()
  events['records that a colleague changed'] = witness.countEdits()
  const faults = { ...witness.faultsOf(made, { isDrained: isAllSent }), ...faultsOfScenes, ...faultsOfDrafts }
  return { faults, events, made: made.length, failure }
}
