/*
 * Lists what a module's definition lacks, one line of text for each problem; an empty array means
 * that none was found. `checkModule` joins the results of independent checks that share no state.
 * They compare the module with the catalogue's lists and ask the given `SourceTree` about files
 * and texts, so a test can answer with two small functions instead of a disk.
 */
import { moduleIds } from '@/catalog/modules'
import { entityRegistry } from '@/catalog/recordTypes/entityRegistry'
import { rightIds } from '@/catalog/rights'
import { baseStats } from '@/catalog/tiles'
import type { EnrichedModule, ModuleDefinition } from '@/framework/modules/definition'
import type { StatDef } from '@/framework/tiles/statDefs'

/** Those that texts are written in first; `check-texts.ts` looks after the others. */
export const firstLanguages = ['tr', 'en']

/** What the checks know of the source tree. */
export interface SourceTree {
  exists(path: string): boolean
  /**
   * The question names no folder, so a text may count even if it stands outside the module's own
   * folder.
   */
  hasText(key: string, language: string): boolean
}

export interface CheckedModule {
  /** The folder of its `module.ts`. */
  folder: string
  module: EnrichedModule
  menu: ModuleDefinition['ui']['menu']
}

const languageFile = (folder: string, language: string) => `${folder}/texts/${language}.json`

function importProblems({ folder, module, menu }: CheckedModule, tree: SourceTree): string[] {
  if (!module.primaryEntity.isExcelImportable) return []
  const why = '(required for ExcelImportable entities)'
  // A custom item will do if its `sref` ends in '.import' or '-import', such as 'zone.import'; an
  // `import` section goes first.
  const entry = menu?.import ?? menu?.customItems?.find(({ sref }) => /[.-]import$/.test(sref ?? ''))
  if (!entry) return [`Menu config missing 'import' section ${why}`]
  const { label } = entry
  // Only a plain string can be looked up as a translation key, so any other kind of label is
  // reported as missing.
  if (!label || typeof label !== 'string')
    return [`Menu config 'import' section missing 'label' property ${why}`]
  return firstLanguages
    .filter((language) => !tree.hasText(label, language))
    .map((language) => languageFile(folder, language))
    .map((path) => `Import menu label translation key '${label}' does not exist in ${path}`)
}

/** They are derived from the type's name, which the type check can't follow. */
function catalogueProblems({ module: { primaryEntity: entity } }: CheckedModule): string[] {
  // A class that the registry doesn't know gives undefined here, and then no catalogue problem is
  // reported.
  const registry = entityRegistry.get(entity.class)?.registry
  const lacking = (file: string, known: readonly string[], ids: (string | null)[]) => {
    // A null or empty id asks for nothing and is passed over.
    const missing = ids.filter((id) => id && !known.includes(id))
    return missing.length ? [`src/catalog/${file} lacks ${missing.join(', ')}`] : []
  }
  return registry
    ? [
        ...lacking('modules.ts', moduleIds, [registry.requiredModuleId]),
        ...lacking('rights.ts', rightIds, Object.values(registry.authorizationRights).flat()),
      ]
    : []
}

/** The catalogue has tiles of its own, for record types that several pages show. */
function hasBaseTile(recordClass: string): boolean {
  // A class without registered stats leaves the set of rights empty, so no tile can match and the
  // answer is false.
  const stats = entityRegistry.get(recordClass)?.registry.stats ?? []
  const rights = new Set<string>(stats.map(({ rightId }) => rightId))
  // A base tile belongs to the record type if one of its permissions has the name of a right that
  // the type's stats use.
  return baseStats.some(({ permissions = [] }) => permissions.some(({ name }) => rights.has(name)))
}

/**
 * Tiles may come from the module itself or from the catalogue; a type that owns stats is a problem
 * only if both have none.
 */
function statOwnerProblems({ module: { primaryEntity: entity, ui } }: CheckedModule): string[] {
  if (!entity.interfaces.includes('StatOwningEntity') || ui.statDefs.length) return []
  if (hasBaseTile(entity.class)) return []
  return [
    `Entity '${entity.class || 'Unknown'}' implements StatOwningEntity but module definition is missing statDefs. Add 'ui.statDefs' array to module definition.`,
  ]
}

/**
 * Each check gives a message or something falsy. The last step drops the falsy ones and counts
 * from one, so the tile at index 0 is reported as 'StatDef #1'.
 */
function tileProblems(tile: StatDef, index: number, editState: string): string[] {
  const missing = (field: string, value: unknown) => !value && `Missing required field '${field}'`
  return [
    !['DASHBOARD', 'COMPANY'].includes(tile.context) && "'context' must be 'DASHBOARD' or 'COMPANY'",
    missing('state.name', tile.state?.name),
    tile.state?.name === editState && `'${editState}' is the page of one record; give 'listState'`,
    missing('icon', tile.icon),
    tile.type !== 'count' && tile.type !== 'ratio' && "'type' must be 'count' or 'ratio'",
    missing('countPath.address', tile.countPath?.address),
    missing('class', tile.class),
    ...(tile.permissions ?? []).map(({ name, condition }) =>
      name
        ? typeof condition !== 'boolean' && `Permission '${name}' missing 'condition' field (must be boolean)`
        : "Permission object missing 'name' field",
    ),
  ].flatMap((problem) => (problem ? `StatDef #${index + 1}: ${problem}` : []))
}

/**
 * Works language by language, then looks at the folder. If the folder itself is absent, only the
 * lines with "key '" are kept, so that one line about the folder replaces those about its files.
 */
function textProblems({ folder, module: { ui }, menu }: CheckedModule, tree: SourceTree): string[] {
  const { name, multipleName, description } = ui.translations
  const newKey = `${ui.translationBaseKey}.ACTIONS.NEW`
  const problems = firstLanguages.flatMap((language) => {
    const path = languageFile(folder, language)
    // An undefined or empty key lacks nothing, so a module without a description isn't reported
    // for it.
    const lacks = (key?: string) => key && !tree.hasText(key, language)
    const missing = [
      ...[name, multipleName].map(
        (key) => lacks(key) && `Missing required translation key '${key}' in ${path}`,
      ),
      lacks(description) && `Translation key '${description}' (from config) does not exist in ${path}`,
      menu?.shouldAddNewAsHiddenMenu &&
        lacks(newKey) &&
        `Missing required translation key '${newKey}' in ${path} (required for hidden new menu item)`,
    ].flatMap((problem) => problem || [])
    // An absent file alone is no problem; it is named, ahead of the texts, only when one of them
    // is missing too.
    return missing.length && !tree.exists(path) ? [`Language file missing: ${path}`, ...missing] : missing
  })
  // A module whose texts stand in another folder's group needs no folder of its own.
  if (problems.length && !tree.exists(`${folder}/texts`))
    return [`i18n directory missing: ${folder}/texts`, ...problems.filter((line) => line.includes("key '"))]
  return problems
}

/**
 * What a module's definition lacks: its ids in the catalogue, import entry, tiles and texts.
 *
 * @example
 * checkModule({ folder, module: enrichModule(definition), menu: definition.ui.menu }, tree)
 */
export const checkModule = (checked: CheckedModule, tree: SourceTree): string[] => [
  ...catalogueProblems(checked),
  ...importProblems(checked, tree),
  ...statOwnerProblems(checked),
  ...checked.module.ui.statDefs.flatMap((tile, index) =>
    tileProblems(tile, index, checked.module.primaryEntity.editState),
  ),
  ...textProblems(checked, tree),
]
