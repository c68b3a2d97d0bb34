/*
 * Spreads the declarations of features over the shared services that the page reads: router, menu,
 * renderers, record dialogs, type info, labels and tiles. Within a feature, renderers and labels
 * go first, then its modules, then its single states and the rest. Modules and states each run in
 * an attempt of their own, so an error there becomes a line in the answer instead of ending the
 * loop. Registration adds to what the services already hold.
 */
import { registerRecordDialog } from '../fields/picker/recordForms'
import { topMenuService } from '../menu/topMenuService'
import { recordLink } from '../renderers/recordLinks'
import { rendererService } from '../renderers/rendererService'
import { registerStates } from '../router/router'
import { coming } from '../states/coming'
import { moduleStates } from '../states/moduleStates'
import { newRecordDialog } from '../states/newRecordDialog'
import { statDefs } from '../tiles/statDefs'
import { typeInfo } from '../typeInfo/typeInfo'
import type { MenuItemPlacement } from './definition'
import { enrichModule } from './enrichModule'
import type { Feature, FeatureModule } from './feature'
import { labelService } from './labels'
import { placeCustomItem } from './menuPlacements'
import { newRecordState } from './names'

function placeMenuItem({ type, config, parent, after }: MenuItemPlacement): void {
  if (type === 'append') topMenuService.appendMenuItem(config, parent, after)
  else topMenuService.appendAdditionalMenuItem(config, parent, after)
}

function registerModule(parts: FeatureModule): void {
  const module = enrichModule(parts.definition)
  const { primaryEntity, ui } = module
  // States come first: if they are refused, the error leaves this function before the module has
  // added a dialog, menu item or tile.
  registerStates(moduleStates(module, parts))
  // A module whose record is `coming` gets no dialog. The dialog is filed under both the class and
  // the name of the new state, a given name before the derived one.
  if (parts.record && parts.record !== coming)
    registerRecordDialog(
      [primaryEntity.class, parts.states?.new?.name ?? newRecordState(primaryEntity)],
      newRecordDialog(module, parts),
      primaryEntity.authorizationRights.createRightId ?? undefined,
    )
  // Only a fallback: a renderer that the feature brought for this entity was registered before its
  // modules and stays.
  if (!rendererService.has(primaryEntity.entityName))
    rendererService.register({ [primaryEntity.entityName]: recordLink({ maxLength: 45 }) })
  for (const { keys, info } of ui.typeInfo) typeInfo.setTypeInfo(keys, info)
  ui.menuItems.forEach(placeMenuItem)
  statDefs.push(...ui.statDefs)
}

/**
 * Puts what the features declare where the page looks for it. One that is wrong is left out and
 * named in the answer; the others work without it.
 */
export function registerFeatures(features: Feature[]): string[] {
  const faults: string[] = []
  // Runs one registration and turns what it throws into a fault such as `State "drill": …`.
  const attempt = (name: string, register: () => void) => {
    try {
      register()
    } catch (error) {
      faults.push(`${name}: ${error instanceof Error ? error.message : error}`)
    }
  }
  for (const feature of features) {
    const { modules = [], states = [], menuItems = [], tiles = [] } = feature
    rendererService.register(feature.renderers ?? {})
    labelService.register(feature.labels ?? {})
    for (const parts of modules)
      attempt(`Module "${parts.definition.moduleName}"`, () => registerModule(parts))
    // One call for each state, so that a refused one doesn't take its neighbours along.
    for (const state of states) attempt(`State "${state.name}"`, () => registerStates([state]))
    for (const { keys, info } of feature.typeInfo ?? []) typeInfo.setTypeInfo(keys, info)
    for (const item of menuItems) placeMenuItem(placeCustomItem(item))
    statDefs.push(...tiles)
  }
  for (const fault of faults) console.error(fault)
  return faults
}
