/*
 * Runs the cells of the summaries module against pairs of a value and its expected English text,
 * some with a row as a third entry. The real texts are loaded and the module registered once,
 * before the cases run.
 */
import { beforeAll, it } from 'vitest'
import { registerModules } from '@/framework/declaration/registerModules'
import type { KindName } from '@/framework/renderers/rendererService'
import { type Cases, checkCell } from '@/framework/renderers/testCells'
import { useRealTexts } from '@/ui/testTexts'
import summaries from './module'

beforeAll(async () => {
  await useRealTexts('en')
  registerModules({ summaries })
})

const none = 'Not specified'
const empties: Cases = [
  [null, none],
  ['', none],
]
/**
 * The expected texts for this group come from the name in the row.
 */
const unknownGroup = { count: 2, summaryGroupRef: { _id: 'NOISE', name: 'Noise' } }
/**
 * YEARLY is a value without a period and gives an empty text, while null and '' read "Not
 * specified". Content cells get a meaningless 1, since the row alone decides.
 */
const kinds: Partial<Record<KindName, Cases>> = {
  SUMMARYTYPE: [['WEEKLY', 'This week'], ['YEARLY', ''], ...empties],
  SUMMARY_GROUP: [
    ['TRAINING', 'Trainings'],
    ['NOISE', 'Noise', { row: unknownGroup }],
  ],
  SUMMARY_CONTENT: [
    [
      1,
      'Trainings due: 3',
      { row: { count: 3, summaryGroupRef: { _id: 'TRAINING' }, summaryType: 'DAILY' } },
    ],
    [
      1,
      'Trainings coming up: 3',
      { row: { count: 3, summaryGroupRef: { _id: 'TRAINING' }, summaryType: 'MONTHLY' } },
    ],
    [1, 'Noise: 2', { row: unknownGroup }],
    [1, 'Missing trainings: 0', { row: { summaryGroupRef: { _id: 'TRAINING_SPEC' } } }],
    [1, none],
  ],
}

it.each(Object.entries(kinds))('cells of the kind %s', (kind, cases) => {
  for (const one of cases) checkCell(kind as KindName, one)
})
