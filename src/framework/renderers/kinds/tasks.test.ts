/*
 * Checks the tone of a task and the words it is found by, with due dates counted from today so
 * that the results don't depend on when the tests run.
 */
import { expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { taskState, taskTone } from './tasks'

/**
 * Starts from local midnight, in milliseconds; 0 is today, which isn't overdue yet.
 */
const inDays = (days: number) => new Date().setHours(0, 0, 0, 0) + days * 86_400_000

test.each([
  ['Completed', inDays(-9), 'success'],
  ['Open', inDays(-2), 'error'],
  ['Open', inDays(0), 'info'],
  ['Open', inDays(365), 'info'],
  ['Open', undefined, 'info'],
  ['Refused', inDays(-9), undefined],
])('a task that is %s and due on %s has the tone %s', (state, dueDate, tone) => {
  expect(taskTone(state, { dueDate })).toBe(tone)
})

test('a search for what is overdue finds open tasks by their dates', async () => {
  await useRealTexts('en')
  const searched = (days: number) =>
    taskState('Open', 'filter', { dueDate: inDays(days) }, { kind: 'TASKSTATE' })
  expect([searched(-2), searched(0)]).toEqual(['Open Overdue', 'Open'])
})
