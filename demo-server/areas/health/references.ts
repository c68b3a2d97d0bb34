/*
 * Serves the reference lists of the health area, from laboratory tests to job risks. The lists are
 * kept as text tables with a row per line and columns divided by bars: an id, a Turkish name, an
 * English name and, in some tables, one more column. The helpers itemsOf and named turn a table
 * into entries, and a callback gives meaning to the extra column. Two lists are functions of the
 * request, since they filter or join; the others are made once when the module loads. Some tables
 * are exported for use elsewhere.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { itemsOf, named } from '../../seed/table.ts'
import { observations } from './questionnaire.ts'

/**
 * The ids are what the last column of activities refers to; an activity with an id that is not
 * here would get no group name.
 */
const activityGroups = `
  HEIGHT | Yüksekte ve kapalı alanda çalışma | Work at height and in confined spaces
  VEHICLE | Araç ve kaldırma ekipmanı kullanımı | Vehicles and lifting equipment
  EXPOSURE | Sağlığa zararlı etkenlerle çalışma | Work with harmful agents
  TIME | Çalışma düzeni | Working hours`

/** Work that needs a permit of the physician. */
export const activities = `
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
 * Made in Turkish because samples.ts adds health records for sites of that language alone. It
 * draws from the first five entries, so the order of the rows in the table matters: moving a rare
 * test to the top would make it a common sample.
 */
export const testCodes = itemsOf(tests, 'tr')

/**
 * Two columns of names and nothing more, so named needs no callback for this table.
 */
const findings = `
  NORMAL | Fizik muayene olağan | Normal physical examination
  PHARYNX | Boğazda kızarıklık | Red throat
  LUNG | Akciğerde ronküs | Rhonchi in the lungs
  BACK | Belde hareket kısıtlılığı | Limited movement of the lower back
  SKIN | Ciltte döküntü | Skin rash
  EYE | Gözde kızarıklık | Red eye`

/**
 * COUGH, BACK_PAIN, HEADACHE, STOMACH, BURN and CUT are written out again in samples.ts. Renaming
 * one here would leave the sample records with a code that this list does not have.
 */
export const complaints = `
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
 * DRESSING is repeated with its Turkish name in the sample interventions.
 */
export const procedures = `
  DRESSING | Pansuman | Dressing
  SUTURE | Dikiş | Suture
  INJECTION | Enjeksiyon | Injection
  BLOOD_PRESSURE | Tansiyon ölçümü | Blood pressure
  ECG | EKG çekimi | Electrocardiogram
  ANTIGEN | Antijen testi | Antigen test
  OBSERVATION | Gözlem | Observation`

/**
 * The sample referrals copy the id and the Turkish name of KOCAELI, so a change to that row
 * belongs in samples.ts as well.
 */
const hospitals = `
  GEBZE | Gebze Fatih Devlet Hastanesi | Gebze State Hospital
  KOCAELI | Kocaeli Şehir Hastanesi | Kocaeli City Hospital
  TUZLA | Tuzla Devlet Hastanesi | Tuzla State Hospital
  IZMIR | İzmir Meslek Hastalıkları Hastanesi | İzmir Occupational Diseases Hospital
  BURSA | Bursa Şehir Hastanesi | Bursa City Hospital
  KONYA | Konya Şehir Hastanesi | Konya City Hospital`

/**
 * ORTHOPAEDICS is copied in the same way, as the clinic of the sample referrals.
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
 * The last column is the main scope, ENVIRONMENT or CONDITION, which is sent along as mainScope.
 * The risks below name these ids as their group.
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
 * The last column must be an id of jobRiskGroups, and nothing here checks that. NOISE, for
 * example, belongs to PHYSICAL_ENVIRONMENT and through it to the scope ENVIRONMENT.
 */
export const jobRisks = `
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
 * The keys are the names of the lists, and their mixed spelling is part of them. A value may be a
 * function of the request, the result of named or plain data. The observation template is built
 * once without measurements, so its four values are empty strings.
 */
const references: Record<string, ReferenceList> = {
  // Gives all tests, or just the marked ones when query.frequent has a truthy value.
  loinclist: ({ language, query }) => {
    // Rows without a fourth column leave often undefined, which the filter below treats as not
    // frequent. Hemoglobin is such a row, while Audiometry is marked.
    const all = itemsOf(tests, language, (_id, [often]) => ({ _class: '.ExaminationTestCode', often }))
    // The mark is needed for the filter alone, so it is taken off each test before the list goes
    // out.
    return (query.frequent ? all.filter(({ often }) => often) : all).map(({ often: _often, ...test }) => test)
  },
  'clinical-findings': named(findings),
  'medical-complaints': named(complaints),
  'intervention-procedures': named(procedures),
  hospitals: named(hospitals),
  policlinics: named(clinics),
  examinationReferralVehicles: named(referralVehicles),
  examinationReferralReasons: named(referralReasons),
  'appointment-types': { AdmittanceExam: 15, PeriodicExam: 15, AdHocExam: 10, Vaccination: 5 },
  'examination-observation-template': observations(),
  'employee-job-risk-definition-groups': named(jobRiskGroups, (_id, [mainScope]) => ({ mainScope })),
  'employee-job-risk-definitions': named(jobRisks, (_id, [groupId]) => ({ groupId })),
  'activity-permission-codes': ({ language }) => {
    // Group names are looked up in the language of the request, so they have to be read again per
    // call and cannot be kept in one shared map.
    const groups = new Map(itemsOf(activityGroups, language).map(({ _id, name }) => [_id, name]))
    // Joins each activity to its group. HIGH_WORK has HEIGHT in its last column, so it gets that
    // groupId and the name of the HEIGHT group. A row without the column would get an empty
    // groupId and an undefined groupName.
    return itemsOf(activities, language, (_id, [groupId = '']) => ({
      groupId,
      groupName: groups.get(groupId),
    }))
  },
}

export default defineArea({ references })
