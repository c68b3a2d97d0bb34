import { clock } from '@/ui/clock'
import { files } from '@/ui/loadFile'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { offline } from './http/hooks'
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
  if (worker) await Promise.race([installed, clock.wait(longestInstallation)])
}

let isReplaced = false

/** The page that was asked for last, and where the browser was then. */
let wanted = { address: '', hash: '' }

async function loadAnew(): Promise<boolean> {
  const served = await findNewer().catch(() => undefined)
  if (!served || served === loadedFor) return false
  isReplaced = true
  await workerIsNew().catch(() => {})
  // The user has gone on to another page.
  if (location.hash !== wanted.hash) return true
  await keepWork()
  // The browser asks in its own words.
  if (!losesNothing()) myalert('pop-warning', t('SERVICE_MESSAGES.NEW_RELEASE'))
  const target = new URL(wanted.address, location.href)
  target.searchParams.set(parameter, served)
  location.assign(target)
  return true
}

let loading: Promise<boolean> | undefined
const failures = new WeakMap<object, Promise<boolean>>()
files.lookFor = async (failure) => void (await failures.get(Object(failure) as object))
files.areGone = () => isReplaced || offline.isOffline()

/**
 * An open page can't load scripts that a new release has replaced: the client is loaded anew then, at the page that was
 * asked for.
 */
export const newRelease = {
  /** Of the page that is on its way, if any: the browser may not have it yet. */
  askedAddress: (): string | undefined => undefined,
  /** Whether a page didn't open because of it. Where only a part of the shown page is missing, the user works on. */
  async explains(failure: unknown): Promise<boolean> {
    const isLoading = failures.get(Object(failure) as object)
    if (!isLoading) return false
    page.stateBeingChanged = true
    return isLoading.finally(() => (page.stateBeingChanged = false))
  },
  /** Whether a script that did not load is behind it. */
  isMissingScript: (failure: unknown): boolean => failures.has(Object(failure) as object),
  /** Says that what the user has asked for did not load; nothing of any other failure. */
  async tell(failure: unknown): Promise<void> {
    const isLoading = failures.get(Object(failure) as object)
    if (!isLoading || (await isLoading)) return
    myalert('pop-error', t(offline.isOffline() ? 'OFFLINE.NEEDS_CONNECTION' : 'READ.FAILED'))
  },
  /** To be told of a script that did not load. */
  noteMissing(failure: object): void {
    const address = newRelease.askedAddress()
    if (address || !loading) wanted = { address: address ?? location.hash, hash: location.hash }
    loading ??= loadAnew().finally(() => (loading = undefined))
    if (!failures.has(failure)) failures.set(failure, loading)
    Object.assign(failure, { tell: () => void newRelease.tell(failure) })
  },
}

window.addEventListener('vite:preloadError', ({ payload }) => newRelease.noteMissing(payload))
