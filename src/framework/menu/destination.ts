import type { SessionUser } from '@/core/session/sessionUser'
import { type StateParams, useRouter, useState } from '@/framework/router/router'
import type { StateData } from '@/framework/router/stateDef'
import type { MenuItem } from './menuItem'
import { evaluate } from './menuScope'

export interface Destination {
  state: string
  params: StateParams
}

const current = useState()

/** "My profile" and "New user" share their states with the pages of all other users. */
export function isOtherUser(params: MenuItem['params']): boolean {
  const userId = current.params.userId ?? current.params.searchUserId
  const own = userId && evaluate(params)
  return !!own && 'userId' in own && own.userId !== userId
}

/** Nothing when no feature has the state. A page that needs a record which isn't named asks for it. */
export function destinationOf({ sref: state, params }: MenuItem): Destination | undefined {
  if (!state || !useRouter().stateRegistry.get(state)) return undefined
  return { state, params: evaluate(params) ?? {} }
}

/** False for a page that refuses the user. */
export function opensFor(user: SessionUser, { sref, params }: Pick<MenuItem, 'sref' | 'params'>): boolean {
  const state = sref === 'redirect.import' ? importState(params) : sref
  const data: StateData | undefined = state && useRouter().stateRegistry.get(state)?.data
  const mayCreate = !data?.createPermission || user.hasPermissions(data.createPermission)
  return mayCreate && user.mayList(data?.rightId ?? data?.list?.rightId)
}

const importState = (params: MenuItem['params']) => `${evaluate(params)?.redirectEntityPath}-import`

/** The state asks for the record that another page needs. */
export const isChooser = (state: string): boolean => state.startsWith('redirect.')

/** Whether the entry stands for the page that is shown, or for one above it. */
export function isCurrent({ sref: state, params, isPartOfPage }: MenuItem): boolean {
  if (!state || isPartOfPage) return false
  if (!isChooser(state)) return `${current.name}.`.startsWith(`${state}.`) && !isOtherUser(params)
  const name = importState(params)
  // The import may still ask for its company.
  const isNext = current.name === state && importState(() => current.params) === name
  return isNext || [name, `company.${name}`].includes(current.name)
}
