/*
 * Keeps tables of economic activities, occupations, contracts and employee groups and offers them
 * as reference lists. Each table is text with one entry a line: an id, the Turkish name, the
 * English name and, in some, further fields that a callback turns into properties. `references`
 * ties the name of each list either to a finished array or to a function that answers by language,
 * records and the remaining path segments. The exported lists of codes and contracts are built
 * once, in Turkish, when the module loads.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { fold } from '../../../src/ui/fold.ts'
import type { Tenant } from '../../access/tenants.ts'
import { itemsOf, named } from '../../seed/table.ts'

/**
 * The letters are what the fourth column of `activities` refers to. An activity with a letter that
 * is absent here would still be in the flat list, but not in the tree under `nacecodes`.
 */
const naceSections = `
  C | İmalat | Manufacturing
  E | Su temini ve atık yönetimi | Water supply and waste management
  F | İnşaat | Construction
  G | Toptan ve perakende ticaret | Wholesale and retail trade
  H | Ulaştırma ve depolama | Transportation and storage
  I | Konaklama ve yiyecek hizmeti | Accommodation and food service
  J | Bilgi ve iletişim | Information and communication
  N | İdari ve destek hizmetleri | Administrative and support services
  Q | İnsan sağlığı hizmetleri | Human health activities`

/** Activities by their NACE codes, with the section and the hazard class. */
const activities = `
  10.73.03 | Makarna, şehriye, kuskus ve benzeri mamullerin imalatı | Manufacture of pasta, couscous and similar products | C | NORMAL
  13.20.14 | Pamuklu dokuma kumaş imalatı | Weaving of cotton fabrics | C | NORMAL
  16.10.01 | Kereste imalatı | Sawmilling of wood | C | HIGH
  20.16.01 | Birincil formda poliamitler ve diğer plastik hammaddelerin imalatı | Manufacture of plastics in primary forms | C | HIGH
  24.51.13 | Demir döküm | Casting of iron | C | HIGH
  25.62.01 | Metallerin makinede işlenmesi | Machining of metals | C | HIGH
  27.11.01 | Elektrik motoru, jeneratör ve transformatör imalatı | Manufacture of electric motors, generators and transformers | C | NORMAL
  29.32.20 | Motorlu kara taşıtları için diğer parça ve aksesuarların imalatı | Manufacture of parts for motor vehicles | C | HIGH
  30.11.02 | Gemi ve yüzen yapıların inşası | Building of ships and floating structures | C | HIGH
  38.11.01 | Tehlikesiz atıkların toplanması | Collection of non-hazardous waste | E | NORMAL
  41.20.02 | İkamet amaçlı binaların inşaatı | Construction of residential buildings | F | HIGH
  43.21.01 | Bina ve yapılarda elektrik tesisatı | Electrical installation | F | HIGH
  43.99.02 | İskele kurulumu ve sökümü | Erecting and dismantling scaffolds | F | HIGH
  46.90.01 | Belirli bir mala tahsis edilmemiş toptan ticaret | Non-specialised wholesale trade | G | LOW
  49.41.01 | Kara yolu ile şehirler arası yük taşımacılığı | Long-distance freight transport by road | H | NORMAL
  52.10.02 | Soğuk hava depoculuğu | Cold storage | H | NORMAL
  55.10.02 | Otel ve benzeri konaklama yerleri | Hotels and similar accommodation | I | LOW
  62.01.01 | Bilgisayar programlama faaliyetleri | Computer programming | J | LOW
  80.10.05 | Özel güvenlik faaliyetleri | Private security activities | N | NORMAL
  81.22.03 | Sanayi tesislerinin temizliği | Industrial cleaning | N | NORMAL
  86.90.10 | Ortak sağlık ve güvenlik birimi faaliyetleri | Occupational health and safety services | Q | LOW`

/**
 * The callback receives the fields after the two names: for 10.73.03 these are "C" and "NORMAL".
 * The cast checks nothing at run time, so a new row has to use one of the three hazard words
 * exactly.
 */
const naceCodesIn = (language: string) =>
  itemsOf(activities, language, (_id, [section, warningClassification]) => ({
    section,
    warningClassification: warningClassification as 'LOW' | 'NORMAL' | 'HIGH',
  }))

/**
 * For code that needs the Turkish names whatever the request; the reference lists call
 * `naceCodesIn` with the language asked for.
 */
export const naceCodes = naceCodesIn('tr')

const naicsCodes = `
  238210 | Elektrik tesisatı | Electrical Contractors
  331511 | Demir dökümhaneleri | Iron Foundries
  332710 | Makine atölyeleri | Machine Shops
  484121 | Şehirler arası yük taşımacılığı | General Freight Trucking, Long-Distance
  493110 | Genel depoculuk | General Warehousing and Storage
  541511 | Yazılım geliştirme | Custom Computer Programming Services`

