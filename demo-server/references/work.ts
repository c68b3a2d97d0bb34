/*
 * Holds the work-related reference lists of the demo server: economic activities, occupations,
 * contracts, employee properties and groups. Source tables are kept as compact tuples and turned
 * into records with an `_id` and a `name` when the module loads, except where the name depends on
 * the language. Such lists become functions that build a fresh array from the language they are
 * given. `workLists` gathers both forms under their list names, while some arrays are also
 * exported for direct use in code. The scope keys tie contracts to their scopes, so they have to
 * be spelled alike in all three places.
 */
import type { ReferenceList } from '../areas.ts'

/**
 * The order matters, since two neighbouring strings swapped by mistake still satisfy the type.
 * `named` picks the second element for 'tr' and the third for any other language, so there is no
 * language without a name.
 */
type Row = [id: string, turkish: string, english: string]

/** A list whose names follow the user's language. */
const named =
  (rows: Row[], more: Record<string, object> = {}): ReferenceList =>
  ({ language }) =>
    rows.map(([_id, turkish, english]) => ({
      _id,
      name: language === 'tr' ? turkish : english,
      ...more[_id],
    }))

/**
 * The sample data builds its group of very dangerous workplaces from the codes marked HIGH, so
 * changing a value here also moves companies in or out of that group.
 */
type Danger = 'LOW' | 'NORMAL' | 'HIGH'

/**
 * A section is keyed by its letter in `naceSections`; the letter is not repeated inside, and
 * `naceTree` takes it from the key.
 */
interface NaceSection {
  name: string
  /**
   * The danger class sits on the code and not on the section, because one section mixes them: in
   * C, 10.73.03 is NORMAL while 16.10.01 is HIGH.
   */
  codes: [id: string, name: string, danger: Danger][]
}

/**
 * The single source for both the flat list and the tree, so a code added here appears in both.
 * Sample companies refer to these codes by id, and removing one that is in use makes their seeding
 * fail.
 */
const naceSections: Record<string, NaceSection> = {
  C: {
    name: 'İmalat',
    codes: [
      ['10.73.03', 'Makarna, şehriye, kuskus ve benzeri mamullerin imalatı', 'NORMAL'],
      ['13.20.14', 'Pamuklu dokuma kumaş imalatı', 'NORMAL'],
      ['16.10.01', 'Kereste imalatı', 'HIGH'],
      ['20.16.01', 'Birincil formda poliamitler ve diğer plastik hammaddelerin imalatı', 'HIGH'],
      ['24.51.13', 'Demir döküm', 'HIGH'],
      ['25.62.01', 'Metallerin makinede işlenmesi', 'HIGH'],
      ['27.11.01', 'Elektrik motoru, jeneratör ve transformatör imalatı', 'NORMAL'],
      ['29.32.20', 'Motorlu kara taşıtları için diğer parça ve aksesuarların imalatı', 'HIGH'],
      ['30.11.02', 'Gemi ve yüzen yapıların inşası', 'HIGH'],
    ],
  },
  F: { name: 'İnşaat', codes: [['41.20.02', 'İkamet amaçlı binaların inşaatı', 'HIGH']] },
  H: {
    name: 'Ulaştırma ve Depolama',
    codes: [
      ['49.41.01', 'Kara yolu ile şehirler arası yük taşımacılığı', 'NORMAL'],
      ['52.10.02', 'Soğuk hava depoculuğu', 'NORMAL'],
    ],
  },
  I: {
    name: 'Konaklama ve Yiyecek Hizmeti',
    codes: [['55.10.02', 'Otel ve benzeri konaklama yerleri', 'LOW']],
  },
  J: { name: 'Bilgi ve İletişim', codes: [['62.01.01', 'Bilgisayar programlama faaliyetleri', 'LOW']] },
}

/**
 * Flattens the sections and drops their letters. ['55.10.02', …, 'LOW'] becomes a record whose
 * `warningClassification` is 'LOW', which is where companies get their own class from.
 */
export const naceCodes = Object.values(naceSections).flatMap(({ codes }) =>
  codes.map(([_id, name, warningClassification]) => ({ _id, name, warningClassification })),
)

/**
 * The inner `_id` and `name` shadow those of the section: outside they are 'F' and 'İnşaat',
 * inside '41.20.02' and the name of that activity. The danger class is left out of the tree.
 */
export const naceTree = Object.entries(naceSections).map(([_id, { name, codes }]) => ({
  _id,
  name,
  children: codes.map(([_id, name]) => ({ _id, name })),
}))

export const naicsCodes = [
  { _id: '331511', name: 'Iron Foundries' },
  { _id: '332710', name: 'Machine Shops' },
  { _id: '493110', name: 'General Warehousing and Storage' },
]

const occupations: Row[] = [
  ['1321.01', 'Üretim Müdürü', 'Production manager'],
  ['2141.04', 'Endüstri Mühendisi', 'Industrial engineer'],
  ['2144.02', 'Makine Mühendisi', 'Mechanical engineer'],
  ['2423.05', 'İnsan Kaynakları Uzmanı', 'Human resources specialist'],
  ['3115.06', 'Makine Teknisyeni', 'Mechanical technician'],
  ['3122.01', 'Vardiya Amiri', 'Shift supervisor'],
  ['4110.01', 'Büro Memuru', 'Office clerk'],
  ['4321.02', 'Depo Görevlisi', 'Stock clerk'],
  ['7211.03', 'Dökümcü', 'Moulder'],
  ['7212.01', 'Kaynakçı', 'Welder'],
  ['7223.09', 'CNC Torna Operatörü', 'CNC lathe operator'],
  ['7233.11', 'Bakım Onarımcı', 'Maintenance fitter'],
  ['7411.02', 'Elektrikçi', 'Electrician'],
  ['8152.04', 'Dokuma Makinesi Operatörü', 'Weaving machine operator'],
  ['8160.07', 'Gıda Üretim Operatörü', 'Food production operator'],
  ['8332.01', 'Tır Şoförü', 'Lorry driver'],
  ['8343.02', 'Vinç Operatörü', 'Crane operator'],
  ['8344.01', 'Forklift Operatörü', 'Fork-lift operator'],
  ['9112.01', 'Temizlik Görevlisi', 'Cleaner'],
  ['9329.01', 'Üretim İşçisi', 'Production worker'],
]

