/*
 * Holds the reference lists for occupational health as small text tables and turns them into
 * items. A row has a code, the Turkish name, the English name and, in some tables, further columns
 * that link it to another table or add a property. `healthLists` maps the name of each list to a
 * fixed value or to a function that builds the answer in the language of the request. The exported
 * constants are built once, in Turkish, while the module loads, so a table must stand above the
 * constants that read it.
 */
import type { ReferenceList } from '../areas.ts'
import { injuryTypes } from './incidents.ts'
import { itemsOf, named, rowsOf } from './table.ts'

/** Diagnoses that a workplace physician meets often, by their ICD-10 codes; injuries with their kind. */
const diagnosisRows = `
  E11 | Tip 2 diyabetes mellitus | Type 2 diabetes mellitus
  E78 | Lipoprotein metabolizma bozuklukları | Disorders of lipoprotein metabolism
  H10 | Konjonktivit | Conjunctivitis
  H52 | Kırma kusurları | Disorders of refraction
  H83.3 | İç kulağın gürültüye bağlı etkilenmesi | Noise effects on inner ear | 091
  I10 | Esansiyel (primer) hipertansiyon | Essential (primary) hypertension
  J06 | Akut üst solunum yolu enfeksiyonu | Acute upper respiratory infection
  J45 | Astım | Asthma
  J62 | Silika içeren toza bağlı pnömokonyoz | Pneumoconiosis due to dust containing silica
  K29 | Gastrit | Gastritis
  L23 | Alerjik kontakt dermatit | Allergic contact dermatitis
  M54.5 | Bel ağrısı | Low back pain | 032
  R51 | Baş ağrısı | Headache
  S61 | El bileği ve elin açık yarası | Open wound of wrist and hand | 012
  S62 | El bileği ve el kırığı | Fracture at wrist and hand level | 021
  S93 | Ayak bileği burkulması | Sprain of ankle | 032
  T15 | Gözün dış kısmında yabancı cisim | Foreign body on external eye | 011
  T23 | El bileği ve elin yanığı | Burn of wrist and hand | 061`

/**
 * Read in Turkish once, so whatever takes a name from here gets the Turkish one, while the served
 * list `medicaldiagnoses` follows the language of the request.
 */
export const diagnoses = itemsOf(diagnosisRows, 'tr')

/**
 * Makes a reference that carries the Turkish name along: J06 gives "Akut üst solunum yolu
 * enfeksiyonu". The code must be in `diagnosisRows`, spelled in full as in M54.5, because
 * destructuring a diagnosis that isn't found throws.
 */
export function diagnosisRef(id: string) {
  const { _id, name } = diagnoses.find((diagnosis) => diagnosis._id === id)!
  return { type: 'com.halvestor.tulan.model.health.MedicalDiagnosis', _id, name }
}

/**
 * Takes the fourth column, the kind of injury, which only some rows fill: S62 leads to 021, while
 * E11 has none. The list `icd-10-injurytype` looks these up among `injuryTypes`, so a kind entered
 * here needs an item there to be found.
 */
const injuriesOfDiagnoses = new Map(rowsOf(diagnosisRows).map(([code, , , injury]) => [code, injury]))
/**
 * Each of these codes has a row in `diagnosisRows`, which `diagnosisRef` needs if it is called
 * with them.
 */
export const chronicDiagnosisIds = ['E11', 'E78', 'I10', 'J45']

/**
 * The code of a group is its range, and `groupOf` splits it at the hyphen, so both ends must be
 * written out. The ranges don't overlap, which is why taking the first match is enough. S00-T98
 * spans two letters, so S93 and T15 both fall into it.
 */
const mainGroups = `
  E00-E90 | Endokrin, beslenme ve metabolizma hastalıkları | Endocrine, nutritional and metabolic diseases
  H00-H59 | Göz hastalıkları | Diseases of the eye
  H60-H95 | Kulak hastalıkları | Diseases of the ear
  I00-I99 | Dolaşım sistemi hastalıkları | Diseases of the circulatory system
  J00-J99 | Solunum sistemi hastalıkları | Diseases of the respiratory system
  K00-K93 | Sindirim sistemi hastalıkları | Diseases of the digestive system
  L00-L99 | Deri hastalıkları | Diseases of the skin
  M00-M99 | Kas-iskelet sistemi hastalıkları | Diseases of the musculoskeletal system
  R00-R99 | Belirti ve bulgular | Symptoms and signs
  S00-T98 | Yaralanma ve zehirlenmeler | Injury and poisoning`

