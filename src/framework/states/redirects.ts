import type { Transition } from '@uirouter/core'
import type { StateParams } from '@/framework/router/router'
import type { StateDef } from '@/framework/router/stateDef'

interface Redirect {
  /**
   * Opened in place of the state, with the same parameters unless it brings its own; only this page stays in the
   * history.
   */
  redirectTo:
    | string
    | ((transition: Transition) => string | undefined | Promise<{ state: string; params: StateParams }>)
}

/**
 * A state that redirects, always or depending on its parameters.
 *
 * @example aliasState({ name: 'sites', parent: 'root', url: '/sites', redirectTo: 'locations' })
 */
export const aliasState = (state: StateDef & Redirect): StateDef => state

/** A page of one record leads to `other` when the address names none. */
export const openWithout = (param: string, other: () => string): Redirect => ({
  redirectTo: (transition) => (transition.params()[param] ? undefined : other()),
})
