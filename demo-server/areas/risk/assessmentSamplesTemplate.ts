/*
 * Builds the predefined risk assessment template, and the field lists offered beside it, in
 * Turkish for 'tr' and in English for any other language. Field codes are looked up in one table
 * and turned into input elements. Those are gathered into rows, the rows into numbered headings,
 * and the headings into sectors of the template. Nothing is cached: each call builds new objects,
 * so a caller may change what it gets.
 */
import { foodSections, type HazardLine, metalSections } from './assessmentSamplesHazards.ts'

export interface Element {
  _class?: string
  code?: string
  name?: string
  children?: Element[]
  value?: unknown
  [field: string]: unknown
}

/**
 * The optional fourth entry is spread over the finished element last, so it can add properties
 * such as `required` and would also win over the standard ones.
 */
type Field = [valueType: string, english: string, turkish: string, more?: object]

const several = { multipleValues: true }

const scoreFields: Record<string, Field> = {
  probability: ['FLOAT', 'Likelihood', 'Olasılık'],
  frequency: ['FLOAT', 'Frequency', 'Frekans'],
  severity: ['FLOAT', 'Severity', 'Şiddet'],
  riskScore: ['FLOAT', 'Risk score', 'Risk puanı'],
  past_incidents_score: ['INTEGER', 'Past incidents', 'Geçmiş olaylar'],
  technical_precautions_score: ['INTEGER', 'Technical controls', 'Teknik önlemler'],
  training_score: ['INTEGER', 'Training', 'Eğitim'],
  ppe_score: ['INTEGER', 'Protective equipment', 'Kişisel koruyucu donanım'],
  legislation_conformity_score: ['INTEGER', 'Legal compliance', 'Mevzuata uygunluk'],
  effect_score: ['INTEGER', 'Extent', 'Etki alanı'],
  probabilityLetter: ['TEXT', 'Likelihood class', 'Olasılık sınıfı'],
}

/**
 * The ending is a convention other code relies on: isOwnToForm recognises results by it, and the
 * standard print columns ask for riskScoreOnActionTaken.
 */
const afterAction = (code: string) => `${code}OnActionTaken`

/**
 * Every score gets a twin for the time after the action, so probability also yields
 * probabilityOnActionTaken. The twin copies only type and names; extras in a fourth entry of a
 * score would not carry over. The order of the keys is the order in which allFields lists them.
 */
const fields: Record<string, Field> = {
  dangers: ['TEXT', 'Hazard', 'Tehlike', { required: true }],
  risks: ['TEXT', 'Risk', 'Risk'],
  currentSituation: ['TEXT', 'Current situation', 'Mevcut durum'],
  precautions: ['TEXT', 'Measures', 'Önlemler'],
  affecteds: ['TEXT', 'People affected', 'Etkilenenler', several],
  photo: ['IMAGE', 'Photo', 'Fotoğraf'],
  preventive: ['ENTITY_REF', 'Corrective action', 'DÖF'],
  stemmer: ['ENTITY_REF', 'Related records', 'İlişkili kayıtlar', several],
  legislation: ['TEXT', 'Legislation', 'İlgili mevzuat'],
  region: ['TEXT', 'Area', 'Bölge'],
  actionPoint: ['TEXT', 'Activity', 'Faaliyet'],
  routine_manufacturing: ['BOOLEAN', 'Routine production', 'Rutin üretim'],
  reviewDate: ['DATE', 'Review date', 'Gözden geçirme tarihi'],
  document: ['FILE', 'Document', 'Belge'],
  ...scoreFields,
  ...Object.fromEntries(
    Object.entries(scoreFields).map(([code, [type, english, turkish]]): [string, Field] => [
      afterAction(code),
      [type, `${english} after the action`, `${turkish} (DÖF sonrası)`],
    ]),
  ),
}

/**
 * The code must be a key of the table. The exclamation mark only quiets the compiler: an unknown
 * code throws when the missing tuple is taken apart.
 */
