/*
 * Checks what `enrichModule` derives from a module definition: paths and state names, flags,
 * texts, type info, menu entries and tiles. The first test runs a full definition against the real
 * catalogue of record types. Most later ones go through `enriched`, which builds a registry with a
 * single class, so that they depend on the given interfaces alone. `targets` then reduces the menu
 * to states and their parameters, for comparison in a table.
 */
import { expect, test } from 'vitest'
import type { RecordClass } from '@/catalog'
import type { MenuScope } from '../menu/menuItem'
import type { EnrichedModule, MenuItemPlacement, ModuleDefinition } from './definition'
import { enrichModule, type EntityRegistry } from './enrichModule'
import { deriveStateNames, iconClasses } from './names'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'
import { registryEntry } from '@/catalog/recordTypes/recordType'

const incident: ModuleDefinition = {
  moduleName: 'incident',
  stateNamingConvention: 'camelCase',
  primaryEntity: { class: 'com.halvestor.tulan.model.incident.Incident' },
  ui: {
    icon: 'fa-user-injured',
    translationBaseKey: 'INCIDENT',
    translations: { new: 'INCIDENT.ACTIONS.NEW' },
    typeInfo: { clazz: 'text-danger', name: 'INCIDENT.MULTIPLE_NAME' },
    menu: {
      list: { parent: 'menu-safety-safety', label: 'INCIDENT.MULTIPLE', id: 'incident-multiple' },
      companyList: {
        parent: 'export-company-name/menu-safety-safety',
        label: 'INCIDENT.COMPANY',
        icon: 'fa-bolt',
      },
      import: { parent: 'menu-import-import/menu-safety-safety', after: 'nearmiss-import' },
      customItems: [{ label: 'INCIDENT.MULTIPLE', sref: 'incidents', parent: 'incident-management' }],
      shouldAddNewAsHiddenMenu: true,
    },
    statDefs: [{ statKey: 'INCIDENT_STAT_COUNT_USER', class: 'red', name: 'INCIDENT.NAME_OF' }],
  },
}

// No registry is passed, so the real catalogue entry of the class is used, and a change to that
// entry can fail this test.
test('all that follows from the definition of incidents', () => {
  const { primaryEntity, ui } = enrichModule(incident)
  // The definition gives only the class. The catalogue's path "tulan/incident" gains "/rest/" for
  // requests and loses "tulan/" for `entityPath`; "incident" then gives the list state "incidents"
  // and the edit state "incident".
  expect(primaryEntity).toMatchObject({
    entityPath: 'incident',
    restBasePath: '/rest/tulan/incident',
    sref: 'incidents',
    listState: 'incidents',
    editState: 'incident',
    stateParent: 'company',
    isCompanyRelated: true,
    isSingleCompanyRelated: true,
    isExcelImportable: true,
    hasCompanyImport: true,
  })
  // Only `new` is given by the definition; the other three are built from the base key INCIDENT.
  expect(ui.translations).toEqual({
    name: 'INCIDENT.NAME',
    multipleName: 'INCIDENT.MULTIPLE_NAME',
    new: 'INCIDENT.ACTIONS.NEW',
    import: 'INCIDENT.IMPORT.TITLE',
  })
  // The given name wins over the default INCIDENT.NAME, and `href` falls back to the entity path.
  // The keys are the entity's name and its class.
  expect(ui.typeInfo).toEqual([
    {
      keys: ['INCIDENT', primaryEntity.class],
      info: {
        address: 'incident',
        href: 'incident',
        icon: 'fa fa-user-injured',
        clazz: 'text-danger',
        name: 'INCIDENT.MULTIPLE_NAME',
      },
    },
  ])

  // A custom entry gets the module and icon too, but neither the class 'title' nor a test id.
  const common = { module: 'INCIDENT', icon: 'fa fa-user-injured' }
  const generated = { ...common, class: 'title' }
  // The order counts: custom entries come first, then list, new record, company list and import.
  // An entry's own icon stays as written, "fa-bolt", while the module's icon has the family added.
  // `params` are functions, which cannot be compared by value, so only their kind is checked here;
  // `targets` below calls them.
  expect(ui.menuItems).toEqual([
    {
      type: 'append',
      parent: 'incident-management',
      config: { ...common, label: 'INCIDENT.MULTIPLE', sref: 'incidents' },
    },
    {
      type: 'append',
      parent: 'menu-safety-safety',
      config: {
        ...generated,
        id: 'incident-multiple',
        label: 'INCIDENT.MULTIPLE',
        permission: 'INCIDENT_LIST',
        sref: 'incidents',
        testId: 'menu-item-incidents',
      },
    },
    {
      type: 'append',
      parent: 'menu-safety-safety',
      config: {
        ...generated,
        hiddenOnMenu: true,
        label: 'INCIDENT.ACTIONS.NEW',
        permission: 'INCIDENT_CREATE',
        sref: 'company.newIncident',
        params: expect.any(Function),
        testId: 'menu-item-company.newIncident({companyId:export.company._id})',
      },
    },
    {
      type: 'appendAdditional',
      parent: 'export-company-name/menu-safety-safety',
      config: {
        ...generated,
        icon: 'fa-bolt',
        label: 'INCIDENT.COMPANY',
        permission: 'INCIDENT_LIST',
        sref: 'company.list.incidents',
        params: expect.any(Function),
        testId: 'menu-item-company.list.incidents',
      },
    },
    {
      type: 'append',
      parent: 'menu-import-import/menu-safety-safety',
      after: 'nearmiss-import',
      config: {
        ...generated,
        label: 'INCIDENT.IMPORT',
        permission: 'INCIDENT_CREATE',
        sref: 'redirect.import',
        params: expect.any(Function),
        testId: 'menu-item-import-incident',
      },
    },
  ])

  // What both tiles have in common. The definition gives only key, class and name; `countPath` is
  // not in it and comes from the statistic that the catalogue holds under this key.
  const tile = {
    statKey: 'INCIDENT_STAT_COUNT_USER',
    name: 'INCIDENT.NAME_OF',
    class: 'red',
    type: 'count',
    module: 'INCIDENT',
    icon: 'fa fa-user-injured',
    countPath: { address: 'REALIZEDINCIDENT/AUTHORIZED', addRelatedUser: true, includeDurationScope: true },
    permissions: [{ name: 'INCIDENT_STAT_COUNT_USER', condition: true }],
  }
  // One tile definition yields two tiles, one for the dashboard and one for the company page, each
  // leading to the list of its own context.
  expect(ui.statDefs).toEqual([
    {
      ...tile,
      context: 'DASHBOARD',
      state: { name: 'incidents' },
      testId: 'stat-def-incident-incident-stat-count-user-dashboard',
    },
    {
      ...tile,
      context: 'COMPANY',
      state: { name: 'company.list.incidents' },
      testId: 'stat-def-incident-incident-stat-count-user-company',
    },
  ])
})

