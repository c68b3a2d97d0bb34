import { type Column, column } from '@/framework/recordScreen'
import { type ExaminationTestItem, type TestCode, testName } from './testItem'
import { shownResult } from './testItemRules'

/** Tests that are not stored yet have no number. */
export const testReference = (): Column<ExaminationTestItem> =>
  column('FORMS.REFERENCE', '_id', 'EXAMINATION_TEST_ITEM', { nameSource: 'uniqueName' })

/** What is shown of tests, on their lists and on the pages of health records. */
export const testItemColumns = (): Column<ExaminationTestItem>[] => [
  column<ExaminationTestItem, TestCode>('EXAMINATION_TEST_ITEM.NAME_OF_TEST', 'testCode', testName, {
    card: 'title',
  }),
  column('EXAMINATION_TEST_ITEM.DATE_OF_REQUEST', 'dueDate', 'SORTDAY', {
    card: 'start',
    order: 'desc',
    wraps: true,
  }),
  column('EXAMINATION_TEST_ITEM.DATE_OF_RESULT', 'completionDate', 'SORTDAY', { card: 'end', wraps: true }),
  column('EXAMINATION_TEST_ITEM.VALUE', 'value', shownResult, { card: 'text' }),
  column('EXAMINATION_TEST_ITEM.OUT_OF_RANGE', 'anomalyFound', 'BOOLEAN', { wraps: true }),
  column('FORMS.DESCRIPTION', 'description', 'STRING'),
]
