/*
 * Gives screens the server's reference lists and single entries, most of them through one store of
 * kept answers. Small factories make most of the methods: `list`, `listOf`, `selectable`,
 * `choices` and `enumOf` all end in `getList`, which builds the key and asks `getReferenceList`,
 * while `itemOf` asks `get` under a key of its own. Maps and sorted lists are built inside `keep`,
 * so the derived value is what is kept. Some methods go past that store, because they ask
 * `getReferenceList` or `queryById` directly, read the reactive lists, or need no server. A
 * missing id rejects with `NoRecord` before a request is made.
 */
import type { ModuleId } from '@/catalog'
import { once } from '@/core/once'
import { knownUser, page } from '@/core/page'
import { codeText, t } from '@/ui/translate'
import { entityService } from './entityService'
import { keptAnswers } from './keptAnswers'
import { get, segmentsOf, send, type Path } from './requests'
import { getListElem, type KeyedList } from './storableLists'
import type { Country, JobContractScope, Province, ReferenceItem, ResourceCategory } from './types'

/**
 * Taken off the service while this module loads, so `entityService` has to be ready by then, and
 * the three run without it as `this`.
 */
const { createIdMapFromEntityArray, getReferenceList, queryById } = entityService
/**
 * One store serves the whole module, so keys must not meet: those of `getList` are JSON and start
 * with "[", those of `itemOf` read "name/id", those of `getJsonFromUrl` start with "/", and the
 * rest are fixed phrases without a slash.
 */
const keep = keptAnswers()

/**
 * A list of `tulan/reference`, read once a page in the user's language. Everyone gets a copy, with the
 * same items in it.
 */
async function getList<List = ReferenceItem[]>(name: Path, params?: object): Promise<List> {
  // Built from the segments, so 'a/b' and ['a', 'b'] share one answer, while an id that holds "/"
  // stays distinct. `getSubDivisions` gets [["subdivisions"],null] and the list for "TR" gets
  // [["subdivisions","TR"],null]. `segmentsOf` throws for an empty id, which rejects here before
  // anything is kept.
  const key = JSON.stringify([segmentsOf(name), params])
  return keep(key, () => getReferenceList<List>(name, params))
}

/**
 * The first call fixes the path and the default type and asks for nothing; the request waits for
 * the second. That one takes no arguments, so the method can be handed over bare, and a caller may
 * still name another type.
 */
const list =
  <Default = ReferenceItem[]>(name: string) =>
  <List = Default>(): Promise<List> =>
    getList(name)

/** What a list holds for one tenant, diagnosis or the like. */
const listOf =
  <Default = ReferenceItem[]>(name: string) =>
  <List = Default>(id: string | undefined): Promise<List> =>
    getList([name, id])

/** A single entry; null for an id that the server doesn't know. */
const itemOf =
  <Default = unknown>(name: string) =>
  <Item = Default>(id: string | undefined): Promise<Item> =>
    keep(`${name}/${id}`, () => get<Item>([`reference/${name}`, id]))

/** A list without the entries that only group others. */
const selectable =
  (name: string) =>
  async <Item = ReferenceItem>(): Promise<Item[]> => {
    // Only a literal true drops an entry; one without the flag stays. The filter makes a new
    // array, so the kept list remains whole for `getList`.
    const items = await getList<(Item & { nonSelectable?: boolean })[]>(name)
    return items.filter((item) => item.nonSelectable !== true)
  }

/** A list whose entries select fields can show as they are. */
const choices = (name: string) => async (): Promise<(ReferenceItem & { id: string; text: string })[]> =>
  (await getList(name)).map((item) => Object.assign(item, { id: item._id, text: item.name }))

/**
 * Paths are split at "/" alone, so the dotted class name stays one segment after "enum".
 */
const enumOf = (serverClass: string) => list<string[]>(`enum/com.halvestor.tulan.model.${serverClass}`)

/**
 * This and the next two stand outside the object because methods below build on them; calling them
 * by name spares those methods a `this`, which would be lost when they are passed bare.
 */
