import { shallowReactive } from 'vue'
import type { RightId } from '@/catalog'
import { companyService } from '@/core/companies/companyService'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import type { LazyComponent, StateDef, ViewComponent } from '@/framework/router/stateDef'
import type { EnrichedModule } from '../modules/definition'
import { newRecordState, recordName } from '../modules/names'
import { type ListSettings, listSettingsOf } from '../lists/listSettings'
import { forCreators } from './forCreators'
import { moduleCrumbs } from './moduleCrumbs'
import { type NewRecordFields, newRecordValues } from './newRecordValues'
import { recordValues, type Resolves } from './recordValues'
import { openWithout } from './redirects'

declare module '@/framework/router/stateDef' {
  interface StateData {
    /** No menu entry and no tile leads to the page without this right. */
    rightId?: RightId | null
  }
}

export type StateKind = 'list' | 'companyList' | 'edit' | 'new' | 'import' | 'companyImport'
type States<Kind extends StateKind> = Record<Kind, StateDef>

/** By kind, of the pages that the module has. */
export type StateNames = Partial<Record<StateKind, string>>

export interface ModulePages {
  /** The list screen; `RecordTable` shows its table on other pages too. */
  list?: LazyComponent
  /** Shows, edits and creates a record. */
  record?: ViewComponent
  /** An `ImportPage` with its columns; it makes the type importable. Gets the `companies` that the records may be for. */
  import?: ViewComponent
  /** Initial values of a new record, merged over the derived ones. */
  newRecord?: NewRecordFields
  /**
   * Overrides for the derived states. Resolves, parameters and data are merged into the derived ones; any
   * other member replaces its counterpart.
   */
  states?: Partial<Record<StateKind, Partial<StateDef>>>
}

/** Whoever may not see a list doesn't ask for it either. */
const ifMayList =
  (list: LazyComponent, { rightId }: ListSettings): LazyComponent =>
  async () => {
    const [user, page] = await Promise.all([knownUser(), list()])
    return user.mayList(rightId) ? page : import('./ForbiddenList.vue')
  }

/** Fills itself when the companies are there; the list opens without waiting for them. */
function authorizedCompanyMap(): Record<string, TulanRecord> {
  const map = shallowReactive<Record<string, TulanRecord>>({})
  void companyService
    .getAuthorizedCompanies({ onlyNameAndId: true })
    .then((companies) => Object.assign(map, entityService.createIdMapFromEntityArray(companies)))
  return map
}

function listStates(module: EnrichedModule, pages: ModulePages): States<'list' | 'companyList'> {
  const { primaryEntity: entity, ui } = module
  const { multipleName: title, description = `${ui.translationBaseKey}.DESCRIPTION` } = ui.translations
  const list = listSettingsOf(module)
  const component = pages.list && ifMayList(pages.list, list)
  const resolve: Resolves = entity.isCompanyRelated ? { companyIdMap: authorizedCompanyMap } : {}
  return {
    list: {
      name: entity.sref,
      parent: 'list',
      url: `/${entity.sref}`,
      component,
      resolve,
      data: { pageHeader: { title, titleSmall: description }, list },
    },
    companyList: {
      name: `company.list.${entity.sref}`,
      url: `/${entity.sref}/:action`,
      params: { action: { value: null, squash: true } },
      component,
      resolve,
      data: { pageHeader: { title, titleSmall: 'COMPANY.DESCRIPTION_LIST' }, list },
    },
  }
}

function recordStates(
  { primaryEntity: entity, ui }: EnrichedModule,
  { record: component, newRecord }: ModulePages,
  names: StateNames,
): States<'edit' | 'new'> {
  const { name, new: newName, description } = ui.translations
  const idParam = `${recordName(entity)}Id`
  return {
    edit: {
      name: entity.editState,
      parent: 'root',
      url: `/${entity.entityPath}/:${idParam}?justSaved&beingEdited`,
      component,
      resolve: recordValues(entity),
      data: {
        pageHeader: {
          title: name,
          titleSmall: description ?? `${ui.translationBaseKey}.DESCRIPTION`,
          isOnPage: true,
        },
      },
      ...openWithout(idParam, () => names.list ?? 'home'),
    },
    new: {
      name: newRecordState(entity),
      url: `/${entity.entityPath}-new${entity.hasRequirementStrategy ? '?preSelectGroup' : ''}`,
      params: { entityReferences: null },
      component,
      resolve: newRecordValues(entity, newRecord),
      data: {
        pageHeader: {
          title: newName,
          titleSmall: description ?? 'PAGE_HEADER.NEW_DESCRIPTION',
          isOnPage: true,
        },
        createPermission: entity.authorizationRights.createRightId,
      },
    },
  }
}

function importStates(
  { primaryEntity: { entityPath, authorizationRights }, ui }: EnrichedModule,
  pages: ModulePages,
): States<'import' | 'companyImport'> {
  const { import: title, description = title } = ui.translations
  const common = {
    url: `/${entityPath}-import`,
    component: pages.import,
    data: {
      pageHeader: { title, titleSmall: description },
      createPermission: authorizationRights.createRightId,
    },
  }
  return {
    import: {
      name: `${entityPath}-import`,
      parent: 'root',
      resolve: { companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }) },
      ...common,
    },
    companyImport: {
      name: `company.${entityPath}-import`,
      resolve: { companies: async ({ company }) => [await company] },
      ...common,
    },
  }
}

function wantedKinds({ primaryEntity: entity, ui: { states = {} } }: EnrichedModule): StateKind[] {
  const wanted: Record<StateKind, boolean> = {
    list: states.list ?? true,
    companyList: states.companyList ?? entity.isCompanyRelated,
    edit: states.view || (states.edit ?? true),
    new: states.new ?? (entity.isCompanyRelated || entity.isOwnableEntity),
    import: states.import ?? entity.isExcelImportable,
    companyImport: states.companyImport ?? (entity.isExcelImportable && entity.isCompanyRelated),
  }
  return (Object.keys(wanted) as StateKind[]).filter((kind) => wanted[kind])
}

function withOverrides(derived: StateDef, change: Partial<StateDef> = {}): StateDef {
  const state = {
    ...derived,
    ...change,
    params: { ...derived.params, ...change.params },
    resolve: { ...derived.resolve, ...change.resolve },
    data: { ...derived.data, ...change.data },
  }
  // A dotted name says its parent itself.
  return state.name.includes('.') ? { ...state, parent: undefined } : state
}

/** The pages of a record type that have something to show; their names are written into `names`. */
export function moduleStates(module: EnrichedModule, pages: ModulePages, names: StateNames = {}): StateDef[] {
  const enter = moduleCrumbs(module, names)
  const derived = {
    ...listStates(module, pages),
    ...recordStates(module, pages, names),
    ...importStates(module, pages),
  }
  return wantedKinds(module).flatMap((kind) => {
    const state = withOverrides({ ...derived[kind], onEnter: enter[kind] }, pages.states?.[kind])
    if (!state.component && !state.views) return []
    names[kind] = state.name
    return [forCreators(state)]
  })
}
