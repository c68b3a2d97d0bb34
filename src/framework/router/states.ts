import type { StateDef, ViewComponent } from './stateDef'

/** What the states of a record type follow from; an enriched module definition has it all. */
export interface StatedEntity {
  /** "near-miss" */
  entityPath: string
  /** Name of the list's state, and its part of the address. */
  sref: string
  /** Name of the state of one record. */
  editState: string
  /** Where new records are made; under a company, unless it says otherwise. */
  stateParent?: string | null
  isCompanyRelated?: boolean
  isOwnableEntity?: boolean
  isExcelImportable?: boolean
  hasRequirementStrategy?: boolean
}

export type StateKind = 'list' | 'companyList' | 'edit' | 'new' | 'import' | 'companyImport'

export interface ModulePages {
  list?: ViewComponent
  /** Shows, edits and creates a record. */
  record?: ViewComponent
  import?: ViewComponent
}

/**
 * The states of a record type. A module changes what is different for it before they are registered:
 * `states.companyList.name = 'company.list.ncrs'`.
 */
export function moduleStates(entity: StatedEntity, pages: ModulePages): Record<StateKind, StateDef> {
  const { entityPath, sref, editState } = entity
  const parent = entity.stateParent ?? 'company'
  const newState = parent === 'managing-entity' ? `${entityPath}-new` : `new${capitalised(editState)}`
  return {
    list: { name: sref, parent: 'list', url: `/${sref}`, component: pages.list },
    companyList: {
      name: `company.list.${sref}`,
      url: `/${sref}/:action`,
      params: { action: { value: null, squash: true } },
      component: pages.list,
    },
    edit: {
      name: editState,
      parent: 'root',
      url: `/${entityPath}/:${camelCase(entityPath)}Id?justSaved&beingEdited`,
      component: pages.record,
    },
    new: {
      name: `${parent}.${newState}`,
      url: `/${entityPath}-new${entity.hasRequirementStrategy ? '?preSelectGroup' : ''}`,
      params: { entityReferences: null },
      component: pages.record,
    },
    import: {
      name: `${entityPath}-import`,
      parent: 'root',
      url: `/${entityPath}-import`,
      component: pages.import,
    },
    companyImport: {
      name: `company.${entityPath}-import`,
      url: `/${entityPath}-import`,
      component: pages.import,
    },
  }
}

/** Which of its states a record type has, unless its definition says otherwise. */
export const usualStates = (entity: StatedEntity): Record<StateKind, boolean> => ({
  list: true,
  companyList: entity.isCompanyRelated !== false,
  edit: true,
  new: Boolean(entity.isCompanyRelated || entity.isOwnableEntity),
  import: Boolean(entity.isExcelImportable),
  companyImport: Boolean(entity.isExcelImportable && entity.isCompanyRelated),
})

const camelCase = (name: string): string =>
  name.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase())
const capitalised = (name: string): string => camelCase(`-${name}`)
