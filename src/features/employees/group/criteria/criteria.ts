import type { ModuleId, RecordAddress, RightId } from '@/catalog'
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import type { Entry, NamedEntry } from '@/framework/fields/picker/entries'
import { labelService } from '@/framework/modules/labels'
import type { GroupQuery } from '../employeeGroup'

/** What the lists of the criteria depend on. */
export interface Scope {
  ownerId?: string
  /** Those that the user may choose among. */
  companies: readonly TulanRecord[]
  /** Empty while the group is about all companies. */
  chosenCompanyIds: string[]
  /** The group is about all companies, or about some that the user doesn't see. */
  mayReachFurther: boolean
}

/** A list is read again whenever its `key` changes. */
export interface ListSource {
  key?: unknown
  read(): Promise<readonly Entry[]>
}

type FieldsOf<Value> = {
  [Name in keyof GroupQuery as string extends Name ? never : Name]-?: NonNullable<
    GroupQuery[Name]
  > extends Value
    ? Name
    : never
}
type ListField = FieldsOf<string[]>[keyof FieldsOf<string[]>] | 'additionalEmployeeIds'
type NumberField = 'ageAfter' | 'ageBefore' | 'employedWithinMonthsFrom' | 'employedWithinMonthsTo'

export type CriteriaSection = 'companies' | 'duty' | 'demographics' | 'workplace' | 'other' | 'added'

interface Common {
  /** Of its switch. */
  name: string
  section: CriteriaSection
  /** Keys of texts. A criterion without a switch of its own has no `switchLabel`. */
  switchLabel?: string
  label: string
  /** In place of `label` while the group is edited. */
  editLabel?: string
  module?: ModuleId
  /** A group of hand-picked employees doesn't store it. */
  notWithPicked?: true
}

export interface ListCriterion extends Common {
  /** `texts` are chosen from a list and `typed` ones are not; all other kinds store ids. */
  kind: 'texts' | 'typed' | 'search' | 'chooser' | 'links' | 'single' | 'machines'
  field: ListField
  /** Names the stored values, and is offered unless there is `offered`. */
  list?(scope: Scope, storedIds: string[]): ListSource
  /** Read only while the user is choosing. */
  offered?(scope: Scope, storedIds: string[]): ListSource
  /** Without it the lists are not read, and the stored values can only be kept or switched off. */
  listRight?: RightId
  /** Starts switched on when an empty list is stored. */
  onWhenEmpty?: true
  /** When a stored id that the list lacks is out of the user's sight, rather than deleted. */
  keepsUnlisted?: 'always' | 'withHiddenCompanies'
  /** Needs a value while it is switched on. */
  required?: true
  /** Key of what is said when there is nothing to choose. */
  emptyText?: string
  /** Further settings of its form field. */
  settings?: {
    minLength?: number
    showIds?: boolean
    list1Name?: string
    list2Name?: string
    itemName?: string
  }
  /** Fields of the query that go with the chosen entries. */
  companions?(ids: string[]): GroupQuery
}

export interface RangeCriterion extends Common {
  kind: 'range'
  bounds: { field: NumberField; label: string }[]
  max?: number
  /** Says that one of the bounds is enough. */
  eitherField?: 'ageRestrictionWorksWithOr'
}

export type Criterion = ListCriterion | RangeCriterion

const ofTenant =
  (read: (ownerId?: string) => Promise<readonly Entry[]>) =>
  ({ ownerId }: Scope): ListSource => ({ key: ownerId, read: () => read(ownerId) })

// The form says itself which list is missing.
const records = (address: RecordAddress, query: EntityQuery): ListSource => ({
  key: query,
  read: () => entityService.queryList<NamedEntry>(address, query, { showError: false }),
})
const nothing: ListSource = { read: async () => [] }

const allCompanyIds = ({ companies }: Scope) => companies.map(({ _id }) => _id!)

/** Many companies have places of the same name, so each says whose it is. */
function places(address: RecordAddress, companyIds: string[]): ListSource {
  const { key, read } = records(address, { companyIds })
  const withCompany = (place: TulanRecord) => ({
    ...place,
    chooseWithListDescription: place.companyRef?.name,
  })
  return {
    key,
    read: companyIds.length > 1 ? async () => ((await read()) as TulanRecord[]).map(withCompany) : read,
  }
}
const inScope = (address: RecordAddress) => (scope: Scope) =>
  places(address, scope.chosenCompanyIds.length ? scope.chosenCompanyIds : allCompanyIds(scope))

const employeeFields = [
  'name',
  'uniqueName',
  'internalUniqueName',
  'occupation',
  'departmentRef',
  'occupationCode',
]

function employees(query: EntityQuery): ListSource {
  const { key, read } = records('employee', { ...query, notPaged: true, fields: employeeFields })
  type Listed = NamedEntry & { internalUniqueName?: string; occupation?: string }
  const entryOf = ({ _id, name, internalUniqueName, occupation }: Listed) => ({
    _id,
    name,
    type: 'EMPLOYEE',
    internalUniqueName,
    nameAndInternalUniqueName: internalUniqueName ? `${name} (${internalUniqueName})` : name,
    chooseWithListDescription: occupation,
  })
  return { key, read: async () => ((await read()) as Listed[]).map(entryOf) }
}

