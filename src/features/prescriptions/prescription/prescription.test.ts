/*
 * Pins down the rules of a prescription without a server or a screen: what its state at the
 * insurer allows, how copied drugs and diagnoses join those already there, when diagnoses suffice,
 * and when another remark may be added.
 */
import { expect, test } from 'vitest'
import {
  addDescription,
  canBeSent,
  hasDiagnoses,
  isAtInsurer,
  listedDrug,
  type MedulaInfo,
  mustBeDeletedThere,
  typedDrug,
  withDiagnoses,
  withDrugs,
} from './prescription'

const medulaPrescriptionId = '2ABC'

// The last two answers can differ: a prescription that was sent but has no id from the insurer
// isn't held there, yet must still be deleted there. After DELETED the id remains, and the
// prescription may be sent again.
test.each<[MedulaInfo, { send: boolean; held: boolean; deleteThere: boolean }]>([
  [{ medulaState: 'NOTSENT' }, { send: true, held: false, deleteThere: false }],
  [
    { medulaState: 'NOTSENT', goingToBeSent: false },
    { send: false, held: false, deleteThere: false },
  ],
  [{ medulaState: 'SENT_ERROR' }, { send: true, held: false, deleteThere: false }],
  [{ medulaState: 'SENT_SUCCESSFUL' }, { send: false, held: false, deleteThere: true }],
  [
    { medulaState: 'SENT_SUCCESSFUL', medulaPrescriptionId },
    { send: false, held: true, deleteThere: true },
  ],
  [
    { medulaState: 'COULDNOT_DELETE', medulaPrescriptionId },
    { send: false, held: true, deleteThere: true },
  ],
  [
    { medulaState: 'DELETED', medulaPrescriptionId },
    { send: true, held: false, deleteThere: false },
  ],
])('what can be done with a prescription in the state %j', (medulaInfo, expected) => {
  // The default comes first, so that the row with goingToBeSent false can override it.
  const prescription = { medulaInfo: { goingToBeSent: true, ...medulaInfo } }
  expect({
    send: canBeSent(prescription),
    held: isAtInsurer(prescription),
    deleteThere: mustBeDeletedThere(prescription),
  }).toEqual(expected)
})

/**
 * Shared by several tests, so a function that changed its input would disturb the tests after it.
 */
const paracetamol = listedDrug({ _id: '1', name: 'Paracetamol' })
const ibuprofen = listedDrug({ _id: '2', name: 'Ibuprofen' })
const names = (lines: { name?: string }[]) => lines.map(({ name }) => name)

test('a template adds the drugs that are missing; those typed by hand are told apart by their names', () => {
  const template = [paracetamol, ibuprofen, ibuprofen, typedDrug('Ointment'), typedDrug('Eye drops')]
  // The typed 'ointment ' counts as the template's 'Ointment' despite the capital and the trailing
  // blank.
  const merged = withDrugs([paracetamol, typedDrug('ointment ')], template)
  // Lines already there come first and keep their spelling; the ibuprofen that the template names
  // twice is added once.
  expect(names(merged)).toEqual(['Paracetamol', 'ointment ', 'Ibuprofen', 'Eye drops'])
  merged[2]!.amount = 5
  // The merged line is a copy, so its new amount of 5 doesn't reach the template.
  expect(ibuprofen.amount).toBe(1)
  // An empty prescription takes the template whole, the repeated ibuprofen included.
  expect(withDrugs([], template)).toEqual(template)
})

test('a copied drug says nothing of the boxes and the patient that it was prescribed for', () => {
  const ofPatient = {
    ...paracetamol,
    stockId: 'S',
    prescItemAmount: [1],
    description: 'Before sleep',
    addToRoutineMedication: true,
    isAlreadyRoutineMedication: true,
    routineMedicationRecordId: 'R',
  }
  // Stock entry, boxes, remark and routine marks are gone, which leaves a line equal to a freshly
  // listed drug.
  expect(withDrugs([], [ofPatient])).toEqual([paracetamol])
  expect(ofPatient.stockId).toBe('S')
})

test('copied diagnoses join those of today', () => {
  const [cold, back] = ['J06', 'M54'].map((_id) => ({ diagnosisRef: { _id } }))
  // The entry without a diagnosisRef is dropped, and the cold that both lists name appears once.
  expect(withDiagnoses([cold!], [{ diagnosisSource: 'ICD10' }, cold!, back!])).toEqual([cold, back])
  expect(withDiagnoses(null, [back!])).toEqual([back])
})

// One unfinished entry spoils the list, even beside a complete one.
test.each([
  [undefined, false],
  [[], false],
  [[{ diagnosisRef: { _id: 'J06' } }], true],
  [[{ diagnosisRef: { _id: 'J06' } }, { diagnosisSource: 'ICD10' }], false],
])('the diagnoses %j are enough for the insurer: %s', (prescriptionDiagnosis, expected) =>
  expect(hasDiagnoses({ prescriptionDiagnosis })).toBe(expected),
)

test('a double click adds one remark, and the next press another once that is written', () => {
  // Parsed from JSON to get a list that is null, not merely absent.
  const info = JSON.parse('{"descriptions":null}') as MedulaInfo
  const press = () => addDescription(info)
  press()
  // The remark from the first press is still empty, so this press adds nothing.
  press()
  expect(info.descriptions).toHaveLength(1)
  info.descriptions![0]!.description = 'After meals'
  press()
  expect(info.descriptions).toMatchObject([{ description: 'After meals' }, { description: '' }])
})
