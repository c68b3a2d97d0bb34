/*
 * Checks the names and addresses of the states that follow from a record type, using four types
 * that differ in company relation, ownership, Excel import and parent. Each case builds all the
 * states with `moduleStates`, keeps the kinds that `usualStates` switches on, and compares them as
 * a map from name to address.
 */
import { expect, test } from 'vitest'
import { moduleStates, type StatedEntity, usualStates } from './states'

const drill = { entityPath: 'drill', sref: 'drills', editState: 'drill', isCompanyRelated: true }
const nearMiss = {
  entityPath: 'near-miss',
  sref: 'near-misses',
  editState: 'near-miss',
  isExcelImportable: true,
  isCompanyRelated: true,
}
/**
 * Being ownable is enough for a state for new records, while the company list falls away. Under
 * `managing-entity` that state is called `checklist-spec-new`, not `newChecklistSpec`.
 */
const checklist = {
  entityPath: 'checklist-spec',
  sref: 'checklist-specs',
  editState: 'checklist-spec',
  stateParent: 'managing-entity',
  isCompanyRelated: false,
  isOwnableEntity: true,
}
/**
 * The other parent moves only the state for new records; the list stays at
 * `company.list.prescriptions`.
 */
const prescription = {
  entityPath: 'prescription',
  sref: 'prescriptions',
  editState: 'prescription',
  stateParent: 'employee',
  isCompanyRelated: true,
}

test.each<[StatedEntity, Record<string, string>]>([
  [
    drill,
    {
      drills: '/drills',
      'company.list.drills': '/drills/:action',
      drill: '/drill/:drillId?justSaved&beingEdited',
      'company.newDrill': '/drill-new',
    },
  ],
  [
    nearMiss,
    {
      'near-misses': '/near-misses',
      'near-miss': '/near-miss/:nearMissId?justSaved&beingEdited',
      'company.list.near-misses': '/near-misses/:action',
      'company.newNearMiss': '/near-miss-new',
      'near-miss-import': '/near-miss-import',
      'company.near-miss-import': '/near-miss-import',
    },
  ],
  [
    checklist,
    {
      'checklist-specs': '/checklist-specs',
      'checklist-spec': '/checklist-spec/:checklistSpecId?justSaved&beingEdited',
      'managing-entity.checklist-spec-new': '/checklist-spec-new',
    },
  ],
  [
    prescription,
    {
      prescriptions: '/prescriptions',
      'company.list.prescriptions': '/prescriptions/:action',
      prescription: '/prescription/:prescriptionId?justSaved&beingEdited',
      'employee.newPrescription': '/prescription-new',
    },
  ],
])('the states of $entityPath', (entity, expected) => {
  const usual = usualStates(entity)
  const states = Object.entries(moduleStates(entity, {})).filter(
    ([kind]) => usual[kind as keyof typeof usual],
  )
  // A state too many fails as surely as a missing one; order doesn't matter.
  expect(Object.fromEntries(states.map(([, { name, url }]) => [name, url]))).toEqual(expected)
})
