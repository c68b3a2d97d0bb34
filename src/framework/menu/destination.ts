import { evaluateObject } from '@/core/conditions'
import { type StateParams, useRouter, useState } from '@/framework/router/router'
import { menuScope } from './menuScope'

export interface Destination {
  state: string
  params: StateParams
}

const current = useState()

export const stateOf = (sref: string): string => sref.replace(/\(.*/s, '').trim()

/** Nothing when no feature has the state. A page that needs a record which isn't named asks for it. */
export function destinationOf(sref: string): Destination | undefined {
  const state = stateOf(sref)
  if (!useRouter().stateRegistry.get(state)) return undefined
  return { state, params: evaluateObject(/\((.*)\)/s.exec(sref)?.[1] ?? '', menuScope) }
}

/** The state asks for the record that another page needs. */
export const isChooser = (state: string): boolean => state.startsWith('redirect.')

/** Whether the entry stands for the page that is shown, or for one above it. */
export function isCurrent(sref: string): boolean {
  const state = stateOf(sref)
  if (!isChooser(state)) return `${current.name}.`.startsWith(`${state}.`)
  const path = /redirectEntityPath:\s*'([^']+)'/.exec(sref)?.[1]
  return [`${path}-import`, `company.${path}-import`].includes(current.name)
}
