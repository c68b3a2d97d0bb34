import type { TypeInfoEntry } from '@/core/records/typeInfo'
import type { BlockTool } from '../fields/editor/blockTools'
import type { Definitions, FieldKinds } from '../fields/fieldKinds'
import type { RecordForm } from '../fields/picker/recordForms'
import type { CustomMenuEntry, ModuleDefinition } from '../modules/definition'
import type { LabelDef } from '../modules/labels'
import type { CellAction } from '../renderers/cellActions'
import type { DescribeRisk } from '../renderers/kinds/history'
import type { RendererKind } from '../renderers/rendererService'
import type { Guard } from '../router/guards'
import type { LazyComponent, StateDef } from '../router/stateDef'
import type { ContributionsByPoint } from '../sections/contributions'
import type { FrameParts } from '../sections/frameParts'
import type { Section } from '../sections/sections'
import type { ModulePages } from '../states/moduleStates'
import type { RecordParent } from '../states/recordParents'
import type { StatDef } from '../tiles/statDefs'

export { everybody } from '@/catalog/conditions'
export { lazy } from '@/core/lazy'
export { section } from '../sections/sections'

/** Everything that one folder adds to the client. */
export interface Module {
  /** The record type. Its states, menu entries, tiles, link renderer and dialog are derived from it. */
  definition?: ModuleDefinition
  /** The screens of the derived states. */
  pages?: ModulePages
  /** Modules with a lower number add their tiles and menu entries first; 0 by default. */
  order?: number

  /** Hand-written states. */
  states?: StateDef[]
  /** Checks that can refuse or redirect a navigation, also to the states of other modules. */
  guards?: Guard[]
  /** Records under which other modules make theirs, by the name of the state; see `stateParent`. */
  parents?: Record<string, RecordParent>
  /** Menu entries beyond those of the definition. */
  menuItems?: CustomMenuEntry[]
  /** Tiles beyond those of the definition. */
  tiles?: StatDef[]
  /** Name, icon and link of further record types; the first key is the main one. */
  typeInfo?: { keys: string[]; info: TypeInfoEntry }[]
  /** List screens that `RecordTable` shows for further record types, by class. */
  tables?: Record<string, LazyComponent>

  /** Cell renderers, by the names that columns use. */
  renderers?: Record<string, RendererKind<never, never>>
  /** Click handlers, by the `data-action` of the markup that renderers make. */
  cellActions?: Record<string, CellAction>
  /** Where the texts of coded values are, by the name of the code. */
  labels?: Record<string, LabelDef>
  /** Names the band of a risk score, for the histories of records. */
  describeRisk?: DescribeRisk
  /** Kinds of form fields; their types are added to `FieldKinds`. */
  fieldKinds?: Partial<Definitions<FieldKinds>>
  /** Kinds of blocks for the rich text editor. */
  blockTools?: Record<string, BlockTool>
  /** Forms that pickers open for "create a new one", beyond the one derived from the record page. */
  dialogs?: Record<string, RecordForm>

  /** What the module shows on the pages of others; each is made with `section`. */
  sections?: Section[]
  /** What others look up by key, such as the step of a task by its form key. */
  contributions?: ContributionsByPoint
  /** Parts of the page frame. */
  frame?: FrameParts
}

/**
 * Declares what a folder adds to the client, as the default export of its `module.ts`. Every such file
 * loads with the first page: components go behind `() => import('./X.vue')`, and other code behind `lazy`.
 *
 * @example
 * export default defineModule({
 *   definition: { moduleName: 'zone', primaryEntity: { class: zoneClass }, ui: { icon: 'fa-warehouse' } },
 *   pages: { list: () => import('./ZoneList.vue'), record: () => import('./ZonePage.vue') },
 *   labels: { zoneType: { prefix: 'ZONE.TYPES' } },
 * })
 */
export const defineModule = (module: Module): Module => module

/** Modules by the paths of their files, as `import.meta.glob` finds them. */
export type ModulesByPath = Readonly<Record<string, Module>>
