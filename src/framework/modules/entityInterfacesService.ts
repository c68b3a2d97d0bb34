import { readAssetFile } from '@/core/assetFile'
import { isRecord } from '@/core/http/calls'
import { once } from '@/core/once'
import type { EntityRegistryBlock } from '@/catalog/recordTypes/recordType'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'

export interface EntityMetadata {
  interfaces: string[]
  registry: EntityRegistryBlock | null
}

/** Entries by class, in the server's order. */
export type EntityMetadataMap = Readonly<Record<string, EntityMetadata>>

export interface EntityCapabilities {
  supportsHistory: boolean
  requiresHistoryOnSave: boolean
  requiresHistoryOnDelete: boolean
  hasAiSuggestion: boolean
}

let loaded: EntityMetadataMap = {}

/** Older files have the bare list of interfaces in place of an entry. */
function normalised(body: unknown): EntityMetadataMap {
  const entries = Object.entries(isRecord(body) ? body : {}).flatMap(([className, value]) => {
    const entry = Array.isArray(value) ? { interfaces: value } : value
    return isRecord(entry) ? [[className, { interfaces: [], registry: null, ...entry }]] : []
  })
  return Object.fromEntries(entries) as EntityMetadataMap
}

const initialize = once(async () => {
  loaded = normalised(await readAssetFile('asset/json/entity-interfaces.json'))
  return loaded
})

async function getMetadata(className: string): Promise<EntityMetadata | null> {
  return (await initialize())[className] ?? null
}

async function getInterfaces(className: string): Promise<string[]> {
  return (await getMetadata(className))?.interfaces ?? []
}

/** What the server's record classes can do, where their records are and what they need. */
export const entityInterfacesService = {
  initialize,
  getAllMetadata: initialize,
  getMetadata,
  getInterfaces,

  async getRegistry(className: string): Promise<EntityRegistryBlock | null> {
    return (await getMetadata(className))?.registry ?? null
  },

  async hasInterface(className: string, name: InterfaceName): Promise<boolean> {
    return (await getInterfaces(className)).includes(name)
  },

  async getAllEntityClasses(): Promise<string[]> {
    return Object.keys(await initialize())
  },

  /** The class of the records at "incident" or "healthcare/intervention"; undefined when there is none. */
  async getClassByAddress(address: string): Promise<string | undefined> {
    const entries = Object.entries(await initialize())
    return entries.find(([, { registry }]) => registry?.restBasePath === `tulan/${address}`)?.[0]
  },

  /** Known at once; none before the entries are there. */
  getEntityCapabilities(className?: string): EntityCapabilities {
    const interfaces = loaded[className ?? '']?.interfaces ?? []
    const hasHistory = interfaces.includes('HistoryOwner')
    return {
      supportsHistory: hasHistory,
      requiresHistoryOnSave: hasHistory,
      requiresHistoryOnDelete: hasHistory,
      hasAiSuggestion: interfaces.includes('AiFeedableOwnableEntity'),
    }
  },
}
