import {
  BrowserLocationConfig,
  HashLocationService,
  type Rejection,
  RejectType,
  servicesPlugin,
  type StateObject,
  type StateRule,
  type Transition,
  UIRouter,
} from '@uirouter/core'
import { nextTick, onScopeDispose, shallowReactive } from 'vue'
import { offline } from '@/core/http/hooks'
import { clearCache } from '@/core/http/myrest'
import { repeats } from '@/core/http/repeats'
import { leaveForLogin } from '@/core/leaving'
import { newRelease } from '@/core/newRelease'
import { page } from '@/core/page'
import { isLoggedOut } from '@/core/session/login/loginService'
import { events } from '@/ui/events'
import { alerts, myalert, toasts } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { isOfVisit, paramsOf, toDeclaration } from './declaration'
import type { Params, StateData, StateDef } from './stateDef'
import { placeViews, StateView, viewType } from './views'

export interface StateChange {
  state: string
  params: Params
  /** The user goes back to a page, by the browser's history or by the trail. */
  returns?: boolean
}

export interface StateChangeError extends StateChange {
  /** What a resolve rejected with, or the error itself. */
  reason: unknown
  /** Started by a link or the browser's buttons: the address already names the state. */
  fromAddress: boolean
  /** For a page that nobody has asked for: called in place of telling that the user may not see it. */
  onRefused?(): void
  /** Set by a listener that has dealt with it; otherwise the address returns to the page that is shown. */
  handled: boolean
  /** Set by a listener that has told the user why. */
  told?: boolean
}

declare module '@/ui/events' {
  interface AppEvents {
    'state-change-start': StateChange
    'state-change-success': StateChange
    'state-change-error': StateChangeError
    /** No other page has opened. */
    'state-change-given-up': undefined
  }
}

export type StateParams = Record<string, unknown>

/** Marks the entries of the browser's history whose pages have been shown. That of a link's address is new. */
const shown = 'shown'

/** The browser's address when the page last heard of it. */
let heardOf: string | undefined
const hear = () => void (heardOf = window.location.hash)

/** The place in the browser's history, where the browser tells it. */
const currentPlace = () => window.navigation?.currentEntry?.key
let shownPlace: string | undefined
/** By their places, the new addresses of pages that the browser had left already. */
const wentOn = new Map<string | undefined, string>()

class HashAddress extends HashLocationService {
  /** An address that can't be decoded is an unknown one. */
  override _get(): string {
    const address = super._get()
    try {
      decodeURIComponent(address)
      return address
    } catch {
      return ''
    }
  }

  override _set(_state: unknown, _title: string, address: string, replace: boolean): void {
    // The user has just chosen another one, which is about to open.
    if (heardOf !== undefined && heardOf !== window.location.hash) return
    window.history[replace ? 'replaceState' : 'pushState'](shown, '', `#${address}`)
    wentOn.delete(currentPlace())
    hear()
  }
}

const router = new UIRouter()
const { globals, stateRegistry, stateService, transitionService, urlRouter, urlService, viewService } = router
router.plugin(servicesPlugin)
// Before the engine's own listener, which may lead on at once. Of two quick steps in the history the browser tells
// twice, both times with the last address: the engine would take the second time for a return.
window.addEventListener('hashchange', (event) => {
  const before = heardOf
  hear()
  const address = wentOn.get(currentPlace())
  if (address) urlService.url(address, true)
  if (heardOf === before) event.stopImmediatePropagation()
})
router.locationService = new HashAddress(router)
router.locationConfig = new BrowserLocationConfig(router)
stateRegistry.decorator('views', placeViews)
viewService._pluginapi._viewConfigFactory(viewType, (path, view) => new StateView(path, view))

function openStart(): void {
  if (urlService.path() === '/') return
  urlService.url('/', true)
  urlService.sync()
}
urlService.rules.otherwise(openStart)

/** The engine itself, for hooks that can refuse or redirect a navigation. */
export const useRouter = (): UIRouter => router

const current = shallowReactive({
  name: '',
  params: {} as Params,
  /** With what the states above say. */
  data: {} as StateData,
  /** The user has gone back to the page, or it was read again: it stands as it was left. */
  returned: false,
  /** True in this state and in those below it; with parameters, only while they have these values. */
  includes: (state: string, params?: StateParams): boolean =>
    Boolean(current.name && current.params && stateService.includes(state, params)),
})

/** The state whose page is shown, reactive. */
export const useState = (): Readonly<typeof current> => current

const registered = new Set([''])
const orphans = new Map<string, StateDef[]>()

/** In any order, also after the start. */
export function registerStates(states: StateDef[]): void {
  for (const state of states) {
    const parent = state.parent ?? state.name.slice(0, Math.max(0, state.name.lastIndexOf('.')))
    if (registered.has(parent)) {
      stateRegistry.register(toDeclaration(state))
      registered.add(state.name)
      registerStates(orphans.get(state.name) ?? [])
      orphans.delete(state.name)
    } else {
      // The engine would try all its orphans again with every further state.
      orphans.set(parent, [...(orphans.get(parent) ?? []), state])
    }
  }
}

