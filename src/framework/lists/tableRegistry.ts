import type { LazyComponent } from '../router/stateDef'

const tables = new Map<string, LazyComponent>()

export function registerTable(recordClass: string, list: LazyComponent): void {
  tables.set(recordClass, list)
}

/** The list screen of a record class; none while the type has no module. */
export const tableOf = (recordClass: string): LazyComponent | undefined => tables.get(recordClass)
