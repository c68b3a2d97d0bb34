import { expect, test } from 'vitest'
import { isRequired } from '@/framework/imports/excelImportField'
import { incidentImportFields } from './importFields'

/**
 * A plain condition must be among `modules`; for `anyOf` one match is enough.
 */
const fieldsWith = (modules: string[]) =>
  incidentImportFields((wanted) =>
    (typeof wanted === 'string' ? [wanted] : (wanted as { anyOf: string[] }).anyOf).some((id) =>
      modules.includes(id),
    ),
  )
const always = ['date', 'description', 'lostDays', 'employeeRelationships']

test.each([
  [[], []],
  [['INCIDENT_INVESTIGATION'], ['investigationRequired', 'investigationDueDate']],
  [['INCIDENT_OSHA'], ['harmType', 'injuryOrIllnessReason', 'incidentIllnessType', 'injuryType']],
  [['INCIDENT_ESAW_CLASSIFICATION'], ['injuryType', 'affectedBodyPart']],
])('with the modules %j a sheet also needs %j', (modules, more) => {
  const needed = fieldsWith(modules).filter(isRequired)
  // `toEqual` also compares order, so `injuryType` comes last for INCIDENT_OSHA, as its group
  // follows that module's own.
  expect(needed.map(({ fieldName }) => fieldName)).toEqual([...always, ...more])
})

test('no column is offered twice, whatever modules ask for it', () => {
  const names = fieldsWith(['INCIDENT_OSHA', 'INCIDENT_ESAW_CLASSIFICATION']).map(
    ({ fieldName }) => fieldName,
  )
  // A Set drops repeats, so a second `injuryType` would make the lists differ.
  expect(names).toEqual([...new Set(names)])
})
