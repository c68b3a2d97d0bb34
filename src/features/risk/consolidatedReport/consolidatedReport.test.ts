import { expect, test } from 'vitest'
import { type FormItem, marksOf } from './consolidatedReport'

const one = [{ companyRef: { _id: 'c1' } }]

test.each<[FormItem['formElementReportItemCompanyInfos'], boolean, string[]]>([
  [{ UNDEFINED: one, INCOMPLETE: one }, false, ['UNDEFINED', 'INCOMPLETE']],
  [{ COMPLETE: one, INCOMPLETE: one, UNDEFINED: [] }, false, ['INCOMPLETE']],
  [undefined, false, ['COMPLETE']],
  [{ UNDEFINED: one }, true, []],
])('the marks of a row with %j', (formElementReportItemCompanyInfos, showDetail, marks) =>
  expect(marksOf({ formElementReportItemCompanyInfos, showDetail })).toEqual(marks),
)
