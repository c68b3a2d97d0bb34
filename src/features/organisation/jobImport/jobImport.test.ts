/*
 * Checks which columns the import asks for under different preferences, and how the outcome is
 * summed up.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { assignmentFields, type Comparison, summaryOf, usualPreferences } from './jobImport'

// The summaries are compared with English sentences, so the translations must be loaded first.
beforeAll(() => useRealTexts('en'))

test('what only new companies and users need is asked for when they are created', () => {
  // Gives `disabled` by column letter; `undefined` means that the field does not set it.
  const fields = (change: object) =>
    Object.fromEntries(
      assignmentFields({ ...usualPreferences(), ...change }).map((field) => [
        field.usualIndex,
        field.disabled,
      ]),
    )
  const usual = fields({})
  expect([usual.O, usual.P, usual.S, 'AJ' in usual]).toEqual([undefined, undefined, undefined, false])
  // P stays `undefined`, as its field does not depend on the creation of companies.
  const others = fields({ createCompaniesInExcel: false, createUsersInExcel: true })
  expect([others.O, others.P, others.Q, others.R, others.S]).toEqual([false, undefined, false, false, false])
  expect(['AJ', 'AK', 'AL'].every((letters) => letters in others)).toBe(true)
})

test('the summary counts what the chosen options do', () => {
  const result: Comparison = {
    userPreferences: { ...usualPreferences(), archiveCompaniesIfNotInExcel: true },
    companiesInExcelButNotSystem: [{}, {}],
    usersInExcelButNotSystem: [{}],
  }
  // Lists that are missing count as 0, and the one new user is not mentioned because users are not
  // to be created.
  expect(summaryOf(result, true)).toBe('Companies created: 2\nCompanies archived: 0\nAssignments created: 0')
  expect(summaryOf(result, false)).toContain('Companies to create: 2')
})
