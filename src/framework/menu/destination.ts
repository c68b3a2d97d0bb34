import { evaluateObject } from '@/core/conditions'
import { type StateParams, useRouter, useState } from '@/framework/router/router'
import { menuScope } from './menuScope'

export interface Destination {
  state: string
  params: StateParams
  /** The record that has to be opened first, as "company"; or "page", when no feature has the state. */
  missing?: string
}

/** States below these need the record's id, as "company.main" needs a companyId. */
const owners = ['employee', 'company', 'machinery', 'drug', 'subcontractor']
const current = useState()

export const stateOf = (sref: string): string => sref.replace(/\(.*/s, '').trim()

export function destinationOf(sref: string): Destination {
  const state = stateOf(sref)
  const params = evaluateObject(/\((.*)\)/s.exec(sref)?.[1] ?? '', menuScope)

  /** A page below the same record keeps its id. */
  const inherits = (owner: string) => state.startsWith(`${owner}.`) && current.includes(owner)
  const idOf = (owner: string) => {
    const name = `${owner}Id`
    return name in params || !inherits(owner) ? params[name] : current.params[name]
  }
  const needs = (owner: string) => sref.includes(`${owner}Id`) || sref.includes(`${owner}.`)
  const isThere = useRouter().stateRegistry.get(state)
  const missing = isThere ? owners.find((owner) => needs(owner) && idOf(owner) == null) : 'page'
  return { state, params, missing }
}

/** Whether the entry stands for the page that is shown, or for one above it. */
export function isCurrent(sref: string): boolean {
  const state = stateOf(sref)
  if (!state.startsWith('redirect.')) return `${current.name}.`.startsWith(`${state}.`)
  const path = /redirectEntityPath:\s*'([^']+)'/.exec(sref)?.[1]
  return [`${path}-import`, `company.${path}-import`].includes(current.name)
}
