/*
 * Checks that changing the result swaps only the form's own sentence in a conclusion.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Employee } from '@/features/employees'
import { useRealTexts } from '@/ui/testTexts'
import { withResult } from './decision'

// The expected sentences are the English texts, so these must be loaded before the cases run.
beforeAll(() => useRealTexts('en'))

const welder = { title: 'Welder' } as Employee

// "Op. Foreman" shows that a job may itself contain a full stop.
test.each([
  [undefined, "1. Unfit for work: 'Welder' role."],
  [
    "1. Fit for work: 'Welder' role.\nSee again in May.",
    "1. Unfit for work: 'Welder' role.\nSee again in May.",
  ],
  ["1. Fit for work: 'Op. Foreman' role. See again.", "1. Unfit for work: 'Welder' role. See again."],
  ['1. Needs glasses.', "1. Unfit for work: 'Welder' role.\n1. Needs glasses."],
])('another result leaves what was written in the conclusion %j', (before, after) => {
  expect(withResult(before, 'CANNOTWORK', welder)).toBe(after)
})