const getCountries = list<Country[]>('countries')
const getMedicalDiagnosis = choices('medicaldiagnoses')
const getSustainabilityCategoriesMap = list<Record<string, ReferenceItem[]>>('sustainability-categories-map')

/**
 * Filled by `getAsMap` and never emptied, so a name has to stand for one and the same list as long
 * as the page lives.
 */
const maps = new Map<string, Record<string, ReferenceItem>>()

/**
 * The catch stands outside `keep`: a failure gives this caller an empty list, but that list is not
 * handed to `keep` as the answer. Inside, one failed read would count as a good, empty result.
 */
const getResourceCategories = (): Promise<ResourceCategory[]> =>
  keep('resource categories by name', async () => {
    // Asked directly rather than through `getList`, since the sorted list is kept under its own
    // key and the unsorted one is of no further use.
    const categories = await getReferenceList<ResourceCategory[]>('resource-categories/filtered')
    // Plain string comparison would put "Ç" after "Z"; the Turkish collator puts it right after
    // "C". The locale is read when the list is, so the order stays with the kept answer.
    const { compare } = new Intl.Collator(page.currentLocale ?? 'tr')
    return categories.toSorted((one, other) => compare(one.name, other.name))
  }).catch(() => [])

/** Each belongs to the module of the same name. */
const optionalRegistrationTypes: ModuleId[] = ['STUDENT', 'EMPLOYEE_RELATIVE']

/**
 * The server's catalogues. A list that can't be read rejects, and the next call reads it again.
 *
 * @example const countries = useRead(referenceService.getCountries)
 */
