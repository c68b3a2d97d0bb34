/*
 * Provides a small set of medical diagnoses, the groups they belong to and their links to kinds of
 * injury. One table feeds the reference list, the references that other records hold and the map
 * from diagnoses to injuries. Groups are found by comparing a code with the range in each group's
 * id. The last part ties these lists to their keys, where the reference route looks them up.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { injuryTypes } from '../incidents/references.ts'
import { itemsOf, named, rowsOf } from '../../seed/table.ts'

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
 * The names are Turkish whatever language a user has, and so are those that diagnosisRef copies
 * from here.
 */
export const diagnoses = itemsOf(diagnosisRows, 'tr')

export function diagnosisRef(id: string) {
  // The id must be in the table; an unknown one throws, because there is nothing to take the
  // fields from.
  const { _id, name } = diagnoses.find((diagnosis) => diagnosis._id === id)!
  return { type: 'com.halvestor.tulan.model.health.MedicalDiagnosis', _id, name }
}

/**
 * The two skipped columns are the names. The map keeps the order of the table, and the lookup
 * below takes the first match: the injury 032 leads to M54.5, not to S93, which has the same code
 * but stands later. Diagnoses without an injury are kept with undefined and never match.
 */
const injuriesOfDiagnoses = new Map(rowsOf(diagnosisRows).map(([code, , , injury]) => [code, injury]))
/** What a physician would write down for an injury; the first two digits of its code are its kind. */
export const diagnosisOfInjury = (injuryType: string) =>
  diagnosisRef(
    [...injuriesOfDiagnoses].find(([, injury]) => injury?.slice(0, 2) === injuryType.slice(0, 2))?.[0] ??
      'S61',
  )

/**
 * Each of these has a row in the table, which diagnosisRef depends on.
 */
export const chronicDiagnosisIds = ['E11', 'E78', 'I10', 'J45']

/**
 * The ids do more than name the groups: groupOf splits them at the hyphen to get the first and
 * last code. The ranges don't overlap, so the order of the rows has no effect on which group is
 * found.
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
      // Codes compare as text, so T15 lies within S00-T98. The upper bound looks at three
      // characters only: H83.3 belongs to H80-H83, but as a whole it would sort after H83 and be
      // missed. An empty code sorts before every range and finds no group.
      return first <= code && code.slice(0, 3) <= last
    })

/**
 * Looking up the injury of a diagnosis that has none gives null on purpose, since the reference
 * route would turn undefined into not found. The group lists do return undefined for a code
 * outside their ranges and so lead to that answer.
 */
const references: Record<string, ReferenceList> = {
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
}

export default defineArea({ references })
