import { clock } from '@/ui/clock'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { keepWork, losesNothing } from './leaving'
import { page } from './page'

/** Says which release a page was loaded for, so that it isn't loaded for the same one again. */
const parameter = 'release'
const own = new URL(location.href)
const loadedFor = own.searchParams.get(parameter)
if (loadedFor) {
  own.searchParams.delete(parameter)
  history.replaceState(history.state, '', own)
}

const scriptOf = (document: Document) => document.querySelector('script[type=module]')?.getAttribute('src')

/** The page's script as the server names it now, where that isn't the one that runs. */
async function findNewer(): Promise<string | undefined> {
  const answer = await fetch(location.pathname, { cache: 'no-store' })
  const served = scriptOf(new DOMParser().parseFromString(await answer.text(), 'text/html'))
  return served && served !== scriptOf(document) ? served : undefined
}

const longestInstallation = 30_000

/** Until it has all files of the new release, the worker goes on serving the pages of the last one. */
async function workerIsNew(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration()
  await registration?.update()
  const worker = registration?.installing
  const installed = new Promise<void>((resolve) =>
    worker?.addEventListener('statechange', () => worker.state.startsWith('install') || resolve()),
  )
  if (!worker) return
  page.stateBeingChanged = true
  await Promise.race([installed, clock.wait(longestInstallation)])
  page.stateBeingChanged = false
}

async function loadAnew(address: string): Promise<boolean> {
  const served = await findNewer().catch(() => undefined)
  if (!served || served === loadedFor) return false
  const { hash } = location
  await workerIsNew().catch(() => {})
  // The user has gone on to another page.
  if (location.hash !== hash) return true
  await keepWork()
  // The browser asks in its own words.
  if (!losesNothing()) myalert('pop-warning', t('SERVICE_MESSAGES.NEW_RELEASE'))
  const target = new URL(address, location.href)
  target.searchParams.set(parameter, served)
  location.assign(target)
  return true
}

let loading: Promise<boolean> | undefined
const failures = new WeakMap<object, Promise<boolean>>()

/**
 * An open page can't load scripts that a new release has replaced: the client is loaded anew then, at the page that was
 * asked for.
 */
export const newRelease = {
  /** The browser may not have that address yet. */
  askedAddress: (): string => location.hash,
  /** Whether something failed because of it. */
  explains: async (failure: unknown): Promise<boolean> => !!(await failures.get(Object(failure) as object)),
  /** To be told of a script that did not load. */
  noteMissing(failure: object): void {
    loading ??= loadAnew(newRelease.askedAddress()).finally(() => (loading = undefined))
    if (!failures.has(failure)) failures.set(failure, loading)
  },
}

window.addEventListener('vite:preloadError', ({ payload }) => newRelease.noteMissing(payload))
