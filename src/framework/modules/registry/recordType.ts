import type { InterfaceName } from './interfaceNames'

export interface AuthorizationRights {
  createRightId: string | null
  readRightId: string | null
  listRightId: string | null
  modifyOwnedOrAssignedRightId: string | null
  modifyOthersRightId: string | null
  deleteOwnedRightId: string | null
  deleteOthersRightId: string | null
  statisticsRightIds: string[]
}

export interface RegistryStat {
  statKey: string
  statEntitiesEnum: string
  type: 'count'
  metricScopes: string[]
  displayContexts: ('DASHBOARD' | 'COMPANY')[]
  countPath: string
  /** The right that shows the tile. */
  rightId: string
}

export interface EntityRegistryBlock {
  restBasePath: string
  entityName: string
  requiredModuleId: string | null
  accompanyingOfEntityClassName: string | null
  authorizationRights: AuthorizationRights
  stats: RegistryStat[]
}

/** What the server says about one record class. */
export interface EntityRegistryEntry {
  interfaces: string[]
  registry: EntityRegistryBlock
}

type Rights = Partial<Record<keyof typeof rightEndings, string>>

/** One record class, with what follows from the others' habits left out. */
export interface RecordType {
  /** Below `com.halvestor.tulan.`. */
  class: string
  /** REST path below `tulan/`. */
  path: string
  /** Type code. */
  name: string
  /** Module that has to be enabled; the one named like the type unless given. */
  module?: string | null
  /** All rights of this stem, or single ones; those named like the type unless given. */
  rights?: string | Rights
  interfaces: (InterfaceName | readonly InterfaceName[])[]
  stats?: RegistryStat[][]
  /** The server's own rule for who may change the record's state. */
  stateRule?:
    | 'ApprovalBased'
    | 'AssigneeOwnerBased'
    | 'Capa'
    | 'Investigation'
    | 'Publish'
    | 'SubcontractorJob'
    | 'WorkStop'
  /** The class whose records it belongs to. */
  itemOf?: string
}

const rightEndings = {
  create: 'CREATE',
  read: 'READ',
  list: 'LIST',
  modifyOwned: 'MODIFY_CREATEDBY_SELF',
  modifyOthers: 'MODIFY_CREATEDBY_ALL',
  deleteOwned: 'DELETE_CREATEDBY_SELF',
  deleteOthers: 'DELETE_CREATEDBY_ALL',
}
const operations = Object.keys(rightEndings) as (keyof typeof rightEndings)[]

/** The rights of a stem, all unless operations are named. */
export function rightsOf(stem: string, ...named: (keyof typeof rightEndings)[]): Rights {
  const wanted = named.length ? named : operations
  return Object.fromEntries(wanted.map((operation) => [operation, `${stem}_${rightEndings[operation]}`]))
}

const scopes = { TENANT: 'ALL', USER: 'AUTHORIZED', CREATEDBYUSER: 'CREATED_BY_USER' }
type Scope = keyof typeof scopes

interface Counted {
  /** What the server counts; the stem's first part unless given. */
  set?: string
  dashboardOnly?: boolean
}

/** One statistic a scope. */
export function count(stem: string, scopeNames: Scope[], counted: Counted = {}): RegistryStat[] {
  const { set = stem.split('_STAT_')[0]!, dashboardOnly } = counted
  return scopeNames.map((scope) => ({
    statKey: `${stem}_${scope}`,
    statEntitiesEnum: set,
    type: 'count',
    metricScopes: [scope],
    displayContexts: dashboardOnly ? ['DASHBOARD'] : ['DASHBOARD', 'COMPANY'],
    countPath: `${set}/${scopes[scope]}`,
    rightId: `${stem}_${scope}`,
  }))
}

export const fullClassName = (name: string): string => `com.halvestor.tulan.${name}`

const ofEveryRecord: InterfaceName[] = ['Comparable', 'Entity', 'Identifiable', 'Serializable']

export function registryEntry(type: RecordType): EntityRegistryEntry {
  const { name, rights = name, stats = [], itemOf } = type
  const given = typeof rights === 'string' ? rightsOf(rights) : rights
  const allStats = stats.flat()
  return {
    interfaces: [...new Set([...ofEveryRecord, ...type.interfaces.flat()])],
    registry: {
      restBasePath: `tulan/${type.path}`,
      entityName: name,
      requiredModuleId: type.module === undefined ? name : type.module,
      accompanyingOfEntityClassName: itemOf ? fullClassName(itemOf) : null,
      authorizationRights: {
        createRightId: given.create ?? null,
        readRightId: given.read ?? null,
        listRightId: given.list ?? null,
        modifyOwnedOrAssignedRightId: given.modifyOwned ?? null,
        modifyOthersRightId: given.modifyOthers ?? null,
        deleteOwnedRightId: given.deleteOwned ?? null,
        deleteOthersRightId: given.deleteOthers ?? null,
        statisticsRightIds: allStats.map((stat) => stat.rightId),
      },
      stats: allStats,
    },
  }
}