export const referenceService = {
  getList,

  getJobContractScopes: list<JobContractScope[]>('job-contract-scopes'),
  getApplicableJobScopeIds: listOf<string[]>('applicable-job-scope-ids'),
  getJobContracts: list('job-contracts'),
  getIcd10InjuryType: itemOf<ReferenceItem | null>('icd-10-injurytype'),
  getNaceCodesAsList: list('nacecodes-as-list'),
  getNaceCodesAsTree: list('nacecodes'),
  getEmployeeJobRiskDefinitionGroups: list('employee-job-risk-definition-groups'),
  getEmployeeJobRiskDefinitions: list('employee-job-risk-definitions'),
  getEquipmentTypeGroupsList: list('equipment-type-groups'),
  getEquipmentTypesList: list('equipment-types'),
  getCountries,
  getProvinces: list<Province[]>('provinces'),
  getVaccines: list('vaccines'),
  getEmployeeGroups: list('stdgroupspecs'),
  getQualitativeSubjects: list('qualisubjects'),
  getIcd10DiagnosisMainGroups: list<{ codeItemsMap?: Record<string, ReferenceItem> }>('icd-10-maingroups'),
  getIcd10DiagnosisMainGroup: itemOf('icd-10-maingroup'),
  getIcd10DiagnosisSubGroup: itemOf<ReferenceItem | null>('icd-10-subgroup'),
  // There is no id here, so `itemOf` doesn't fit: it would reject without one.
  getIcd10occupational: (): Promise<ReferenceItem | null> =>
    keep('icd-10-occupational', () => get('reference/icd-10-occupational')),
  getAllLoincs: list('loinclist'),
  getClinicalFindings: list('clinical-findings'),
  getInterventionProcedures: list('intervention-procedures'),
  getImmunizations: list('immunizations'),
  getEmployeeOccupations: listOf<string[]>('employee-occupations'),
  getEmployeeTitles: listOf<string[]>('employee-titles'),
  getEmployeeSkills: listOf<string[]>('employee-skills'),
  getOccupationCodes: list('occupationcodes'),
  getAtcCodes: list('atcCodes'),
  getNaicsCodes: list('naics'),
  getMedulaBranchCodes: list('medula-branch-codes'),
  getMedulaBranchCodeOf: itemOf<ReferenceItem>('medula-branch-codes'),
  getRootCauseCategoryList: itemOf('root-cause-categories'),
  getSubDivisions: list('subdivisions'),
  getSubDivisionsByCountryCode: listOf('subdivisions'),
  getSubDivisionByHcCode: itemOf<ReferenceItem>('subdivision'),
  getSubDivisionsLevel2: list('subdivisions-level-2'),
  getDrugAdministrationRoutes: list('drug-administration-routes'),
  getEmployeeGroupTemplates: list('employee-group-template'),
  getRiskGroups: list('dynagroups/RISK_GROUPS'),
  getMetricSpecs: list('metric-specs'),
  getSustainabilityCategoriesMap,
  getSustainabilityCategoryMatch: listOf('matching-sustainability-standard'),
  getGhsClassifications: list('ghs-classifications'),
  getPCodes: list('p-codes'),
  getSubcontractorDocumentSubTypes: listOf<string[]>('subcontractor-document-subtypes'),
  getExpenditureCategories: list('expenditure-categories'),
  getMedicalDiagnosis,
  getMedicalComplaints: choices('medical-complaints'),

  getInjuryBodyParts: selectable('injurybodyparts'),
  getContactModeOfInjury: selectable('contact-modes'),
  getMaterialAgents: selectable('material-agents'),
  getWorkingProcesses: selectable('working-processes'),
  getWorkstations: selectable('workstations'),
  getIncidentLocations: selectable('incident-locations'),
  getWorkingEnvironments: selectable('working-environments'),
  getPhysicalActivities: selectable('physical-activities'),
  getDeviations: selectable('deviations'),
  getInjuryTypes: selectable('injury-types'),

  getAdverseSourceTypes: enumOf('pharma.adverse.AdverseReactionSource'),
  getAdverseStates: enumOf('pharma.adverse.AdverseReactionSource'),
  getSubmitterTypes: enumOf('pharma.adverse.SubmitterType'),
  getAdverseSeriousnessState: enumOf('pharma.adverse.AdverseSeriousnessState'),
  getAdverseReactionResults: enumOf('pharma.adverse.AdverseReactionResult'),
  getMfaUserTypes: enumOf('managingentity.authentication.MfaUserType'),
  getMfaAuthTypes: enumOf('managingentity.authentication.MfaAuthenticationType'),
  getMfaChannelTypes: enumOf('managingentity.authentication.MfaChannel'),

  // The result depends on the user's modules as well as on the server's list, and it is worked out
  // anew at each call. With STUDENT switched off and EMPLOYEE_RELATIVE on, `disabled` is
  // ['STUDENT'] and only that type drops out. Types that are not optional pass whatever the
  // modules are.
  async getEmployeeRegistrationTypes(): Promise<string[]> {
    const types = await getReferenceList<string[]>('enum/com.halvestor.tulan.model.employee.RegistrationType')
    const user = await knownUser()
    // Widened to strings so that `includes` accepts the server's types, which need not be module
    // ids.
    const disabled: string[] = optionalRegistrationTypes.filter((type) => !user.isModuleEnabled(type))
    return types.filter((type) => !disabled.includes(type))
  },

  /** By `_id`. */
  getCountriesAsMap: (): Promise<Readonly<Record<string, Country>>> =>
    keep('countries by id', async () => createIdMapFromEntityArray(await getCountries())),
  /** Names by `_id`. */
  getMedicalDiagnosisMap: (): Promise<Readonly<Record<string, string>>> =>
    keep('diagnoses by id', async () =>
      Object.fromEntries((await getMedicalDiagnosis()).map(({ _id, name }) => [_id, name])),
    ),
  /** Class names of the server by their short aliases; empty for good when they can't be read. */
  getClassAliases: once(
    async (): Promise<Readonly<Record<string, string>>> =>
      (await getList<Record<string, string> | null>('class-aliases').catch(() => null)) ?? {},
  ),
  /** Those of all standards. */
  getSustainabilityCategories: async (): Promise<ReferenceItem[]> =>
    Object.values(await getSustainabilityCategoriesMap()).flat(),

  /** Empty when they can't be read. */
  getResourceCategories,
  // Filters the shared list without a request of its own per scope. The match is exact, a category
  // without a scope never appears, and a failed read gives an empty list.
  getResourceCategoriesForCategoryScope: async (scope: string): Promise<ResourceCategory[]> =>
    (await getResourceCategories()).filter(({ categoryScope }) => categoryScope === scope),

  /** The tenant's services for signing in. */
  getAuthenticationServices: (): Promise<{ id: string }[]> =>
    keep('authentication services', () =>
      send({ method: 'GET', root: 'admin', segments: ['list-authentication-services'] }),
    ),
  /** Any answer of the server, by its path below `rest`. */
  getJsonFromUrl: <Answer>(path: string): Promise<Answer> =>
    keep(`/${path}`, () => send({ method: 'GET', root: path })),

  // This method and the searches below don't go through `keep`, so no answer is held for them
  // here.
  getRootCauseCategoryLists: <List = unknown[]>(): Promise<List> =>
    getReferenceList('root-cause-categories/'),
  // The path is that of `getAllLoincs`; only the parameter narrows it.
  getFrequentLoincs: <Item = ReferenceItem>(): Promise<Item[]> =>
    getReferenceList('loinclist', { frequent: true }),
  // The text is an element of its own, so a "/" in it doesn't split the path.
  findSimilarOccupationCodes: (text: string): Promise<ReferenceItem[]> =>
    getReferenceList(['occupationcodes-similar', text]),
  // The path wants the owner before the zone, the reverse of the arguments. Both are strings, so
  // the compiler won't notice a swap; the same holds for departments below.
  getAllChildrenOfZone: (id: string, ownerId: string): Promise<ReferenceItem[]> =>
    getReferenceList(['zone-all-children', ownerId, id]),
  getAllChildrenOfDepartment: (id: string, ownerId: string): Promise<ReferenceItem[]> =>
    getReferenceList(['department-all-children', ownerId, id]),

  // `queryById` takes the path with "reference/" in front, whereas `getReferenceList` is given
  // names without it.
  getDrugUsageProcedure: ({ _id }: { _id: string }): Promise<{ usageProcedureLink?: string }> =>
    queryById('reference/drug-usage-procedure', _id),
  /** A help video. */
  getVideoById: (id: string): Promise<{ name: string; path: string }> => queryById('reference/video', id),

  /** An entry of a storable list; with the name of one of its districts when that is asked for. */
  async getListElem(name: KeyedList, id: string, childId?: string) {
    // The bare name is the function imported from `storableLists`, not this method. It looks into
    // lists already loaded and sends nothing, so the item is undefined until its list has arrived.
    // Entries of the other two lists pass as provinces that have no children.
    const item: Province | undefined = getListElem(name, id)
    const district = item?.children?.find(({ _id }) => _id === childId)
    // The name goes into a copy, because the item is shared by all who read the list. Without a
    // matching district the shared item itself is returned, so callers must not change it.
    return district ? { ...item, districtName: district.name } : item
  },

  // Needs no request: the names come from the page's texts and are looked up at each call. It is a
  // promise all the same, so it can be used like the other lists.
  getContinents: async (): Promise<ReferenceItem[]> =>
    ['OC', 'AS', 'EU', 'AF', 'NA', 'SA'].map((_id) => ({
      _id,
      name: codeText(`CONTINENT.LIST.${_id}`),
      _class: 'ClientSideDummyContinentClass',
    })),

  /** The items by `_id`. The first list that comes under a name is kept, and the others are not looked at. */
  getAsMap<Item extends ReferenceItem>(items: Item[], name: string): Readonly<Record<string, Item>> {
    // A map found under the name is simply set again, which changes nothing. Every caller with
    // that name gets the same object, hence the read-only type.
    const map = maps.get(name) ?? createIdMapFromEntityArray(items)
    maps.set(name, map)
    return map as Record<string, Item>
  },

  /** One row an item, for a sheet. */
  getReferenceListAsIdNameExcel: (items: ReferenceItem[]): Record<string, string>[] =>
    items.map(({ _id, name }) => ({
      [t('LIST.GENERAL.UNIQUE_NAME')]: _id,
      [t('LIST.GENERAL.NAME')]: name,
    })),
}
