import type { HookResult, Transition } from '@uirouter/core'
import { page } from '@/core/page'
import { paramsOf } from './declaration'
import { type StateChange, type StateParams, useRouter } from './router'
import type { SettledValues } from './stateDef'
import { valuesOf } from './views'

/** Nothing lets the navigation go on; false refuses it without a message; a state is opened instead. */
export type GuardResult = undefined | false | { state: string; params?: StateParams }

/**
 * A check on entering a state, whichever page below it was asked for.
 *
 * @example
 * guards: [{
 *   entering: ['user', 'employee'],
 *   beforeResolve: () => (page.user!.isEmployeeUser() ? false : undefined),
 * }]
 */
export interface Guard {
  entering: string | string[]
  /**
   * Runs before the state requests anything. The user is known by then. Links ask it too, so that it must not change
   * anything; one that answers false at once makes them plain text.
   */
  beforeResolve?(target: StateChange): GuardResult | Promise<GuardResult>
  /** Runs with the values of the state and of those above it. */
  afterResolve?(values: SettledValues, target: StateChange): GuardResult | Promise<GuardResult>
}

/** The engine starts a state's resolves at priority 1000. */
const beforeResolves = { priority: 1001 }

const targetOf = (transition: Transition): StateChange => ({
  state: transition.to().name ?? '',
  params: paramsOf(transition),
})

function toHookResult(result: GuardResult, transition: Transition): Awaited<HookResult> {
  const { stateService } = useRouter()
  if (result) return stateService.target(result.state, result.params)
  // Refusing the first page would leave the window empty.
  return result === false && !transition.from().name ? stateService.target('home') : result
}

const entrances = new Map<string, NonNullable<Guard['beforeResolve']>[]>()

/** Whether the user would stay where they are on following a link to the page, "user/<id>". */
export function isRefused(address: string): boolean {
  if (!page.user) return false
  const [path = '', query] = `/${address}`.split('?')
  const search = Object.fromEntries(new URLSearchParams(query))
  return [...entrances].some(([state, checks]) => {
    const params = useRouter().stateRegistry.get(state)?.$$state?.().url?.exec(path, search)
    return !!params && checks.some((check) => check({ state, params }) === false)
  })
}

export function registerGuard({ entering, beforeResolve, afterResolve }: Guard): void {
  const { transitionService } = useRouter()
  for (const state of [entering].flat()) {
    if (beforeResolve) {
      entrances.set(state, [...(entrances.get(state) ?? []), beforeResolve])
      transitionService.onEnter(
        { entering: state },
        async (transition) => toHookResult(await beforeResolve(targetOf(transition)), transition),
        beforeResolves,
      )
    }
    if (afterResolve)
      transitionService.onEnter({ entering: state }, async (transition) => {
        const target = targetOf(transition)
        const values = { ...valuesOf(transition.treeChanges('to')), params: target.params } as SettledValues
        return toHookResult(await afterResolve(values, target), transition)
      })
  }
}
