import type { ModuleId } from '../modules'
import type { RightId } from '../rights'
import type { InterfaceName } from './interfaceNames'

export interface AuthorizationRights {
  createRightId: RightId | null
  readRightId: RightId | null
  listRightId: RightId | null
  modifyOwnedOrAssignedRightId: RightId | null
  modifyOthersRightId: RightId | null
  deleteOwnedRightId: RightId | null
  deleteOthersRightId: RightId | null
  statisticsRightIds: RightId[]
}

export interface RegistryStat {
  statKey: string
  statEntitiesEnum: string
  type: 'count'
  metricScopes: string[]
  displayContexts: ('DASHBOARD' | 'COMPANY')[]
  countPath: string
  /** The right that shows the tile. */
  rightId: RightId
}

export interface EntityRegistryBlock {
  restBasePath: string
  entityName: string
  requiredModuleId: ModuleId | null
  accompanyingOfEntityClassName: string | null
  authorizationRights: AuthorizationRights
  stats: RegistryStat[]
}

/** What the server says about one record class. */
export interface EntityRegistryEntry {
  interfaces: string[]
  registry: EntityRegistryBlock
}

type Rights = Partial<Record<keyof typeof rightEndings, RightId>>

/** One record class of the server. */
export interface RecordType<Class extends string = string, Path extends string = string> {
  /** Below `com.halvestor.tulan.`. */
  class: Class
  /** REST path below `tulan/`. */
  path: Path
  /** Type code. */
  name: string
  /** The module that has to be enabled, null for none. Defaults to `name`. */
  module?: ModuleId | null
  /** The right of each operation, or a prefix that stands for all seven. Defaults to `name` as the prefix. */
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

/** Keeps classes and paths as literal types, from which `RecordClass` and `RecordAddress` are derived. */
export const defineRecordTypes = <Class extends string, Path extends string>(
  types: RecordType<Class, Path>[],
) => types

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

/** The rights `<prefix>_CREATE`, `<prefix>_READ` and so on: of the named operations, or else of all. */
export function rightsOf(prefix: string, ...named: (keyof typeof rightEndings)[]): Rights {
  const wanted = named.length ? named : operations
  return Object.fromEntries(wanted.map((operation) => [operation, `${prefix}_${rightEndings[operation]}`]))
}

const scopes = { TENANT: 'ALL', USER: 'AUTHORIZED', CREATEDBYUSER: 'CREATED_BY_USER' }
type Scope = keyof typeof scopes

interface CountOptions {
  /** What the server counts; defaults to what stands before "_STAT_". */
  set?: string
  dashboardOnly?: boolean
}

/** One statistic for each scope; its key and its right are both `<prefix>_<scope>`. */
export function countStats(prefix: string, scopeNames: Scope[], options: CountOptions = {}): RegistryStat[] {
  const { set = prefix.split('_STAT_')[0]!, dashboardOnly } = options
  return scopeNames.map((scope) => ({
    statKey: `${prefix}_${scope}`,
    statEntitiesEnum: set,
    type: 'count',
    metricScopes: [scope],
    displayContexts: dashboardOnly ? ['DASHBOARD'] : ['DASHBOARD', 'COMPANY'],
    countPath: `${set}/${scopes[scope]}`,
    rightId: `${prefix}_${scope}` as RightId,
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
      requiredModuleId: type.module === undefined ? (name as ModuleId) : type.module,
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
