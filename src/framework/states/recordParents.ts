import type { StateDeclaration, Transition } from '@uirouter/core'
import type { RecordAddress } from '@/catalog'
import type { TulanRecord } from '@/core/records/types'
import { useRouter } from '@/framework/router/router'
import { valuesOf } from '@/framework/router/views'
import type { Resolves } from './recordValues'

/**
 * A record under which others are made. Its name is that of its state, whose address has the parameter
 * `<name>Id`; a module chooses it with `stateParent`, and its form gets the record as the prop `<name>`.
 *
 * @example
 * parents: { machinery: { address: 'machinery', field: 'machineryRef', type: 'MACHINERY' } }
 */
export interface RecordParent {
  /** Where the server keeps the parent. */
  address: RecordAddress
  /** The field of the new record that refers to it. */
  field: string
  /** The `type` of that reference. */
  type: string
  /** More props for the form, or another `company` than the one that the parent refers to. */
  resolve?: Resolves
}

const parents = new Map<string, RecordParent>([
  ['employee', { address: 'employee', field: 'employeeRef', type: 'EMPLOYEE' }],
])

/** Has to run before the states of the modules that name these parents are made. Returns what is wrong. */
export function registerParents(declared: Record<string, RecordParent>): string[] {
  return Object.entries(declared).flatMap(([name, parent]) => {
    if (parents.has(name)) return `Parent "${name}": already declared`
    parents.set(name, parent)
    return []
  })
}

/** Nothing for "company" and "managing-entity", whose states resolve all that a new record needs. */
export function parentOf({ stateParent }: { stateParent: string | null }) {
  const parent = parents.get(stateParent ?? '')
  if (!parent || !stateParent) return undefined
  const name = stateParent.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase())
  return { ...parent, name, idParam: `${name}Id` }
}

const linkTo = (state: string) =>
  state === 'company' ? { field: 'companyRef', idParam: 'companyId' } : parentOf({ stateParent: state })

/**
 * A record opens below its own parent, whichever one the address names: all else on the page is about that parent, and
 * so is what is made there.
 */
export function keepRecordsBelowTheirParents(): void {
  const { stateService, transitionService } = useRouter()
  const toParent = (transition: Transition, { name }: StateDeclaration) => {
    const path = transition.treeChanges('to')
    const index = path.findIndex(({ state }) => state.name === name)
    const own = path[index]!
    const ids = Object.values(own.paramValues)
    const values = Object.values(valuesOf([own])) as (TulanRecord | null | undefined)[]
    const record = values.find((value) => value?._id && ids.includes(value._id))
    const params = transition.params()
    for (const { state } of record ? path.slice(0, index) : []) {
      const { field, idParam } = linkTo(state.name) ?? {}
      if (!field || !idParam || !params[idParam]) continue
      const parentId = (record as Record<string, { _id?: string } | undefined>)[field]?._id
      if (parentId && parentId !== params[idParam])
        return stateService.target(transition.to(), { ...params, [idParam]: parentId })
    }
    return undefined
  }
  // Once the state's values are there, and before it tells others of them.
  transitionService.onEnter({}, toParent, { priority: 1 })
}
