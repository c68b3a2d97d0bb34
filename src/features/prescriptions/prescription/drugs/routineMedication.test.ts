/*
 * Checks how a routine medication is recognised among the lines of a prescription, by the drug's
 * id or by its folded name, and what a line that is prescribed again takes over.
 */
import { expect, test } from 'vitest'
import { listedDrug, typedDrug } from '../prescription'
import { isPrescribed, prescribeAgain } from './routineMedication'

const aspirin = { _id: 'D1', name: 'Aspirin 100 mg' }

test.each([
  [{ drugRef: aspirin }, true],
  [{ drugRef: { _id: 'D2', name: 'Insulin' }, drugName: 'Insulin' }, false],
  [{ drugName: 'ASPIRIN 100 mg' }, true],
  [{ drugName: 'ıhlamur ÇAYI' }, true],
  [{ drugName: 'Nane' }, false],
])('%o is on the prescription: %s', (medication, expected) => {
  // The medication 'ıhlamur ÇAYI' matches the typed 'Ihlamur çayı' because fold levels case, the
  // dotless ı included.
  expect(isPrescribed([listedDrug(aspirin), typedDrug('Ihlamur çayı')], medication)).toBe(expected)
})

test('a routine medication is prescribed as it was before', () => {
  const before = { dosage: 2, dosageTimeUnit: 'WEEKLY', stockId: 'S', medulaDosageUnit: { _id: '7' } }
  expect(prescribeAgain({ _id: 'R', drugRef: aspirin, fromPrescriptionItem: before })).toMatchObject({
    _class: '.PrescriptionItem',
    drugId: 'D1',
    name: 'Aspirin 100 mg',
    amount: 1,
    dosage: 2,
    dosageTimeUnit: 'WEEKLY',
    medulaDosageUnit: { _id: '7' },
    description: '',
    routineMedicationRecordId: 'R',
  })
  // Nothing was prescribed before, so the dosage of 1 is the one that typedDrug starts with.
  expect(prescribeAgain({ _id: 'T', drugName: 'Ihlamur' })).toMatchObject({
    _class: '.ManualPrescriptionItem',
    drugName: 'Ihlamur',
    dosage: 1,
  })
})
