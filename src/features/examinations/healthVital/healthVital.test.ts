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

const taken: HealthVital = { height: 175, pulseRate: 90, sistolicPressure: 150 }
test.each<[string, Measures, Measures, HealthVital]>([
  ['a new answer counts', { pulseRate: 72 }, {}, { ...taken, pulseRate: 72 }],
  ['an older answer replaces nothing', { pulseRate: 72 }, { pulseRate: 72 }, taken],
  ['an older answer fills a gap', { weight: 80 }, { weight: 80 }, { ...taken, weight: 80 }],
  ['an emptied answer takes nothing away', {}, { height: 175 }, taken],
])('%s', (_, now, before, expected) => {
  const vital = { ...taken }
  takeOver(vital, now, before)
  expect(vital).toEqual(expected)
})