const pickedEmployees = {
  kind: 'links',
  editLabel: 'EMPLOYEE_SELECTION',
  listRight: 'EMPLOYEE_READ',
  list: (_scope, ids) => (ids.length ? employees({ ids }) : nothing),
  offered: ({ chosenCompanyIds: companyIds }) => employees(companyIds.length ? { companyIds } : {}),
  keepsUnlisted: 'always',
  required: true,
  settings: {
    itemName: 'nameAndInternalUniqueName',
    list1Name: 'PAGE_HEADER.EMPLOYEES.TITLE',
    list2Name: 'training-v2.CHOSEN_EMPLOYEES',
  },
} satisfies Partial<ListCriterion>

const place = {
  section: 'workplace',
  kind: 'chooser',
  onWhenEmpty: true,
  keepsUnlisted: 'withHiddenCompanies',
} as const

async function readRegistrationTypes(): Promise<NamedEntry[]> {
  const types = await referenceService.getEmployeeRegistrationTypes()
  return types.map((_id) => ({ _id, name: labelService.label('employeeRegistrationType', _id) }))
}

const readIllnessGroups = async () =>
  Object.values((await referenceService.getIcd10DiagnosisMainGroups()).codeItemsMap ?? {})

/** In the order of the form. `useCriteria` gives each of them its switch and its lists. */
export const criteria: readonly Criterion[] = [
  {
    name: 'selectCompanies',
    section: 'companies',
    switchLabel: 'drct_custom-employee-group.SCOPE',
    label: 'COMPANY.MULTIPLE_NAME',
    kind: 'links',
    field: 'companyIds',
    list: ({ companies }) => ({
      read: async () => companies.map(({ _id, name }) => ({ _id, name, type: 'COMPANY' })),
    }),
    keepsUnlisted: 'always',
    settings: {
      list1Name: 'drct_custom-employee-group.AVAILABLE',
      list2Name: 'drct_custom-employee-group.IN_GROUP',
    },
  },
  {
    name: 'chooseOccupationExact',
    section: 'duty',
    label: 'drct_custom-employee-group.OCCUPATION',
    kind: 'texts',
    field: 'occupationExactList',
    list: ofTenant(referenceService.getEmployeeOccupations),
    notWithPicked: true,
  },
  {
    name: 'chooseOccupationLike',
    section: 'duty',
    label: 'EMPLOYEE.GROUP.JOB_NAME',
    kind: 'typed',
    field: 'occupationLikeList',
    notWithPicked: true,
  },
  {
    name: 'chooseOccupationCode',
    section: 'duty',
    switchLabel: 'drct_custom-employee-group.ISCO',
    label: 'EMPLOYEE.GROUP.CHOOSE_ISCO',
    kind: 'search',
    field: 'occupationCodes',
    list: () => ({ read: referenceService.getOccupationCodes }),
    settings: { minLength: 3, showIds: true },
    companions: (ids) => (ids.length ? {} : { occupationCodeList: [] }),
  },
  {
    name: 'chooseTitle',
    section: 'duty',
    switchLabel: 'EMPLOYEE.GROUP.LIMIT_BY_TITLE',
    label: 'EMPLOYEE.GROUP.TITLES',
    kind: 'texts',
    field: 'titleExactList',
    list: ofTenant(referenceService.getEmployeeTitles),
    emptyText: 'EMPLOYEE.GROUP.NO_TITLES_PRESENT',
    notWithPicked: true,
  },
  {
    name: 'chooseRegistrationType',
    section: 'duty',
    switchLabel: 'drct_custom-employee-group.BY_EMPLOYEE_TYPE',
    label: 'drct_custom-employee-group.EMPLOYEE_TYPES',
    kind: 'search',
    field: 'registrationTypes',
    list: () => ({ read: readRegistrationTypes }),
    onWhenEmpty: true,
    // The list lacks the types whose module is off.
    keepsUnlisted: 'always',
    companions: (ids) => ({
      registrationTypesWithNames: ids.map((_id) => ({
        _id,
        name: labelService.label('employeeRegistrationType', _id),
      })),
    }),
  },
  {
    name: 'chooseEmploymentStartDuration',
    section: 'duty',
    switchLabel: 'drct_custom-employee-group.EMPLOYMENT_DURATION',
    label: 'drct_custom-employee-group.EMPLOYMENT_DURATION',
    kind: 'range',
    bounds: [
      { field: 'employedWithinMonthsFrom', label: 'drct_custom-employee-group.EMPLOYED_FROM' },
      { field: 'employedWithinMonthsTo', label: 'drct_custom-employee-group.EMPLOYED_TO' },
    ],
    notWithPicked: true,
  },
  {
    name: 'chooseSkill',
    section: 'duty',
    switchLabel: 'EMPLOYEE.GROUP.LIMIT_BY_SKILL',
    label: 'EMPLOYEE.GROUP.SKILLS',
    module: 'EMPLOYEE_SKILL',
    kind: 'texts',
    field: 'skillExactList',
    list: ofTenant(referenceService.getEmployeeSkills),
    emptyText: 'EMPLOYEE.GROUP.NO_SKILLS_PRESENT',
    notWithPicked: true,
  },
  {
    name: 'chooseMachineryType',
    section: 'duty',
    switchLabel: 'CUSTOM_EMPLOYEE_GROUP.LIMIT_BY_MACHINERY_TYPE',
    label: 'machineries.EQUIPMENT_TYPE',
    module: 'MACHINERY',
    kind: 'chooser',
    field: 'machineryTypeIds',
    list: () => ({ read: () => referenceService.getList('machinery-types') }),
  },
  {
    name: 'chooseMachinery',
    section: 'duty',
    switchLabel: 'CUSTOM_EMPLOYEE_GROUP.LIMIT_BY_MACHINERY',
    label: 'EQUIPMENT_MAINTENANCE.MACHINERY',
    module: 'MACHINERY',
    kind: 'machines',
    field: 'machineryIds',
    listRight: 'MACHINERY_LIST',
    list: (_scope, ids) => (ids.length ? records('machinery', { ids }) : nothing),
    keepsUnlisted: 'always',
  },
  {
    name: 'chooseStdGroups',
    section: 'duty',
    switchLabel: 'EMPLOYEE.GROUP.LIMIT_BY_STDGROUP',
    label: 'SEARCH.EMPLOYEE_GROUP',
    kind: 'chooser',
    field: 'stdGroupIds',
    list: () => ({ read: referenceService.getEmployeeGroups }),
  },
  {
    name: 'chooseAge',
    section: 'demographics',
    switchLabel: 'drct_custom-employee-group.BY_AGE',
    label: 'drct_custom-employee-group.BY_AGE',
    kind: 'range',
    bounds: [
      { field: 'ageAfter', label: 'drct_custom-employee-group.OLDER_THAN' },
      { field: 'ageBefore', label: 'drct_custom-employee-group.YOUNGER_THAN' },
    ],
    max: 100,
    eitherField: 'ageRestrictionWorksWithOr',
    notWithPicked: true,
  },
  {
    ...place,
    name: 'chooseLocation',
    switchLabel: 'EMPLOYEE.GROUP.LIMIT_BY_LOCATION',
    label: 'LOCATION.MULTIPLE_NAME',
    module: 'LOCATION',
    field: 'locationIds',
    listRight: 'LOCATION_LIST',
    list: inScope('location'),
  },
  {
    ...place,
    name: 'chooseZone',
    switchLabel: 'ZONE.LIMIT_BY',
    label: 'ZONE.MULTIPLE_NAME',
    module: 'ZONE',
    field: 'zoneIds',
    listRight: 'ZONE_LIST',
    list: inScope('zone'),
  },
  {
    ...place,
    name: 'chooseDepartment',
    switchLabel: 'EMPLOYEE.GROUP.LIMIT_BY_DEPARTMENT',
    label: 'DIRECTIVE.CHOOSE.DEPARTMENTS',
    field: 'departmentIds',
    listRight: 'DEPARTMENT_LIST',
    list: (scope) => places('department', allCompanyIds(scope)),
    offered: inScope('department'),
  },
  {
    name: 'chooseTagsIn',
    section: 'other',
    switchLabel: 'drct_custom-employee-group.TAG_CHOOSE',
    label: 'drct_custom-employee-group.TAG',
    module: 'TAG',
    kind: 'search',
    field: 'tagsIdsIn',
    listRight: 'TAG_LIST',
    list: ({ ownerId }) => records('tag', { ownerIds: [ownerId] }),
  },
  {
    name: 'chooseChronic',
    section: 'other',
    switchLabel: 'EMPLOYEE.GROUP.LIMIT_BY_CHRONIC_ILLNESSES',
    label: 'EMPLOYEE.GROUP.CHRONIC_ILLNESSES',
    editLabel: 'EMPLOYEE.GROUP.CHRONIC_ILLNESS_GROUP',
    module: 'HEALTHCARE',
    kind: 'single',
    field: 'icd10DiagnosisCodeItemIds',
    list: () => ({ read: readIllnessGroups }),
    companions: (ids) => ({ icd10DiagnosisCodeSetId: ids.length ? 'ICD10_Main_Classification' : undefined }),
  },
  {
    ...pickedEmployees,
    name: 'chooseEmployees',
    section: 'other',
    switchLabel: 'drct_custom-employee-group.PICK_EMPLOYEES_BY_HAND',
    label: 'drct_custom-employee-group.PICKED_EMPLOYEES',
    field: 'ids',
  },
  {
    ...pickedEmployees,
    name: 'additionalEmployeesPresent',
    section: 'added',
    switchLabel: 'drct_custom-employee-group.ADDITIONAL_EMPLOYEES_PRESENT',
    label: 'drct_custom-employee-group.ADDITIONAL_EMPLOYEES_TITLE',
    field: 'additionalEmployeeIds',
  },
]
