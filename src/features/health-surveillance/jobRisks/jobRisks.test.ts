/*
 * Checks how chosen risks are merged into a record, how test flags are read and how equipment
 * becomes sheet rows.
 */
import { expect, test } from 'vitest'
import { callFor, chooseRisks, type EmployeeOwnedJobRisks, equipmentRows, isCalledFor } from './jobRisks'

const noise = { _id: 'NOISE', name: 'Noise', groupId: 'PHYSICAL_ENVIRONMENT' }
const vibration = { _id: 'VIBRATION', name: 'Vibration', groupId: 'PHYSICAL_ENVIRONMENT' }
/**
 * Is never among the definitions passed below, so it can survive only by being in the record
 * already.
 */
const retired = { ...noise, _id: 'OLD', hiddenFromChoose: true }

test('a chosen risk goes to the list of its group, and those that were there stay as they are', () => {
  const risks: EmployeeOwnedJobRisks = { physicalEnvironment: [retired, noise] }
  // OLD is kept as stored, NOISE goes because its id is not chosen, and VIBRATION is added with
  // value true.
  chooseRisks(risks, 'PHYSICAL_ENVIRONMENT', ['OLD', 'VIBRATION'], [noise, vibration])
  // Starts without a list and ends up in thermalComfort, the field for AIR_QUALITY.
  chooseRisks(risks, 'AIR_QUALITY', ['HEAT'], [{ _id: 'HEAT', name: 'Heat', groupId: 'AIR_QUALITY' }])
  // A group without a field must leave the record untouched.
  chooseRisks(risks, 'UNKNOWN', ['NOISE'], [noise])
  expect(risks).toEqual({
    physicalEnvironment: [retired, { ...vibration, value: true }],
    thermalComfort: [{ _id: 'HEAT', name: 'Heat', groupId: 'AIR_QUALITY', value: true }],
  })
  // The definitions are shared, so the mark may only be set on a copy.
  expect(vibration).not.toHaveProperty('value')
})

test('flags may be texts', () => {
  const risks: EmployeeOwnedJobRisks = { additionalProperties: { urineTest: 'true', bloodTest: 'false' } }
  // Has to keep the two flags that are there already.
  callFor(risks, 'hearingTest')
  const flags = ['urineTest', 'bloodTest', 'hearingTest', 'radiologyTest'] as const
  // The text false is truthy in JavaScript but must not count, and neither must radiologyTest,
  // which is missing.
  expect(flags.filter((flag) => isCalledFor(risks, flag))).toEqual(['urineTest', 'hearingTest'])
})

test('equipment of an unknown group is listed without one', () => {
  const types = [
    { _id: '1', name: 'Lathe', parentId: 'M' },
    { _id: '2', name: 'Rope', parentId: 'GONE' },
  ]
  // Compares values only, in the order id, group, name, because two of the keys are translated
  // headings.
  expect(equipmentRows(types, [{ _id: 'M', name: 'Machines' }]).map(Object.values)).toEqual([
    ['1', 'Machines', 'Lathe'],
    ['2', '', 'Rope'],
  ])
})
