import type { RecordAddress } from '@/catalog'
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