// The naming is applied before the plural: "work-stop" becomes "workStop", then "workStops".
// "near-miss" already ends in "s", so its list and record share one name.
test.each([
  ['work-stop', 'camelCase', 'workStops', 'workStop'],
  ['chemical-product', 'rest-path', 'chemical-products', 'chemical-product'],
  ['near-miss', 'rest-path', 'near-miss', 'near-miss'],
] as const)('states of %s in %s', (path, naming, sref, editState) => {
  expect(deriveStateNames(path, naming)).toEqual({ sref, listState: sref, editState })
})

// Only a bare name that begins with "fa-" gets the family. "far fa-flask" names its own and must
// come back unchanged.
test.each([
  ['fa-flask', 'fa fa-flask'],
  ['fa fa-flask', 'fa fa-flask'],
  ['far fa-flask', 'far fa-flask'],
])('icon %s', (icon, classes) => expect(iconClasses(icon)).toBe(classes))

/** A module whose class has these interfaces. */
function enriched(
  interfaces: InterfaceName[],
  ui: ModuleDefinition['ui'] = {},
  stateParent?: string,
): EnrichedModule {
  // The path "sample-record" differs from the module name "sample", so a result shows which of the
  // two it was derived from.
  const type = registryEntry({ class: 'Sample', path: 'sample-record', name: 'SAMPLE', interfaces })
  // The key must equal the class in the definition, or `enrichModule` throws.
  const registry: EntityRegistry = new Map([['Sample', type]])
  // The cast is needed because 'Sample' is not a class of the catalogue. No naming convention is
  // given, so 'rest-path' applies.
  return enrichModule(
    { moduleName: 'sample', primaryEntity: { class: 'Sample' as RecordClass, stateParent }, ui },
    registry,
  )
}

// The columns are interfaces, parent state, company related, and related to a single company. An
// employee goes before a company as parent, and a company before the managing entity. Spanning
// several companies rules out the single one, and so does the fourth row, because only
// 'CompanyRelatedEntity' itself counts for that flag.
test.each<[InterfaceName[], string | null, boolean, boolean]>([
  [['CompanyRelatedEntity', 'OwnableEntity'], 'company', true, true],
  [['CompanyRelatedEntity', 'EmployeeRelatedEntity'], 'employee', true, true],
  [['CompanyRelatedEntity', 'MultipleCompanySpanningEntity'], 'company', true, false],
  [['SingleOrMultipleCompanyRelatedEntity'], 'company', true, false],
  [['OwnableEntity'], 'managing-entity', false, false],
  [[], null, false, false],
])('a class that is %j', (interfaces, stateParent, isCompanyRelated, isSingleCompanyRelated) => {
  const { primaryEntity } = enriched(interfaces)
  expect(primaryEntity).toMatchObject({ stateParent, isCompanyRelated, isSingleCompanyRelated })
})