/** States that still wait for their parent, each with the parent's name. */
export const orphanStates = (): { name: string; parent: string }[] =>
  [...orphans].flatMap(([parent, states]) => states.map(({ name }) => ({ name, parent })))

/** Registered, or waiting for its parent. */
export const isDeclared = (state: string): boolean =>
  registered.has(state) || orphanStates().some(({ name }) => name === state)

/** The page may have gone on at another one since it was opened. */
export const shownAddress = (): string | null => stateService.href(globals.current, globals.params)

/** The browser's address is that of the page on its way, and not of the shown one. */
const isAddressAhead = () => !asked?.success && asked?.originalTransition().options().source === 'url'

/** The engine ignores the address of the shown page, so a page that is still on its way would open under it. */
function stayOnReturn(): void {
  if (!current.name || !isAddressAhead()) return
  const { rule, match } = urlService.match(urlService.parts()) ?? {}
  const named = rule?.type === 'STATE' && stateService.href((rule as StateRule).state, match)
  if (named === shownAddress()) void go(globals.current.name!, globals.params)
}

/** Opens the page that the address names, and follows the address from then on. */
export function startRouter(): void {
  for (const { name, parent } of orphanStates())
    console.error(`State "${name}" is left out: there is no "${parent}"`)
  // For the browser's console and for the test that opens every state.
  Object.assign(window, { tulanRouter: { go, state: current } })
  hear()
  urlService.onChange(stayOnReturn)
  urlService.listen()
  urlService.sync()
}

export interface GoOptions {
  /** The page left behind disappears from the browser's history. */
  replace?: boolean
  /** This state and those below it are entered again, even if nothing changed. */
  reload?: string
  /** The page comes by itself: whoever may not see it stays where they are, and isn't told. */
  onRefused?(): void
  /** Leads back: the page stands where it was left. */
  returns?: boolean
  /** What is unsaved may be lost. */
  unasked?: boolean
  /** Comes with an answer, perhaps that of a save which is still running. */
  follows?: boolean
}

/** Keeps the parameters of the states that both pages share. True once the page is shown. */
export async function go(state: string, params?: StateParams, options: GoOptions = {}): Promise<boolean> {
  const { replace, reload, ...custom } = options
  try {
    await stateService.go(state, params, {
      location: replace ? 'replace' : true,
      reload,
      custom,
    })
    return true
  } catch {
    return false
  }
}

function openAgain(options?: GoOptions): Promise<boolean> {
  const outermost = globals.$current.path.find((state) => state.name && state.self.url)
  return go(globals.current.name!, globals.params, { ...options, reload: outermost?.name })
}

/** Reads the page's records again and creates its views anew; the page frame stays. */
export const reload = (): Promise<boolean> => openAgain()

/**
 * `go` and `reload` for what follows on an answer: whoever has left the component's page meanwhile isn't taken away
 * from the next one.
 *
 * @example
 * const { go } = useNavigation()
 */
export function useNavigation() {
  let isLeft = false
  onScopeDispose(() => (isLeft = true))
  const mayLead = () => !isLeft && !page.stateBeingChanged
  return {
    isLeft: () => isLeft,
    go: async (state: string, params?: StateParams, options?: GoOptions): Promise<boolean> =>
      mayLead() && go(state, params, { ...options, follows: true }),
    reload: async (): Promise<boolean> => mayLead() && openAgain({ follows: true }),
  }
}

function writeAddress(): void {
  const address = shownAddress()!.slice(1)
  if (isAddressAhead()) {
    if (shownPlace) wentOn.set(shownPlace, address)
    // Whatever keeps the user here brings it back.
    urlRouter['location'] = address
  } else {
    urlService.url(address, true)
    urlRouter.update(true)
  }
}

/** Writes parameters into the address, as the id of a record that was just made; the page stays as it is. */
export function replaceParams(changes: Record<string, string | null>): void {
  const path = globals.successfulTransitions.peekTail()!.treeChanges('to')
  for (const values of [globals.params, ...path.map((node) => node.paramValues)])
    for (const [name, value] of Object.entries(changes)) if (name in values) values[name] = value
  const params = Object.entries({ ...current.params, ...changes })
  current.params = Object.fromEntries(params.filter(([, value]) => value !== null)) as Params
  writeAddress()
}

/**
 * The shown page goes on at the address of another state, as a form does once its record is stored. Nothing is loaded,
 * and the frame around it stays. The user may be about to leave: the way back leads to that address too.
 */
export function continueAs(name: string, params?: StateParams): void {
  const address = href(name, params)
  if (!address || address === shownAddress()) return
  const shownNode = globals.successfulTransitions.peekTail()!.treeChanges('to').at(-1)!
  // The engine opens no state that is shown already, and this page no longer counts as what it was opened as.
  shownNode.state = Object.create(shownNode.state) as StateObject
  globals.current = stateRegistry.get(name)!
  Object.assign(globals.params, params)
  writeAddress()
}

/** Takes parameters out of the address that only said how to open the page. */
export function forgetParams(...names: string[]): void {
  if (names.some((name) => globals.params[name] != null))
    replaceParams(Object.fromEntries(names.map((name) => [name, null])))
}

