/*
 * Checks, without opening any page, which states and addresses `moduleStates` derives from a
 * definition, and which settings `listSettingsOf` gives its list. `define` builds a definition
 * from the end of a class name, and `enrichModule` completes it with its default registry, so the
 * expected names depend on what is registered for that class.
 */
import { expect, test } from 'vitest'
import type { RecordClass } from '@/catalog'
import type { ListOptions, ModuleDefinition } from '../modules/definition'
import { enrichModule } from '../modules/enrichModule'
import { listSettingsOf } from '../lists/listSettings'
import { type ModulePages, moduleStates } from './moduleStates'

type Ui = Omit<ModuleDefinition['ui'], 'list'>
type Given = Omit<ModuleDefinition, 'moduleName' | 'primaryEntity' | 'ui'> & {
  entity?: Partial<ModuleDefinition['primaryEntity']>
  ui?: Ui
}

/**
 * `entity` is merged into the primary entity, but a given `ui` replaces the empty one, because
 * `rest` is spread last.
 */
const define = (type: string, { entity, ...rest }: Given = {}): ModuleDefinition => ({
  moduleName: 'sample',
  primaryEntity: { class: `com.halvestor.tulan.model.${type}` as RecordClass, ...entity },
  ui: {},
  ...rest,
})
const screen = async () => ({ default: { render: () => null } })

/**
 * Spread into the case that is only to look at. That case also turns off `list` and `edit`, and
 * `view` alone brings the record's page back.
 */
const noCompanies = { new: false, import: false, companyImport: false, companyList: false }

// Each case gives a title, the definition, the overrides of single states, and the expected
// addresses. A key is the parent and the name, or the bare name when it is dotted, since such a
// state has no separate parent.
test.each<[string, ModuleDefinition, ModulePages['states'], Record<string, string>]>([
  [
    'of a company',
    define('drill.Drill'),
    {},
    {
      'list: drills': '/drills',
      'company.list.drills': '/drills/:action',
      'root: drill': '/drill/:drillId?justSaved&beingEdited',
      'company.newDrill': '/drill-new',
    },
  ],
  [
    'with a name of two words, from spreadsheets',
    define('workstop.WorkStop', {
      stateNamingConvention: 'camelCase',
      ui: { overrides: { isExcelImportable: true } },
    }),
    {},
    {
      'list: workStops': '/workStops',
      'company.list.workStops': '/workStops/:action',
      'root: workStop': '/work-stop/:workStopId?justSaved&beingEdited',
      'company.newWorkStop': '/work-stop-new',
      'root: work-stop-import': '/work-stop-import',
      'company.work-stop-import': '/work-stop-import',
    },
  ],
  [
    'of a tenant, for employee groups',
    define('lms.spec.LmsCourse', { entity: { stateParent: 'managing-entity' } }),
    {},
    {
      'list: lms-courses': '/lms-courses',
      'root: lms-course': '/lms-course/:lmsCourseId?justSaved&beingEdited',
      'managing-entity.lms-course-new': '/lms-course-new?preSelectGroup',
    },
  ],
  [
    'of an employee, without pages for one company',
    define('health.medicalinfo.HealthVital', {
      ui: { states: { companyList: false, companyImport: false } },
    }),
    {},
    {
      'list: health-vitals': '/health-vitals',
      'root: health-vital': '/health-vital/:healthVitalId?justSaved&beingEdited',
      'employee.newHealthVital': '/health-vital-new',
    },
  ],
  [
    'only to look at',
    define('ibys.IbysTransaction', {
      ui: { states: { ...noCompanies, list: false, edit: false, view: true } },
    }),
    {},
    { 'root: ibys': '/ibys/:ibysId?justSaved&beingEdited' },
  ],
  [
    'with names of its own',
    define('ncr.NonConformity', {
      entity: { sref: 'nonConformities', editState: 'nonConformity.main' },
      ui: { states: { import: false, companyImport: false } },
    }),
    {
      companyList: { name: 'company.list.ncrs', url: '/ncrs/:action' },
      new: { name: 'company.newNcr', url: '/ncr/new' },
      edit: { url: '' },
    },
    {
      'list: nonConformities': '/nonConformities',
      'company.list.ncrs': '/ncrs/:action',
      'nonConformity.main': '',
      'company.newNcr': '/ncr/new',
    },
  ],
])('the pages of a type %s', (_, definition, states, expected) => {
  // The same screen serves as list, import and record, because a state without a component is
  // dropped. This way only the definition decides which pages come out.
  const made = moduleStates(enrichModule(definition), {
    list: screen,
    import: screen,
    record: screen,
    states,
  })
  // Parent `list` and name `drills` make 'list: drills', while `company.list.drills` stays as it
  // is. The comparison of the whole object fails on a surplus page as well as on a missing one.
  const named = made.map(({ parent, name, url }) => [parent ? `${parent}: ${name}` : name, url])
  expect(Object.fromEntries(named)).toEqual(expected)
})

// Options are translated, not just copied: `dateMonthFilter: 6` becomes `since: { months: 6 }`,
// and `dateIntervalEnabled: false` becomes `hideDateFilter: true`. The other expected values are
// defaults that follow from the type.
test.each<[string, ListOptions, object]>([
  [
    'health.medicalinfo.HealthVital',
    { userQueryField: 'createdByIds', dateMonthFilter: 6 },
    {
      entityPath: 'health-vital',
      userQueryField: 'createdByIds',
      since: { months: 6 },
      hideUserFilter: false,
    },
  ],
  [
    'preventive.PreventiveAction',
    { showArchivementFilter: false, hideReport: true },
    {
      userQueryField: 'assigneeIds',
      dateQueryField: 'dueDate',
      availableDateFields: [{ queryField: 'dueDate', name: 'FORMS.DUE1_DATE' }],
      showArchivementFilter: false,
      hideReport: true,
      hideCompanyFilter: false,
    },
  ],
  [
    'lms.spec.LmsCourse',
    { dateIntervalEnabled: false },
    {
      userQueryField: 'createdByActorIds',
      dateQueryField: 'creationDate',
      hideDateFilter: true,
      hideCompanyFilter: true,
      showArchivementFilter: true,
    },
  ],
  ['preventive.PreventiveAction', { rightId: 'PREVENTIVE_LIST' }, { rightId: 'PREVENTIVE_LIST' }],
  // The screen may still name a field that users are found by.
  [
    'audit.CompanyAuditReport',
    {},
    { hideUserFilter: false, dateQueryField: undefined, availableDateFields: [] },
  ],
])('the list of %s with %j', (type, list, expected) => {
  // Only the listed members are compared, so a case may leave out settings that it isn't about.
  expect(listSettingsOf(enrichModule({ ...define(type), ui: { list } }))).toMatchObject(expected)
})
