/*
 * Sorts the modules and hands each thing they declare to the registry that keeps it.
 * `registerModules` first puts in the parents of all modules, then lets `registerModule` go
 * through them one by one with a callback that catches failures and remembers who declared which
 * subject. A definition is one subject as a whole and goes through `registerRecordType`, whose
 * steps share `stateNames`. Tables, labels, renderers and the like are a subject per name, so one
 * that fails doesn't hold back its neighbours.
 */
import { registerBlockTool } from '../fields/editor/blockTools'
import { type FieldKind, registerFieldKind } from '../fields/fieldKinds'
import { registerRecordDialog, registerStoredRecordDialog } from '../fields/picker/recordForms'
import { registerTable } from '../lists/tableRegistry'
import { topMenuService } from '../menu/topMenuService'
import type { MenuItemPlacement, ModuleDefinition } from '../modules/definition'
import { enrichModule } from '../modules/enrichModule'
import { labelService } from '../modules/labels'
import { placeCustomItem } from '../modules/menuPlacements'
import { newRecordState } from '../modules/names'
import { registerRecordModule } from '../records/recordModules'
import { onCellAction } from '../renderers/cellActions'
import { recordLink } from '../renderers/recordLinks'
import { describeRisksWith } from '../renderers/kinds/history'
import { rendererService } from '../renderers/rendererService'
import { registerGuard } from '../router/guards'
import { registerStates } from '../router/router'
import { registerContribution } from '../sections/contributions'
import { frameParts } from '../sections/frameParts'
import { registerSection } from '../sections/sections'
import { type ModulePages, moduleStates, type StateNames } from '../states/moduleStates'
import { newRecordDialog, storedRecordDialog } from '../states/recordDialogs'
import { forCreators } from '../states/forCreators'
import { recordModuleFor } from '../states/recordModuleFor'
import { registerParents } from '../states/recordParents'
import { statDefs } from '../tiles/statDefs'
import { typeInfo } from '../typeInfo/typeInfo'
import type { Module, ModulesByPath } from './defineModule'

/**
 * Items of a definition come here ready from `enrichModule`; a module's own `menuItems` get the
 * same form from `placeCustomItem` first.
 */
function placeMenuItem({ type, config, parent, after }: MenuItemPlacement): void {
  if (type === 'append') topMenuService.appendMenuItem(config, parent, after)
  else topMenuService.appendAdditionalMenuItem(config, parent, after)
}

/** An import page says so more plainly than the class's interfaces do. */
const asImportable = ({ ui, ...definition }: ModuleDefinition): ModuleDefinition => ({
  ...definition,
  ui: { ...ui, overrides: { isExcelImportable: true, ...ui.overrides } },
})

/** Pages and overrides for states that the definition leaves out would never be seen. */
function refuseUnusedPages(pages: ModulePages, stateNames: StateNames): void {
  // Either of the two import states is enough to show the page. Both are missing when, for
  // example, the definition overrides `isExcelImportable` with `false`, which wins over the `true`
  // of `asImportable` because it is spread later.
  if (pages.import && !stateNames.import && !stateNames.companyImport)
    throw new Error('has an import page, but its definition turns the import off')
  // Looks for the key, not for a value, and names just the first kind that has no state.
  const unused = Object.keys(pages.states ?? {}).find((kind) => !(kind in stateNames))
  if (unused) throw new Error(`overrides the state "${unused}", which it doesn't have`)
}

function registerRecordType(declaration: Module, definition: ModuleDefinition, pages: ModulePages): void {
  const module = enrichModule(pages.import ? asImportable(definition) : definition)
  const { primaryEntity, ui } = module
  // Starts empty and is filled by `moduleStates` on the next line. The steps after that read it,
  // so the states have to be built first.
  const stateNames: StateNames = {}
  registerStates(moduleStates(module, pages, stateNames))
  registerRecordModule(declaration, recordModuleFor(module, stateNames))
  // A stored record's dialog is found by its class alone, the one for a new record by class and
  // state name together. That name has to be the one the pages give the state, where they override
  // it.
  if (pages.record) {
    registerStoredRecordDialog(primaryEntity.class, storedRecordDialog(module, pages))
    registerRecordDialog(
      [primaryEntity.class, pages.states?.new?.name ?? newRecordState(primaryEntity)],
      newRecordDialog(module, pages),
      primaryEntity.authorizationRights.createRightId ?? undefined,
    )
  }
  if (pages.list) registerTable(primaryEntity.class, pages.list, stateNames.list)
  // A renderer that is already there under this name is kept. The module's own `renderers` are
  // registered later, in `registerModule`.
  if (!rendererService.has(primaryEntity.entityName))
    rendererService.register({ [primaryEntity.entityName]: recordLink({ maxLength: 45 }) })
  for (const { keys, info } of ui.typeInfo) typeInfo.setTypeInfo(keys, info)
  ui.menuItems.forEach(placeMenuItem)
  statDefs.push(...ui.statDefs)
  // Can only be checked once `stateNames` is filled. By now the states, dialogs, table and menu
  // items are in place, so a refused page adds a fault but takes none of them back.
  refuseUnusedPages(pages, stateNames)
}

