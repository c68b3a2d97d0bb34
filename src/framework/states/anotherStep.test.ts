/*
 * Checks that the follow-up step opens the given state with the id of the record's parent, which
 * is chosen by the first segment of the state's name.
 */
import { expect, test } from 'vitest'
import { registerRecordModule } from '../records/recordModules'
import { anotherStep } from './anotherStep'

const record = {
  ownerId: 'tenant',
  companyRefs: [
    { _id: 'mill', type: 'COMPANY' },
    { _id: 'yard', type: 'COMPANY' },
  ],
  employeeRef: { _id: 'ada', type: 'EMPLOYEE' },
}

// `companyRef` wins over the first of `companyRefs`, so the second case gives quay, not mill. A
// missing reference leaves the id undefined.
test.each([
  ['managing-entity.tag-new', record, { managingEntityId: 'tenant' }],
  ['company.newZone', { ...record, companyRef: { _id: 'quay', type: 'COMPANY' } }, { companyId: 'quay' }],
  ['company.newLocation', record, { companyId: 'mill' }],
  ['employee.newVital', record, { employeeId: 'ada' }],
  ['machinery.newCheck', record, { machineryId: undefined }],
])('%s is offered for the same parent', (state, like, srefOpts) => {
  const module = {}
  registerRecordModule(module, { address: 'zone', listTitle: 'A.LIST', states: { new: state } })
  expect(anotherStep(module, like)).toMatchObject({ sref: state, srefOpts })
})