/**
 * The order of rows is free, but this has to stay the single source for every language: the search
 * for similar occupations pairs the Turkish, English and requested lists by position.
 */
const occupations = `
  1321.01 | Üretim Müdürü | Production manager
  2141.04 | Endüstri Mühendisi | Industrial engineer
  2144.02 | Makine Mühendisi | Mechanical engineer
  2423.05 | İnsan Kaynakları Uzmanı | Human resources specialist
  2514.01 | Yazılım Geliştirici | Software developer
  3115.06 | Makine Teknisyeni | Mechanical technician
  3122.01 | Vardiya Amiri | Shift supervisor
  3123.02 | Şantiye Şefi | Site supervisor
  4110.01 | Büro Memuru | Office clerk
  4321.02 | Depo Görevlisi | Stock clerk
  7115.01 | Ahşap Kalıpçı | Formwork carpenter
  7119.04 | İskele Kurulum Elemanı | Scaffolder
  7132.02 | Endüstriyel Boyacı | Spray painter
  7211.03 | Dökümcü | Moulder
  7212.01 | Kaynakçı | Welder
  7223.09 | CNC Torna Operatörü | CNC lathe operator
  7224.01 | Taşlama Operatörü | Grinder
  7233.11 | Bakım Onarımcı | Maintenance fitter
  7411.02 | Elektrikçi | Electrician
  7412.05 | Bobinaj Elemanı | Coil winder
  7521.03 | Kereste Biçme Operatörü | Sawmill operator
  8142.02 | Pres Operatörü | Press operator
  8152.04 | Dokuma Makinesi Operatörü | Weaving machine operator
  8153.01 | Dikiş Makinesi Operatörü | Sewing machine operator
  8154.02 | Kumaş Boyama Operatörü | Fabric dyeing operator
  8160.07 | Gıda Üretim Operatörü | Food production operator
  8183.01 | Paketleme Operatörü | Packing operator
  8332.01 | Tır Şoförü | Lorry driver
  8343.02 | Vinç Operatörü | Crane operator
  8344.01 | Forklift Operatörü | Fork-lift operator
  9112.01 | Temizlik Görevlisi | Cleaner
  9329.01 | Üretim İşçisi | Production worker`

export const occupationsIn = (language: string) => itemsOf(occupations, language)
/**
 * Kept for the search, which looks through the Turkish names even when the answer is in another
 * language.
 */
const occupationNames = occupationsIn('tr')

/** Scopes of service: roles that can serve them | what their jobs are asked for. */
const jobScopes = `
  OCCUPATIONALSAFETY | İş Güvenliği | Occupational safety | SAFETY_SPECIALIST TECHNICIAN COORDINATOR | VISIT_SAFETYSPECIALIST TRAINING INCIDENT_INVESTIGATION RISK
  OCCUPATIONALHEALTH | İş Sağlığı | Occupational health | DOCTOR | VISIT_DOCTOR APPOINTMENT EXAMINATION TRAINING
  HEALTHSUPPORT | Diğer Sağlık Personeli | Health support | HEALTH_SUPPORT HEALTH_SUPPORT_WITH_EXAM | VISIT_HEALTH_SUPPORT APPOINTMENT
  PHARMACOVIGILANCE | Farmakovijilans | Pharmacovigilance | COORDINATOR | ADVERSEREACTION
  LITERATURE | Literatür Tarama | Literature monitoring | COORDINATOR | LITERATURE`

/** Ways in which a record's work is organised, by the kind of record; those of jobs have a scope. */
const workflows = `
  ISG_SP | İş Güvenliği Hizmeti | Occupational safety service | Job | OCCUPATIONALSAFETY
  ISS_ST_1 | İş Sağlığı Hizmeti | Occupational health service | Job | OCCUPATIONALHEALTH
  ISSD_V | Diğer Sağlık Personeli Hizmeti | Health support service | Job | HEALTHSUPPORT
  ISG_ST_1 | İş Güvenliği Hizmeti (eski) | Occupational safety service (former) | Job | OCCUPATIONALSAFETY
  ISGKONTRAT_1_WF | İş Akışlı İş Güvenliği Hizmeti | Guided safety programme | Job | OCCUPATIONALSAFETY
  FV_SP | Farmakovijilans Hizmeti | Pharmacovigilance service | Job | PHARMACOVIGILANCE
  LIT_SP | Literatür Tarama Hizmeti | Literature monitoring service | Job | LITERATURE
  INCIDENT_WO_WF | Olay (iş akışı olmadan) | Incident without a workflow | Incident
  NCR_WO_WF | Uygunsuzluk (iş akışı olmadan) | Non-conformity without a workflow | NonConformity`

