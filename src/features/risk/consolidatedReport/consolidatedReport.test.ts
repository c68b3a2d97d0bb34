/*
 * Checks the marks of a report row and how a row is found again in a later answer. The mark cases
 * cover both open states together, an empty list, missing company data, and a row that shows
 * details.
 */
import { expect, test } from 'vitest'
import { type FormItem, marksOf, sameItem } from './consolidatedReport'

const one = [{ companyRef: { _id: 'c1' } }]

test.each<[FormItem['formElementReportItemCompanyInfos'], boolean, string[]]>([
  [{ UNDEFINED: one, INCOMPLETE: one }, false, ['UNDEFINED', 'INCOMPLETE']],
  [{ COMPLETE: one, INCOMPLETE: one, UNDEFINED: [] }, false, ['INCOMPLETE']],
  [undefined, false, ['COMPLETE']],
  [{ UNDEFINED: one }, true, []],
])('the marks of a row with %j', (formElementReportItemCompanyInfos, showDetail, marks) =>
  expect(marksOf({ formElementReportItemCompanyInfos, showDetail })).toEqual(marks),
)

test('a row is found in a narrowed report, also beside one with the same texts', () => {
  const row = (groupName: string, templateRiskValue: number): FormItem => ({
    groupName,
    formElementDescription: 'Noise',
    templateRiskValue,
  })
  // The third row is the second "Press" here, so it matches the second "Press" of the new answer.
  // "Saw" has no counterpart there. The risk values differ throughout, which shows that they play
  // no part in matching.
  const before = [row('Press', 1), row('Saw', 2), row('Press', 3)]
  const now = [row('Press', 4), row('Press', 5)]
  expect(before.map((item) => sameItem(item, before, now))).toEqual([now[0], undefined, now[1]])
  expect(sameItem(undefined, before, now)).toBeUndefined()
})