/**
 * Finer ranges, read in the same way as the main groups. They leave gaps: M54.5 falls into
 * M50-M54, but a code such as M40 has a main group and no subgroup. Every diagnosis in
 * `diagnosisRows` is covered, so a new one may need a new range here.
 */
const subGroups = `
  E10-E14 | Diyabetes mellitus | Diabetes mellitus
  E70-E90 | Metabolik bozukluklar | Metabolic disorders
  H10-H13 | Konjonktiva bozuklukları | Disorders of conjunctiva
  H49-H52 | Göz kasları ve kırma bozuklukları | Disorders of ocular muscles and refraction
  H80-H83 | İç kulak hastalıkları | Diseases of inner ear
  I10-I15 | Hipertansif hastalıklar | Hypertensive diseases
  J00-J06 | Akut üst solunum yolu enfeksiyonları | Acute upper respiratory infections
  J40-J47 | Kronik alt solunum yolu hastalıkları | Chronic lower respiratory diseases
  J60-J70 | Dış etkenlere bağlı akciğer hastalıkları | Lung diseases due to external agents
  K20-K31 | Yemek borusu, mide ve onikiparmak bağırsağı | Oesophagus, stomach and duodenum
  L20-L30 | Dermatit ve egzama | Dermatitis and eczema
  M50-M54 | Diğer sırt hastalıkları | Other dorsopathies
  R50-R69 | Genel belirtiler | General symptoms
  S60-S69 | El bileği ve el yaralanmaları | Injuries to the wrist and hand
  S90-S99 | Ayak bileği ve ayak yaralanmaları | Injuries to the ankle and foot
  T15-T19 | Yabancı cisim | Foreign body
  T20-T32 | Yanıklar | Burns`

/** The group whose range of codes holds a diagnosis. */
const groupOf =
  (groups: string): ReferenceList =>
  ({ language, rest: [code = ''] }) =>
    itemsOf(groups, language).find(({ _id }) => {
      const [first = '', last = ''] = _id.split('-')
      // Codes compare as text, which works because a letter and two digits always have the same
      // length. The upper end is compared with three characters only: H83.3 is cut to H83 and
      // still falls into H80-H83, whereas the full text would sort after H83 and miss its group.
      return first <= code && code.slice(0, 3) <= last
    })

/**
 * The codes are what the last column of `activities` refers to. Renaming one here without changing
 * it there would leave those activities without a group name.
 */
const activityGroups = `
  HEIGHT | Yüksekte ve kapalı alanda çalışma | Work at height and in confined spaces
  VEHICLE | Araç ve kaldırma ekipmanı kullanımı | Vehicles and lifting equipment
  EXPOSURE | Sağlığa zararlı etkenlerle çalışma | Work with harmful agents
  TIME | Çalışma düzeni | Working hours`

/** Work that needs a permit of the physician. */
const activities = `
  HIGH_WORK | Yüksekte çalışma | Work at height | HEIGHT
  CONFINED_SPACE | Kapalı alanda çalışma | Work in confined spaces | HEIGHT
  FORKLIFT | Forklift kullanma | Driving a fork-lift truck | VEHICLE
  CRANE | Vinç kullanma | Operating a crane | VEHICLE
  COMPANY_CAR | Şirket aracı kullanma | Driving a company car | VEHICLE
  HEAVY_VEHICLE | Ağır vasıta kullanma | Driving a heavy vehicle | VEHICLE
  NOISE | Gürültülü ortamda çalışma | Work in noise | EXPOSURE
  SOLVENTS | Solvent ve boya ile çalışma | Work with solvents and paints | EXPOSURE
  WELDING_FUME | Kaynak dumanında çalışma | Work in welding fumes | EXPOSURE
  HEAVY_LOADS | Elle ağır yük taşıma | Handling heavy loads | EXPOSURE
  NIGHT_SHIFT | Gece vardiyasında çalışma | Night shifts | TIME
  OVERTIME | Fazla mesai | Overtime | TIME`

/**
 * After the names come the ATC code and the type of vaccine in Turkish and in English. The order
 * of rows matters, because `vaccineNames` pairs them with `immunizations` by position: TD is third
 * and gets TETANUS. A row added or moved here needs the same change there, or the vaccines after
 * it name the wrong disease.
 */