/**
 * Holds just the parts that the tested `params` functions read, hence the cast.
 */
const scope = { user: { managingEntities: [{ _id: 't1' }] }, employee: { _id: 'e1' } } as MenuScope
const newItem = { shouldAddNewAsHiddenMenu: true }
/**
 * Gives a pair of state and parameters for each entry, or undefined for an entry without a state.
 * The parameters are computed by calling `params` with the scope above.
 */
const targets = ({ ui }: EnrichedModule) =>
  ui.menuItems.map(({ config }) => config.sref && [config.sref, config.params?.(scope)])

// The modules in this table are built while the file loads, so an error in `enrichModule` would
// stop the whole file and not just one case. An own parent such as 'subcontractor' still gives an
// entry for a new record, but one without a target. `replaceAutoGenerated` drops the list and the
// new record although both are asked for.
test.each<[string, EnrichedModule, unknown[]]>([
  [
    'an override against an interface',
    enriched(['ExcelImportable'], { overrides: { isExcelImportable: false }, menu: { import: {} } }),
    [],
  ],
  [
    'a new record of a tenant',
    enriched(['OwnableEntity'], { menu: newItem }),
    [['managing-entity.sample-record-new', { managingEntityId: 't1' }]],
  ],
  [
    'a new record of an employee',
    enriched(['EmployeeRelatedEntity'], { menu: newItem }),
    [['employee.newSampleRecord', { employeeId: 'e1' }]],
  ],
  ['a parent of its own', enriched([], { menu: newItem }, 'subcontractor'), [undefined]],
  [
    'custom entries only',
    enriched(['OwnableEntity'], {
      menu: { ...newItem, list: {}, replaceAutoGenerated: true, customItems: [{ sref: 'mine' }] },
    }),
    [['mine', undefined]],
  ],
])('menu: %s', (_, module, expected) => expect(targets(module)).toEqual(expected))

// With one managing entity its id is filled in, as in the table above; with two there is no single
// choice.
test('a new record of a tenant is for none yet when the user has several', () => {
  const [{ config }] = enriched(['OwnableEntity'], { menu: newItem }).ui.menuItems as [MenuItemPlacement]
  const user = { managingEntities: [{ _id: 't1' }, { _id: 't2' }] }
  // `toEqual` treats an undefined property like a missing one, so this holds whether or not the
  // key is present.
  expect(config.params!({ ...scope, user } as MenuScope)).toEqual({ managingEntityId: undefined })
})

// The parent is written with dots here and with hyphens in the incident definition; both forms
// must lead to 'appendAdditional'.
test('a custom entry below the selected company goes to its menu', () => {
  const customItems = [{ sref: 'mine', parent: 'export.company.name/COMPANY.ABOUT' }]
  expect(enriched([], { menu: { customItems } }).ui.menuItems[0]!.type).toBe('appendAdditional')
})

// No entry of the registry has this key, so the tile falls back to a count at the record's own
// address, with a default icon and no permissions.
test('a tile without a known statistic counts the records themselves', () => {
  const { statDefs } = enriched([], { statDefs: [{ statKey: 'UNKNOWN_STAT' }] }).ui
  // An array must match in length too, so this also proves that there is no second tile for the
  // company page.
  expect(statDefs).toMatchObject([
    {
      context: 'DASHBOARD',
      type: 'count',
      icon: 'fa fa-chart-bar',
      permissions: [],
      countPath: { address: 'SAMPLE/AUTHORIZED' },
    },
  ])
})

// Extra types take over icon, name and address unless they give their own. The link is not taken
// over: the first has none, and the second keeps its empty one.
test('further types are shown like the main one', () => {
  const extra = [{ keys: ['OLD'] }, { keys: ['ITEM'], name: 'ITEM.NAME', href: '' }]
  const { typeInfo } = enriched([], { icon: 'fa-cog', typeInfo: { name: 'SAMPLE.NAME', extra } }).ui
  // The first element is the main type, which the incident test covers.
  expect(typeInfo.slice(1)).toEqual([
    { keys: ['OLD'], info: { icon: 'fa fa-cog', name: 'SAMPLE.NAME', address: 'sample-record' } },
    { keys: ['ITEM'], info: { icon: 'fa fa-cog', name: 'ITEM.NAME', address: 'sample-record', href: '' } },
  ])
})

test('a class that the catalogue lacks is refused, since its pages would check no rights', () => {
  // `as const` keeps the literal class name, so the expected type error is about this very class
  // and not about a general string.
  const primaryEntity = { class: 'com.halvestor.tulan.model.company.Zones' } as const
  // @ts-expect-error The type check refuses it too.
  expect(() => enrichModule({ moduleName: 'zone', primaryEntity, ui: {} })).toThrow(primaryEntity.class)
})
