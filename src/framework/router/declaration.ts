/*
 * Turns the app's state definitions into declarations for UI-Router and supplies their callbacks
 * with values. A resolve gets a proxy that looks up other resolves when they are read, so
 * dependencies need no list; `onEnter` gets values that have settled. Both see just the part of
 * the path from the root down to their own state.
 */
import { type PathNode, ResolveContext, type StateDeclaration, type Transition } from '@uirouter/core'
import type { Params, PendingValues, SettledValues, StateDef, ViewComponent } from './stateDef'
import { valuesOf, type ViewDeclaration } from './views'

/** What they say of one visit is nothing for the next one, nor for the next record that the page links to. */
export const isOfVisit = (param: string) =>
  /^(justSaved\w*|beingEdited|scrollToSendLog|beginComplete)$/.test(param)

/** A `StateDef` as the engine takes it. */
export function toDeclaration(state: StateDef): StateDeclaration {
  const { name, component, views, resolve = {}, params, onEnter, onExit, ...rest } = state
  const [path = '', query = ''] = state.url?.split('?') ?? []
  // For '/company/:companyId' this finds 'companyId'. Its default of null makes it optional, so a
  // resolve can answer for a missing id itself.
  const inPath = path.match(/(?<=:)\w+/g) ?? []
  // These are spread last below, so that `inherit: false` wins over what `params` says of the same
  // name.
  const ofVisit = [...query.split('&'), ...Object.keys(params ?? {})].filter(isOfVisit)
  return {
    ...rest,
    name,
    params: {
      ...Object.fromEntries(inPath.map((param) => [param, null])),
      ...params,
      ...Object.fromEntries(ofVisit.map((param) => [param, { value: null, inherit: false }])),
    },
    views: viewsOf({ $default: component, ...views }),
    resolve: Object.entries(resolve).map(([token, find]) => ({
      token,
      deps: ['$transition$'],
      resolveFn: (transition: Transition) => find(pendingValues(transition, name, token)),
    })),
    onEnter: (transition) => onEnter?.(settledValues(transition, name)),
    onExit: () => onExit?.(),
  }
}

const viewsOf = (views: Record<string, ViewComponent | null | undefined>): Record<string, ViewDeclaration> =>
  Object.fromEntries(Object.entries(views).map(([name, component]) => [name, { component }]))

/** Parameters that have a value. */
export function paramsOf(transition: Transition): Params {
  const given = Object.entries(transition.params()).filter(([name, value]) => value != null && name !== '#')
  return Object.fromEntries(given)
}

function pathTo(state: string, transition: Transition): PathNode[] {
  const path = transition.treeChanges('to')
  // The slice includes the state itself. A state that isn't on the path gives index -1 and so an
  // empty path.
  return path.slice(0, path.findIndex((node) => node.state.name === state) + 1)
}

const settledValues = (transition: Transition, state: string): SettledValues => ({
  ...(valuesOf(pathTo(state, transition)) as SettledValues),
  params: paramsOf(transition),
})

/** A resolve that asks for its own name gets the value of the states above. */
function pendingValues(transition: Transition, state: string, own: string): PendingValues {
  const path = pathTo(state, transition)
  const find = (name: string): unknown => {
    if (name === 'params') return paramsOf(transition)
    // Without its own node, a resolve that asks for its own name finds the one above instead of
    // waiting for itself.
    const context = new ResolveContext(name === own ? path.slice(0, -1) : path)
    const value = context.getResolvable(name)
    if (!value) throw new Error(`"${own}" of state "${state}" needs "${name}", which nothing resolves`)
    return value.get(context, transition)
  }
  return new Proxy({} as PendingValues, { get: (_, name) => find(String(name)) })
}