const vaccineRows = `
  HBV | Hepatit B aşısı (rekombinant) | Hepatitis B vaccine (recombinant) | J07BC01 | İnaktif | Inactivated
  HAV | Hepatit A aşısı | Hepatitis A vaccine | J07BC02 | İnaktif | Inactivated
  TD | Erişkin tetanos-difteri aşısı | Tetanus and diphtheria vaccine for adults | J07AM51 | Toksoid | Toxoid
  FLU | Mevsimsel grip aşısı | Seasonal influenza vaccine | J07BB02 | İnaktif | Inactivated
  PNEUMO | Pnömokok aşısı | Pneumococcal vaccine | J07AL02 | Konjuge | Conjugate
  MMR | Kızamık-kızamıkçık-kabakulak aşısı | Measles, mumps and rubella vaccine | J07BD52 | Canlı | Live`

/**
 * `named` hands the further columns and the language to this function, which picks one of the two
 * type columns: HBV is "İnaktif" in Turkish and "Inactivated" otherwise. The same list is served
 * under both `vaccines` and `vaccine`.
 */
const vaccines = named(vaccineRows, (_id, [atcCode, turkishType = '', englishType = ''], language) => ({
  _class: 'com.halvestor.tulan.model.health.vaccination.Vaccine',
  atcCodeRef: { _id: atcCode, name: atcCode, type: 'com.halvestor.tulan.model.health.AtcCode' },
  vaccineType: language === 'tr' ? turkishType : englishType,
  vaccineKind: _id,
  infoLink: `https://vaccines.example/${_id.toLowerCase()}`,
}))

/** In the order of their vaccines. */
const immunizations = `
  HEPATITIS_B | Hepatit B | Hepatitis B
  HEPATITIS_A | Hepatit A | Hepatitis A
  TETANUS | Tetanos | Tetanus
  INFLUENZA | Grip | Influenza
  PNEUMOCOCCUS | Pnömokok | Pneumococcal disease
  MEASLES | Kızamık | Measles`

/** Vaccines with the disease that they protect against. */
export const vaccineNames = itemsOf(vaccineRows, 'tr').map((vaccine, index) => ({
  ...vaccine,
  immunizationRef: itemsOf(immunizations, 'tr')[index]!,
}))

/** Laboratory tests and measurements by their LOINC codes; those marked are asked for often. */
const tests = `
  58410-2 | Tam kan sayımı | Complete blood count | often
  24356-8 | Tam idrar tetkiki | Urinalysis | often
  89015-2 | Odyometri | Audiometry | often
  81458-2 | Solunum fonksiyon testi | Spirometry | often
  24648-8 | Akciğer grafisi | Chest X-ray | often
  34534-8 | Elektrokardiyografi (EKG) | Electrocardiogram (ECG) | often
  130223 | Antijen testi | Antigen test | often
  718-7 | Hemoglobin | Haemoglobin
  2345-7 | Glukoz | Glucose
  4548-4 | HbA1c | HbA1c
  2160-0 | Kreatinin | Creatinine
  1742-6 | Alanin aminotransferaz (ALT) | Alanine aminotransferase (ALT)
  1920-8 | Aspartat aminotransferaz (AST) | Aspartate aminotransferase (AST)
  2093-3 | Kolesterol | Cholesterol
  5671-3 | Kanda kurşun | Lead in blood
  5196-1 | Hepatit B yüzey antijeni | Hepatitis B surface antigen`

/**
 * Has every test, whether or not it is marked as asked for often; only the served `loinclist` can
 * narrow them down to the marked ones.
 */
export const testCodes = itemsOf(tests, 'tr')

/**
 * Codes are unique within their own table only. EYE is a red eye here, something in the eye among
 * the complaints and ophthalmology among the clinics, so a code means little without the name of
 * its list.
 */
const findings = `
  NORMAL | Fizik muayene olağan | Normal physical examination
  PHARYNX | Boğazda kızarıklık | Red throat
  LUNG | Akciğerde ronküs | Rhonchi in the lungs
  BACK | Belde hareket kısıtlılığı | Limited movement of the lower back
  SKIN | Ciltte döküntü | Skin rash
  EYE | Gözde kızarıklık | Red eye`