/**
 * Fixed to the Turkish names, for code that has no language at hand; the list under
 * 'occupationcodes' follows the user's language instead.
 */
export const occupationNames = occupations.map(([_id, name]) => ({ _id, name }))

/**
 * Extra fields for the rows of 'job-contract-scopes', looked up by row id. A row without an entry
 * here simply gets no extra fields, because spreading undefined adds nothing, so a misspelt key
 * goes unnoticed.
 */
const scopes: Record<string, object> = {
  OCCUPATIONALSAFETY: {
    supportedManagingRoles: ['SAFETY_SPECIALIST', 'TECHNICIAN', 'COORDINATOR'],
    relatedConcepts: ['VISIT_SAFETYSPECIALIST', 'TRAINING', 'INCIDENT_INVESTIGATION', 'RISK'],
  },
  OCCUPATIONALHEALTH: {
    supportedManagingRoles: ['DOCTOR'],
    relatedConcepts: ['VISIT_DOCTOR', 'APPOINTMENT', 'EXAMINATION', 'TRAINING'],
  },
  HEALTHSUPPORT: {
    supportedManagingRoles: ['HEALTH_SUPPORT', 'HEALTH_SUPPORT_WITH_EXAM'],
    relatedConcepts: ['VISIT_HEALTH_SUPPORT', 'APPOINTMENT'],
  },
}

/** Contracts under which companies are served, with the scope and workflow of each. */
export const jobContracts = [
  { _id: 'ISG_SP', name: 'İş Güvenliği Hizmeti', scope: 'OCCUPATIONALSAFETY' },
  { _id: 'ISS_ST_1', name: 'İş Sağlığı Hizmeti', scope: 'OCCUPATIONALHEALTH' },
  { _id: 'ISSD_V', name: 'Diğer Sağlık Personeli Hizmeti', scope: 'HEALTHSUPPORT' },
].map(({ scope, ...contract }) => ({
  ...contract,
  contractScopeRef: { _id: scope },
  processDefinitionId: contract._id,
  obsolete: false,
  primary: true,
}))

/**
 * An entry is either a ready array, the same for all users, or a function made by `named`. Extra
 * fields are spread last, so an `_id` or `name` among them would replace the row's own. In
 * 'summary-groups' the extras are generated from the ids: TRAINING gives `category` 'TRAINING'
 * beside its name. An id added to the rows there has to be added to the second array too, or its
 * record lacks `category` and `alertType`.
 */
export const workLists: Record<string, ReferenceList> = {
  'nacecodes-as-list': naceCodes,
  nacecodes: naceTree,
  naics: naicsCodes,
  occupationcodes: named(occupations),
  'job-contracts': jobContracts,
  'job-contract-scopes': named(
    [
      ['OCCUPATIONALSAFETY', 'İş Güvenliği', 'Occupational safety'],
      ['OCCUPATIONALHEALTH', 'İş Sağlığı', 'Occupational health'],
      ['HEALTHSUPPORT', 'Diğer Sağlık Personeli', 'Health support'],
    ],
    scopes,
  ),
  employeeprops: named([
    ['handicapped', 'Engelli', 'Disabled'],
    ['pregnant', 'Gebe', 'Pregnant'],
    ['nursing', 'Emziren', 'Nursing'],
    ['drugAllergy', 'İlaç alerjisi', 'Drug allergy'],
    ['nightShift', 'Gece vardiyasında çalışır', 'Works night shifts'],
    ['exConvict', 'Eski hükümlü', 'Former convict'],
  ]),
  stdgroupspecs: named([
    ['ISV', 'İşveren', 'Employer'],
    ['ISV_VEK', 'İşveren Vekili', "Employer's representative"],
    ['CALTEM', 'Çalışan Temsilcisi', 'Workers’ representative'],
    ['ACIL_SONDURME', 'Söndürme Ekibi', 'Fire-fighting team'],
    ['ACIL_KURTARMA', 'Arama, Kurtarma ve Tahliye Ekibi', 'Search, rescue and evacuation team'],
    ['ACIL_ILKYARDIM', 'İlk Yardım Ekibi', 'First-aid team'],
  ]),
  'summary-groups': named(
    [
      ['EXAMINATION', 'Muayeneler', 'Examinations'],
      ['TRAINING', 'Eğitimler', 'Trainings'],
      ['TRAINING_SPEC', 'Eksik eğitimler', 'Missing trainings'],
      ['STOCK_ITEM', 'Stok', 'Stock'],
    ],
    Object.fromEntries(
      ['EXAMINATION', 'TRAINING', 'TRAINING_SPEC', 'STOCK_ITEM'].map((category) => [
        category,
        { category, alertType: 'WEEKLY_AND_MONTHLY' },
      ]),
    ),
  ),
  'guided-tours/applicable': [{ _id: 'product_short_tour_2' }],
}
