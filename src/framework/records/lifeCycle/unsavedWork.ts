import type { Transition } from '@uirouter/core'
import { nextTick } from 'vue'
import { page } from '@/core/page'
import { go, type GoOptions, type StateParams, useRouter } from '@/framework/router/router'
import { clock } from '@/ui/clock'
import { ask, openDialogs } from '@/ui/dialogs/dialogs'
import { checkInterval, leavesUnanswered, longestWait } from '@/ui/dialogs/stillSaving'
import { t } from '@/ui/translate'
import { type LeaveQuestion, useUnsavedWork, works } from '@/ui/unsavedWork'

export { type LeaveQuestion, useUnsavedWork }

const generalQuestion: LeaveQuestion = {
  title: 'ACTIONS.APPROVAL_REQUIRED',
  message: 'BOOTBOX.ALERTS.REDIRECT_TO_ANOTHER_PAGE_WARNING',
  leave: 'ACTIONS.LEAVE_WITHOUT_SAVING',
}

const findUnsaved = () => [...works].find((work) => work.isUnsaved())
export const hasUnsavedWork = () => !!findUnsaved()

/** The same for what opens after this call, such as the forms of a dialog. */
export function watchUnsavedWork(): () => boolean {
  const before = new Set(works)
  return () => [...works].some((work) => !before.has(work) && work.isUnsaved())
}

/** Whoever leaves waits for every save; what follows on one waits only for others, whose work is still unsaved. */
const isSaving = (isPartOfSave?: boolean) =>
  hasUnsavedWork() && [...works].some((work) => work.isSaving?.() && (!isPartOfSave || work.isUnsaved()))

/** The place of the shown page in the browser's history, where the browser tells it. */
let shownEntry: number | undefined
const currentEntry = () => window.navigation?.currentEntry?.index

/** The browser's own buttons have moved already when the question comes. */
async function returnToPage(): Promise<void> {
  const distance = shownEntry === undefined ? 0 : shownEntry - (currentEntry() ?? shownEntry)
  if (!distance) return
  const moved = new Promise((resolve) => window.addEventListener('popstate', resolve, { once: true }))
  window.history.go(distance)
  await moved
}

const askWith = ({ title, message, leave }: LeaveQuestion, signal: AbortSignal) =>
  ask({
    title: t(title),
    message: t(message),
    buttons: [
      { label: t('ACTIONS.CANCEL'), value: false, style: 'success' },
      { label: t(leave), value: true, style: 'danger' },
    ],
    signal,
  })

/** Aborted when the user returns to the shown page: the question has answered itself. */
let leaving = new AbortController()

/** What follows on a save leads nowhere meanwhile: the user has chosen another page. */
async function decide(isPartOfSave?: boolean, { signal } = leaving): Promise<boolean> {
  if (!isSaving(isPartOfSave))
    return (await askWith(findUnsaved()?.question ?? generalQuestion, signal)) === true
  page.stateBeingChanged = true
  const leaves = await leavesUnanswered(() => isSaving(isPartOfSave) && !signal.aborted)
  page.stateBeingChanged = false
  if (signal.aborted) return false
  return leaves ?? (!hasUnsavedWork() || decide(isPartOfSave))
}

async function askToLeave(isPartOfSave?: boolean): Promise<boolean> {
  const leaves = await decide(isPartOfSave)
  if (!leaves) await returnToPage()
  return leaves
}

let question: Promise<boolean> | undefined
/** Asks whether to leave and lose what is unsaved. */
export const mayLeave = (isPartOfSave?: boolean): Promise<boolean> =>
  (question ??= askToLeave(isPartOfSave).finally(() => (question = undefined)))

/** A save that has asked something waits for the user, whose question stays in sight. */
const isAsking = () => !question && openDialogs.some(({ isQuestion }) => isQuestion)

async function waitForSaves(): Promise<void> {
  for (let waited = 0; waited < longestWait && isSaving(); waited += isAsking() ? 0 : checkInterval)
    await clock.wait(checkInterval)
  page.stateBeingChanged = !!globals.transition
}

let waiting: Promise<void> | undefined
/** For whoever is about to leave: what is being saved isn't lost, and what follows on it leads nowhere. */
export async function savesEnd(): Promise<void> {
  if (!waiting && !isSaving()) return
  page.stateBeingChanged = true
  await (waiting ??= waitForSaves().finally(() => (waiting = undefined)))
}

const { globals, transitionService, urlService } = useRouter()
transitionService.onSuccess({}, () => void (shownEntry = currentEntry()), { priority: -10 })
/** Those that the user has agreed to: a redirect doesn't ask again. */
const agreedTo = new WeakSet<Transition>()

/** Whoever chooses another page while the first one waits means the later one, also if it is the shown one. */
let newest: Transition | undefined
/** Of those that an address or the browser's buttons have begun, and that had to wait. */
const addresses = new WeakMap<Transition, string>()

async function mayLeaveFor(asked: Transition, isPartOfSave?: boolean): Promise<boolean> {
  if (!isPartOfSave) {
    for (const work of works) work.save?.()
    // Only then does `isSaving` tell of it.
    await nextTick()
    await savesEnd()
  }
  if (asked !== newest) return false
  const leaves = (!hasUnsavedWork() || (await mayLeave(isPartOfSave))) && asked === newest
  if (leaves) agreedTo.add(asked)
  return leaves
}

function mayGoOn(transition: Transition, isLoaded?: boolean): boolean | Promise<boolean> {
  const asked = transition.originalTransition()
  const { unasked, follows }: GoOptions = asked.options().custom
  const stays = !transition.exiting().length
  if (stays || unasked || agreedTo.has(asked) || !(waiting || hasUnsavedWork())) return true
  if (isLoaded && follows) return false
  if (transition.options().source === 'url') addresses.set(transition, urlService.url())
  return mayLeaveFor(asked, follows)
}

transitionService.onBefore({}, (transition) => {
  const returns = transition._ignoredReason() === 'SameAsCurrent'
  if (transition.exiting().length || returns) newest = transition.originalTransition()
  if (returns) {
    leaving.abort()
    leaving = new AbortController()
  }
  return mayGoOn(transition)
})
/** The user can type until the next page is there. What only follows on a save makes way for that. */
transitionService.onFinish({}, (transition) => mayGoOn(transition, true), { priority: -1 })
/** Whichever page was given up meanwhile has brought back the address of the form. */
transitionService.onSuccess(
  {},
  (transition) => {
    const address = addresses.get(transition)
    if (address !== undefined) urlService.url(address, true)
  },
  { priority: 10_000 },
)

// Other addresses, a reload and the closed window: the browser asks in its own words.
window.addEventListener('beforeunload', (event) => {
  if (hasUnsavedWork()) event.preventDefault()
})

export const approvalService = {
  /** Opens another page; asks first when `ask` says that something would be lost. */
  async askApprovalBeforeRedirect(state: string, params: StateParams, ask: boolean): Promise<void> {
    if (ask && !(await mayLeave())) return
    await go(state, params, { unasked: true })
  },
}