const complaints = `
  HEADACHE | Baş ağrısı | Headache
  BACK_PAIN | Bel ağrısı | Back pain
  COUGH | Öksürük | Cough
  FEVER | Ateş | Fever
  CUT | Kesik | Cut
  BURN | Yanık | Burn
  EYE | Göze yabancı cisim kaçması | Something in the eye
  STOMACH | Mide ağrısı | Stomach ache
  DIZZINESS | Baş dönmesi | Dizziness`

/**
 * These codes are independent of the laboratory tests: an antigen test is ANTIGEN here and 130223
 * there, and nothing in this code links the two.
 */
const procedures = `
  DRESSING | Pansuman | Dressing
  SUTURE | Dikiş | Suture
  INJECTION | Enjeksiyon | Injection
  BLOOD_PRESSURE | Tansiyon ölçümü | Blood pressure
  ECG | EKG çekimi | Electrocardiogram
  ANTIGEN | Antijen testi | Antigen test
  OBSERVATION | Gözlem | Observation`

/**
 * The last column is the ATC code of the active substance. Each one used here also has a row in
 * `atcCodes`, which a new drug would need as well for its substance to have a name.
 */
const drugRows = `
  8699500010017 | Parasetamol 500 mg tablet | Paracetamol 500 mg tablets | N02BE01
  8699500010024 | İbuprofen 400 mg tablet | Ibuprofen 400 mg tablets | M01AE01
  8699500010031 | Amoksisilin 1000 mg tablet | Amoxicillin 1000 mg tablets | J01CA04
  8699500010048 | Setirizin 10 mg tablet | Cetirizine 10 mg tablets | R06AE07
  8699500010055 | Pantoprazol 40 mg tablet | Pantoprazole 40 mg tablets | A02BC02
  8699500010062 | Gümüş sülfadiazin krem | Silver sulfadiazine cream | D06BA01
  8699500010079 | Diklofenak jel | Diclofenac gel | M02AA15
  8699500010086 | Suni gözyaşı damlası | Artificial tears | S01XA20`

/**
 * Has to be ready before `prescriptionTemplates` is built, because `line` looks up the names of
 * the drugs here while the module loads.
 */
export const drugs = itemsOf(drugRows, 'tr')

/**
 * Gives the substances their readable names. The `atcCodeRef` of a drug or vaccine repeats the
 * bare code as its name, so this list is where N02BE01 becomes paracetamol.
 */
const atcCodes = `
  A02BC02 | Pantoprazol | Pantoprazole
  D06BA01 | Gümüş sülfadiazin | Silver sulfadiazine
  J01CA04 | Amoksisilin | Amoxicillin
  J07BC01 | Hepatit B, saflaştırılmış antijen | Hepatitis B, purified antigen
  M01AE01 | İbuprofen | Ibuprofen
  M02AA15 | Diklofenak (topikal) | Diclofenac (topical)
  N02BE01 | Parasetamol | Paracetamol
  R06AE07 | Setirizin | Cetirizine
  S01XA20 | Suni gözyaşı | Artificial tears`

/**
 * Serves two lists: the routes of administration by themselves and the entry 9.f of
 * `insuranceLists`. A change here shows in both, and the table must stay above `insuranceLists`,
 * which reads it while loading.
 */
const administrationRoutes = `
  1 | Ağızdan (oral) | By mouth
  2 | Cilt üzerine | On the skin
  3 | Göze | Into the eye
  4 | Kas içine | Into a muscle
  5 | Damar içine | Into a vein
  99 | Belirtilmemiş | Not stated`

const branches = `
  1000 | İç hastalıkları | Internal medicine
  1700 | İş ve meslek hastalıkları | Occupational medicine
  2900 | Göz hastalıkları | Ophthalmology
  4400 | Aile hekimliği | Family medicine
  9999 | Pratisyen hekim | General practitioner`

/** What a prescription says to the national insurance, by the name of the list. */
const insuranceLists: Record<string, string> = {
  '9.a': `
    1 | Normal | Normal
    2 | Kırmızı | Red
    4 | Yeşil | Green`,
  '9.b': `
    1 | Ayaktan Reçetesi | Outpatient
    2 | Yatan Hasta Reçetesi | Inpatient`,
  '9.c': `
    1 | Adet | Piece
    2 | Mililitre | Millilitre
    3 | Damla | Drop`,
  '9.e': `
    1 | Normal | Normal
    2 | İş Kazası | Accident at work
    5 | Meslek Hastalığı | Occupational disease`,
  '9.f': administrationRoutes,
}