/** A reload and the way back show the page as it is now, and not as it was opened. */
export const forgetVisit = (): void => forgetParams(...Object.keys(globals.params).filter(isOfVisit))

export function href(state: string, params?: StateParams): string | undefined {
  return stateService.href(state, params, { relative: current.name }) ?? undefined
}

const changeOf = (transition: Transition): StateChange => ({
  state: transition.to().name ?? '',
  params: paramsOf(transition),
})

/** By the browser's Back or Forward. */
const isByHistory = (transition: Transition): boolean =>
  transition.originalTransition().options().source === 'url' && window.history.state === shown

const returns = (transition: Transition): boolean =>
  transition.originalTransition().options().custom?.returns ?? isByHistory(transition)

/** Whoever goes on from the component's page isn't told again on the way back that its record is new. */
export function forgetWhenLeft(isDue: () => boolean): void {
  const forget = (next: Transition) => void (isDue() && !isByHistory(next) && forgetVisit())
  // Before it is noted where the page was left.
  onScopeDispose(transitionService.onStart({}, forget, { priority: 10_001 }) as () => void)
}

const newestError = (): number =>
  Math.max(
    0,
    ...[...alerts, ...toasts].filter(({ type }) => type === 'error' || type === 'danger').map(({ id }) => id),
  )
let errorBefore = 0

let asked: Transition | undefined
transitionService.onCreate({}, (transition) => {
  asked = transition
  const forget = () => void (asked === transition && (asked = undefined))
  transition.promise.then(forget, forget)
})
newRelease.askedAddress = () => asked && href(asked.to().name!, asked.params())

transitionService.onStart(
  {},
  (transition) => {
    if (transition.dynamic()) return
    page.stateBeingChanged = true
    errorBefore = newestError()
    clearCache()
    events.emit('state-change-start', { ...changeOf(transition), returns: returns(transition) })
    // Components load while the records do; a failure comes up when the views are due.
    for (const view of transition.views('entering')) view.load().catch(() => {})
  },
  { priority: 10_000 },
)

transitionService.onSuccess(
  {},
  (transition) => {
    const change = changeOf(transition)
    const { state: name, params } = change
    const returned = returns(transition) || href(name, params) === href(current.name, current.params)
    Object.assign(current, { name, params, data: transition.to().data ?? {}, returned })
    page.stateBeingChanged = false
    shownPlace = currentPlace()
    wentOn.delete(shownPlace)
    if (window.history.state !== shown) window.history.replaceState(shown, '')
    if (transition.dynamic()) return
    repeats.forget()
    // Listeners find the new page in place.
    void nextTick(() => events.emit('state-change-success', change))
  },
  { priority: -1 },
)

transitionService.onError({}, (transition) => {
  // `error()` finds fault with an abstract state even where a hook has led on from it.
  const { type, detail } = transition['_error'] as Rejection
  const overtaken = !transition.isActive() && transition.$id <= globals.lastStartedTransitionId
  // Asked back to the page that is still shown: forget the one on its way.
  if (transition._ignoredReason() === 'SameAsCurrent') Object.assign(globals, { transition: null })
  if (!globals.transition || transition.isActive()) {
    page.stateBeingChanged = false
    events.emit('state-change-given-up')
  }
  if (overtaken || (type !== RejectType.ERROR && type !== RejectType.INVALID)) return
  const { source, custom } = transition.options()
  void fail(changeOf(transition), detail, { fromAddress: source === 'url', onRefused: custom?.onRefused })
})

stateService.onInvalid((target) => void fail({ state: target?.name() ?? '', params: {} }, target?.error()))
stateService.defaultErrorHandler(() => {})

/** The request layer says nothing of a single refusal for want of a session, which may pass: the server knows. */
const isSessionOver = async () => !!page.user && !offline.isOffline() && (await isLoggedOut())

/** Nobody would hear of these. */
const isBug = (reason: unknown): boolean => reason instanceof TypeError || reason instanceof ReferenceError

/** Async for a listener's own error to reach the console instead of the engine. */
async function fail(
  change: StateChange,
  reason: unknown,
  start: Pick<StateChangeError, 'fromAddress' | 'onRefused'> = { fromAddress: false },
): Promise<void> {
  const error: StateChangeError = { ...change, ...start, reason, handled: false }
  events.emit('state-change-error', error)
  if (error.handled) return
  if (await newRelease.explains(reason)) return void (current.name && urlRouter.update())
  if (import.meta.env.DEV || isBug(reason)) console.error(`State "${change.state}" did not open:`, reason)
  const problem = newRelease.isMissingScript(reason) ? 'READ.FAILED' : 'RECORD.PAGE_NOT_OPENED'
  // Mostly the request layer has said what is wrong.
  const isTold = error.told || newestError() > errorBefore
  if (current.name) urlRouter.update()
  // Nothing is shown yet: not even the menu to go on with.
  else if (stateRegistry.get('home')) openStart()
  if (isTold) return
  if (await isSessionOver()) leaveForLogin()
  else myalert('pop-error', t(offline.isOffline() ? 'OFFLINE.NEEDS_CONNECTION' : problem))
}