/**
 * The owner's class name is built from the fourth column: "Job" ends in `job.Job` and "Incident"
 * in `incident.Incident`. "NonConformity" is the exception, as its package is `ncr` and not its
 * own name in small letters. Rows without a fifth column have no scope, which is how
 * `jobContractsIn` tells the contracts of jobs from the rest.
 */
const eventContracts = (language: string) =>
  itemsOf(workflows, language, (_id, [owner = '', scope]) => ({
    eventOwner: `com.halvestor.tulan.model.${owner === 'NonConformity' ? 'ncr' : owner.toLowerCase()}.${owner}`,
    scope,
  }))

/** Contracts under which companies are served, with the scope and workflow of each. */
const jobContractsIn = (language: string) =>
  eventContracts(language)
    .filter(({ scope }) => scope)
    .map(({ _id, name, scope }, index) => ({
      _id,
      name,
      ...(_id.endsWith('_WF') && { _class: 'com.halvestor.tulan.activiti.job.WorkflowBasedContract' }),
      order: index + 1,
      contractScopeRef: { _id: scope },
      processDefinitionId: _id,
      obsolete: _id === 'ISG_ST_1',
      primary: _id !== 'ISG_ST_1' && !_id.endsWith('_WF'),
    }))

/**
 * Seven of the nine workflows have a scope and become contracts. `order` is counted after that
 * filter, from 1 for ISG_SP to 7 for LIT_SP, so a row inserted between them shifts those after it.
 * An id ending in "_WF" gets its own `_class` and is not primary; INCIDENT_WO_WF and NCR_WO_WF
 * share that ending but have already been filtered out.
 */
export const jobContracts = jobContractsIn('tr')

/**
 * The scope decides, not the id. It splits the contracts in two: ISG_SP, ISS_ST_1, ISSD_V and
 * ISGKONTRAT_1_WF are applicable to all, FV_SP and LIT_SP belong to drug safety. ISG_ST_1 is in
 * neither list, because it is obsolete and its scope is not about drugs.
 */
const isAboutDrugs = ({ contractScopeRef }: (typeof jobContracts)[number]) =>
  contractScopeRef._id === 'PHARMACOVIGILANCE' || contractScopeRef._id === 'LITERATURE'

/** Contracts that every tenant may use. */
export const applicableContracts = jobContracts.filter((one) => !one.obsolete && !isAboutDrugs(one))

/** Contracts of tenants that look after pharma companies. */
export const drugSafetyContracts = jobContracts.filter(isAboutDrugs)

/**
 * Exported as raw text, so whoever uses it has to parse it. The ids also serve as values of
 * `stdGroupIds` in the queries of `stdgroupspecs`, so renaming one changes what that query asks
 * for.
 */
export const employeeGroups = `
  ISG | İSG Kurulu | OHS committee
  ISV | İşveren | Employer
  ISV_VEK | İşveren Vekili | Employer's representative
  CALTEM | Çalışan Temsilcisi | Workers' representative
  ADK | Acil Durum Koordinatörü | Emergency coordinator
  ADTE | Tahliye Ekibi | Evacuation team
  YS | Yangın Söndürme Ekibi | Fire-fighting team
  ARKUR | Arama ve Kurtarma Ekibi | Search and rescue team
  ADKE | Koruma Ekibi | Protection team
  IY | İlk Yardım Ekibi | First-aid team
  ADHE | Haberleşme Ekibi | Communication team
  ADEKE | Enerji Kesme Ekibi | Energy cut-off team`

/**
 * These ids overlap with `riskGroupIds` but are not the same set: `nightShift` stands here and
 * `nightShiftFemale` there, the two age groups are found only there, and `exConvict` only here.
 */
const employeeProperties = `
  handicapped | Engelli | Disabled
  pregnant | Gebe | Pregnant
  nursing | Emziren | Nursing
  drugAllergy | İlaç alerjisi | Drug allergy
  drugAddict | Madde bağımlılığı | Drug addiction
  nightShift | Gece vardiyasında çalışır | Works night shifts
  exConvict | Eski hükümlü | Former convict`

/** Their names are the client's. */
const riskGroupIds = [
  'handicapped',
  'drugAllergy',
  'drugAddict',
  'olderThen60',
  'youngerThen18',
  'pregnant',
  'nursing',
  'nightShiftFemale',
]