const hospitals = `
  GEBZE | Gebze Fatih Devlet Hastanesi | Gebze State Hospital
  KOCAELI | Kocaeli Şehir Hastanesi | Kocaeli City Hospital
  TUZLA | Tuzla Devlet Hastanesi | Tuzla State Hospital
  IZMIR | İzmir Meslek Hastalıkları Hastanesi | İzmir Occupational Diseases Hospital
  BURSA | Bursa Şehir Hastanesi | Bursa City Hospital
  KONYA | Konya Şehir Hastanesi | Konya City Hospital`

/**
 * Served under the name `policlinics`.
 */
const clinics = `
  EMERGENCY | Acil servis | Emergency department
  ENT | Kulak burun boğaz | Ear, nose and throat
  EYE | Göz hastalıkları | Ophthalmology
  CHEST | Göğüs hastalıkları | Chest diseases
  ORTHOPAEDICS | Ortopedi ve travmatoloji | Orthopaedics
  DERMATOLOGY | Deri hastalıkları | Dermatology
  OCCUPATIONAL | İş ve meslek hastalıkları | Occupational medicine`

const referralVehicles = `
  AMBULANCE | Ambulans | Ambulance
  COMPANY | Şirket aracı | Company car
  OWN | Kendi imkânıyla | By own means`

const referralReasons = `
  ACCIDENT | İş kazası | Accident at work
  DISEASE | Meslek hastalığı şüphesi | Suspected occupational disease
  EXAMINATION | İleri tetkik | Further examination
  EMERGENCY | Acil durum | Emergency`

/**
 * Builds a key for the client to translate, not a text to show: COUGH becomes
 * `EXAMINATION.OBSERVATION.COUGH`.
 */
const text = (name: string) => `EXAMINATION.OBSERVATION.${name}`
/**
 * Makes one question for each word, all with the same first answer. The value also sets the kind
 * of answer: the symptoms start with false and are yes or no, the body systems start with an empty
 * text to be described. Names are split at single spaces, so a double space would add a question
 * without a name.
 */
const asked = (names: string, value: unknown) => names.split(' ').map((name) => ({ key: text(name), value }))
/**
 * A yes-or-no question that starts with no and is marked to take a description once the answer is
 * yes. Unlike the questions made by `asked`, it carries its key in `name` and has a class of its
 * own.
 */
const askedForMore = (name: string) => ({
  _class: '.BooleanWithDescriptionQuestionnaireItem',
  name: text(name),
  value: false,
  descriptionOnYes: true,
})

/** Questions of the periodic and the admittance examination, with what was measured; their texts are the client's. */
export const observations = (measured: Record<string, string> = {}) => [
  {
    _id: 'ANAMNESIS',
    name: text('ANAMNESIS'),
    items: [
      {
        _class: '.BooleanQuestionnaireGroup',
        name: text('SYMPTOMS'),
        items: asked('COUGH DYSPNEA BACK_PAIN HEARING_LOSS', false),
      },
      askedForMore('HOSPITALIZATION'),
      askedForMore('OPERATION'),
      askedForMore('WORK_ACCIDENT'),
      { _class: '.CigaretteDependencyQuestionnaireItem', name: text('CIGARETTE') },
      { _class: '.AlcoholDependencyQuestionnareItem', name: text('ALCOHOL') },
    ],
  },
  {
    _id: 'PHYSOBS',
    name: text('PHYSOBS'),
    items: [
      {
        _class: '.DescriptionQuestionnaireGroup',
        name: text('SYSTEMS'),
        items: asked('EYE EAR SKIN RESPIRATORY MUSCULOSKELETAL', ''),
      },
      {
        _class: '.ObservationQuestionnaireGroup',
        name: text('MEASUREMENTS'),
        items: [
          { name: 'TA', value: measured.TA ?? '', unit: 'mmHg' },
          { name: 'Nabız', value: measured.Nabız ?? '', unit: '/dk' },
          { name: 'Boy', value: measured.Boy ?? '', unit: 'cm' },
          { name: 'Kilo', value: measured.Kilo ?? '', unit: 'kg' },
        ],
      },
    ],
  },
  {
    _id: 'LABOBS',
    name: text('LABOBS'),
    items: [{ _class: '.DescriptionQuestionnaireItem', name: text('LABORATORY'), description: '' }],
  },
  { _id: 'DUTIES', name: text('DUTIES'), items: [] },
]

