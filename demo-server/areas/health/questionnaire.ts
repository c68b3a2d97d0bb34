/**
 * Builds the four-part questionnaire of an examination as plain data: anamnesis, physical,
 * laboratory and duties. Small helpers turn a name, or a list of names divided by single spaces,
 * into groups and items whose texts are translation keys, all made by textOf. Answers start out as
 * false or empty; just the four measurements can be filled in by the caller. Each call of
 * observations builds new objects, so one examination's answers can be changed without touching
 * another's.
 */
const textOf = (name: string) => `FORMS.EXAMINATION.OBSERVATIONS.${name}`

/** Yes-or-no questions under one heading. */
const asked = (name: string, questions: string) => ({
  _class: '.BooleanQuestionnaireGroup',
  name: textOf(`${name}.NAME`),
  items: questions
    .split(' ')
    .map((question) => ({ key: textOf(`${name}.ITEMS.${question}`), value: false, description: '' })),
})

/**
 * A yes-or-no question with room for details. It has no description field at the start, and its
 * name sits directly under ANAMNESIS, without the ITEMS level that the groups use.
 */
const askedForMore = (name: string) => ({
  _class: '.BooleanWithDescriptionQuestionnaireItem',
  name: textOf(`ANAMNESIS.${name}`),
  value: false,
  descriptionOnYes: true,
  descriptionName: textOf('ANAMNESIS.WHICH_AND_WHEN'),
})

/**
 * Like the yes-or-no groups, but with free text as the value. A second space between two names
 * would add an item whose key ends in "ITEMS.", so keep single spaces. 'BLOOD URINE' gives two
 * items.
 */
const described = (name: string, items: string) => ({
  _class: '.DescriptionQuestionnaireGroup',
  name: textOf(`${name}.NAME`),
  items: items.split(' ').map((item) => ({ key: textOf(`${name}.ITEMS.${item}`), value: '' })),
})

/**
 * A single finding that stands outside a group, so the name is passed as the whole key, including
 * .NAME where the text has one.
 */
const noted = (name: string) => ({
  _class: '.DescriptionQuestionnaireItem',
  name: textOf(name),
  description: '',
  descriptionName: textOf('FINDING'),
})

/** Questions of the periodic and the admittance examination, with what was measured; their texts are the client's. */
export const observations = (measured: Record<string, string> = {}) => [
  {
    _id: 'ANAMNESIS',
    name: textOf('ANAMNESIS.NAME'),
    items: [
      asked(
        'COMPLAINTS',
        'PRODUCTIVE_COUGH DYSPNEA CHEST_PAIN PALPITATION BACK_PAIN DIARRHEA_CONSTIPATION JOINT_PAIN',
      ),
      asked(
        'ILLNESSES',
        'HEART DIABETES KIDNEY JAUNDICE ULCER HEARING_LOSS VISION NERVOUS_SYSTEM SKIN FOOD_POISONING',
      ),
      askedForMore('HOSPITALIZATION'),
      askedForMore('OPERATION'),
      askedForMore('WORK_ACCIDENT'),
      askedForMore('OCCUPATIONAL_DISEASE'),
      askedForMore('DISABILITY'),
      askedForMore('TREATMENT'),
      { _class: '.CigaretteDependencyQuestionnaireItem', name: textOf('ANAMNESIS.CIGARETTE') },
      { _class: '.AlcoholDependencyQuestionnareItem', name: textOf('ANAMNESIS.ALCOHOL') },
      { _class: '.NarcoticsDependencyQuestionnareItem', name: textOf('ANAMNESIS.NARCOTICS') },
    ],
  },
  {
    _id: 'PHYSOBS',
    name: textOf('PHYSICAL.NAME'),
    items: [
      {
        _class: '.ObservationQuestionnaireGroup',
        name: textOf('PHYSICAL.MEASUREMENTS'),
        items: [
          { name: 'TA', value: measured.TA ?? '', unit: 'mmHg' },
          { name: 'Nabız', value: measured.Nabız ?? '', unit: '/dk' },
          { name: 'Boy', value: measured.Boy ?? '', unit: 'cm' },
          { name: 'Kilo', value: measured.Kilo ?? '', unit: 'kg' },
        ],
      },
      described(
        'SYSTEMS',
        'EYE ENT SKIN CARDIOVASCULAR RESPIRATORY DIGESTIVE UROGENITAL MUSCULOSKELETAL NEUROLOGICAL PSYCHIATRIC',
      ),
    ],
  },
  {
    _id: 'LABOBS',
    name: textOf('LABORATORIAL.NAME'),
    items: [
      described('LABORATORIAL.BIOLOGICAL_ANALYSES', 'BLOOD URINE'),
      noted('LABORATORIAL.RADIOLOGICAL_ANALYSES.NAME'),
      described('LABORATORIAL.PHYSIOLOGICAL_ANALYSES', 'AUDIOMETRY SFT'),
      noted('LABORATORIAL.PSYCHOLOGICAL_TESTS'),
    ],
  },
  {
    _id: 'DUTIES',
    name: textOf('DUTIES'),
    items: [{ _class: '.BooleanQuestionnaireItem', name: textOf('DUTIES'), value: false }],
  },
]
