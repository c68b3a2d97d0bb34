import type { LazyComponent } from '../router/stateDef'

const tables = new Map<string, LazyComponent>()
const listStates = new Map<string, string>()

export function registerTable(recordClass: string, list: LazyComponent, state?: string): void {
  tables.set(recordClass, list)
  if (state) listStates.set(recordClass, state)
}

/** The list screen of a record class; none while the type has no module. */
export const tableOf = (recordClass: string): LazyComponent | undefined => tables.get(recordClass)

/** The page that lists all records of a class. */
export const listStateOf = (recordClass: string): string | undefined => listStates.get(recordClass)