/** Runs one registration; a failure, or a second one of the same `subject`, is reported and skipped. */
type Add = (subject: string, register: () => void) => void

function registerModule(module: Module, add: Add): void {
  const { definition, pages } = module
  // Makes every entry of a map a subject of its own. The kind is part of the subject, so a label
  // and a table may share a name. A map that isn't declared counts as empty.
  const addEach = <Value>(
    kind: string,
    named: Partial<Record<string, Value>> = {},
    register: (name: string, value: Value) => void,
  ) => {
    for (const [name, value] of Object.entries(named)) add(`${kind} "${name}"`, () => register(name, value!))
  }

  if (definition)
    add(`Module "${definition.moduleName}"`, () => registerRecordType(module, definition, pages ?? {}))
  // States are registered one at a time, so that a bad one doesn't take the others with it. They
  // come after those built from the definition.
  for (const state of module.states ?? [])
    add(`State "${state.name}"`, () => registerStates([forCreators(state)]))
  module.guards?.forEach(registerGuard)
  module.sections?.forEach(registerSection)
  module.menuItems?.map(placeCustomItem).forEach(placeMenuItem)
  statDefs.push(...(module.tiles ?? []))
  for (const { keys, info } of module.typeInfo ?? []) typeInfo.setTypeInfo(keys, info)

  addEach('Table', module.tables, registerTable)
  addEach('Renderer', module.renderers, (name, kind) => rendererService.register({ [name]: kind }))
  addEach('Cell action', module.cellActions, onCellAction)
  addEach('Label', module.labels, (name, label) => labelService.register({ [name]: label }))
  addEach<object>('Field kind', module.fieldKinds, (name, kind) => registerFieldKind(name as FieldKind, kind))
  if (module.describeRisk) describeRisksWith(module.describeRisk)
  addEach('Block tool', module.blockTools, registerBlockTool)
  addEach('Dialog', module.dialogs, (type, form) => registerRecordDialog(type, form.open, form.permission))
  // The spread turns a missing frame into an empty object. Parts are written straight into the
  // shared `frameParts`; the second module to declare the same part is refused by `add` before it
  // could overwrite the first.
  addEach<unknown>('Frame part', { ...module.frame }, (name, part) =>
    Object.assign(frameParts, { [name]: part }),
  )
  // The point belongs to the subject, so the same key may be used under two points, but only once
  // under each.
  for (const [point, byKey] of Object.entries<Record<string, unknown>>({ ...module.contributions }))
    addEach(`Contribution to "${point}"`, byKey, (key, value) => registerContribution(point, key, value))
}

/**
 * Puts what the modules declare into the framework's registries, by their `order` and then by their paths.
 * A faulty declaration is left out, logged and returned; everything else works without it.
 *
 * @example
 * const faults = registerModules({ 'organisation/zone': zone })
 */
export function registerModules(modules: ModulesByPath): string[] {
  const faults: string[] = []
  // Who registered each subject. It lives for one call, so a repeated subject in a second call
  // isn't noticed by this map.
  const owners = new Map<string, string>()
  // A missing `order` counts as 0. Orders 1 and none give 1, which sorts the first behind the
  // second; equal orders give 0, which is falsy, and the paths decide.
  const ordered = Object.entries(modules).toSorted(
    ([path, module], [otherPath, other]) =>
      (module?.order ?? 0) - (other?.order ?? 0) || (path < otherPath ? -1 : 1),
  )
  // The states of one module may stand under a parent that a later one declares.
  for (const [path, module] of ordered)
    for (const fault of registerParents(module?.parents ?? {})) faults.push(`${path}: ${fault}`)
  for (const [path, module] of ordered) {
    // Neither case stops the module: without a default export it goes on as an empty one, and with
    // pages alone the rest of it is still registered.
    if (!module) faults.push(`${path}: has no default export`)
    else if (module.pages && !module.definition) faults.push(`${path}: has pages but no definition`)
    registerModule(module ?? {}, (subject, register) => {
      try {
        // Thrown inside the `try` so that a second declaration is reported in the same way as a
        // failed one. The first declaration stays.
        if (owners.has(subject)) throw new Error(`already declared in ${owners.get(subject)}`)
        register()
        // Only after success: a declaration that failed doesn't occupy its subject, and a later
        // module can still register it.
        owners.set(subject, path)
      } catch (error) {
        faults.push(`${path}: ${subject}: ${error instanceof Error ? error.message : error}`)
      }
    })
  }
  for (const fault of faults) console.error(fault)
  return faults
}
