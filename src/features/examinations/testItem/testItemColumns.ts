import { type Column, column } from '@/framework/recordScreen'
import type { ExaminationTestItem } from './testItem'

/** What the pages of health records show of their tests. */
export const testItemColumns: Column<ExaminationTestItem>[] = [
  column('EXAMINATION_TEST_ITEM.NAME_OF_TEST', 'testCode.name', 'STRING', { card: 'title' }),
  column('EXAMINATION_TEST_ITEM.DATE_OF_REQUEST', 'dueDate', 'SORTDATE', { card: 'start' }),
  column('EXAMINATION_TEST_ITEM.DATE_OF_RESULT', 'completionDate', 'SORTDATE', { card: 'end' }),
  column('EXAMINATION_TEST_ITEM.VALUE', 'value', 'STRING', { card: 'text' }),
  column('EXAMINATION_TEST_ITEM.OUT_OF_RANGE', 'anomalyFound', 'BOOLEAN'),
  column('FORMS.DESCRIPTION', 'description', 'STRING'),
]
