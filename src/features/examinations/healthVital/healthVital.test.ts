/*
 * Checks how measurements pass between the questionnaire of a periodic examination and the vitals.
 * The first two tables go from answers to numbers and on into a vital, the last two from vitals
 * back into answers. The later tables share one set of answers and two vitals, and each case
 * builds an examination of its own because the functions change it in place.
 */
import { expect, test } from 'vitest'
import { periodicExaminationClass } from '../examination/examination'
import {
  answersIn,
  answerWith,
  type HealthVital,
  type Measures,
  measuresIn,
  renewAnswers,
  takeOver,
} from './healthVital'

const examinationWith = (answers: Record<string, string>) => ({
  _class: periodicExaminationClass,
  observations: [
    {
      _id: 'PHYSOBS' as const,
      items: [
        {
          _class: '.ObservationQuestionnaireGroup',
          items: Object.entries(answers).map(([name, value]) => ({ name, value })),
        },
      ],
    },
  ],
})

// An empty answer measures nothing, '120/80' gives two numbers and the comma in '80,5' is a
// decimal one. toEqual also accepts a key that is there but undefined.
test.each<[Record<string, string>, Measures]>([
  [
    { TA: '120/80', Nabız: '72', Boy: '', Kilo: '80,5' },
    { sistolicPressure: 120, diastolicPressure: 80, pulseRate: 72, weight: 80.5 },
  ],
  [{ TA: '', Boy: '175' }, { height: 175 }],
  [{}, {}],
])('the questionnaire %j measures %j', (answers, measured) =>
  expect(measuresIn(examinationWith(answers))).toEqual(measured),
)

const taken: HealthVital = { height: 175, pulseRate: 90, sistolicPressure: 150, diastolicPressure: 95 }
const ofOctober: Measures = { weight: 80, pulseRate: 70, sistolicPressure: 137, diastolicPressure: 82 }
// The three measures are the answers now, before and at first. In the last case the diastolic
// pressure went from 82 to 90 before the vital, so the whole pressure fills in as 137/90, while
// the pulse of 70 never changed and stays out.
test.each<[string, HealthVital, Measures[], HealthVital]>([
  ['a new answer counts', taken, [{ pulseRate: 72 }, {}, {}], { ...taken, pulseRate: 72 }],
  ['an older answer replaces nothing', taken, [{ pulseRate: 72 }, { pulseRate: 72 }, {}], taken],
  ['an emptied answer takes nothing away', taken, [{}, { height: 175 }, { height: 175 }], taken],
  [
    'an earlier examination fills in the weight alone',
    { pulseRate: 99 },
    [ofOctober, ofOctober, ofOctober],
    { pulseRate: 99, weight: 80 },
  ],
  [
    'an answer that was given before the vital fills a gap',
    { height: 175 },
    [{ ...ofOctober, diastolicPressure: 90 }, { ...ofOctober, diastolicPressure: 90 }, ofOctober],
    { height: 175, weight: 80, sistolicPressure: 137, diastolicPressure: 90 },
  ],
])('%s', (_, entered, [now, before, atFirst], expected) => {
  // A copy, since takeOver writes into the vital and several cases start from the same one.
  const vital = { ...entered }
  takeOver(vital, now!, before!, atFirst!)
  expect(vital).toEqual(expected)
})

const september = { TA: '138/86', Nabız: '70', Boy: '175', Kilo: '91' }
const first: HealthVital = { _id: 'first', sistolicPressure: 155, diastolicPressure: 95, weight: 101.5 }
/**
 * Has no weight, so wherever both vitals count the weight of 101.5 comes from the other one.
 */
const second: HealthVital = { _id: 'second', sistolicPressure: 145, diastolicPressure: 90 }
// The answers date from the 21st. On the 30th the pressure is that of the 28th and the weight that
// of the 23rd, while pulse and height remain from the answers. On the 10th only the vital of the
// 9th counts, and the later answers are emptied.
test.each<[visit: number, answers: Record<string, string>]>([
  [30, { ...september, TA: '145/90', Kilo: '101,5' }],
  [24, { ...september, TA: '155/95', Kilo: '101,5' }],
  [22, september],
  [10, { TA: '120/80', Nabız: '', Boy: '', Kilo: '' }],
])(
  'an examination of the %ith begins with the newest measurement of each kind until then',
  (visit, answers) => {
    // Months count from 0, so 8 is September.
    const on = (day: number) => new Date(2026, 8, day, 10).getTime()
    const early: HealthVital = { startTime: on(9), sistolicPressure: 120, diastolicPressure: 80 }
    const vitals = [{ ...second, startTime: on(28) }, { ...first, startTime: on(23) }, early]
    const examination = examinationWith(september)
    renewAnswers(examination, { vitals, answered: on(21) }, on(visit))
    expect(answersIn(examination)).toEqual(answers)
  },
)

// These vitals have no time: the one that stands first in the list counts as the newest. The id
// 'stored' isn't among the entered ones, so its 145/90 doesn't replace 138/86, though the weight
// of the vital after it is still taken.
test.each<[string, HealthVital[], Record<string, string>, Record<string, string>]>([
  ['takes what was measured', [first], {}, { ...september, TA: '155/95', Kilo: '101,5' }],
  ['takes the newest', [second, first], {}, { ...september, TA: '145/90', Kilo: '101,5' }],
  ['keeps what was typed', [first], { TA: '150/90' }, { ...september, TA: '150/90', Kilo: '101,5' }],
  ['fills an emptied answer', [first], { TA: '' }, { ...september, TA: '155/95', Kilo: '101,5' }],
  [
    'keeps what a stored vital says otherwise',
    [{ ...second, _id: 'stored' }, first],
    {},
    { ...september, Kilo: '101,5' },
  ],
])('the questionnaire of an earlier examination %s', (_, vitals, typed, expected) => {
  const examination = examinationWith({ ...september, ...typed })
  const entered = new Set(['first', 'second'])
  // What this returns goes into the second call, which can then tell the answers that came from a
  // vital from those that were typed.
  const given = answerWith(examination, { vitals, entered, atFirst: september, given: september })
  expect(answersIn(examination)).toEqual(expected)
  // The vital was entered by mistake.
  answerWith(examination, { vitals: [], entered, atFirst: september, given })
  // Without the vitals the September answers are back and a typed '150/90' stays. An emptied
  // pressure is falsy here, so 138/86 is expected for it again.
  expect(answersIn(examination)).toEqual({ ...september, ...(typed.TA && typed) })
})
