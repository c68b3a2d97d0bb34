/*
 * Turns a short module definition into a complete one, with the record type's catalogue entry as
 * the source of what is left out. `enrichModule` looks up the entry, builds the entity from it and
 * hands that entity on to the type info, the menu and the tiles, so the entity must come first.
 * Throughout, a value in the definition goes before a derived one.
 */
import type { TypeInfoEntry } from '@/core/records/typeInfo'
import type { EnrichedEntity, EnrichedModule, EntityFlag, ModuleDefinition } from './definition'
import { menuPlacements } from './menuPlacements'
import { deriveEntityPath, deriveStateNames, iconClasses, recordAddress, toConstantCase } from './names'
import { entityRegistry } from '@/catalog/recordTypes/entityRegistry'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'
import type { EntityRegistryEntry, RegistryStat } from '@/catalog/recordTypes/recordType'
import { tilesOf } from './tiles'

export type EntityRegistry = ReadonlyMap<string, EntityRegistryEntry>

/**
 * Three flags are settled first because others build on them: overriding `isExcelImportable` with
 * false also turns `hasCompanyImport` off. The overrides are spread once more at the end, so that
 * they can replace the derived flags as well.
 */
function flagsOf(
  interfaces: string[],
  overrides: Partial<Record<EntityFlag, boolean>>,
): Record<EntityFlag, boolean> {
  const has = (name: InterfaceName) => interfaces.includes(name)
  const {
    isCompanyRelated = has('CompanyRelatedEntity') || has('SingleOrMultipleCompanyRelatedEntity'),
    isMultipleCompanyRelated = has('MultipleCompanySpanningEntity'),
    isExcelImportable = has('ExcelImportable'),
  } = overrides
  return {
    isCompanyRelated,
    isMultipleCompanyRelated,
    isSingleCompanyRelated: has('CompanyRelatedEntity') && !isMultipleCompanyRelated,
    isExcelImportable,
    hasCompanyImport: isExcelImportable && isCompanyRelated,
    isOwnableEntity: has('OwnableEntity'),
    isCreatedByActorEntity: has('CreatedByActorEntity'),
    isCreationDatedEntity: has('CreationDatedEntity'),
    isAssignableToActor: has('AssignableToActor'),
    isDueDatedEntity: has('DueDatedEntity'),
    isArchivableEntity: has('ArchivableEntity'),
    ...overrides,
  }
}

/**
 * The order decides for a class with several interfaces: one related to both an employee and a
 * company belongs under 'employee'. Null means that no parent follows from the interfaces.
 */
function stateParentOf(interfaces: string[], flags: Record<EntityFlag, boolean>): string | null {
  if (interfaces.includes('EmployeeRelatedEntity')) return 'employee'
  if (flags.isCompanyRelated) return 'company'
  return flags.isOwnableEntity ? 'managing-entity' : null
}

function enrichEntity(
  { primaryEntity, stateNamingConvention = 'rest-path', ui }: ModuleDefinition,
  { interfaces, registry }: EntityRegistryEntry,
): EnrichedEntity {
  const { restBasePath = registry.restBasePath } = primaryEntity
  // Derived from the path before "/rest/" is added below, since only a leading "tulan/" is cut
  // off: "tulan/incident" gives "incident".
  const { entityPath = deriveEntityPath(restBasePath) } = primaryEntity
  const names = deriveStateNames(entityPath, stateNamingConvention)
  const flags = flagsOf(interfaces, ui.overrides ?? {})
  return {
    class: primaryEntity.class,
    entityPath,
    restBasePath: `/rest/${restBasePath}`,
    sref: primaryEntity.sref ?? names.sref,
    listState: primaryEntity.listState ?? names.listState,
    editState: primaryEntity.editState ?? names.editState,
    tulanModuleId: primaryEntity.requiredModuleId ?? registry.requiredModuleId ?? undefined,
    entityName: primaryEntity.entityName ?? registry.entityName,
    interfaces,
    authorizationRights: registry.authorizationRights,
    hasRequirementStrategy: interfaces.includes('RequirementStrategyOwningEntity'),
    stateParent: primaryEntity.stateParent ?? stateParentOf(interfaces, flags),
    ...flags,
  }
}

/**
 * Returns the main type first, then one element for each of `extra`.
 */
function typeInfoOf(
  { keys = [], extra = [], ...given }: NonNullable<ModuleDefinition['ui']['typeInfo']>,
  entity: EnrichedEntity,
  icon: string | undefined,
  defaultName: string,
): { keys: string[]; info: TypeInfoEntry }[] {
  // `href`, `address` and `icon` stand after the spread, so they are the final word: the address
  // is always derived, and a given icon gets its family.
  const info = {
    name: defaultName,
    ...given,
    href: given.href ?? entity.entityPath,
    address: recordAddress(entity),
    icon: iconClasses(given.icon) ?? icon,
  }
  // `href` is left out on purpose of the shared values: an extra type has a link only if it gives
  // one.
  const { clazz, name, address } = info
  // The set removes a given key that repeats the entity's name or class.
  return [
    { keys: [...new Set([entity.entityName, entity.class, ...keys])], info },
    ...extra.map(({ keys, ...own }) => ({
      keys,
      info: { icon: info.icon, clazz, name, address, ...own },
    })),
  ]
}

/** A tile may also show the statistic of another class. */
function findStat(
  statKey: string | undefined,
  own: EntityRegistryEntry,
  registry: EntityRegistry,
): RegistryStat | undefined {
  if (!statKey) return undefined
  // The module's own entry is searched first, so its statistic wins when another class has the
  // same key. It comes up again among the registry's values, which changes nothing.
  for (const entry of [own, ...registry.values()]) {
    const stat = entry.registry.stats.find((one) => one.statKey === statKey)
    if (stat) return stat
  }
  return undefined
}

/** Fills in what a definition leaves out. */
export function enrichModule(
  definition: ModuleDefinition,
  registry: EntityRegistry = entityRegistry,
): EnrichedModule {
  const { moduleName, primaryEntity, stateNamingConvention = 'rest-path', ui } = definition
  // Without a base key the module name supplies it: "near-miss" gives "NEAR_MISS".
  const {
    menu = {},
    statDefs = [],
    typeInfo = {},
    translationBaseKey: baseKey = toConstantCase(moduleName),
  } = ui
  const entry = registry.get(primaryEntity.class)
  // Without an entry the module would have no rights, and its pages would be open to everybody.
  if (!entry) throw new Error(`The class ${primaryEntity.class} is not in the catalogue of record types`)
  const entity = enrichEntity(definition, entry)
  const icon = iconClasses(ui.icon)
  // Given texts come last and replace the defaults one by one.
  const texts = {
    name: `${baseKey}.NAME`,
    multipleName: `${baseKey}.MULTIPLE_NAME`,
    new: `${baseKey}.NEW`,
    import: `${baseKey}.IMPORT.TITLE`,
    ...ui.translations,
  }
  const common = { moduleName, entity, icon, baseKey }
  // One tile definition can become several tiles, one per context, hence `flatMap`.
  return {
    moduleName,
    stateNamingConvention,
    primaryEntity: entity,
    ui: {
      states: ui.states,
      list: ui.list,
      companyList: ui.companyList,
      icon,
      translationBaseKey: baseKey,
      translations: texts,
      typeInfo: typeInfoOf(typeInfo, entity, icon, texts.name),
      menuItems: menuPlacements({ ...common, texts, menu }),
      statDefs: statDefs.flatMap((tile) => tilesOf(tile, common, findStat(tile.statKey, entry, registry))),
    },
  }
}