export function fieldOf(code: string, language: string): Element {
  const [valueType, english, turkish, more] = fields[code]!
  return { _class: '.FormInputItem', code, name: language === 'tr' ? turkish : english, valueType, ...more }
}

/**
 * 'dangers' has to stay first, because the report in formReports.ts takes the value of a row's
 * first child as the text of that row.
 */
const rowCodes = (scores: string[]) => [
  'dangers',
  'risks',
  'currentSituation',
  'precautions',
  'affecteds',
  ...scores,
  'photo',
  'preventive',
  ...scores.map(afterAction),
  'stemmer',
]
/**
 * Four scores make 16 fields: five texts, the scores, photo and action, the four results after the
 * action, and the related records.
 */
const standardCodes = rowCodes(['probability', 'frequency', 'severity', 'riskScore'])
/**
 * Takes ten of the eleven scores, which makes 28 fields. A score added to scoreFields appears here
 * by itself, but not in the standard row.
 */
const kestraCodes = rowCodes(Object.keys(scoreFields).filter((code) => code !== 'frequency'))

export const allFields = (language: string): Element[] =>
  Object.keys(fields).map((code) => fieldOf(code, language))
export const kestraFields = (language: string): Element[] =>
  kestraCodes.map((code) => fieldOf(code, language))

/**
 * Values are matched by field code, and a key outside standardCodes is dropped silently. Without
 * arguments the result is an empty row with no code, which serves as the model for new rows.
 */
function rowOf(language: string, values: Record<string, unknown> = {}, code?: string): Element {
  const children = standardCodes.map((field) => ({ ...fieldOf(field, language), value: values[field] }))
  return { _class: '.StructuredFormElement', structure: 'RISK_EVAL', code, children }
}

const header = (code: string, name: string, children: Element[]): Element => ({
  _class: '.NamedFormElement',
  code,
  name,
  children,
})

/**
 * Codes are counted from 1 by position: the second line of the first metal section is metal-1-2.
 * Reports match stored rows to template rows by code, so inserting or reordering lines would
 * attach old answers to other hazards. Append new lines at the end instead.
 */
const sectionsOf = (sector: string, sections: Record<string, HazardLine[]>, language: string) =>
  Object.entries(sections).map(([name, lines], section) =>
    header(
      `${sector}-${section + 1}`,
      name,
      lines.map(([dangers, risks, precautions], line) =>
        rowOf(language, { dangers, risks, precautions }, `${sector}-${section + 1}-${line + 1}`),
      ),
    ),
  )

/** The predefined template "RSKDEG": a blank start, and the usual hazards of two sectors. */
export function assessmentTemplate(language: string) {
  const say = (english: string, turkish: string) => (language === 'tr' ? turkish : english)
  const sector = (code: string, name: string, sections: Record<string, HazardLine[]>, nace: string[]) => ({
    ...header(code, name, sectionsOf(code, sections, language)),
    supportedNaceCodes: nace,
  })
  // The 'risks' entry has no rows on purpose of being blank; reports then go by the hazards
  // entered. The people affected are split at commas, so no single choice may contain one.
  return {
    _id: 'RSKDEG',
    type: 'FORM_TEMPLATE',
    name: say('Risk assessment', 'Risk değerlendirmesi'),
    firstLevelSelectionMandatory: true,
    baseElement: rowOf(language),
    selectionLists: {
      affecteds: say(
        'Operators,Maintenance staff,All employees,Contractors,Visitors',
        'Operatörler,Bakım personeli,Tüm çalışanlar,Alt işveren çalışanları,Ziyaretçiler',
      ).split(','),
    },
    children: [
      header('risks', say('Blank assessment', 'Boş değerlendirme'), []),
      sector('metal', say('Metalworking', 'Metal işleme'), metalSections, ['^2[45]', '^(29|30)']),
      sector('food', say('Food production', 'Gıda üretimi'), foodSections, ['^1[01]']),
    ],
  }
}