/**
 * The last column is served as `mainScope` and sorts the groups into two kinds, surroundings and
 * conditions of work. The codes in the first column are what `jobRisks` refers to.
 */
const jobRiskGroups = `
  PHYSICAL_ENVIRONMENT | Fiziksel ortam | Physical environment | ENVIRONMENT
  AIR_QUALITY | Termal konfor ve hava | Air and temperature | ENVIRONMENT
  DUST_ENVIRONMENT | Toz | Dust | ENVIRONMENT
  CHEMICAL_ENVIRONMENT | Kimyasal etkenler | Chemical agents | ENVIRONMENT
  BIOLOGICAL_AGENTS | Biyolojik etkenler | Biological agents | ENVIRONMENT
  ELECTRICAL_ENVIRONMENT | Elektrik | Electricity | ENVIRONMENT
  OTHER_ENVIRONMENT | Diğer ortam etkenleri | Other surroundings | ENVIRONMENT
  WORKING_POSITION | Çalışma duruşu | Working position | CONDITION
  CONTRACT | Çalışma düzeni | Working hours | CONDITION
  VEHICLE | Araç kullanımı | Vehicles | CONDITION`

/**
 * The last column is served as `groupId` and has to be a code from `jobRiskGroups`: SILICA belongs
 * to DUST_ENVIRONMENT. Some codes, such as NOISE and FORKLIFT, also occur in `activities`, but the
 * two tables are separate and a change in one doesn't reach the other.
 */
const jobRisks = `
  NOISE | Gürültü | Noise | PHYSICAL_ENVIRONMENT
  VIBRATION | Titreşim | Vibration | PHYSICAL_ENVIRONMENT
  HEAT | Sıcak ortam | Heat | AIR_QUALITY
  COLD | Soğuk ortam | Cold | AIR_QUALITY
  METAL_DUST | Metal tozu | Metal dust | DUST_ENVIRONMENT
  SILICA | Silika tozu | Silica dust | DUST_ENVIRONMENT
  FLOUR | Un ve tahıl tozu | Flour and grain dust | DUST_ENVIRONMENT
  SOLVENT | Solvent | Solvents | CHEMICAL_ENVIRONMENT
  ACID | Asit ve baz | Acids and alkalis | CHEMICAL_ENVIRONMENT
  BLOOD | Kan ve vücut sıvıları | Blood and body fluids | BIOLOGICAL_AGENTS
  HIGH_VOLTAGE | Yüksek gerilim | High voltage | ELECTRICAL_ENVIRONMENT
  HEIGHT | Yüksekte çalışma | Work at height | OTHER_ENVIRONMENT
  CONFINED | Kapalı alan | Confined space | OTHER_ENVIRONMENT
  STANDING | Ayakta çalışma | Standing | WORKING_POSITION
  SITTING | Oturarak çalışma | Sitting | WORKING_POSITION
  LIFTING | Ağır yük kaldırma | Heavy lifting | WORKING_POSITION
  NIGHT | Gece çalışması | Night work | CONTRACT
  SHIFT | Vardiyalı çalışma | Shift work | CONTRACT
  FORKLIFT | Forklift | Fork-lift truck | VEHICLE
  LORRY | Kamyon ve tır | Lorry | VEHICLE`

/**
 * Makes one drug of a prescription template. With 3 as the second argument, the dose of 1 is taken
 * three times in every single day. The drug must be in `drugs`: the lookup expects to find it, and
 * an unknown id would throw while the module loads, not when a template is used.
 */
const line = (drugId: string, timesPerDosageTimeUnit: number) => ({
  _class: '.PrescriptionItem',
  drugId,
  name: drugs.find(({ _id }) => _id === drugId)!.name,
  amount: 1,
  dosageTimeUnit: 'DAILY',
  inEveryTimeUnitOfTimeUnit: 1,
  timesPerDosageTimeUnit,
  dosage: 1,
  medulaDosageUnit: { _class: '.MedulaDosageUnit', _id: '1', name: 'Adet' },
  administrationRoute: { _class: '.MedulaDrugAdministrationRoute', _id: '1', name: 'Ağızdan (oral)' },
})

