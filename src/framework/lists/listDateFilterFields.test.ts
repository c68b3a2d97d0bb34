/*
 * Checks how a date field gets its label, its two query words and its place among the dates that a
 * list offers. The functions are pure, so plain tables of input and result suffice.
 */
import { expect, test } from 'vitest'
import {
  buildDateRangeQueryKeys,
  deriveAvailableDateFields,
  getDateFilterLabelKey,
} from './listDateFilterFields'

const due = { queryField: 'dueDate', name: 'TASK.DUE' }

// The rows follow the order of precedence: the name of the matching available field, the override,
// the built-in label, then the general one.
test.each<[Parameters<typeof getDateFilterLabelKey>, string]>([
  [[], 'CREATION_DATE'],
  [['dueDate', [due], 'OWN'], 'TASK.DUE'],
  [['dueDate', [], 'OWN'], 'OWN'],
  [['dueDate'], 'FORMS.DUE1_DATE'],
  [['closedAt'], 'LIST.GENERAL.DATE'],
])('the label of %j is %s', (given, label) => {
  expect(getDateFilterLabelKey(...given)).toBe(label)
})

test('a range is asked for by the words of its field', () => {
  expect(buildDateRangeQueryKeys('findingDate')).toEqual({ from: 'findingDateFrom', to: 'findingDateTo' })
  expect(buildDateRangeQueryKeys('dueDate')).toEqual({ from: 'dueDateStartDate', to: 'dueDateEndDate' })
})

// Declared fields win, so 'date' is ignored in the first row. 'closedAt' has no built-in label and
// is offered only with an override; a due date goes before a creation date.
test.each([
  [{ availableDateFields: [due], dateQueryField: 'date' }, {}, [due]],
  [
    { dateQueryField: 'startedAt' },
    {},
    [{ queryField: 'startedAt', name: 'INTEGRATION_TRANSACTION.STARTED_AT' }],
  ],
  [{ dateQueryField: 'closedAt' }, {}, []],
  [{ dateQueryField: 'closedAt', dateFilterLabelKey: 'OWN' }, {}, [{ queryField: 'closedAt', name: 'OWN' }]],
  [
    {},
    { isDueDatedEntity: true, isCreationDatedEntity: true },
    [{ queryField: 'dueDate', name: 'FORMS.DUE1_DATE' }],
  ],
  [{}, {}, []],
])('list %j of entity %j offers %j', (list, entity, fields) => {
  expect(deriveAvailableDateFields(list, entity)).toEqual(fields)
})
