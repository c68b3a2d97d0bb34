import { type EntityRegistryEntry, fullClassName, registryEntry } from './recordType.ts'
import { recordTypes } from './index.ts'

/** What modules are completed from at the start, by class. The shipped file is made of the same types. */
export const entityRegistry: ReadonlyMap<string, EntityRegistryEntry> = new Map(
  recordTypes.map((type) => [fullClassName(type.class), registryEntry(type)]),
)