/** What is usually prescribed for a diagnosis. */
export const prescriptionTemplates = [
  { name: 'Üst solunum yolu enfeksiyonu', diagnosis: 'J06', items: [line('8699500010017', 3)] },
  { name: 'Bel ağrısı', diagnosis: 'M54.5', items: [line('8699500010024', 2), line('8699500010079', 2)] },
  { name: 'Alerjik dermatit', diagnosis: 'L23', items: [line('8699500010048', 1)] },
  { name: 'Gastrit', diagnosis: 'K29', items: [line('8699500010055', 1)] },
].map(({ diagnosis, ...template }) => ({
  _id: `TEMPLATE-${diagnosis}`,
  _class: 'com.halvestor.tulan.model.template.prescription.CustomPrescriptionTemplate',
  ...template,
  diagnosis: [{ diagnosisRef: diagnosisRef(diagnosis), diagnosisSource: 'ICD10' }],
}))

/**
 * Most entries are functions that read their table anew with the language they are given, so one
 * table serves both languages. Plain values, such as `examination-observation-template`, are made
 * once and are the same for every request; that template holds no measured values, since
 * `observations` is called without any. A diagnosis without a kind of injury is answered with
 * null.
 */
export const healthLists: Record<string, ReferenceList> = {
  medicaldiagnoses: named(diagnosisRows),
  'icd-10-maingroups': ({ language }) => ({
    _id: 'ICD10_Main_Classification',
    codeItemsMap: Object.fromEntries(itemsOf(mainGroups, language).map((group) => [group._id, group])),
  }),
  'icd-10-maingroup': groupOf(mainGroups),
  'icd-10-subgroup': groupOf(subGroups),
  'icd-10-occupational': ({ language }) => ({
    _id: 'OCCUPATIONAL',
    name: language === 'tr' ? 'Meslek hastalıkları' : 'Occupational diseases',
  }),
  'icd-10-injurytype': ({ language, rest: [code] }) =>
    itemsOf(injuryTypes, language).find(({ _id }) => _id === injuriesOfDiagnoses.get(code)) ?? null,
  vaccines,
  vaccine: vaccines,
  immunizations: named(immunizations),
  // Answers with all 16 tests, or with the 7 marked ones if `frequent` is set in the query.
  loinclist: ({ language, query }) => {
    // The mark is put on each item just for the filter below.
    const all = itemsOf(tests, language, (_id, [often]) => ({ _class: '.ExaminationTestCode', often }))
    // Takes the mark off again, so both forms of the answer have items of the same shape.
    return (query.frequent ? all.filter(({ often }) => often) : all).map(({ often: _often, ...test }) => test)
  },
  'clinical-findings': named(findings),
  'medical-complaints': named(complaints),
  'intervention-procedures': named(procedures),
  drugs: named(drugRows, (_id, [atcCode]) => ({ atcCodeRef: { _id: atcCode, name: atcCode } })),
  'drug-usage-procedure': ({ rest: [_id = ''] }) =>
    _id && { _id, usageProcedureLink: `https://leaflets.example/${encodeURIComponent(_id)}` },
  atcCodes: named(atcCodes),
  'drug-administration-routes': named(administrationRoutes, () => ({
    _class: '.MedulaDrugAdministrationRoute',
  })),
  'medula-branch-codes': named(branches),
  'medula-lists': ({ language }) =>
    Object.entries(insuranceLists).map(([_id, rows]) => ({ _id, items: itemsOf(rows, language) })),
  hospitals: named(hospitals),
  policlinics: named(clinics),
  examinationReferralVehicles: named(referralVehicles),
  examinationReferralReasons: named(referralReasons),
  'appointment-types': { AdmittanceExam: 15, PeriodicExam: 15, AdHocExam: 10, Vaccination: 5 },
  'examination-observation-template': observations(),
  'employee-job-risk-definition-groups': named(jobRiskGroups, (_id, [mainScope]) => ({ mainScope })),
  'employee-job-risk-definitions': named(jobRisks, (_id, [groupId]) => ({ groupId })),
  'activity-permission-codes': ({ language }) => {
    // Read in the same language as the activities, so that the name of the group and the name of
    // the activity match.
    const groups = new Map(itemsOf(activityGroups, language).map(({ _id, name }) => [_id, name]))
    // Adds the group to each activity, by code and by name, so the client needs no second list: in
    // English, HIGH_WORK gets HEIGHT and "Work at height and in confined spaces". The name would
    // be undefined for a code that `activityGroups` lacks, though every code in use has its row.
    return itemsOf(activities, language, (_id, [groupId = '']) => ({
      groupId,
      groupName: groups.get(groupId),
    }))
  },
}