/** Texts that a tenant's employees have in one field. */
const textsOfEmployees =
  (field: string): ReferenceList =>
  ({ records, rest: [ownerId] }) => {
    // The first segment after the list's name is the owner: "employee-titles/42" looks at
    // employees whose `ownerId` is "42".
    const employees = records.all('employee').filter((employee) => employee.ownerId === ownerId)
    // `flatMap` accepts a single text as well as a list, so `title` and `skills` can share this
    // code, and a missing field adds nothing. The set removes exact repeats only: "Welder" and
    // "welder" remain two entries.
    const texts = new Set(employees.flatMap((employee) => (employee[field] ?? []) as string | string[]))
    // Sorted by Turkish rules whatever language is asked for, since these texts are typed in and
    // not translated.
    return [...texts].toSorted((a, b) => a.localeCompare(b, 'tr'))
  }

/**
 * A key may contain a slash, as "dynagroups/RISK_GROUPS" does, and then covers two path segments.
 * In `job-contract-scopes` the roles and concepts are split at single spaces, so a double space in
 * the table would add an empty entry.
 */
const references: Record<string, ReferenceList> = {
  'nacecodes-as-list': ({ language }) => naceCodesIn(language),
  // Builds a tree of two levels, with each section holding the activities that carry its letter.
  // Section F, for example, gets 41.20.02, 43.21.01 and 43.99.02, and each of these has an empty
  // `children` of its own.
  nacecodes: ({ language }) =>
    itemsOf(naceSections, language, (_id) => ({
      // A leaf may come with an empty list.
      children: naceCodesIn(language)
        .filter(({ section }) => section === _id)
        .map((code) => ({ ...code, children: [] })),
    })),
  naics: named(naicsCodes),
  occupationcodes: named(occupations),
  'occupationcodes-similar': ({ language, rest: [text = ''] }) => {
    // Words of one or two letters are dropped, since they would occur inside far too many names.
    // If nothing is left, as with an empty text, `some` finds no match and the answer is an empty
    // list.
    const words = fold(text)
      .split(/\s+/)
      .filter((word) => word.length > 2)
    // One matching word is enough, and it may be part of a longer one: "Mühendis" finds both
    // Endüstri Mühendisi and Makine Mühendisi. More words therefore widen the result and do not
    // narrow it.
    const alike = ({ name }: { name: string }) => words.some((word) => fold(name).includes(word))
    // English names are searched for every language, so "Welder" finds 7212.01 and a Turkish
    // request gets it back as Kaynakçı.
    const english = itemsOf(occupations, 'en')
    // `index` points to the same occupation in all three lists because they come from one table in
    // one order. Sorting or filtering before this step would match names against the wrong rows.
    return itemsOf(occupations, language).filter(
      (_occupation, index) => alike(occupationNames[index]!) || alike(english[index]!),
    )
  },
  'employee-occupations': textsOfEmployees('occupation'),
  'employee-titles': textsOfEmployees('title'),
  'employee-skills': textsOfEmployees('skills'),
  'event-contracts': ({ language }) => eventContracts(language),
  'job-contracts': ({ language }) => jobContractsIn(language),
  'job-contract-scopes': named(jobScopes, (_id, [roles = '', concepts = '']) => ({
    supportedManagingRoles: roles.split(' '),
    relatedConcepts: concepts.split(' '),
  })),
  'applicable-job-scope-ids': ({ records, rest: [ownerId = ''] }) => {
    const tenant = records.find<Tenant>('managing-entity', ownerId)
    // A tenant's own list for jobs takes precedence, even an empty one. Without such a list, or
    // with an owner id that no tenant has, the general contracts apply. The ids returned are those
    // of contracts, such as ISG_SP.
    return (tenant?.applicableEventContractRefs.Job ?? applicableContracts).map(({ _id }) => _id)
  },
  employeeprops: named(employeeProperties),
  stdgroupspecs: named(employeeGroups, (_id) => ({ query: { stdGroupIds: [_id] } })),
  'dynagroups/RISK_GROUPS': riskGroupIds.map((_id) => ({
    _id,
    query: { includeOnlyEmployeesInRiskGroupIds: [_id] },
  })),
  'employee-group-template': [
    { _id: 'WOMEN', name: 'EMPLOYEE_GROUP_TEMPLATE.WOMEN', query: { gender: 'FEMALE' } },
    { _id: 'NEW', name: 'EMPLOYEE_GROUP_TEMPLATE.NEW', query: { employedWithinMonthsTo: 3 } },
    { _id: 'OLDER', name: 'EMPLOYEE_GROUP_TEMPLATE.OLDER', query: { ageAfter: 50 } },
  ],
}

export default defineArea({ references })
