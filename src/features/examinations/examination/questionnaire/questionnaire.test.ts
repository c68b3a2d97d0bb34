/*
 * Checks the questionnaire's rules: body mass, blood pressure, which answers carry over into an
 * examination, and which test an answer speaks of. The tests share `last`, which works because the
 * functions copy groups and items instead of changing them.
 */
import { expect, test } from 'vitest'
import type { Examination, ObservationGroup } from '../examination'
import {
  bodyMassOf,
  forNewExamination,
  forStoredExamination,
  heightDigits,
  isBloodPressure,
  testFlagOf,
  withoutUnusedPeriods,
} from './questionnaire'

/**
 * Puts the values under the one item class that `bodyMassOf` searches; under another class they
 * wouldn't be found.
 */
const measured = (values: Record<string, string>): Examination => ({
  observations: [
    {
      _id: 'PHYSOBS',
      items: [
        {
          _class: '.ObservationQuestionnaireGroup',
          items: Object.entries(values).map(([name, value]) => ({ name, value })),
        },
      ],
    },
  ],
})

// "1,75" becomes "175", and 70 / (175 * 175 * 0.0001) is 22.86. "175,5" is already at least 30, so
// it keeps its decimals and gives 22.73.
test.each([
  [{ Boy: heightDigits('1,75'), Kilo: '70' }, 22.86],
  [{ Boy: '175', Kilo: '70,5' }, 23.02],
  [{ Boy: heightDigits('175,5'), Kilo: '70' }, 22.73],
  [{ Boy: '175', Kilo: '' }, undefined],
  [{ Boy: '0', Kilo: '70' }, undefined],
])('%j has the index %s', (values, index) => {
  // The guard lets a missing index stay undefined, where rounding would fail.
  const { index: found, isHeightWrong } = bodyMassOf(measured(values))
  expect([found && Number(found.toFixed(2)), isHeightWrong]).toEqual([index, undefined])
})

// "18" is what `heightDigits` makes of "1,8", and it lies below the shortest height of 30.
test('a height in metres gives no index', () => {
  expect(bodyMassOf(measured({ Boy: '18', Kilo: '70' }))).toEqual({ isHeightWrong: true })
})

test('a blood pressure is two short numbers', () => {
  const texts = ['120/80', '90/60', '120-80', '1200/80', '120/']
  expect(texts.map(isBloodPressure)).toEqual([true, true, false, false, false])
})

const smoker = {
  _class: '.CigaretteDependencyQuestionnaireItem',
  amountConsumed: 20,
  dependencyDetails: { state: 'YES', duration: 3, period: 'MONTH' },
} as const
const cough = { _class: '.BooleanQuestionnaireItem', value: true }
/**
 * The groups are out of order and two have no items, so sorting and the empty default are both
 * exercised.
 */
const last: ObservationGroup[] = [
  { _id: 'DUTIES' },
  { _id: 'LABOBS' },
  { _id: 'ANAMNESIS', items: [smoker, cough] },
]
const idsOf = (groups: ObservationGroup[]) => groups.map(({ _id }) => _id)

test('a new examination takes over the last answers, but not what was consumed', () => {
  const groups = forNewExamination(last)
  expect(idsOf(groups)).toEqual(['ANAMNESIS', 'LABOBS', 'DUTIES'])
  expect(groups[0]!.items).toMatchObject([
    { amountConsumed: null, dependencyDetails: { state: 'NO', period: 'YEAR' } },
    cough,
  ])
})

// A dependency without details is filled in as nothing consumed, while given details only get
// their missing periods.
test('a stored examination keeps its answers, and a placeholder shows the last ones', () => {
  const own: ObservationGroup[] = [{ _id: 'ANAMNESIS', items: [{ ...smoker, dependencyDetails: undefined }] }]
  expect(forStoredExamination({ observations: own }, last)[0]!.items).toMatchObject([
    { dependencyDetails: { state: 'NO', quitPeriod: 'YEAR' } },
  ])
  // Three ways to have no answers of one's own; in the first, `dummy` outweighs the observations
  // that are there.
  for (const without of [{ dummy: true, observations: own }, { observations: [] }, {}])
    expect(forStoredExamination(without, last)[0]!.items).toMatchObject([
      { dependencyDetails: { state: 'YES', duration: 3, period: 'MONTH', quitPeriod: 'YEAR' } },
      cough,
    ])
})

// A new examination has state NO with periods of a year, which must become null before storing.
test('who consumes nothing is stored without periods', () => {
  const [group] = withoutUnusedPeriods(forNewExamination(last))
  expect(group!.items![0]!.dependencyDetails).toMatchObject({ state: 'NO', period: null, quitPeriod: null })
})

// Either key is enough for a match, but an answer with neither value nor description speaks of no
// test.
test.each([
  [{ stringKey: 'p82017', description: 'FEV1 92%' }, 'respiratoryTest'],
  [
    { key: 'FORMS.EXAMINATION.OBSERVATIONS.LABORATORIAL.BIOLOGICAL_ANALYSES.ITEMS.URINE', value: 'n' },
    'urineTest',
  ],
  [{ stringKey: 'p82017', value: '' }, undefined],
  [{ key: 'FORMS.OTHER', value: 'n' }, undefined],
])('the answer %j speaks of %s', (item, flag) => {
  expect(testFlagOf(item)).toBe(flag)
})
