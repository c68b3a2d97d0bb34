import { expect, test } from 'vitest'
import { periodicExaminationClass } from '../examination/examination'
import { type HealthVital, type Measures, measuresIn, takeOver } from './healthVital'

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
  const vital = { ...entered }
  takeOver(vital, now!, before!, atFirst!)
  expect(vital).toEqual(expected)
})
