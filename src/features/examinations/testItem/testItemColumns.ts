import { type Column, column } from '@/framework/recordScreen'
import { statusDot } from '@/framework/renderers/markup'
import { rendererService } from '@/framework/renderers/rendererService'
import type { RenderType } from '@/framework/renderers/rendererKind'
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import { type ExaminationTestItem, type TestCode, testName } from './testItem'
import { shownResult } from './testItemRules'

/** Cards have no room for "Out of range", which is what matters most. */
const result = (value: string | undefined, type: RenderType, { anomalyFound }: ExaminationTestItem) =>
  type === 'display' && anomalyFound
    ? html`${statusDot('error', t('EXAMINATION_TEST_ITEM.OUT_OF_RANGE'))}${shownResult(value)}`
    : shownResult(value)

/** Results from a sheet were never asked for; they stand among the others of their day. */
function requestDay() {
  const day = rendererService.Renderer('SORTDAY')
  return (dueDate: number | undefined, type: RenderType, item: ExaminationTestItem) =>
    day(type === 'sort' ? (dueDate ?? item.completionDate) : dueDate, type, item)
}

/** Tests that are not stored yet have no number. */
export const testReference = (): Column<ExaminationTestItem> =>
  column('FORMS.REFERENCE', '_id', 'EXAMINATION_TEST_ITEM', { nameSource: 'uniqueName', card: 'start' })

/** What is shown of tests, on their lists and on the pages of health records. */
export const testItemColumns = (): Column<ExaminationTestItem>[] => [
  column<ExaminationTestItem, TestCode>('EXAMINATION_TEST_ITEM.NAME_OF_TEST', 'testCode', testName, {
    card: 'title',
  }),
  column('EXAMINATION_TEST_ITEM.DATE_OF_REQUEST', 'dueDate', requestDay(), {
    card: 'start',
    order: 'desc',
    wraps: true,
  }),
  column('EXAMINATION_TEST_ITEM.DATE_OF_RESULT', 'completionDate', 'SORTDAY', { card: 'end', wraps: true }),
  column('EXAMINATION_TEST_ITEM.VALUE', 'value', result, { card: 'text' }),
  column('EXAMINATION_TEST_ITEM.OUT_OF_RANGE', 'anomalyFound', 'BOOLEAN', { wraps: true }),
  column('FORMS.DESCRIPTION', 'description', 'STRING'),
]
