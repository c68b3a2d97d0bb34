/*
 * Checks which columns each scoring method gets, and how an answered assessment is flattened into
 * preview rows. The column tests compare names in order, apart for enabled and disabled columns.
 * The preview test feeds `previewRows` with the real columns of `assessmentFields`, so it also
 * covers the value mappings they carry.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { assessmentFields } from './assessmentFields'
import { previewRows } from './previewRows'

// The headings after an action are translated while the columns are built, so the English texts
// have to be there first.
beforeAll(() => useRealTexts('en'))

const texts = 'section subSection dangers precautions currentSituation risks affecteds severity probability'
/**
 * A trailing `+` is short for the suffix `OnActionTaken`.
 */
const action =
  'preventiveName preventiveDescription preventiveAssignee CAPA_UniqueId preventiveDueDate CAPA_FindingDate CAPA_CompletionDate severity+'

test.each([
  ['FINE_KINNEY', `${texts} frequency`, `${action} frequency+ probability+`],
  [null, `${texts} frequency`, `${action} frequency+ probability+`],
  ['MATRIX', texts, `${action} probability+`],
  ['PEAR_MATRIX_COMBINED', `${texts} consequenceTaxonomy`, `${action} probability+ consequenceTaxonomy+`],
  ['KESTRA', 'section subSection frequency', `${action} frequency+`],
])('the columns of %s without optional modules', (method, on, off) => {
  // Joining the names into one string makes the comparison depend on their order as well.
  const names = (isOff: boolean) =>
    assessmentFields(method, () => false)
      .filter(({ disabled }) => disabled === isOff)
      .map(({ fieldName }) => fieldName.replace('OnActionTaken', '+'))
      .join(' ')
  expect([names(false), names(true)]).toEqual([on, off])
})

test('with its modules, Kestra has the legislation on, and no routine columns', () => {
  const fields = assessmentFields('KESTRA', () => true)
  expect(fields.find(({ fieldName }) => fieldName === 'legislation')?.disabled).toBe(false)
  expect(fields.filter(({ fieldName }) => /routine|region/.test(fieldName))).toEqual([])
  expect(fields.find(({ fieldName }) => fieldName === 'ppe_scoreOnActionTaken')?.name).toBe(
    'After the action: Protective equipment',
  )
})

test('the preview flattens sections, and shows mapped values, lists and actions', () => {
  // One cell for each shape: wrapped and bare values, one that no mapping knows, a list, a zero,
  // an object without `value`, and the key of an action.
  const first = {
    routine_setup: { value: false },
    routine_other: 'true',
    not_routine: { value: 'perhaps' },
    affecteds: { value: ['Welders', 'Visitors'] },
    severity: { value: 0 },
    risks: { name: 'Risk' },
    preventive: { value: 'known' },
  }
  // Rows below a subsection, a section without data, and rows directly in a section.
  const sections = {
    a: { name: 'Hall', data: { x: { name: 'Press', data: [first] } } },
    b: { name: 'Empty' },
    c: { name: 'Yard', data: [{ dangers: 'Ice', preventive: { value: 'unknown' } }] },
  }
  const preventiveActions = {
    known: { name: 'Guard', assigneeRefs: [{ _id: '1', type: '', name: 'Deniz' }] },
  }
  const fields = assessmentFields('FINE_KINNEY', () => true)
  // `toEqual` ignores keys that are undefined, so `not_routine`, `risks` and the missing dates of
  // the action need no mention here.
  expect(previewRows({ data: { risks: sections }, preventiveActions }, fields)).toEqual([
    {
      section: 'Hall',
      subSection: 'Press',
      routine_setup: 'No',
      routine_other: 'Yes',
      affecteds: ' Welders Visitors',
      severity: 0,
      preventiveName: 'Guard',
      preventiveAssignee: 'Deniz',
    },
    { section: 'Yard', dangers: 'Ice' },
  ])
})
