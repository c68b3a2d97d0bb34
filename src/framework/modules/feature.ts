import type { TypeInfoEntry } from '@/core/records/typeInfo'
import type { RendererKind } from '../renderers/rendererService'
import type { StateDef } from '../router/stateDef'
import type { ModulePages } from '../states/moduleStates'
import type { StatDef } from '../tiles/statDefs'
import type { CustomMenuEntry, ModuleDefinition } from './definition'
import type { LabelDef } from './labels'

export interface FeatureModule extends ModulePages {
  definition: ModuleDefinition
}

/** All that a feature adds to the page. */
export interface Feature {
  modules?: FeatureModule[]
  /** Ways to show values, by the names that columns use. */
  renderers?: Record<string, RendererKind<never, never>>
  labels?: Record<string, LabelDef>

  // What no module definition covers:
  states?: StateDef[]
  menuItems?: CustomMenuEntry[]
  tiles?: StatDef[]
  /** How further types of records are shown; the first key is the main one. */
  typeInfo?: { keys: string[]; info: TypeInfoEntry }[]
}

export const defineFeature = (feature: Feature): Feature => feature

export const defineModule = (definition: ModuleDefinition, pages: ModulePages = {}): FeatureModule => ({
  definition,
  ...pages,
})
